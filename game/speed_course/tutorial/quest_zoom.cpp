/*
 * Plays a looping two-finger pinch until the camera's zoom is far enough from 1 or the back key is
 * pressed, then calls the caller's callback and raises OnCompleted. Show leads to Begin, which
 * starts the hint or, with a popup open, leaves it waiting. OnUpdate then retries Begin, and sends
 * a running hint back to waiting when a popup opens. End is the way out for both Hide and
 * completion, and calls no callback itself.
 */
#include "game/speed_course/tutorial/quest_zoom.h"

#include <cmath>

#include "base/ui/popup/back_key.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_manager.h"

namespace Game {

REGISTER_TYPE(Quest_Zoom, "Game.Quest_Zoom", Parlex::MonoBase);

void Quest_Zoom::Show(const BoundCall& onCompleted) {
  if (Ref<Quest_Zoom> hint = Instance())
    hint->Begin(onCompleted);
  else
    Log::Error("[Quest_Zoom] Instance is missing in scene!");
}
void Quest_Zoom::Hide() {
  if (HasInstance()) Instance()->End();
}
bool Quest_Zoom::IsActive() { return HasInstance() && Instance()->_active; }

void Quest_Zoom::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_right", _right);
  fields("_left", _left);
  fields("_center", _center);
  fields("_moveFraction", _moveFraction);
  fields("_pinchDuration", _pinchDuration);
  fields("_ease", _ease);
  fields("_minShowDuration", _minShowDuration);
  fields("_zoomThreshold", _zoomThreshold);
}

void Quest_Zoom::OnCreate() {
  MonoSingleton::OnCreate();
  // Read once, before a tween moves the fingers; Pinch and PutHome rely on these places.
  if (_right) _rightHome = _right->AnchoredPosition();
  if (_left) _leftHome = _left->AnchoredPosition();
  End();
}

void Quest_Zoom::Begin(const BoundCall& onCompleted) {
  _onCompleted = onCompleted;
  _isWaiting = Parlex::PopupManager::Count() > 0;
  if (_isWaiting) return;
  if (_root) _root->SetActive(true);
  GetTransform().SetAsLastSibling();
  _shownTime = Clock::UnscaledTime();
  _active = true;
  _isAnswered = false;
  Parlex::BackKey::Take(*this, [this] { _isAnswered = true; });  // there is no key for zooming
  Pinch();
}

void Quest_Zoom::End() {
  Parlex::BackKey::Leave(*this);
  _active = _isWaiting = false;
  _sequence.Kill();
  if (_root) _root->SetActive(false);
}

void Quest_Zoom::PutHome() {
  if (_right) _right->SetAnchoredPosition(_rightHome);
  if (_left) _left->SetAnchoredPosition(_leftHome);
}

void Quest_Zoom::Pinch() {
  _sequence.Kill();
  PutHome();
  Vec2 center = _center ? _center->AnchoredPosition() : Vec2(0);
  auto move = [&](const Ref<RectTransform>& finger, const Vec2& home) {
    // With the default 0.6, a finger at x = 100 and a center at 0 give 100 + (0 - 100) * 0.6 = 40.
    Vec2 end = home + (center - home) * std::clamp(_moveFraction, 0.0f, 1.0f);
    return Tween::AnchoredMove(finger, end, _pinchDuration).SetEase(_ease);
  };
  _sequence = Sequence::Make(this)
                  .Append(move(_right, _rightHome))
                  .Join(move(_left, _leftHome))
                  .AppendCallback([this] { PutHome(); });
  _sequence.SetLoops(-1).SetUnscaled();
}

bool Quest_Zoom::IsZoomedBy(float difference) {
  Ref<CameraThirdPerson> camera = CameraManager::CameraThirdPerson();
  // With a threshold of 0.15, a zoom of 1.2 counts and one of 0.9 doesn't.
  return camera && std::abs(camera->UserZoom() - 1) >= difference;
}

void Quest_Zoom::OnUpdate() {
  // Begin assigns its argument to _onCompleted, so it gets a copy and not a reference to that same
  // member.
  if (_isWaiting) return Begin(BoundCall(_onCompleted));
  if (!_active) return;
  if (Parlex::PopupManager::Count() > 0) {
    End();
    // Has to follow End, which clears both flags.
    _isWaiting = true;
    return;
  }
  if (!_isAnswered && !IsZoomedBy(_zoomThreshold)) return;
  if (Clock::UnscaledTime() - _shownTime < static_cast<double>(_minShowDuration)) return;
  End();
  // The member is emptied before the call, so if the callback calls Show again, the new one stays
  // stored.
  std::exchange(_onCompleted, nullptr)();
  OnCompleted.Raise();
}

}  // namespace Game
