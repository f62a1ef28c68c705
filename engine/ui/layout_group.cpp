/*
 * Places the children of layout groups in rows, columns or grids, and fits single rectangles to
 * their parent by aspect ratio. Enabled groups join a shared list; setters, layout elements and
 * rectangle changes merely mark a group, and LayoutPass::Run arranges the marked ones later.
 * Arrange first sizes the group from its content if asked to, then places the children and records
 * how it left them. HasOtherChildren compares against that record to find changes that nobody
 * reported. AspectFitter stays outside the pass and applies itself at once.
 */
#include "engine/ui/layout_group.h"

#include <algorithm>

#include "engine/core/fields.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_pass.h"

REGISTER_TYPE(LayoutGroup, "LayoutGroup");
REGISTER_TYPE(LayoutElement, "LayoutElement");
REGISTER_TYPE(AspectFitter, "AspectFitter");

namespace {

constexpr int kMostRounds = 4;  // a text's height follows its width, its group's height the text's
RunStatic<std::vector<LayoutGroup*>> s_groups;

// Counts the transform itself, so a root has depth 1.
int DepthOf(const Transform& transform) {
  int depth = 0;
  for (const Transform* at = &transform; at; at = at->Parent()) ++depth;
  return depth;
}

}  // namespace

// ---- LayoutPass

void LayoutPass::Join(LayoutGroup& group) { s_groups->push_back(&group); }
void LayoutPass::Leave(LayoutGroup& group) { std::erase(*s_groups, &group); }

// Content matters to a group on its own object and to the one on its parent. Groups further out
// needn't be marked here, since Run carries the mark outwards.
void LayoutPass::MarkAround(const Component& content) {
  if (s_groups->empty()) return;
  if (Ref<LayoutGroup> group = content.Owner().Get<LayoutGroup>()) group->_changed = true;
  Transform* parent = content.GetTransform().Parent();
  if (!parent) return;
  if (Ref<LayoutGroup> group = parent->Owner().Get<LayoutGroup>()) group->_changed = true;
}

// Each round marks, sorts and arranges, because arranging one group can change what another needs.
// It ends early once nothing is marked; what is still marked after the last round keeps its flag
// for the next call.
void LayoutPass::Run() {
  for (int round = 0; round < kMostRounds; ++round) {
    std::vector<std::pair<int, Ref<LayoutGroup>>> changed;
    for (LayoutGroup* group : *s_groups) {
      if (!group->_changed && !group->HasOtherChildren()) continue;
      group->_changed = true;
      // Groups around it may give it another size.
      for (Transform* at = group->GetTransform().Parent(); at; at = at->Parent()) {
        Ref<LayoutGroup> around = at->Owner().Get<LayoutGroup>();
        // The mark climbs only through an unbroken chain of groups. A parent without one doesn't
        // take its size from its children, so nothing changes beyond it.
        if (!around) break;
        around->_changed = true;
      }
    }
    // Needs a loop of its own: the one above may mark a group that it has already passed.
    for (LayoutGroup* group : *s_groups)
      if (group->_changed) changed.emplace_back(DepthOf(group->GetTransform()), group);
    if (changed.empty()) return;
    // Outer groups go first, since they decide the space that inner ones divide. Groups of equal
    // depth stay in the order in which they joined.
    std::ranges::stable_sort(changed, {}, &std::pair<int, Ref<LayoutGroup>>::first);
    for (auto& [depth, group] : changed)
      if (group && group->IsActiveAndEnabled()) group->Arrange();
  }
}

// ---- LayoutGroup

void LayoutGroup::Describe(Fields& fields) {
  fields("direction", _direction);
  fields("spacing", _spacing);
  fields("padding", _padding);
  fields("alignment", _alignment);
  fields("cellSize", _cellSize);
  fields("columns", _columns);
  fields("sizesWidth", _sizesWidth);
  fields("sizesHeight", _sizesHeight);
  fields("stretchesWidth", _stretchesWidth);
  fields("stretchesHeight", _stretchesHeight);
  fields("fitsWidth", _fitsWidth);
  fields("fitsHeight", _fitsHeight);
}

