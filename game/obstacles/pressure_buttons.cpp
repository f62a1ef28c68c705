/*
 * Turns the touches of characters into one press and one release of a plate, and lets subclasses
 * act on them. The four collision callbacks filter by detect mode and lead to HandleEnter and
 * HandleExit, which count touches by character and move the cap. The first touch on a free plate
 * calls OnPressed, and the end of the last one calls OnReleased. Two subclasses switch an object
 * off or on, and a third fades a list of platforms and lets them come back on release.
 */
#include "game/obstacles/pressure_buttons.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Interactive_Button_On, "Game.Interactive_Button_On", MonoCached);
REGISTER_TYPE(Interactive_Button_Off, "Game.Interactive_Button_Off", MonoCached);
REGISTER_TYPE(Interactive_Button_Fade, "Game.Interactive_Button_Fade", MonoCached);

// ---- The plate

void PressureButton::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_pressDown", _pressDown);
  fields("_pressDuration", _pressDuration);
  fields("_releaseBuffer", _releaseBuffer);
  fields("_minPressedHold", _minPressedHold);
  fields("_detectMode", _detectMode);
}

void PressureButton::OnCreate() {
  OptCollisionRegister::OnCreate();
  // The cap's rest place is taken once, before any press. Moves are measured from it, so presses
  // that interrupt each other can't make the cap drift.
  if (_renderer) _defaultLocalPosition = _renderer->LocalPosition();
}

void PressureButton::OnTriggerEnterFunc(Ref<Character> character) {
  if (_detectMode != DetectMode::CollisionOnly) HandleEnter(character);
}
void PressureButton::OnTriggerExitFunc(Ref<Character> character) {
  if (_detectMode != DetectMode::CollisionOnly) HandleExit(character);
}
void PressureButton::OnCollisionEnterFunc(Ref<Character> character) {
  if (_detectMode != DetectMode::TriggerOnly) HandleEnter(character);
}
void PressureButton::OnCollisionExitFunc(Ref<Character> character) {
  if (_detectMode != DetectMode::TriggerOnly) HandleExit(character);
}

void PressureButton::HandleEnter(const Ref<Character>& character) {
  // Stops a rise that is still pending from the last release, or the cap would come up under the
  // new character.
  _release.Stop();
  // Has to be read before the count below adds an entry. Further touches, by the same or another
  // character, are counted but don't press again.
  bool wasFree = _characterOverlapCounts.empty();
  ++_characterOverlapCounts[character.Id()];
  if (!wasFree) return;
  _lastPressedTime = Clock::Time();
  MoveCap(_pressDown);
  OnPressed();
}

void PressureButton::HandleExit(const Ref<Character>& character) {
  auto found = _characterOverlapCounts.find(character.Id());
  // A character may touch with several colliders: after two enters the first exit leaves a count
  // of 1 and the plate stays down. An exit without a counted enter is ignored.
  if (found == _characterOverlapCounts.end() || --found->second > 0) return;
  _characterOverlapCounts.erase(found);
  if (!_characterOverlapCounts.empty()) return;
  auto held = static_cast<float>(Clock::Time() - _lastPressedTime);
  // With a buffer of 0.08 and a hold of 0.15, leaving after 0.05 seconds waits 0.1 more, while
  // leaving after 0.1 seconds waits the 0.08 of the buffer.
  float wait = std::max(_releaseBuffer, _minPressedHold - held);
  if (wait > 0)
    _release = TweenHandle::Delay(this, wait, [this] { MoveCap(0); });
  else
    MoveCap(0);
  // Comes at once, without waiting for the cap to rise.
  OnReleased();
}

void PressureButton::MoveCap(float depth) {
  // A press during a rise, or the reverse, has to end the running move first, or two tweens would
  // pull at the cap.
  _moveTween.Stop();
  _moveTween =
      Tween::LocalMove(_renderer, _defaultLocalPosition - Vec3(0, depth, 0), _pressDuration);
}

// ---- What it does

void Interactive_Button_On::Describe(Fields& fields) {
  PressureButton::Describe(fields);
  fields("_target", _target);
}
void Interactive_Button_On::OnPressed() {
  if (_target) _target->SetActive(false);
}

void Interactive_Button_Off::Describe(Fields& fields) {
  PressureButton::Describe(fields);
  fields("_target", _target);
}
void Interactive_Button_Off::OnPressed() {
  if (_target) _target->SetActive(true);
}

void Interactive_Button_Fade::Describe(Fields& fields) {
  PressureButton::Describe(fields);
  fields("_targets", _targets);
  fields("_fadeMode", _fadeMode);
  fields("_delayBetween", _delayBetween);
}

void Interactive_Button_Fade::OnPressed() {
  // Restoring is turned off before the first fade begins, so that the platforms stay away while
  // the plate is held.
  for (const Ref<PlatformFade>& target : _targets)
    if (target) target->SetAutoRestore(false);
  FadeTargets(_cancelToken);
}

void Interactive_Button_Fade::OnReleased() {
  _cancelToken.Cancel();
  // Covers the whole list, so targets whose turn hadn't come get their restoring back as well.
  for (const Ref<PlatformFade>& target : _targets)
    if (target) target->SetAutoRestore(true);
}

Task<> Interactive_Button_Fade::FadeTargets(CancelToken token) {
  for (const Ref<PlatformFade>& target : _targets) {
    if (target) target->TryFade();
    // With OneByOne and 0.15 seconds, three platforms start at 0, 0.15 and 0.3 seconds. With All,
    // or without a delay, the loop never waits and they start together.
    if (_fadeMode == FadeMode::OneByOne && _delayBetween > 0)
      co_await WaitSeconds(_delayBetween, token);
  }
}

}  // namespace Game
