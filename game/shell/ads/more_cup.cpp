/*
 * Runs a popup that gives gems for a rewarded ad. A click asks for one ad; when it is earned, its
 * callback raises the gem balance and closes the popup, and the gems fly once it has closed. Two
 * settings shared across the run, the forced break and the gem override, can be set before the
 * popup exists and are cleared when it is destroyed.
 */
#include "game/shell/ads/more_cup.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/currency_events.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Currency_MoreCup, "Game.Currency_MoreCup", Parlex::MonoBase);

using Parlex::UINotificationText;

static RunStatic<bool> s_forceShowBreakAds;
static RunStatic<std::optional<int>> s_overrideGemAmount;

bool Currency_MoreCup::ForceShowBreakAds() { return *s_forceShowBreakAds; }
void Currency_MoreCup::SetForceShowBreakAds(bool force) { *s_forceShowBreakAds = force; }
std::optional<int> Currency_MoreCup::OverrideGemAmount() { return *s_overrideGemAmount; }
void Currency_MoreCup::SetOverrideGemAmount(std::optional<int> amount) {
  *s_overrideGemAmount = amount;
}

void Currency_MoreCup::Describe(Fields& fields) {
  fields("_txtCup", _txtCup);
  fields("_icon", _icon);
  fields("_btnClose", _btnClose);
  fields("_btnGet", _btnGet);
  fields("_isBreakAds", _isBreakAds);
}

void Currency_MoreCup::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate stops here, so it never subscribes to the buttons or adds a second ad to the
  // popup.
  if (!IsTheInstance()) return;
  _popup = GetInParents<Parlex::Popup>(true);
  if (_txtCup) _txtCup->SetContent("+" + std::to_string(ResolveGemAmount()));
  if (_btnGet) _btnGet->clicked.Add(this, &Currency_MoreCup::OnGetClick);
  if (!_popup) return;
  if (_btnClose) _btnClose->clicked.Add(_popup, &Parlex::Popup::Close);
  // The condition is passed as a function because both _isRewarded and the forced flag can still
  // change while the popup is open.
  AdsBreak_Static::FollowWithAd(*_popup, AdsPlacement::Shop_Currency_MoreCup_BreakAds, [this] {
    return !_isRewarded && (_isBreakAds || ForceShowBreakAds());
  });
}

void Currency_MoreCup::OnDestroy() {
  // A duplicate that is destroyed must not wipe the settings that the live offer still uses.
  if (IsTheInstance()) {
    SetForceShowBreakAds(false);
    SetOverrideGemAmount({});
  }
  MonoSingleton::OnDestroy();
}

int Currency_MoreCup::ResolveGemAmount() const {
  // The test is for presence, so an override of 0 also wins over the factory's amounts.
  if (OverrideGemAmount()) return *OverrideGemAmount();
  return _isBreakAds ? Factory_Currency::ReceiveMoreCupBreakAds()
                     : Factory_Currency::ReceiveMoreCupAmount();
}

// Only shows the gift: the balance has been raised by the time this is called.
static void ShowGift(int amount, const Vec3& from) {
  Parlex::StaticBus<Event_Currency_Spread_Start>::Post({.type = Currency_Type::Gem,
                                                        .amount = static_cast<double>(amount),
                                                        .startPosition = from,
                                                        .useBackground = false,
                                                        .renderCount = -1,
                                                        .mode = Currency_Spread_Mode::Preset,
                                                        .startIsWorldPos = false,
                                                        .itemScale = 1});
  UINotificationText::Push(GameConstants::MsgReceiveGem(amount));
}

void Currency_MoreCup::OnGetClick() {
  // The flag is cleared only when the ad fails, so clicks during the ad or after the reward do
  // nothing.
  if (_isAdAsked) return;
  _isAdAsked = true;
  // Both are read now because the popup may be gone when the ad ends, and the callback then relies
  // on these copies.
  int offered = ResolveGemAmount();
  Vec3 from = _icon ? _icon->Position() : Vec3(0);
  AdsHelper::ShowRewarded(
      [offer = Ref<Currency_MoreCup>(this), offered, from](bool isEarned) {
        if (!isEarned) {
          if (offer) offer->_isAdAsked = false;
          return UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        }
        // Once the offer is destroyed its override is cleared too, so the amount from the time of
        // the click is used instead.
        int amount = offer ? offer->ResolveGemAmount() : offered;
        // Goes out before the balance changes, so that the bars can leave out the amount from the
        // start.
        Parlex::StaticBus<Event_Currency_Spread_Announced>::Post(
            {.type = Currency_Type::Gem, .amount = static_cast<double>(amount)});
        Parlex::DataValue<double>& gems = Data_Currency::Gem();
        gems.SetValue(gems.Value() + amount);
        if (!offer || !offer->_popup) return ShowGift(amount, from);
        // Must come before Close: the condition given to FollowWithAd reads it to spare a rewarded
        // player the break's ad.
        offer->_isRewarded = true;
        // Captures plain values and no component, so it still works if the offer is gone when the
        // popup has closed.
        offer->_popup->OnCloseEnd.Add(nullptr, [amount, from] { ShowGift(amount, from); });
        offer->_popup->Close();
      },
      _isBreakAds ? AdsPlacement::Shop_Currency_MoreCup_BreakAds
                  : AdsPlacement::Shop_Currency_MoreCup);
}

}  // namespace Game
