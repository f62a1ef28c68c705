#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(ScrollView, "ScrollView").Callable("StopMovement", &ScrollView::StopMovement);

namespace {

constexpr float kSmoothing = 0.1f;  // seconds over which a drag's speed is smoothed

}  // namespace

void ScrollView::Describe(Fields& fields) {
  fields("content", _content);
  fields("viewport", _viewport);
  fields("horizontal", _horizontal);
  fields("vertical", _vertical);
  fields("inertia", _inertia);
  fields("bounded", _bounded);
  fields("deceleration", _deceleration);
  fields("wheelStep", _wheelStep);
  fields("moved", moved);
}

void ScrollView::OnEnable() {}
void ScrollView::OnDisable() {
  _isDragged = false;
  _velocity = Vec2(0);
}

Ref<RectTransform> ScrollView::Viewport() const { return _viewport ? _viewport : Ref(GetRect()); }

Rect ScrollView::ContentBounds() const {
  Ref<RectTransform> viewport = Viewport();
  Vec2 min(1e9f), max(-1e9f);
  Mat4 toViewport = viewport->InverseWorldMatrix();
  for (const Vec3& corner : _content->WorldCorners()) {
    Vec2 point(toViewport * Vec4(corner, 1));
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  return Rect::FromMinMax(min, max);
}

// How far the content would leave a gap in the window if it moved by this.
Vec2 ScrollView::Overshoot(const Vec2& shift) const {
  Vec2 over(0);
  if (!_bounded || !_content || !Viewport()) return over;
  Rect window = Viewport()->LocalRect(), content = ContentBounds();
  Vec2 min = content.Min() + shift, max = content.Max() + shift;
  // Content smaller than the window stays at the left and at the top.
  if (min.x > window.x)
    over.x = min.x - window.x;
  else if (max.x < window.Max().x)
    over.x = std::max(max.x - window.Max().x, min.x - window.x);
  if (max.y < window.Max().y)
    over.y = max.y - window.Max().y;
  else if (min.y > window.y)
    over.y = std::min(min.y - window.y, max.y - window.Max().y);
  return over;
}

void ScrollView::MoveContent(const Vec2& position) {
  if (!_content) return;
  Vec2 before = _content->AnchoredPosition(), next = position;
  if (!_horizontal) next.x = before.x;
  if (!_vertical) next.y = before.y;
  next -= Overshoot(next - before) * Vec2(_horizontal, _vertical);
  if (glm::length(next - before) < 1e-4f) return;
  _content->SetAnchoredPosition(next);
  moved.Raise(NormalizedPosition());
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!_content || !Viewport()) return Vec2(0);
  Rect window = Viewport()->LocalRect(), content = ContentBounds();
  Vec2 free = content.Size() - window.Size(), past = window.Min() - content.Min();
  // Without anything to scroll, the content is at its start.
  return {free.x > 0.01f ? Clamp01(past.x / free.x) : 0.0f,
          free.y > 0.01f ? Clamp01(past.y / free.y) : 1.0f};
}

void ScrollView::Place(const Vec2& position, const Vec2& axes) {
  if (!_content || !Viewport()) return;
  Canvas::LayOutAll();
  Rect window = Viewport()->LocalRect(), content = ContentBounds();
  Vec2 free = glm::max(content.Size() - window.Size(), Vec2(0));
  Vec2 wanted = window.Min() - free * position, shift = wanted - content.Min();
  if (free.x <= 0) shift.x = 0;
  if (free.y <= 0) shift.y = window.Max().y - content.Max().y;
  shift *= axes;
  _velocity = Vec2(0);
  Vec2 before = _content->AnchoredPosition();
  _content->SetAnchoredPosition(before + shift);
  if (shift != Vec2(0)) moved.Raise(NormalizedPosition());
}

void ScrollView::SetNormalizedPosition(const Vec2& position) { Place(position, {1, 1}); }
void ScrollView::SetHorizontalPosition(float position) { Place({position, 0}, {1, 0}); }
void ScrollView::SetVerticalPosition(float position) { Place({0, position}, {0, 1}); }

// Follows the speed of the drag, smoothed by time, so that it is the same at any frame rate.
void ScrollView::MeasureSpeed(float seconds) {
  if (seconds <= 0) return;
  Vec2 speed = (_content->AnchoredPosition() - _lastPosition) / seconds;
  _velocity = Lerp(speed, _velocity, std::exp(-seconds / kSmoothing));
  _lastPosition = _content->AnchoredPosition();
}

void ScrollView::OnLateUpdate() {
  float delta = Clock::UnscaledDelta();
  if (!_content || delta <= 0) return;
  if (_isDragged) return MeasureSpeed(delta);
  if (_velocity == Vec2(0)) return;
  if (!_inertia) {
    _velocity = Vec2(0);
    return;
  }
  Vec2 before = _content->AnchoredPosition();
  Vec2 shift = _velocity * delta;
  Vec2 over = Overshoot(shift);
  MoveContent(before + shift);
  if (std::abs(over.x) > 0.01f) _velocity.x = 0;
  if (std::abs(over.y) > 0.01f) _velocity.y = 0;
  _velocity *= std::pow(_deceleration, delta);
  if (glm::length(_velocity) < 1) _velocity = Vec2(0);
}

void ScrollView::OnPointerDown(const PointerEvent&) { _velocity = Vec2(0); }

std::optional<Vec2> ScrollView::PointIn(const Vec2& screenPoint) const {
  Ref<RectTransform> viewport = Viewport();
  return viewport ? PointerToLocalPoint(*viewport, screenPoint) : std::nullopt;
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  // The movement that began the drag counts too.
  std::optional<Vec2> point = PointIn(event.position - event.delta);
  if (!_content || !point || (!_horizontal && !_vertical)) return;
  _isDragged = true;
  _velocity = Vec2(0);
  _dragStart = *point;
  _contentStart = _lastPosition = _content->AnchoredPosition();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  std::optional<Vec2> point = PointIn(event.position);
  if (_isDragged && _content && point) MoveContent(_contentStart + *point - _dragStart);
}

void ScrollView::OnEndDrag(const PointerEvent&) {
  if (_isDragged && _content) {
    // The last movement counts too, or a quick flick at a low frame rate would have no speed. If it
    // is short, the finger has not slowed down, but left before the frame was over.
    const float way = glm::distance(_content->AnchoredPosition(), _lastPosition);
    const float speed = std::max(glm::length(_velocity), 1.0f);
    MeasureSpeed(std::min(Clock::UnscaledDelta(), way / speed));
  }
  _isDragged = false;
}

void ScrollView::OnScroll(const PointerEvent&, const Vec2& amount) {
  if (!_content) return;
  // The wheel also moves lists that scroll sideways.
  Vec2 shift = _vertical ? Vec2(0, -amount.y) : Vec2(amount.y, 0);
  _velocity = Vec2(0);
  MoveContent(_content->AnchoredPosition() + shift * _wheelStep);
}
