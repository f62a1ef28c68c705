/*
 * Holds the data of one reel symbol and answers the questions that need more than a single field:
 * which weight counts in the roll, whether the outfit panel is forced, and what text stands for
 * the reward.
 */
#include "game/economy/jackpot/jackpot_spin_asset.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/shop/boost_asset.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/speed_course/course_assets.h"

namespace Game {

REGISTER_TYPE(Jackpot_Spin_Asset, "Game.Jackpot_Spin_Asset", Asset);

void Jackpot_Spin_Asset::Describe(Fields& fields) {
  fields("_rewardType", _rewardType);
  UtilsNumber::AmountField(fields, "_rewardValue", _rewardValue);
  fields("_trail", _trail);
  fields("_skin", _skin);
  fields("_keycap", _keycap);
  fields("_itemBoost", _itemBoost);
  fields("_ranking", _ranking);
  fields("_isForceOutfitResult", _isForceOutfitResult);
  fields("_rate", _rate);
  fields("_useRateBeforeUnlockLevel", _useRateBeforeUnlockLevel);
  fields("_rateBeforeUnlockLevel", _rateBeforeUnlockLevel);
  fields("_displayRate", _displayRate);
  fields("_claimType", _claimType);
  fields("_displayOverride", _displayOverride);
  fields("_thumbnail", _thumbnail);
}

// The flag counts just for cups and speed; on the other reward types it is ignored, even when set.
bool Jackpot_Spin_Asset::IsForceOutfitResult() const {
  bool isAmount =
      _rewardType == Jackpot_Reward_Type::Trophy || _rewardType == Jackpot_Reward_Type::Speed;
  return isAmount && _isForceOutfitResult;
}

// With a rate of 5, an early rate of 0 and the switch on, the symbol weighs 0 until the unlock and
// 5 afterwards.
float Jackpot_Spin_Asset::GetRollRate(bool hasUnlockedOriginalRates) const {
  return _useRateBeforeUnlockLevel && !hasUnlockedOriginalRates ? _rateBeforeUnlockLevel : _rate;
}

std::string Jackpot_Spin_Asset::RewardDisplayValue() const {
  // A reward whose asset isn't set gives an empty text instead of failing; amounts are returned as
  // they are stored.
  switch (_rewardType) {
    case Jackpot_Reward_Type::Trail: return _trail ? _trail->TrailName() : "";
    case Jackpot_Reward_Type::Skin: return _skin ? _skin->SkinName() : "";
    case Jackpot_Reward_Type::Keycap: return _keycap ? _keycap->KeyName() : "";
    case Jackpot_Reward_Type::ItemBoost: return _itemBoost ? _itemBoost->Display() : "";
    default: return _rewardValue;
  }
}

}  // namespace Game
