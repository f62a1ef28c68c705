#include "game/speed_course/tutorial/pinch_zoom.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/render/window.h"
#include "engine/ui/joystick.h"
#include "game/character/camera/camera_third_person.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/shell/loading/scene_change.h"
#include "game/speed_course/tutorial/quest_zoom.h"

namespace Game {

REGISTER_TYPE(ZTL_CameraPinchZoom, "Game.ZTL_CameraPinchZoom", MonoCached);

void ZTL_CameraPinchZoom::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_joystick", _joystick);
  fields("_zoomSpeed", _zoomSpeed);
  fields("_maxZoom", _maxZoom);
}

void ZTL_CameraPinchZoom::OnEnable() {
  _currentZoom = 1;
  if (_camera) _camera->ResetUserZoom();
}

void ZTL_CameraPinchZoom::OnDisable() {
  if (_camera) _camera->ResetUserZoom();
}

bool ZTL_CameraPinchZoom::IsFromStick(const Touch& touch) const {
  return _stickFinger == (touch.isMouse ? PointerEvent::kMouse : touch.finger);
}

// A finger zooms only if it went down while the stick was there: before that it may be the thumb
// waiting for the stick. The zoom lesson has no stick.
bool ZTL_CameraPinchZoom::IsForZoom(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    const bool hasStick = !_joystick || _joystick->IsActiveAndEnabled();
    if (Quest_Zoom::IsActive() || (hasStick && !IsSceneChanging()))
      _fingers.insert(touch.finger);
    else
      _fingers.erase(touch.finger);
  }
  return _fingers.contains(touch.finger);
}

void ZTL_CameraPinchZoom::OnUpdate() {
  std::span<const Touch> touches = Input::Touches();
  const auto zooming =
      std::ranges::count_if(touches, [this](const Touch& touch) { return IsForZoom(touch); });
  if (_joystick && _joystick->IsDragged())
    _stickFinger = _joystick->Pointer();
  else if (std::ranges::none_of(touches, [this](const Touch& touch) { return IsFromStick(touch); }))
    _stickFinger.reset();
  const bool isWheel = Input::Wheel() != 0;  // with a popup open it scrolls a list
  if (isWheel ? Parlex::PopupManager::Count() > 0 : zooming != std::ssize(touches)) return;
  // In the zoom lesson one finger is enough, as if another mirrored it: a mouse without a wheel has
  // no other way out.
  const bool isMirrored = touches.size() == 1 && Quest_Zoom::IsActive();
  if (touches.size() != 2 && !isMirrored) return;
  if (_stickFinger || Quest_Focus_Pointer::IsFocusing()) return;
  const Touch& first = touches[0];
  const Touch second = isMirrored ? Touch{.position = Vec2(Window::Size()) - first.position,
                                          .movement = -first.movement}
                                  : touches[1];
  float before = glm::distance(first.position - first.movement, second.position - second.movement);
  SetZoom(_currentZoom - (glm::distance(first.position, second.position) - before) * _zoomSpeed);
}

void ZTL_CameraPinchZoom::SetZoom(float zoom) {
  _currentZoom = std::clamp(zoom, 1.0f, _maxZoom);
  if (_camera) _camera->SetUserZoom(_currentZoom);
}

}  // namespace Game
