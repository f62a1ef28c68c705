#pragma once

#include "engine/tween/tween_handle.h"
#include "engine/ui/button.h"

namespace Parlex {

// Shrinks something while it is pressed and lets it grow back: one tween, played both ways.
class PressScale {
 public:
  Vec2 scale{1, 0.9f};  // released, pressed
  float speed = 1;      // scale units a second

  void Press(Transform& target);
  void Release(Transform& target);
  void Slide(Transform& target, bool isOn);  // the finger slides on or off while it presses
  void ScaleUp(Transform& target) { Built(target).PlayForward(); }      // to the pressed scale
  void ScaleDown(Transform& target) { Built(target).PlayBackwards(); }  // to the released one
  void End();  // released at once; the next press begins anew
  void Kill() { _tween.Kill(); }

 private:
  const Tween& Built(Transform& target);

  bool _isDown = false;
  Tween _tween;
};

class UIPressTweenA : public Component,
                      public IPointerDown,
                      public IPointerEnter,
                      public IPointerUp,
                      public IPointerExit {
 public:
  void ScaleUp() { _press.ScaleUp(*_target); }
  void ScaleDown() { _press.ScaleDown(*_target); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override { _press.End(); }
  void OnDestroy() override { _press.Kill(); }
  void OnPointerDown(const PointerEvent&) override { _press.Press(*_target); }
  void OnPointerEnter(const PointerEvent&) override { _press.Slide(*_target, true); }
  void OnPointerUp(const PointerEvent&) override { _press.Release(*_target); }
  void OnPointerExit(const PointerEvent&) override { _press.Slide(*_target, false); }

 protected:
  Ref<Transform> _target;  // none: its own
  PressScale _press;
};

// Shrinks a button while it is pressed, if it can be used. Sliding off ends the press.
class UIPressTweenB : public Component,
                      public IPointerDown,
                      public IPointerEnter,
                      public IPointerUp,
                      public IPointerExit {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override { _target->SetLocalScale(_startScale); }
  void OnDisable() override;
  void OnDestroy() override { _tween.Stop(); }
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerEnter(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override { EndPress(); }
  void OnPointerExit(const PointerEvent&) override { EndPress(); }

 private:
  void ScaleTo(float percent);
  void EndPress();

  Ref<Transform> _target;        // none: its own
  float _scaleThreshold = 0.9f;  // pressed, of its own scale
  float _duration = 0.1f;
  Vec3 _startScale{1, 1, 1};
  TweenHandle _tween;
  bool _isDown = false;
  Ref<Button> _button;
};

}  // namespace Parlex
