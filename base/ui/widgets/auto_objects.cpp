/*
 * Small components that act on their own or on a click: they remove or spawn objects, open an
 * address, swing an object to and fro, or set the frame rate. The timed ones keep their own
 * countdown. The removing one starts over whenever it is enabled, and the spawning one waits for
 * its last item to be gone.
 */
#include "base/ui/widgets/auto_objects.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Parlex {

REGISTER_TYPE(AutoDestructObject, "Parlex.Utilities.Auto.AutoDestructObject", MonoBase)
    .Callable("Destruct", &AutoDestructObject::Destruct);
REGISTER_TYPE(AutoSpawnObject, "Parlex.Utilities.Auto.AutoSpawnObject", MonoBase)
    .Callable("SpawnTheItem", &AutoSpawnObject::SpawnTheItem);
REGISTER_TYPE(UIButtonOpenURL, "Parlex.Utilities.UI.UIButtonOpenURL", UIButtonBase);
REGISTER_TYPE(UIButtonSpawnObject, "Parlex.Utilities.UI.UIButtonSpawnObject", UIButtonBase);
REGISTER_TYPE(Oscillator, "Parlex.Utilities.Oscillator", MonoBase);
REGISTER_TYPE(FpsUnlock, "Parlex.Utilities.FpsUnlock");

void AutoDestructObject::Describe(Fields& fields) {
  fields("_delay", _delay);
  fields("_deactiveOnly", _deactiveOnly);
}

void AutoDestructObject::OnEnable() {
  MonoBase::OnEnable();
  // Keeps a second countdown from running beside an older one.
  _tween.Stop();
  _tween = TweenHandle::Delay(this, _delay, [this] { Destruct(); });
}

void AutoDestructObject::OnDisable() {
  MonoBase::OnDisable();
  // Otherwise the countdown could still remove an object that has been switched off meanwhile.
  _tween.Stop();
}

void AutoDestructObject::Destruct() {
  if (_deactiveOnly)
    Owner().SetActive(false);
  else
    Destroy(Ref<SceneObject>(&Owner()));
  // Raised last, so with _deactiveOnly the listeners find the object already inactive.
  OnDestruct.Raise();
}

void AutoSpawnObject::Describe(Fields& fields) {
  fields("_template", _template);
  fields("_spawnTime", _spawnTime);
  fields("_spawnAtStart", _spawnAtStart);
}

void AutoSpawnObject::OnCreate() {
  // Without _spawnAtStart, the first item comes only after a full _spawnTime.
  _timer = _spawnTime;
  if (_spawnAtStart) SpawnTheItem();
}

void AutoSpawnObject::FixedTick() {
  MonoBase::FixedTick();
  // The countdown stands still while the item exists. With a _spawnTime of 5, an item that goes at
  // second 12 is replaced at about second 17.
  if (_ins) return;
  _timer -= Clock::Delta();
  if (_timer > 0) return;
  // Set before spawning, so a missing template is reported once per _spawnTime and not at each
  // step.
  _timer = _spawnTime;
  SpawnTheItem();
}

void AutoSpawnObject::SpawnTheItem() {
  // A spawner has one item at most, so a call from outside replaces the present one.
  Destroy(_ins);
  if (!_template) return Log::Warning("Please add a item to spawn.", this);
  _ins =
      ExtensionsGameObject::Create(_template, GetTransform().Position(), GetTransform().Rotation());
}

void UIButtonOpenURL::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_strURL", _strURL);
}

void UIButtonOpenURL::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  Application::OpenAddress(_strURL);
}

void UIButtonSpawnObject::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_template", _template);
}

void UIButtonSpawnObject::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  if (_template) ExtensionsGameObject::Create(_template);
}

void Oscillator::Describe(Fields& fields) {
  fields("_amplitude", _amplitude);
  fields("_period", _period);
  fields("_direction", _direction);
}

void Oscillator::OnStart() {
  MonoBase::OnStart();
  // A local position, so the swing follows a parent that moves.
  _startPosition = GetTransform().LocalPosition();
}

void Oscillator::Tick() {
  MonoBase::Tick();
  // Such a short period would divide by zero or nearly so; the object just stays where it is.
  if (_period <= 0.0001f) return;
  double turns = Clock::Time() / static_cast<double>(_period);
  // Whole turns are dropped while the number is still a double, which keeps the swing smooth after
  // a long time. With a period of 4 at second 1001, 250.25 turns leave 0.25, and the sine is 1:
  // full amplitude.
  float swing = std::sin(static_cast<float>(turns - std::floor(turns)) * 2 * kPi);
  // Back to the start first, or the offsets would add up from frame to frame. The offset itself is
  // in world space, and the length of _direction scales it.
  GetTransform().SetLocalPosition(_startPosition);
  GetTransform().SetPosition(GetTransform().Position() + _direction * (_amplitude * swing));
}

void FpsUnlock::Describe(Fields& fields) {
  fields("TargetFPS", TargetFPS);
  fields("VSyncCount", VSyncCount);
}

void FpsUnlock::UpdateSettings() {
  // The count serves only as a switch: 1 and 2 do the same.
  Application::SetVerticalSync(VSyncCount > 0);
  Application::SetTargetFrameRate(TargetFPS);
}

}  // namespace Parlex
