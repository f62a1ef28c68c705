#pragma once

#include "engine/ui/pointer_event.h"

// An on-screen stick under the thumb. Fingers may take it anywhere on its graphic, the mouse only
// on its base, which is round.
class Joystick : public Component,
                 public IPointerFilter,
                 public IPointerDown,
                 public IPointerUp,
                 public IPointerDrag {
 public:
  float Horizontal() const { return _direction.x; }  // -1 to 1, in proportion to the push
  float Vertical() const { return _direction.y; }
  const Vec2& Direction() const { return _direction; }
  bool IsDragged() const { return _isDragged; }
  int Pointer() const { return _pointer; }  // the one that went down on it last
  // Back to the middle. A finger that stays on it pushes anew from the next frame on.
  void ResetStick();
  void LetGo();  // a finger that stays on it has to come down again

  void SetParts(const Ref<RectTransform>& base, const Ref<RectTransform>& handle);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override { Push(); }
  void OnDisable() override { LetGo(); }
  bool Takes(const PointerEvent& event) const override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool DragsAtOnce() const override { return true; }

 private:
  void Push();
  float Radius() const;
  std::optional<Vec2> PushAt(const Vec2& screenPoint) const;  // 1 long on the edge of the base

  Ref<RectTransform> _base, _handle;
  float _deadZone = 0;         // share of the way that counts as no push
  bool _comesToFinger = true;  // the base moves under the finger that goes down
  Vec2 _direction{0, 0};
  bool _isDragged = false;
  int _pointer = 0;
  Vec2 _finger{0, 0};  // where on the screen
  Vec2 _basePosition{0, 0};
};
