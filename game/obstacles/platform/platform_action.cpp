/*
 * A character's touch presses the button and starts its effect, and a delayed ResetPlatform undoes
 * both. OnStart records the resting pose that every reset returns to. Until the reset, _isAction
 * keeps further touches out.
 */
#include "game/obstacles/platform/platform_action.h"

#include "engine/core/type_registry.h"
#include "game/character/player/popup_shelter.h"

namespace Game {

REGISTER_TYPE(PlatformAction, "Game.PlatformAction", MonoCached);

namespace {

constexpr float kPressDepth = 0.07f, kPressDuration = 0.2f;
constexpr float kResetDelay = 9;  // seconds

}  // namespace

void PlatformAction::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_isRotate", _isRotate);
  fields("_sequence", _sequence);
  fields("_goHide", _goHide);
  fields("_btnTrans", _btnTrans);
  fields("_isHidden", _isHidden);
  fields("_countdown", _countdown);
}

void PlatformAction::OnStart() {
  // The resting values must be read before ResetPlatform, which writes them back into the scene.
  if (_btnTrans) _yOriginButton = _btnTrans->LocalPosition().y;
  if (_sequence) {
    _posOriginRotate = _sequence->GetTransform().Position();
    _rotOriginRotate = _sequence->GetTransform().Rotation();
  }
  ResetPlatform();
}

void PlatformAction::ResetPlatform() {
  _isAction = false;
  if (_sequence) {
    _sequence->SetEnabled(false);
    _sequence->GetTransform().SetPositionAndRotation(_posOriginRotate, _rotOriginRotate);
  }
  if (_goHide) _goHide->SetActive(_isHidden);
  if (!_btnTrans) return;
  Vec3 place = _btnTrans->LocalPosition();
  _btnTrans->SetLocalPosition({place.x, _yOriginButton, place.z});
}

void PlatformAction::OnTriggerEnterFunc(Ref<Character>) {
  // Only the first touch counts until the reset. A second one would push the button down by
  // another 0.07.
  if (std::exchange(_isAction, true)) return;
  if (_btnTrans)
    Tween::LocalMoveY(_btnTrans, _btnTrans->LocalPosition().y - kPressDepth, kPressDuration)
        .SetEase(Ease::Linear);
  if (_isRotate) {
    if (_sequence) _sequence->SetEnabled(true);
  } else if (_goHide) {
    _goHide->SetActive(!_isHidden);
  }
  StartTime();
}

void PlatformAction::StartTime() {
  // The old delay has to go first, or it would still end the action at its earlier time.
  _reset.Stop();
  _reset = TweenHandle::Delay(this, kResetDelay, [this] { ResetPlatform(); });
  if (_countdown) _countdown->StartLoop();
}

// While a popup is open this restarts the delay on each frame, so the full 9 seconds remain once
// it closes.
void PlatformAction::OnUpdate() {
  // A player behind a popup can't leave what is about to go, so the time begins again.
  if (_isAction && PopupShelter::IsOn()) StartTime();
}

}  // namespace Game
