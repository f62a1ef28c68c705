/*
 * Turns the configuration of a calendar day into the text its cell shows and into the gift itself.
 * Both ways branch on the reward type, which decides which of the asset's fields are read. Giving
 * checks an amount or a reference first and logs what is wrong with it, and its result tells the
 * caller whether the day may be marked as fetched.
 */
#include "game/economy/daily/daily_login_asset.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/shop/boost_asset.h"
#include "game/economy/shop/data_shop.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/zoomtile_character.h"

namespace Game {

REGISTER_TYPE(Daily_Login_Asset, "Game.Daily_Login_Asset", Asset);

void Daily_Login_Asset::Describe(Fields& fields) {
  fields("_rewardType", _rewardType);
  UtilsNumber::AmountField(fields, "_rewardValue", _rewardValue);
  fields("_rewardDescription", _rewardDescription);
  fields("_rewardDescriptionKey", _rewardDescriptionKey);
  fields("_trail", _trail);
  fields("_skin", _skin);
  fields("_keycap", _keycap);
  fields("_jackpotSpinCount", _jackpotSpinCount);
  fields("_boost", _boost);
  fields("_thumbnail", _thumbnail);
  fields("_dayType", _dayType);
  fields("_frame", _frame);
}

std::string Daily_Login_Asset::RewardDisplayValue() const {
  switch (_rewardType) {
    case Daily_Login_Reward_Type::Trail:
      // A missing reference gives an empty text here and in the cases below, without a log entry.
      return _trail ? Factory_Localize::Get(_trail->TrailName()) : "";
    case Daily_Login_Reward_Type::Skin:
      return _skin ? Factory_Localize::Get(_skin->SkinName()) : "";
    case Daily_Login_Reward_Type::Keycap:
      return _keycap ? Factory_Localize::Get(_keycap->KeyName()) : "";
    case Daily_Login_Reward_Type::BoostItem:
      return _boost ? Factory_Localize::Get(_boost->Display()) : "";
    case Daily_Login_Reward_Type::JackpotSpin:
      return GameConstants::MsgDailyLoginJackpotSpin(_jackpotSpinCount);
    // Trophy and Speed end here and show the amount as it was written, such as "1.5K".
    default: return _rewardValue;
  }
}

// The first test matters: an empty thing would otherwise equal each reference this day leaves
// empty. A boost is not compared.
bool Daily_Login_Asset::Gives(const Shared<Asset>& thing) const {
  return thing && (thing == _trail || thing == _skin || thing == _keycap);
}

static bool GiveAmount(const std::string& text, void (*give)(double)) {
  double amount = UtilsNumber::ParseCompactNumber(text);
  // Written as a negation so that NaN is refused too, along with zero and negative amounts. "1.5K"
  // passes as 1500.
  if (!(amount > 0) || std::isinf(amount)) {
    Log::Error("[DailyLogin] Reward value '" + text + "' is invalid.");
    return false;
  }
  give(amount);
  return true;
}

static bool IsSet(const auto& thing, Daily_Login_Reward_Type type) {
  if (!thing)
    Log::Error("[DailyLogin] Missing asset reference for " + std::string(EnumText(type)) +
               " reward.");
  return static_cast<bool>(thing);
}

static bool Unlock(const auto& thing, Daily_Login_Reward_Type type) {
  if (!IsSet(thing, type)) return false;
  thing->Unlock();
  return true;
}

// Keeps no record of what it gave, so a second call gives again; the caller must check the day's
// flag before and set it after a true result.
bool Daily_Login_Reward_Receiver::TryReceive(const Shared<Daily_Login_Asset>& day) {
  if (!day) return false;
  switch (Daily_Login_Reward_Type type = day->RewardType()) {
    case Daily_Login_Reward_Type::Trophy:
      return GiveAmount(day->RewardValue(), [](double amount) {
        Data_Currency::Cup().SetValue(Data_Currency::Cup().Value() + amount);
      });
    case Daily_Login_Reward_Type::Speed:
      return GiveAmount(day->RewardValue(), &ZTL_Character::GrantSpeed);
    case Daily_Login_Reward_Type::Trail:
      if (!IsSet(day->Trail(), type)) return false;
      // Differs from a plain unlock: the gift is put on as well, but does not displace a trail
      // with a higher multiplier.
      day->Trail()->UnlockAsGift();
      return true;
    case Daily_Login_Reward_Type::Skin: return Unlock(day->Skin(), type);
    case Daily_Login_Reward_Type::Keycap: return Unlock(day->Keycap(), type);
    case Daily_Login_Reward_Type::JackpotSpin:
      Data_Jackpot::GrantFreeSpins(day->JackpotSpinCount());
      return day->JackpotSpinCount() > 0;
    case Daily_Login_Reward_Type::BoostItem:
      if (!IsSet(day->Boost(), type)) return false;
      Data_Shop::BoostItemPurchased(*day->Boost());
      return true;
  }
  // Reached only by a value that is none of the named types.
  return false;
}

}  // namespace Game
