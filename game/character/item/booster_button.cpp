/*
 * Gives the player a booster for a rewarded ad and counts its time down on the same button. A
 * click leads through the ad to Run, which posts the start; Tick lowers the time and calls End at
 * zero, which posts the stop. The active state of _goAds tells the two phases apart: active means
 * on offer, inactive means running.
 */
#include "game/character/item/booster_button.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/popup_shelter.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(BoosterButton, "Game.BoosterButton", Parlex::UIButtonBase);

using Parlex::StaticBus;

void BoosterButton::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_goAds", _goAds);
  fields("_imgFill", _imgFill);
  fields("_txtLeft", _txtLeft);
  fields("_config", _config);
  fields("_adsPlacement", _adsPlacement);
}

void BoosterButton::OnCreate() {
  UIButtonBase::OnCreate();
  StaticBus<Event_Character_Booster>::Subscribe(this, &BoosterButton::OnBooster);
  if (_txtLeft) _txtLeft->SetEnabled(false);  // the button counts
}

void BoosterButton::OnStart() {
  UIButtonBase::OnStart();
  ShowRunning(false);
}

void BoosterButton::ShowRunning(bool running) {
  _goAds->SetActive(!running);
  _imgFill->Owner().SetActive(running);
}

void BoosterButton::Button_OnClick() {
  // Ignores clicks while the booster runs, so no second ad can start.
  if (!_goAds->ActiveSelf()) return;
  // The button may be gone by the time the ad ends, so the callback tests this Ref before it uses
  // it.
  Ref<BoosterButton> self = this;
  AdsHelper::ShowRewarded(
      [self](bool earned) {
        if (earned && self) self->Run();
      },
      _adsPlacement);
}

void BoosterButton::Run() {
  Post(true);
  ShowRunning(true);
  SetTimeLeft(_config->Duration());
}

void BoosterButton::End() {
  ShowRunning(false);
  Post(false);
}

// The time stands still while the player can't use the booster.
void BoosterButton::Tick() {
  if (_goAds->ActiveSelf()) return;
  const Ref<Character> character = GameStatic::PlayersCharacter();
  const bool isUsable = character && character->IsAbleToAct() && !PopupShelter::IsBehindPopup();
  // Subtracts 0 while the booster is unusable, which pauses the countdown.
  SetTimeLeft(_timeLeft - (isUsable ? Clock::Delta() : 0));
  // The exact comparison works because SetTimeLeft cuts at 0: 0.01 left minus a frame of 0.02
  // gives 0, not -0.01.
  if (_timeLeft == 0) End();
}

void BoosterButton::SetTimeLeft(float seconds) {
  _timeLeft = std::max(seconds, 0.0f);
  // The duration has to be above 0. With 3 of 12 seconds left the fill is 0.25.
  _imgFill->SetFillAmount(_timeLeft / _config->Duration());
  if (_txtLeft) _txtLeft->UpdateTimeDisplay(_timeLeft);
}

void BoosterButton::Post(bool isActive) {
  StaticBus<Event_Character_Booster>::Post(
      {.character = GameStatic::PlayersCharacter(), .config = _config, .isActive = isActive});
}

void BoosterButton::OnBooster(const Event_Character_Booster* event) {
  // A start hides the buttons of other boosters and a stop brings them back. The button that
  // posted hears its own event too and stays, as the config is its own.
  Owner().SetActive(!event->isActive || event->config == _config);
}

}  // namespace Game