void LayoutGroup::SetDirection(LayoutDirection direction) { _direction = direction, MarkChanged(); }
void LayoutGroup::SetSpacing(const Vec2& spacing) { _spacing = spacing, MarkChanged(); }
void LayoutGroup::SetPadding(const Vec4& padding) { _padding = padding, MarkChanged(); }
void LayoutGroup::SetStretchesChildren(bool width, bool height) {
  _stretchesWidth = width, _stretchesHeight = height, MarkChanged();
}
void LayoutGroup::SetFitsContent(bool width, bool height) {
  _fitsWidth = width, _fitsHeight = height, MarkChanged();
}
void LayoutGroup::MarkChanged() { _changed = true; }

void LayoutGroup::OnEnable() {
  LayoutPass::Join(*this);
  _changed = true;
}
void LayoutGroup::OnDisable() { LayoutPass::Leave(*this); }
// Arrange may resize its own rectangle. Without the guard that would mark the group again and cost
// another round.
void LayoutGroup::OnRectChanged() {
  if (!_isArranging) _changed = true;
}

std::vector<RectTransform*> LayoutGroup::ActiveChildren() const {
  std::vector<RectTransform*> children;
  Transform& transform = GetTransform();
  for (int i = 0; i < transform.ChildCount(); ++i) {
    SceneObject& child = transform.Child(i).Owner();
    if (!child.ActiveSelf() || !child.GetRect() || child.IsDestroyPending()) continue;
    Ref<LayoutElement> element = child.Get<LayoutElement>();
    if (!element || !element->IgnoresLayout()) children.push_back(child.GetRect());
  }
  return children;
}

// The version tells of a changed child list, the record of a child that is gone, was switched on
// or off, or has another size. The size of an inactive child doesn't count.
bool LayoutGroup::HasOtherChildren() const {
  if (GetTransform().ChildrenVersion() != _childrenVersion) return true;
  return std::ranges::any_of(_children, [](const Child& child) {
    RectTransform* rect = child.rect.Get();
    return !rect || rect->Owner().ActiveSelf() != child.isIn ||
           (child.isIn && rect->Size() != child.size);
  });
}

// An enabled group comes before a text, a text before an image with a sprite, and without these
// the current size stands. A LayoutElement then overrides each axis by itself: {-1, 40} on a text
// that prefers 120 by 30 gives 120 by 40.
Vec2 LayoutGroup::PreferredSizeOf(RectTransform& rect) {
  SceneObject& object = rect.Owner();
  Vec2 size = rect.Size();
  if (Ref<LayoutGroup> group = object.Get<LayoutGroup>(); group && group->IsEnabled())
    size = group->PreferredSize();
  else if (Ref<Text> text = object.Get<Text>())
    size = text->PreferredSize();
  else if (Ref<Image> image = object.Get<Image>(); image && image->GetSprite())
    size = image->NativeSize();
  if (Ref<LayoutElement> element = object.Get<LayoutElement>()) {
    if (element->PreferredSize().x >= 0) size.x = element->PreferredSize().x;
    if (element->PreferredSize().y >= 0) size.y = element->PreferredSize().y;
  }
  return size;
}

Vec2 LayoutGroup::SizeOf(RectTransform& child) const {
  if (_direction == LayoutDirection::Grid) return _cellSize;
  // Skips the measuring, which may go down through nested groups, when neither axis would use it.
  if (!_sizesWidth && !_sizesHeight) return child.Size();
  Vec2 preferred = PreferredSizeOf(child);
  return {_sizesWidth ? preferred.x : child.Size().x, _sizesHeight ? preferred.y : child.Size().y};
}

int LayoutGroup::ColumnsFor(float innerWidth, size_t count) const {
  if (_columns > 0) return _columns;
  // The width is about to be taken from the content, so it can't limit the columns: all cells go
  // into one row.
  if (_fitsWidth) return std::max(1, static_cast<int>(count));
  // The last column needs no spacing after it, so one spacing is added to the width. With cells of
  // 100, a spacing of 10 and a width of 320 this is 330.01 / 110, so 3 columns; the 0.01 keeps a
  // rounding error from making it 2.
  return std::max(1,
                  static_cast<int>((innerWidth + _spacing.x + 0.01f) / (_cellSize.x + _spacing.x)));
}

