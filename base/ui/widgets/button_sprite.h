#pragma once

#include <functional>
#include <map>

#include "engine/core/event.h"
#include "engine/physics/collider_pointer.h"
#include "engine/render/sprite.h"

class Camera;

namespace Parlex {

// Turns a world object with a collider into a button. The mouse triggers it by pressing, a finger
// by letting go over the same button.
class UtilsButtonSprite : public Component, public IColliderPointer {
 public:
  class UIBlockHelper;
  class TouchRouter;

  Event<> ClickFunc, MouseDownOnceFunc, MouseUpOnceFunc;
  Event<> MouseOverOnceFunc, MouseOutOnceFunc, MouseOverOnceTooltipFunc, MouseOutOnceTooltipFunc;
  Event<> MouseRightDownOnceFunc, MouseRightDownFunc, MouseRightUpFunc;
  // Carry the start and the current point of a drag, in the world: at its end, and in each frame of
  // it.
  Event<const Vec3&, const Vec3&> MouseRightDragFunc, MouseRightDragUpdateFunc;

  enum class HoverBehaviour { Custom, Change_Color, Change_Image, Change_SetActive };

  // The camera that looks at the buttons; the main one unless set.
  static void SetGetWorldCamera(std::function<Ref<Camera>()> getWorldCamera);
  static Ref<Camera> WorldCam();
  static Vec3 GetWorldPos();  // of the mouse

  void PressDown();  // the visible press only
  void PressUp();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override;
  void OnUpdate() override;
  void OnMouseEnter() override;
  void OnMouseExit() override;
  void OnMouseDown() override;
  void OnMouseUp() override;
  void OnMouseOver() override;

 private:
  void ShowHover(bool isOver);
  void StartPress(const Vec3& toScale, const Vec3& toPosition, float duration);
  void AnimatePress();

  HoverBehaviour hoverBehaviourType = HoverBehaviour::Custom;
  Ref<SpriteRenderer> hoverBehaviour_Image;
  Color hoverBehaviour_Color_Enter = Color::White, hoverBehaviour_Color_Exit = Color::White;
  Shared<Sprite> hoverBehaviour_Sprite_Enter, hoverBehaviour_Sprite_Exit;
  bool hoverBehaviour_Move = false;
  Vec2 hoverBehaviour_Move_Amount{0, 0};
  bool triggerMouseOutFuncOnClick = false;
  bool clickThroughUI = false;  // also when the interface covers it
  bool pressVisual = true;
  Ref<Transform> pressRoot;  // none: its own
  float pressScale = 0.95f;
  float pressOffsetY = -0.02f;
  float pressDuration = 0.06f, releaseDuration = 0.08f;

  Vec3 _posExit{0, 0, 0}, _posEnter{0, 0, 0};
  bool _draggingMouseRight = false;
  Vec3 _mouseRightDragStart{0, 0, 0};

  Ref<Transform> _pressT;
  Vec3 _baseScale{1, 1, 1}, _basePos{0, 0, 0};
  Vec3 _fromScale{1, 1, 1}, _toScale{1, 1, 1}, _fromPos{0, 0, 0}, _toPos{0, 0, 0};
  float _t = 0, _dur = 0;
  bool _playing = false;
};
ENUM_NAMES_IN_CLASS(UtilsButtonSprite::HoverBehaviour, Custom, Change_Color, Change_Image,
                    Change_SetActive)

// Knows whether the mouse is on the interface. It looks once a frame, when it is asked first, so
// that a popup that has just appeared counts.
class UtilsButtonSprite::UIBlockHelper : public Component {
 public:
  static Ref<UIBlockHelper> Ensure();
  static Ref<UIBlockHelper> Instance();

  bool IsPointerOverUI_MouseThisFrame();
  bool IsBlockedMouse();  // also while a press that began on the interface is held
  void ReleaseMouseIfUp();

  void OnLateUpdate() override;

 private:
  void Look();

  int64_t _frame = -1;
  bool _overUI = false;
  bool _captured = false;
};

// Brings fingers to the buttons, once a frame for all of them.
class UtilsButtonSprite::TouchRouter {
 public:
  static TouchRouter& Ensure(const std::function<Ref<Camera>()>& getCam);

  Ref<Camera> Cam() const;
  Ref<UtilsButtonSprite> Raycast(const Vec2& screenPosition) const;
  void Tick();

 private:
  int64_t _frame = -1;
  std::map<int, Ref<UtilsButtonSprite>> _down;  // by finger
  std::function<Ref<Camera>()> _getCam;
};

}  // namespace Parlex
