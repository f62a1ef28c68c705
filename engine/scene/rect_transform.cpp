/*
 * Keeps a rectangle's size and place in step with its parent. Refresh works out the size from the
 * parent's size, the anchors and the size delta, stores it in _size, and hands a change down to
 * child rectangles before it tells the components. The position is not stored but worked out on
 * request, so setters that only shift the rectangle just call MarkMoved.
 */
#include "engine/scene/rect_transform.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/world.h"

void RectTransform::Describe(Fields& fields) {
  fields("anchorMin", _anchorMin);
  fields("anchorMax", _anchorMax);
  fields("pivot", _pivot);
  fields("anchoredPosition", _anchoredPosition);
  fields("sizeDelta", _sizeDelta);
  fields("depth", _depth);
}

void RectTransform::OnAuthored() { Refresh(); }

Vec2 RectTransform::ParentSize() const {
  auto* parent = Parent() ? dynamic_cast<RectTransform*>(Parent()) : nullptr;
  return parent ? parent->Size() : Vec2(0);
}

Vec2 RectTransform::AnchorPoint() const {
  auto* parent = Parent() ? dynamic_cast<RectTransform*>(Parent()) : nullptr;
  if (!parent) return Vec2(0);
  // Both anchors at (1, 1) in an 800 by 600 parent with a centred pivot give (0.5, 0.5) * (800,
  // 600) = (400, 300), the parent's upper right corner.
  Vec2 anchor = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
  return (anchor - parent->_pivot) * parent->_size;
}

void RectTransform::Refresh() {
  Vec2 size = ParentSize() * (_anchorMax - _anchorMin) + _sizeDelta;
  MarkMoved();
  // The move is marked before this exit because new anchors or a new pivot can shift the rectangle
  // at an unchanged size.
  if (size == _size) return;
  _size = size;
  for (int i = 0; i < ChildCount(); ++i)
    if (auto* child = dynamic_cast<RectTransform*>(&Child(i))) child->Refresh();
  const auto& components = Owner().Components();
  // Component 0 is the transform itself. Activity is tested before each call, as a hook may switch
  // the object off.
  for (size_t i = 1; i < components.size(); ++i) {
    Component& component = *components[i];
    if (Owner().ActiveInHierarchy())
      Guarded(&component, [&component] { component.OnRectChanged(); });
  }
}

void RectTransform::SetAnchors(const Vec2& min, const Vec2& max) {
  _anchorMin = min;
  _anchorMax = max;
  Refresh();
}

void RectTransform::SetPivot(const Vec2& pivot) {
  _pivot = pivot;
  Refresh();
}

void RectTransform::SetAnchoredPosition(const Vec2& position) {
  if (_anchoredPosition == position) return;
  _anchoredPosition = position;
  MarkMoved();
}

void RectTransform::SetAnchoredPosition3D(const Vec3& position) {
  _depth = position.z;
  _anchoredPosition = Vec2(position);
  MarkMoved();
}

void RectTransform::SetSizeDelta(const Vec2& delta) {
  if (_sizeDelta == delta) return;
  _sizeDelta = delta;
  Refresh();
}

Vec2 RectTransform::OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
Vec2 RectTransform::OffsetMax() const {
  return _anchoredPosition + _sizeDelta * (Vec2(1) - _pivot);
}

void RectTransform::SetOffsetMin(const Vec2& offset) {
  Vec2 change = offset - OffsetMin();
  // Keeps the upper right corner still. With position 0, delta 100 and pivot 0.5, a minimum of -30
  // gives change 20, position 10 and delta 80, so the maximum stays 10 + 40 = 50.
  _anchoredPosition += change * (Vec2(1) - _pivot);
  _sizeDelta -= change;
  Refresh();
}

void RectTransform::SetOffsetMax(const Vec2& offset) {
  Vec2 change = offset - OffsetMax();
  _anchoredPosition += change * _pivot;
  _sizeDelta += change;
  Refresh();
}

void RectTransform::SetSize(const Vec2& size) {
  // Solves the sum in Refresh for the delta: width 600 in an 800 wide parent with anchors 0 and 1
  // needs -200.
  SetSizeDelta(size - ParentSize() * (_anchorMax - _anchorMin));
}

::Rect RectTransform::LocalRect() const {
  return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
  ::Rect rect = LocalRect();
  float right = rect.x + rect.width, top = rect.y + rect.height;
  return {PointToWorld({rect.x, rect.y, 0}), PointToWorld({rect.x, top, 0}),
          PointToWorld({right, top, 0}), PointToWorld({right, rect.y, 0})};
}

Vec3 RectTransform::LocalPosition() const { return {AnchorPoint() + _anchoredPosition, _depth}; }

void RectTransform::SetLocalPosition(const Vec3& position) {
  SetAnchoredPosition3D(position - Vec3(AnchorPoint(), 0));
}