Vec2 LayoutGroup::PreferredSize() {
  std::vector<RectTransform*> children = ActiveChildren();
  Vec2 around(_padding.x + _padding.y, _padding.z + _padding.w);
  // Without children to lay out, the group wraps the text on its own object, or just its padding.
  if (children.empty()) {
    Ref<Text> text = Get<Text>();
    return (text ? text->PreferredSize() : Vec2(0)) + around;
  }
  Vec2 size(0);
  if (_direction == LayoutDirection::Grid) {
    int count = static_cast<int>(children.size());
    int columns = std::min(ColumnsFor(GetRect()->Size().x - around.x, children.size()), count);
    // Rounds the rows up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    Vec2 cells(columns, (count + columns - 1) / columns);
    size = cells * (_cellSize + _spacing) - _spacing;
  } else {
    int along = _direction == LayoutDirection::Row ? 0 : 1;
    for (RectTransform* child : children) {
      Vec2 own = SizeOf(*child);
      // Adds a spacing after each child; the one too many comes off below. Children of 50 and 70
      // with a spacing of 10 give 60 + 80 - 10 = 130.
      size[along] += own[along] + _spacing[along];
      size[1 - along] = std::max(size[1 - along], own[1 - along]);
    }
    size[along] -= _spacing[along];
  }
  return size + around;
}

// Arranges even a group that isn't marked.
void LayoutGroup::LayOutNow() { Arrange(); }

void LayoutGroup::Arrange() {
  RectTransform* rect = GetRect();
  // Cleared before the work, so that a mark set by MarkAround in the meantime survives into the
  // next round.
  _changed = false;
  if (!rect) return;
  _isArranging = true;
  // Has to come before the inner space is read, which depends on the new size.
  if (_fitsWidth || _fitsHeight) {
    Vec2 preferred = PreferredSize();
    rect->SetSize(
        {_fitsWidth ? preferred.x : rect->Size().x, _fitsHeight ? preferred.y : rect->Size().y});
  }
  std::vector<RectTransform*> children = ActiveChildren();
  Vec2 inner = rect->Size() - Vec2(_padding.x + _padding.y, _padding.z + _padding.w);
  if (_direction == LayoutDirection::Grid)
    ArrangeGrid(children, inner);
  else
    ArrangeLine(children, inner);
  _isArranging = false;

  // Recorded after placing, or the group's own resizing would look like a change from outside.
  // Inactive and ignored children are listed too, so that switching one on is noticed.
  _children.clear();
  Transform& transform = GetTransform();
  _childrenVersion = transform.ChildrenVersion();
  for (int i = 0; i < transform.ChildCount(); ++i)
    if (RectTransform* child = transform.Child(i).Owner().GetRect())
      _children.push_back({child, child->Size(), child->Owner().ActiveSelf()});
}

// Distances here run downwards while anchored positions run upwards, hence the minus signs. A
// child of 100 by 40 with its pivot in the middle, at (0, 0) with 10 padding on the left and 5 on
// top, gets the position (60, -25).
void LayoutGroup::Place(RectTransform& child, const Vec2& fromTopLeft, const Vec2& size) {
  child.SetAnchors({0, 1}, {0, 1});
  child.SetSizeDelta(size);
  child.SetAnchoredPosition({_padding.x + fromTopLeft.x + size.x * child.Pivot().x,
                             -_padding.z - fromTopLeft.y - size.y * (1 - child.Pivot().y)});
}

