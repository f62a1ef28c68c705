#pragma once

#include <array>

#include "engine/scene/transform.h"

// A rectangle placed by anchors in its parent's rectangle. On overlay canvases one unit is a
// pixel of the canvas, y up.
class RectTransform : public Transform {
 public:
  // Shares of the parent's size; where both are equal the size is fixed.
  const Vec2& AnchorMin() const { return _anchorMin; }
  const Vec2& AnchorMax() const { return _anchorMax; }
  void SetAnchorMax(const Vec2& anchor) { SetAnchors(_anchorMin, anchor); }
  void SetAnchors(const Vec2& min, const Vec2& max);
  const Vec2& Pivot() const { return _pivot; }
  void SetPivot(const Vec2& pivot);

  // The pivot's position, measured from the point that the anchors give.
  const Vec2& AnchoredPosition() const { return _anchoredPosition; }
  void SetAnchoredPosition(const Vec2& position);
  Vec3 AnchoredPosition3D() const { return {_anchoredPosition, _depth}; }
  void SetAnchoredPosition3D(const Vec3& position);

  // The size minus the distance between the anchors.
  const Vec2& SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(const Vec2& delta);
  Vec2 OffsetMin() const;  // lower left corner from the lower left anchor
  void SetOffsetMin(const Vec2& offset);
  Vec2 OffsetMax() const;  // upper right corner from the upper right anchor
  void SetOffsetMax(const Vec2& offset);

  const Vec2& Size() const { return _size; }
  // Gives the rectangle this size and leaves the anchors as they are.
  void SetSize(const Vec2& size);
  void SetWidth(float width) { SetSize({width, _size.y}); }
  void SetHeight(float height) { SetSize({_size.x, height}); }
  ::Rect LocalRect() const;  // around the pivot
  // Bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> WorldCorners() const;

  Vec3 LocalPosition() const override;
  void SetLocalPosition(const Vec3& position) override;

  void Describe(Fields& fields) override;
  void OnAuthored() override;

 protected:
  void OnParentChanged() override { Refresh(); }

 private:
  friend class World;  // copies rectangles with their size

  Vec2 AnchorPoint() const;  // where the anchored position counts from, from the parent's pivot
  Vec2 ParentSize() const;
  void Refresh();  // after any change here or of the parent's size

  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  Vec2 _anchoredPosition{0, 0}, _sizeDelta{100, 100};
  float _depth = 0;
  Vec2 _size{100, 100};
};
