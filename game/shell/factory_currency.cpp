/*
 * Decides whether a price in cups can be paid and opens the popups that bring more cups.
 * TryPayCups goes through CanPayCups, which on a shortfall runs the ShowCupShop hook and pushes a
 * notification, so after a refused payment the caller has nothing left to announce. Both ways into
 * a break for ads settle the gem override first and then share OpenBreak.
 */
#include "game/shell/factory_currency.h"

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/more_cup.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Factory_Currency, "Game.Factory_Currency", Asset);

using Parlex::PopupManager;
using Parlex::UINotificationText;

void Factory_Currency::Describe(Fields& fields) {
  fields("_moreCupPopup", _moreCupPopup);
  fields("_breakAdsPopup", _breakAdsPopup);
  fields("_receiveMoreCupAmount", _receiveMoreCupAmount);
  fields("_receiveMoreCupBreakAds", _receiveMoreCupBreakAds);
}

void Factory_Currency::OpenMoreGemShop() { PopupManager::Create(MoreCupPopup()); }

void Factory_Currency::OpenCurrencyBreakAds() {
  // Otherwise an amount set by an earlier call would carry over to this offer.
  Currency_MoreCup::SetOverrideGemAmount({});
  OpenBreak();
}
void Factory_Currency::OpenCurrencyBreakAds(int overrideGemAmount) {
  Currency_MoreCup::SetOverrideGemAmount(overrideGemAmount);
  OpenBreak();
}
void Factory_Currency::OpenBreak() {
  if (Currency_MoreCup::HasInstance())
    Currency_MoreCup::SetForceShowBreakAds(true);
  else
    PopupManager::Create(BreakAdsPopup());
}

// ---- Paying

bool Factory_Currency::CanPayCups(double price) {
  // A price equal to the balance passes: 25 cups pay for 25 and leave 0.
  if (Data_Currency::Cup().Value() >= price) return true;
  ShowCupShop();
  UINotificationText::Push(GameConstants::MsgNotEnoughEntrophy());
  return false;
}

bool Factory_Currency::TryPayCups(double price) {
  if (!CanPayCups(price)) return false;
  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  cups.SetValue(cups.Value() - price);
  return true;
}

}  // namespace Game