void LayoutGroup::ArrangeLine(std::vector<RectTransform*>& children, const Vec2& inner) {
  if (children.empty()) return;
  int along = _direction == LayoutDirection::Row ? 0 : 1, across = 1 - along;
  const bool stretches[2] = {_stretchesWidth, _stretchesHeight};
  // Splits the alignment into thirds: 5 gives 5 % 3 = 2, so a share of 1 across the width, and 5 /
  // 3 = 1, so 0.5 down the height.
  Vec2 share(static_cast<float>(static_cast<int>(_alignment) % 3) / 2,
             static_cast<float>(static_cast<int>(_alignment) / 3) / 2);
  std::vector<Vec2> sizes;
  float total = -_spacing[along];
  for (RectTransform* child : children) {
    sizes.push_back(SizeOf(*child));
    total += sizes.back()[along] + _spacing[along];
  }
  // Below 0 when the children don't fit. They aren't shrunk then but overflow by the alignment:
  // 240 in a space of 200 with a share of 0.5 starts at -20.
  float left = inner[along] - total;
  float extra = stretches[along] && left > 0 ? left / static_cast<float>(children.size()) : 0;
  float at = extra > 0 ? 0 : left * share[along];
  for (size_t i = 0; i < children.size(); ++i) {
    Vec2 size = sizes[i], place(0);
    size[along] += extra;
    if (stretches[across]) size[across] = inner[across];
    place[along] = at;
    place[across] = (inner[across] - size[across]) * share[across];
    Place(*children[i], place, size);
    at += size[along] + _spacing[along];
  }
}

void LayoutGroup::ArrangeGrid(std::vector<RectTransform*>& children, const Vec2& inner) {
  if (children.empty()) return;
  int count = static_cast<int>(children.size());
  // Capped at the number of children, so that empty columns don't shift the block when it is
  // aligned.
  int columns = std::min(ColumnsFor(inner.x, children.size()), count);
  int rows = (count + columns - 1) / columns;
  Vec2 used = Vec2(columns, rows) * (_cellSize + _spacing) - _spacing;
  Vec2 share(static_cast<float>(static_cast<int>(_alignment) % 3) / 2,
             static_cast<float>(static_cast<int>(_alignment) / 3) / 2);
  // Aligns the block as a whole, so a last row that isn't full still begins in its first column.
  Vec2 start = (inner - used) * share;
  for (int i = 0; i < count; ++i)
    Place(*children[static_cast<size_t>(i)],
          start + Vec2(i % columns, i / columns) * (_cellSize + _spacing), _cellSize);
}

// ---- LayoutElement

void LayoutElement::Describe(Fields& fields) {
  fields("preferredSize", _preferredSize);
  fields("ignoresLayout", _ignoresLayout);
}
void LayoutElement::SetPreferredSize(const Vec2& size) {
  _preferredSize = size;
  // While the element is off, OnEnable will do the marking.
  if (_isOn) LayoutPass::MarkAround(*this);
}
void LayoutElement::OnEnable() {
  _isOn = true;
  LayoutPass::MarkAround(*this);
}
void LayoutElement::OnDisable() {
  _isOn = false;
  LayoutPass::MarkAround(*this);
}

// ---- AspectFitter

void AspectFitter::Describe(Fields& fields) {
  fields("mode", _mode);
  fields("ratio", _ratio);
}
void AspectFitter::SetMode(AspectMode mode) {
  _mode = mode;
  Apply();
}
void AspectFitter::SetRatio(float ratio) {
  _ratio = ratio;
  Apply();
}

void AspectFitter::OnEnable() {
  _isOn = true;
  Apply();
}

// Does nothing while the fitter is off, without a parent rectangle, or for a ratio that isn't
// above 0, which also keeps the division below from 0 and NaN. Its own changes to the rectangle
// call it again through OnRectChanged, and _isApplying stops that recursion.
void AspectFitter::Apply() {
  if (!_isOn) return;
  RectTransform* rect = GetRect();
  auto* parent = rect ? dynamic_cast<RectTransform*>(rect->Parent()) : nullptr;
  if (!parent || _isApplying || !(_ratio > 0)) return;
  _isApplying = true;
  // Stretched over the parent its size changes whenever the parent's does.
  rect->SetAnchors({0, 0}, {1, 1});
  Vec2 space = parent->Size(), size(space.y * _ratio, space.y);
  // Begins with the parent's full height and switches to its full width where the mode asks for
  // it. In a parent of 200 by 100, ratio 1 gives 100 by 100 inside and 200 by 200 covering; ratio
  // 4 gives 200 by 50 inside and 400 by 100 covering.
  if ((size.x < space.x) == (_mode == AspectMode::CoverParent)) size = {space.x, space.x / _ratio};
  rect->SetAnchoredPosition({0, 0});
  // With anchors stretched over the parent, the size is stored as the difference from the
  // parent's.
  rect->SetSizeDelta(size - space);
  _isApplying = false;
}
