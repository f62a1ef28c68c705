/*
 * Offers cups for a watched ad and shows how many claims are left today. A click asks for the ad,
 * and the callback pays out, lowers the count and redraws the row. The count lives in the shop
 * data and not in the row, so a claim still counts when the popup is closed during the ad. A
 * change of language and the start of a new day redraw the row as well.
 */
#include "game/economy/shop/shop_cup_reward_item.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/economy/daily/new_day.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/currency_events.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Shop_Cup_Reward_Item, "Game.Shop_Cup_Reward_Item", Component);

void Shop_Cup_Reward_Item::Describe(Fields& fields) {
  fields("_txtValue", _txtValue);
  fields("_txtLeft", _txtLeft);
  fields("_icon", _icon);
  fields("_btnReward", _btnReward);
}

void Shop_Cup_Reward_Item::OnCreate() {
  if (_btnReward) _btnReward->clicked.Add(this, &Shop_Cup_Reward_Item::OnRewardClick);
  Locales::SelectedChanged().Add(this, &Shop_Cup_Reward_Item::Localize);
  // Keeps a shop that stays open into a new day up to date; the handler does the daily reset
  // itself before it reads the count.
  New_Day::Begun().Add(this, &Shop_Cup_Reward_Item::UpdateTodayLeft);
  Localize();
}

void Shop_Cup_Reward_Item::Localize() {
  UpdateTodayLeft();
  UpdateValueText();
}

void Shop_Cup_Reward_Item::UpdateTodayLeft() {
  // Must come before the count is read, or yesterday's number would decide whether the button
  // works.
  Data_Shop::EnsureDailyFreeGemReset();
  Parlex::DataValue<int>& left = Data_Shop::FreeCupTodayLeft();
  // A count below zero is stored back as zero, so the text does not show a negative number.
  if (left.Value() < 0) left.SetValue(0);
  bool canClaim = left.Value() > 0;
  if (_btnReward) {
    _btnReward->SetInteractable(canClaim);
    // Gray while nothing is left. The null material takes the gray away again after a reset.
    if (Ref<Image> image = _btnReward->Get<Image>())
      image->SetMaterial(canClaim ? nullptr : Factory_Config::MaterialGrayScale());
  }
  if (_txtLeft)
    _txtLeft->SetContent(
        GameConstants::MsgShopCupLeftToday(left.Value(), Factory_Shop::FreeCupPerDay()));
}

void Shop_Cup_Reward_Item::UpdateValueText() {
  if (_txtValue)
    _txtValue->SetContent(GameConstants::MsgShopCupValue(Factory_Shop::FreeCupPerReward()));
}

// Gives the cups for a watched ad, even if the row in the shop has gone meanwhile.
static void Claim(const Vec3& from) {
  Parlex::DataValue<int>& left = Data_Shop::FreeCupTodayLeft();
  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  int amount = Factory_Shop::FreeCupPerReward();
  // With the default settings a first claim takes the count from 5 to 4 and adds 100 cups. Both
  // values are changed before the effect is started.
  left.SetValue(left.Value() - 1);
  cups.SetValue(cups.Value() + amount);
  Parlex::StaticBus<Event_Currency_Spread_Start>::Post({.type = Currency_Type::Cup,
                                                        .amount = static_cast<double>(amount),
                                                        .startPosition = from,
                                                        .useBackground = true,
                                                        .renderCount = -1,
                                                        .mode = Currency_Spread_Mode::Preset,
                                                        .startIsWorldPos = false,
                                                        .itemScale = 1});
}

void Shop_Cup_Reward_Item::OnRewardClick() {
  // Blocks further clicks while an ad is pending; otherwise two quick clicks could ask for two ads
  // and claim twice.
  if (_isAdAsked) return;
  _isAdAsked = true;
  // Read now, because the icon may no longer exist when the ad ends.
  Vec3 from = _icon ? _icon->Position() : Vec3(0);
  // The callback holds a Ref and no bare pointer, so it can tell whether the row is still there.
  // The payout itself needs only the saved position.
  AdsHelper::ShowRewarded(
      [row = Ref<Shop_Cup_Reward_Item>(this), from](bool isEarned) {
        // Cleared before the result is looked at, so that the player can try again after an ad
        // that failed.
        if (row) row->_isAdAsked = false;
        if (!isEarned) return Parlex::UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        Claim(from);
        if (row) row->UpdateTodayLeft();
      },
      AdsPlacement::Shop_All_Cups_FreeCupToday_Reward);
}

}  // namespace Game
