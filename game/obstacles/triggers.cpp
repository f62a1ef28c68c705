/*
 * Holds small scene parts that react to a character's entry or to time. One raises an authored
 * event, subject to a mode, a once-only flag and a cooldown, and another opens a popup for the
 * player and closes it on exit. The countdown is a loop of two steps that start each other:
 * CountDown ends in KickOff, which raises its event and plans the next CountDown. Both steps use
 * the same tween handle, so StopLoop can end the loop in either.
 */
#include "game/obstacles/triggers.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Trigger_Character_Event, "Game.Trigger_Character_Event", MonoCached);
REGISTER_TYPE(Trigger_Popup, "Game.Trigger_Popup", MonoCached);
REGISTER_TYPE(Runtime_AutoDeactive, "Game.Runtime_AutoDeactive", Component);
REGISTER_TYPE(Countdown_KickOff_Something, "Game.Countdown_KickOff_Something", Component)
    .Callable("StartLoop", &Countdown_KickOff_Something::StartLoop)
    .Callable("StopLoop", &Countdown_KickOff_Something::StopLoop);

// ---- An event

void Trigger_Character_Event::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_mode", _mode);
  fields("_triggerOnce", _triggerOnce);
  fields("_retriggerCooldown", _retriggerCooldown);
  fields("_onCharacterEnter", _onCharacterEnter);
}

// With a cooldown of 2 seconds, an entry at time 10 blocks others until 12, and one at exactly 12
// counts again. Refused entries don't prolong the wait.
bool Trigger_Character_Event::CanTrigger(const Ref<Character>& character) const {
  if (!character || (_triggerOnce && _hasTriggered)) return false;
  if (_retriggerCooldown > 0 && Clock::Time() < _nextTriggerTime) return false;
  return _mode == Trigger_Character_Mode::All || character->IsPlayer();
}

void Trigger_Character_Event::OnTriggerEnterFunc(Ref<Character> character) {
  if (!CanTrigger(character)) return;
  // The state is set before the event is raised, so a listener that leads to another entry already
  // meets the limits.
  _hasTriggered = true;
  _nextTriggerTime = Clock::Time() + _retriggerCooldown;
  _onCharacterEnter.Raise();
}

// ---- A popup

void Trigger_Popup::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_popupTemplate", _popupTemplate);
}

void Trigger_Popup::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer() || !_popupTemplate) return;
  GameStatic::Player()->OpenAtPlace(
      [this] { _spawnedPopup = Parlex::PopupManager::Create(_popupTemplate); });
}

void Trigger_Popup::OnTriggerExitFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  // There may be no popup, if none was opened or it is already gone.
  if (_spawnedPopup) _spawnedPopup->Close();
  _spawnedPopup = nullptr;
}

// ---- A countdown

void Countdown_KickOff_Something::Describe(Fields& fields) {
  fields("_text", _text);
  fields("_countdownDuration", _countdownDuration);
  fields("_delayAfterInvoke", _delayAfterInvoke);
  fields("_waitMessage", _waitMessage);
  fields("_warningColor", _warningColor);
  fields("_onKickOff", _onKickOff);
}

void Countdown_KickOff_Something::StartLoop() {
  // Taken just once: a restart during the last second would otherwise take the warning color for
  // the normal one.
  if (_text && !_normalColor) _normalColor = _text->GetColor();
  // Ends a loop that is already running, so that starting twice doesn't leave two countdowns.
  StopLoop();
  CountDown();
}

void Countdown_KickOff_Something::StopLoop() { _tween.Stop(); }

void Countdown_KickOff_Something::CountDown() {
  // A duration of zero or less becomes 0.01 seconds, so the loop still passes through a tween.
  float duration = std::max(_countdownDuration, 0.01f);
  // Counts down linearly, so the number matches real seconds: from 4 it reads "4.00" in the normal
  // color and turns to the warning color at 1.
  auto show = [this](float left) { Show(NumberText::Format(left, "0.00"), left <= 1); };
  _tween = TweenHandle::Value(this, duration, 0.0f, duration, show, {.ease = Ease::Linear});
  _tween.OnComplete([this] { KickOff(); });
}

void Countdown_KickOff_Something::KickOff() {
  Show(Factory_Localize::Get(_waitMessage), false);
  // The wait is stored before the event is raised, so a listener that calls StopLoop stops it. In
  // the other order the loop would go on after being stopped.
  _tween = TweenHandle::Delay(this, std::max(_delayAfterInvoke, 0.0f), [this] { CountDown(); });
  _onKickOff.Raise();  // it may stop the loop
}

void Countdown_KickOff_Something::Show(const std::string& content, bool isWarning) {
  if (!_text) return;
  _text->SetContent(content);
  // The normal color is there by now, since StartLoop takes it before the first Show.
  _text->SetColor(isWarning ? _warningColor : *_normalColor);
}

}  // namespace Game
