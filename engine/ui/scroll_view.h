#pragma once

#include <optional>

#include "engine/core/authored_event.h"
#include "engine/ui/pointer_event.h"

// Moves its content behind a window: by finger, wheel or velocity. Runs on unscaled time.
class ScrollView : public Component,
                   public IPointerDown,
                   public IPointerDrag,
                   public IPointerScroll {
 public:
  AuthoredEvent<Vec2> moved;  // with the normalised position

  Ref<RectTransform> Content() const { return _content; }
  void SetContent(const Ref<RectTransform>& content) { _content = content; }
  Ref<RectTransform> Viewport() const;  // its own rectangle when none is set

  bool IsHorizontal() const { return _horizontal; }
  void SetHorizontal(bool on) { _horizontal = on; }
  bool IsVertical() const { return _vertical; }
  void SetVertical(bool on) { _vertical = on; }
  bool HasInertia() const { return _inertia; }
  void SetInertia(bool on) { _inertia = on; }
  void SetBounded(bool on) { _bounded = on; }  // else the content may leave the window

  const Vec2& Velocity() const { return _velocity; }  // of the content, units a second
  void SetVelocity(const Vec2& velocity) { _velocity = velocity; }
  void StopMovement() { _velocity = Vec2(0); }
  bool IsDragged() const { return _isDragged; }

  // 0 at the left and the bottom, 1 at the right and the top.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(const Vec2& position);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  void SetHorizontalPosition(float position);
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetVerticalPosition(float position);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event, const Vec2& amount) override;

 protected:
  void MoveContent(const Vec2& position);

 private:
  std::optional<Vec2> PointIn(const Vec2& screenPoint) const;
  Rect ContentBounds() const;  // in the viewport
  Vec2 Overshoot(const Vec2& shift) const;
  // Moves the content along the axes that are 1, not 0.
  void Place(const Vec2& position, const Vec2& axes);
  void MeasureSpeed(float seconds);  // of the drag, since the last measurement

  Ref<RectTransform> _content, _viewport;
  bool _horizontal = true, _vertical = true, _inertia = true, _bounded = true;
  float _deceleration = 0.135f;  // what is left of the velocity after a second
  float _wheelStep = 60;
  Vec2 _velocity{0, 0};
  bool _isDragged = false;
  Vec2 _dragStart{0, 0}, _contentStart{0, 0}, _lastPosition{0, 0};
};
