#pragma once

#include <vector>

#include "engine/core/enum_names.h"
#include "engine/text/text.h"

enum class LayoutDirection { Row, Column, Grid };
ENUM_NAMES(LayoutDirection, Row, Column, Grid)

// Lays out the active children of its rectangle. It computes once before drawing, and only when
// something has changed; Canvas::LayOutAll or LayOutNow do it at once.
class LayoutGroup : public Component {
 public:
  void SetDirection(LayoutDirection direction);
  void SetSpacing(const Vec2& spacing);
  void SetPadding(const Vec4& padding);  // left, right, top, bottom

  // Divides the space that is left among the children.
  void SetStretchesChildren(bool width, bool height);
  // Takes its own size from its content.
  void SetFitsContent(bool width, bool height);

  Vec2 PreferredSize();
  void LayOutNow();
  void MarkChanged();

  static Vec2 PreferredSizeOf(RectTransform& rect);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override;

 private:
  friend class LayoutPass;
  // A child as the last arrangement left it.
  struct Child {
    Ref<RectTransform> rect;
    Vec2 size;
    bool isIn;
  };
  void Arrange();
  void ArrangeLine(std::vector<RectTransform*>& children, const Vec2& inner);
  void ArrangeGrid(std::vector<RectTransform*>& children, const Vec2& inner);
  void Place(RectTransform& child, const Vec2& fromTopLeft, const Vec2& size);
  int ColumnsFor(float innerWidth, size_t count) const;
  std::vector<RectTransform*> ActiveChildren() const;
  Vec2 SizeOf(RectTransform& child) const;
  bool HasOtherChildren() const;

  LayoutDirection _direction = LayoutDirection::Column;
  Vec2 _spacing{0, 0};
  Vec4 _padding{0, 0, 0, 0};
  TextAlignment _alignment = TextAlignment::TopLeft;  // of the children as a whole
  Vec2 _cellSize{100, 100};
  int _columns = 0;                                // of a grid; 0: as many as fit
  bool _sizesWidth = false, _sizesHeight = false;  // gives children the size they prefer
  bool _stretchesWidth = false, _stretchesHeight = false;
  bool _fitsWidth = false, _fitsHeight = false;
  bool _changed = true;
  bool _isArranging = false;
  std::vector<Child> _children;
  uint32_t _childrenVersion = 0;
};

// What an element wants from the group it is in.
class LayoutElement : public Component {
 public:
  const Vec2& PreferredSize() const { return _preferredSize; }  // below 0: as its content says
  void SetPreferredSize(const Vec2& size);
  bool IgnoresLayout() const { return _ignoresLayout; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _isOn = false;
  Vec2 _preferredSize{-1, -1};
  bool _ignoresLayout = false;
};

enum class AspectMode { FitInside, CoverParent };
ENUM_NAMES(AspectMode, FitInside, CoverParent)

// Keeps a shape while it covers its parent, or stays inside it.
class AspectFitter : public Component {
 public:
  AspectMode Mode() const { return _mode; }
  void SetMode(AspectMode mode);
  void SetRatio(float ratio);  // width by height

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override { _isOn = false; }
  void OnRectChanged() override { Apply(); }

 private:
  void Apply();

  AspectMode _mode = AspectMode::CoverParent;
  float _ratio = 1;
  bool _isOn = false;
  bool _isApplying = false;
};
