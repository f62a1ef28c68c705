/*
 * Makes world objects with colliders react to the mouse and to fingers. Mouse callbacks arrive at
 * each button and first ask the shared block helper whether the interface is in the way, while
 * fingers are found by the shared router, which casts rays itself. The helper's late update drives
 * the router, so a helper has to exist for touches to work; creating a button ensures that. Both
 * paths end in the same events and in a small press animation that each button advances in its own
 * update.
 */
#include "base/ui/widgets/button_sprite.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/physics/physics_2d.h"
#include "engine/render/camera.h"
#include "engine/ui/event_system.h"

namespace Parlex {

REGISTER_TYPE(UtilsButtonSprite, "Parlex.Utilities.Extends.UtilsButtonSprite");

namespace {

// Shared by all buttons: one camera getter, the camera it gave for the current frame, one helper
// and one router.
struct Common {
  std::function<Ref<Camera>()> getWorldCamera;
  Ref<Camera> camera;
  int64_t cameraFrame = -1;
  Ref<UtilsButtonSprite::UIBlockHelper> blockHelper;
  std::unique_ptr<UtilsButtonSprite::TouchRouter> router;
};
RunStatic<Common> s_buttons;

}  // namespace

void UtilsButtonSprite::SetGetWorldCamera(std::function<Ref<Camera>()> getWorldCamera) {
  s_buttons->getWorldCamera = std::move(getWorldCamera);
}

Ref<Camera> UtilsButtonSprite::WorldCam() {
  // Asks the getter at most once a frame. The exchange stores the current frame and compares the
  // previous one; the initial -1 makes the first call look.
  if (std::exchange(s_buttons->cameraFrame, Clock::Frame()) != Clock::Frame())
    s_buttons->camera = s_buttons->getWorldCamera ? s_buttons->getWorldCamera() : Camera::Main();
  return s_buttons->camera;
}

Vec3 UtilsButtonSprite::GetWorldPos() {
  Ref<Camera> camera = WorldCam();
  // Without a camera the result is the origin, so callers need no check of their own.
  return camera ? camera->ScreenToWorld({Input::MousePosition(), 0}) : Vec3(0);
}

void UtilsButtonSprite::Describe(Fields& fields) {
  fields("hoverBehaviourType", hoverBehaviourType);
  fields("hoverBehaviour_Image", hoverBehaviour_Image);
  fields("hoverBehaviour_Color_Enter", hoverBehaviour_Color_Enter);
  fields("hoverBehaviour_Color_Exit", hoverBehaviour_Color_Exit);
  fields("hoverBehaviour_Sprite_Enter", hoverBehaviour_Sprite_Enter);
  fields("hoverBehaviour_Sprite_Exit", hoverBehaviour_Sprite_Exit);
  fields("hoverBehaviour_Move", hoverBehaviour_Move);
  fields("hoverBehaviour_Move_Amount", hoverBehaviour_Move_Amount);
  fields("triggerMouseOutFuncOnClick", triggerMouseOutFuncOnClick);
  fields("clickThroughUI", clickThroughUI);
  fields("pressVisual", pressVisual);
  fields("pressRoot", pressRoot);
  fields("pressScale", pressScale);
  fields("pressOffsetY", pressOffsetY);
  fields("pressDuration", pressDuration);
  fields("releaseDuration", releaseDuration);
}

void UtilsButtonSprite::OnCreate() {
  // Fills in the default only when no getter is set, so one that was set before the first button
  // appeared is kept.
  if (!s_buttons->getWorldCamera) SetGetWorldCamera(&Camera::Main);
  // The resting poses are read once, here. Hovering and pressing set positions computed from them
  // and never add to the current one, so repeated use does not drift.
  _posExit = GetTransform().LocalPosition();
  _posEnter = _posExit + Vec3(hoverBehaviour_Move_Amount, 0);
  _pressT = pressRoot ? pressRoot : Ref<Transform>(&GetTransform());
  _baseScale = _pressT->LocalScale();
  _basePos = _pressT->LocalPosition();
  UIBlockHelper::Ensure();
}

// A disabled button gets no more updates to finish its animation, so it jumps to its resting pose.
// There may be no target yet, or it may be gone.
void UtilsButtonSprite::OnDisable() {
  if (!_pressT) return;
  _pressT->SetLocalScale(_baseScale);
  _pressT->SetLocalPosition(_basePos);
  _playing = false;
}

// ---- The mouse

void UtilsButtonSprite::ShowHover(bool isOver) {
  if (hoverBehaviour_Move) GetTransform().SetLocalPosition(isOver ? _posEnter : _posExit);
  if (!hoverBehaviour_Image) return;
  if (hoverBehaviourType == HoverBehaviour::Change_Color)
    hoverBehaviour_Image->SetColor(isOver ? hoverBehaviour_Color_Enter : hoverBehaviour_Color_Exit);
  if (hoverBehaviourType == HoverBehaviour::Change_Image)
    hoverBehaviour_Image->SetSprite(isOver ? hoverBehaviour_Sprite_Enter
                                           : hoverBehaviour_Sprite_Exit);
  if (hoverBehaviourType == HoverBehaviour::Change_SetActive)
    hoverBehaviour_Image->Owner().SetActive(isOver);
}

void UtilsButtonSprite::OnMouseEnter() {
  // Asks only about the present pointer position, not about a captured press, so hovering still
  // shows while a press that began on the interface is held over the button.
  if (!clickThroughUI && UIBlockHelper::Ensure()->IsPointerOverUI_MouseThisFrame()) return;
  ShowHover(true);
  MouseOverOnceFunc.Raise();
  MouseOverOnceTooltipFunc.Raise();
}

void UtilsButtonSprite::OnMouseExit() {
  // Not held back by the interface, so that a hover that was shown also ends when the pointer
  // leaves onto a popup.
  ShowHover(false);
  MouseOutOnceFunc.Raise();
  MouseOutOnceTooltipFunc.Raise();
}

void UtilsButtonSprite::OnMouseDown() {
  if (!clickThroughUI && UIBlockHelper::Ensure()->IsBlockedMouse()) return;
  // The click is raised on the press and comes before the down event; listeners to both see them
  // in that order.
  ClickFunc.Raise();
  MouseDownOnceFunc.Raise();
  PressDown();
  // Runs the whole exit path although the pointer is still over the button: the hover look ends
  // and both out events are raised.
  if (triggerMouseOutFuncOnClick) OnMouseExit();
}

void UtilsButtonSprite::OnMouseUp() {
  MouseUpOnceFunc.Raise();
  PressUp();
  UIBlockHelper::Ensure()->ReleaseMouseIfUp();
}

void UtilsButtonSprite::OnMouseOver() {
  if (!clickThroughUI && UIBlockHelper::Ensure()->IsBlockedMouse()) return;
  // A right drag can start only over the button, but OnUpdate carries it on wherever the pointer
  // goes.
  if (Input::WentDown(MouseButton::Right)) {
    _draggingMouseRight = true;
    _mouseRightDragStart = GetWorldPos();
    MouseRightDownOnceFunc.Raise();
  }
  if (Input::IsHeld(MouseButton::Right)) MouseRightDownFunc.Raise();
}

void UtilsButtonSprite::OnUpdate() {
  // In the frame of the release, listeners get one last update and then the end of the drag, with
  // the same start point.
  if (_draggingMouseRight) MouseRightDragUpdateFunc.Raise(_mouseRightDragStart, GetWorldPos());
  const bool wentUp = Input::WentUp(MouseButton::Right);
  // The release is missed by a hidden button, and after a press in the same frame.
  if (_draggingMouseRight && (wentUp || !Input::IsHeld(MouseButton::Right))) {
    _draggingMouseRight = false;
    MouseRightDragFunc.Raise(_mouseRightDragStart, GetWorldPos());
  }
  // Does not depend on where the pointer is: each enabled button raises this when the right button
  // goes up.
  if (wentUp) MouseRightUpFunc.Raise();
  if (_playing) AnimatePress();
}

// ---- The visible press

void UtilsButtonSprite::PressDown() {
  // Aims relative to the resting pose, not the current one. With a scale of 1 and the default
  // 0.95, a second press during the first still ends at 0.95, not at 0.9025.
  StartPress(_baseScale * pressScale, _basePos + Vec3(0, pressOffsetY, 0), pressDuration);
}

void UtilsButtonSprite::PressUp() { StartPress(_baseScale, _basePos, releaseDuration); }

void UtilsButtonSprite::StartPress(const Vec3& toScale, const Vec3& toPosition, float duration) {
  if (!pressVisual || !_pressT) return;
  // Starts from wherever the target is now, so a release in the middle of a press turns back
  // without a jump.
  _fromScale = _pressT->LocalScale();
  _fromPos = _pressT->LocalPosition();
  _toScale = toScale;
  _toPos = toPosition;
  _t = 0;
  _dur = duration;
  _playing = true;
}

void UtilsButtonSprite::AnimatePress() {
  // A duration of zero or less finishes in one step, which also avoids the division. Unscaled time
  // keeps the press moving while game time is slowed or stopped.
  _t = _dur > 0 ? std::min(1.0f, _t + Clock::UnscaledDelta() / _dur) : 1;
  if (_t >= 1) _playing = false;
  if (!_pressT) return;
  // Fast at first, then slowing down: halfway through the time, 1 - 0.5 * 0.5 gives 0.75 of the
  // way.
  float share = 1 - (1 - _t) * (1 - _t);
  _pressT->SetLocalScale(LerpUnclamped(_fromScale, _toScale, share));
  _pressT->SetLocalPosition(LerpUnclamped(_fromPos, _toPos, share));
}

// ---- Is the interface in the way?

Ref<UtilsButtonSprite::UIBlockHelper> UtilsButtonSprite::UIBlockHelper::Instance() {
  return s_buttons->blockHelper;
}

Ref<UtilsButtonSprite::UIBlockHelper> UtilsButtonSprite::UIBlockHelper::Ensure() {
  // One object serves all scenes; it is made again if the reference has become empty.
  if (!s_buttons->blockHelper) {
    Ref<SceneObject> object = SceneObject::Create("[UIBlockHelper]");
    object->SurviveSceneChanges();
    s_buttons->blockHelper = object->Add<UIBlockHelper>();
  }
  return s_buttons->blockHelper;
}

void UtilsButtonSprite::UIBlockHelper::OnLateUpdate() {
  Look();
  TouchRouter::Ensure(s_buttons->getWorldCamera).Tick();  // also while no button is shown
}

bool UtilsButtonSprite::UIBlockHelper::IsPointerOverUI_MouseThisFrame() {
  Look();
  return _overUI;
}

bool UtilsButtonSprite::UIBlockHelper::IsBlockedMouse() {
  Look();
  return _captured || _overUI;
}

void UtilsButtonSprite::UIBlockHelper::ReleaseMouseIfUp() {
  if (Input::WentUp(MouseButton::Left)) _captured = false;
}

void UtilsButtonSprite::UIBlockHelper::Look() {
  // The first caller in a frame does the work, and the others reuse its answer. Mouse callbacks
  // and the late update can therefore ask in any order.
  if (std::exchange(_frame, Clock::Frame()) == Clock::Frame()) return;
  _overUI = EventSystem::Current() && !EventSystem::HitsAt(Input::MousePosition()).empty();
  // A press that begins on the interface stays captured after the pointer slides off it. The
  // release is checked second, so a press and release within one frame leave nothing captured.
  if (Input::WentDown(MouseButton::Left) && _overUI) _captured = true;
  if (Input::WentUp(MouseButton::Left)) _captured = false;
}

// ---- Fingers

UtilsButtonSprite::TouchRouter& UtilsButtonSprite::TouchRouter::Ensure(
    const std::function<Ref<Camera>()>& getCam) {
  if (!s_buttons->router) {
    s_buttons->router = std::make_unique<TouchRouter>();
    s_buttons->router->_getCam = getCam;
  }
  return *s_buttons->router;
}

Ref<Camera> UtilsButtonSprite::TouchRouter::Cam() const {
  return _getCam ? _getCam() : Camera::Main();
}

Ref<UtilsButtonSprite> UtilsButtonSprite::TouchRouter::Raycast(const Vec2& screenPosition) const {
  Ref<Camera> camera = Cam();
  if (!camera) return {};
  Ray ray = camera->ScreenToRay(screenPosition);
  // 2D colliders are asked first and a hit there decides, even if no button is among its parents;
  // the 3D ray is cast only when nothing flat was hit.
  if (Ref<Collider2D> flat = Physics2D::RayIntersection(ray.origin, ray.direction))
    return flat->GetInParents<UtilsButtonSprite>();
  auto hit = Physics::Raycast(ray.origin, ray.direction, Physics::kEndless, LayerMask::Everything(),
                              Triggers::Include);
  return hit ? hit->collider->GetInParents<UtilsButtonSprite>() : nullptr;
}

void UtilsButtonSprite::TouchRouter::Tick() {
  if (std::exchange(_frame, Clock::Frame()) == Clock::Frame()) return;
  // Works on a copy, so the loop stays valid whatever the handlers below do to the input's own
  // list.
  std::vector<Touch> touches(Input::Touches().begin(), Input::Touches().end());
  for (const Touch& touch : touches) {
    if (touch.isMouse) continue;  // handled above
    if (touch.phase == TouchPhase::Began) {
      // A finger that lands on the interface is not recorded, so lifting it later finds no button,
      // wherever it has moved.
      if (EventSystem::Current() && EventSystem::IsPointerOver(touch.finger)) continue;
      Ref<UtilsButtonSprite> button = Raycast(touch.position);
      if (!button) continue;
      _down[touch.finger] = button;
      button->PressDown();
      button->MouseDownOnceFunc.Raise();
    } else if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
      auto pressed = _down.find(touch.finger);
      if (pressed == _down.end()) continue;
      Ref<UtilsButtonSprite> button = pressed->second;
      // Forgotten before any event is raised, so the entry is gone even if a handler throws; the
      // copied reference is used from here on.
      _down.erase(pressed);
      if (!button) continue;  // gone before the finger was lifted
      button->PressUp();
      button->MouseUpOnceFunc.Raise();
      // The button is checked again because a handler of the up event may have destroyed it. The
      // new ray makes sliding off before lifting a way to avoid the click.
      if (button && Raycast(touch.position) == button) button->ClickFunc.Raise();
    }
  }
}

}  // namespace Parlex
