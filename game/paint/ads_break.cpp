/*
 * Times the breaks in the painting and runs the offer shown in them. The timer gathers frame time
 * and opens the popup once the interval has passed, no popup is open and ads are allowed. The
 * offer shows the luck before and after the reward, and its taken flag decides whether closing is
 * followed by an ad.
 */
#include "game/paint/ads_break.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_upgrade.h"
#include "game/shell/ads/ads_break.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(PKB_AdsBreak, "Game.PKB_AdsBreak", Component);
REGISTER_TYPE(PKB_AdsBreak_MoreLuck, "Game.PKB_AdsBreak_MoreLuck", Component);

// ---- Timing

void PKB_AdsBreak::OnCreate() {
  Welkor::WelkorAdsSdk::OnInterstitialComplete().Add(this, &PKB_AdsBreak::OnInterstitialComplete);
}

void PKB_AdsBreak::OnUpdate() {
  constexpr float kPause = 1;  // seconds between looks whether an ad may come
  if (!Data_PaintKeyboard::IsTutorialCompleted().Value()) return;
  _elapsedTime += Clock::Delta();
  // Read each frame, so a changed remote value counts at once.
  auto interval = static_cast<float>(Welkor::RemoteConfig::CONFIG()->paintKeyboardBreakAdsInterval);
  // Time goes on while a popup is open, so an overdue offer comes as soon as the last popup has
  // closed.
  if (_elapsedTime < interval || Parlex::PopupManager::Count() > 0) return;
  const bool isOK = AdsBreak_Static::IsOKToShow();
  // If no ad may come now, the clock goes back by one pause: with an interval of 60 it continues
  // from 59 and asks again a second later.
  _elapsedTime = isOK ? 0 : interval - kPause;
  if (isOK) Factory_PaintKeyboard::OpenBreakAdsPopup();
}

// ---- The offer

void PKB_AdsBreak_MoreLuck::Describe(Fields& fields) {
  fields("_txtUpgrade", _txtUpgrade);
  fields("_btnGet", _btnGet);
  fields("_btnClose", _btnClose);
}

void PKB_AdsBreak_MoreLuck::OnCreate() {
  _popup = GetInParents<Parlex::Popup>(true);
  if (_btnGet) _btnGet->clicked.Add(this, &PKB_AdsBreak_MoreLuck::OnGet);
  if (_btnClose) _btnClose->clicked.Add(_popup, &Parlex::Popup::Close);
  // The condition is asked later, not here, so it sees whether the reward was taken meanwhile.
  AdsBreak_Static::FollowWithAd(*_popup, AdsPlacement::PaintKeyboard_AdsBreak_MoreLuck,
                                [this] { return !_isTaken; });
  // Drops needless zeros: 1.5 reads "1.5x" and 2 reads "2x".
  auto luck = [](float value) { return NumberText::Format(value, "0.##") + "x"; };
  const float now = PKB_Upgrade::CurrentRollLuck();
  if (_txtUpgrade)
    _txtUpgrade->SetContent(luck(now) + " -> " +
                            luck(now + Factory_PaintKeyboard::RollLuckBreakAdsRewardStep()));
}

void PKB_AdsBreak_MoreLuck::OnGet() {
  // The answer may come after the offer has gone, so the callback holds a reference and checks it.
  PKB_Upgrade::TryUpgradeRollLuckByBreakAd([offer = Ref(this)](bool isUpgraded) {
    if (!isUpgraded || !offer) return;
    // Has to be set before closing, or a player who has just earned the reward would get the other
    // ad as well.
    offer->_isTaken = true;
    offer->_popup->Close();
  });
}

}  // namespace Game
