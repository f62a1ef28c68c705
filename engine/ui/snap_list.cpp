/*
 * Brings the panels of a scroll view to rest in the middle of its window, and can make them go
 * round endlessly. Each late update lists the panels, wraps them if endless, waits while a drag
 * lasts, picks the nearest panel once the flick has slowed, and glides towards the target. A
 * target of -1 means there is none. The glide moves the content directly, so the scroll view's
 * bounds do not hold it and its moved event is not raised.
 */
#include "engine/ui/snap_list.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(SnapList, "SnapList").Callable("GoTo", &SnapList::GoTo);

namespace {

constexpr float kSlow = 200;        // units a second; below it a flicked list settles
constexpr float kFarthest = 50000;  // the content comes back before its numbers lose precision

}  // namespace

void SnapList::Describe(Fields& fields) {
  fields("endless", _endless);
  fields("swipes", _swipes);
  fields("snapSpeed", _snapSpeed);
}

void SnapList::OnEnable() {
  _view = Get<ScrollView>();
  // With bounds on, the scroll view would stop the content at its ends.
  if (_view && _endless) _view->SetBounded(false);
}

void SnapList::SetEndless(bool endless) {
  _endless = endless;
  if (_view) _view->SetBounded(!endless);
}

Ref<ScrollView> SnapList::View() const {
  // Looked up on demand, as a call may come before OnEnable.
  if (!_view) _view = Get<ScrollView>();
  return _view;
}

std::vector<Ref<RectTransform>> SnapList::Panels() const {
  std::vector<Ref<RectTransform>> panels;
  Ref<ScrollView> view = View();
  if (!view || !view->Content()) return panels;
  Transform& content = *view->Content();
  for (int i = 0; i < content.ChildCount(); ++i) {
    SceneObject& child = content.Child(i).Owner();
    // Skipped children get no index, so hiding one shifts the numbers of the panels after it.
    if (child.GetRect() && child.ActiveSelf() && !child.IsDestroyPending())
      panels.push_back(child.GetRect());
  }
  return panels;
}

// From the window's middle to the panel's, in the content's units.
Vec2 SnapList::FromMiddle(const RectTransform& panel) const {
  // Not checked here: callers pass a panel from Panels, which is empty without a view or content.
  Ref<ScrollView> view = View();
  Vec2 place(
      view->Viewport()->PointToLocal(panel.PointToWorld(Vec3(panel.LocalRect().Center(), 0))));
  return place - view->Viewport()->LocalRect().Center();
}

int SnapList::Axis(const std::vector<Ref<RectTransform>>& panels) const {
  if (panels.size() < 2) return View()->IsHorizontal() ? 0 : 1;
  // Measured from the layout itself, whatever directions the scroll view allows.
  Vec2 way = FromMiddle(*panels.back()) - FromMiddle(*panels.front());
  return std::abs(way.x) > std::abs(way.y) ? 0 : 1;
}

int SnapList::CenteredPanel() const {
  std::vector<Ref<RectTransform>> panels = Panels();
  int best = -1;
  float least = 0;
  for (size_t i = 0; i < panels.size(); ++i) {
    float distance = std::abs(FromMiddle(*panels[i])[Axis(panels)]);
    // On a tie the earlier panel wins. Without panels the result stays -1.
    if (best >= 0 && distance >= least) continue;
    best = static_cast<int>(i);
    least = distance;
  }
  return best;
}

const Vec2& SnapList::Velocity() const {
  static const Vec2 none(0);
  return View() ? View()->Velocity() : none;
}

void SnapList::SetVelocity(const Vec2& velocity) {
  _target = -1;
  if (Ref<ScrollView> view = View()) view->SetVelocity(velocity);
}

void SnapList::GoTo(int panel) {
  if (Ref<ScrollView> view = View()) view->StopMovement();
  // The index is not checked here; OnLateUpdate passes over it while there is no such panel.
  _target = panel;
}

void SnapList::GoToNow(int panel) {
  // The positions measured below must come from a finished layout.
  Canvas::LayOutAll();
  std::vector<Ref<RectTransform>> panels = Panels();
  // Even an index out of range ends a running glide.
  _target = -1;
  if (panel < 0 || panel >= static_cast<int>(panels.size())) return;
  View()->StopMovement();
  Shift(panels, -FromMiddle(*panels[static_cast<size_t>(panel)])[Axis(panels)]);
  if (_endless) Wrap(panels);
}

void SnapList::Shift(const std::vector<Ref<RectTransform>>& panels, float way) {
  Ref<RectTransform> content = View()->Content();
  Vec2 position = content->AnchoredPosition();
  position[Axis(panels)] += way;
  content->SetAnchoredPosition(position);
}

// Moves panels that have left the window on one side to the other side.
void SnapList::Wrap(const std::vector<Ref<RectTransform>>& panels) {
  if (panels.size() < 2) return;
  int axis = Axis(panels);
  std::vector<float> places;
  float least = 1e9f, most = -1e9f, size = 0;
  for (const Ref<RectTransform>& panel : panels) {
    places.push_back(FromMiddle(*panel)[axis]);
    least = std::min(least, places.back());
    most = std::max(most, places.back());
    size += panel->Size()[axis];
  }
  // A full round is as long as all panels with a gap after each.
  float count = static_cast<float>(panels.size());
  // The outer middles are one gap short of a round: panels at -300, 0 and 300 span 600, and 600 *
  // 3 / 2 = 900.
  float around = (most - least) * count / (count - 1);
  // The first measurement is kept, because the span of unequal panels changes as they switch
  // sides.
  if (_around > 0) around = _around;
  // Panels lying on top of one another give no usable length. Nothing is stored, so the next call
  // measures again.
  if (around < size * 0.5f || around <= 0) return;
  _around = around;
  for (size_t i = 0; i < panels.size(); ++i) {
    // Brings each panel to within half a round of the middle. With a round of 900, one at 500
    // gives 1 and moves to -400, while one at 400 gives 0 and stays.
    float rounds = std::floor(places[i] / around + 0.5f);
    if (rounds == 0) continue;
    Vec2 position = panels[i]->AnchoredPosition();
    position[axis] -= rounds * around;
    panels[i]->SetAnchoredPosition(position);
  }
  Ref<RectTransform> content = View()->Content();
  float far = content->AnchoredPosition()[axis];
  // A drag places the content relative to where it began, so moving it back now would be undone by
  // the next drag event.
  if (std::abs(far) < kFarthest || View()->IsDragged()) return;
  // Whole rounds only: at 50000 with a round of 900, back is 50400 and the content lands at -400.
  // The panels then move the same way forward, so nothing shifts on the screen.
  float back = std::round(far / around) * around;
  Shift(panels, -back);
  for (const Ref<RectTransform>& panel : panels) {
    Vec2 position = panel->AnchoredPosition();
    position[axis] += back;
    panel->SetAnchoredPosition(position);
  }
}

void SnapList::OnLateUpdate() {
  Ref<ScrollView> view = View();
  if (!view || !view->Content() || !view->Viewport()) return;
  std::vector<Ref<RectTransform>> panels = Panels();
  if (panels.empty()) return;
  if (panels.size() != _panelCount) {
    _panelCount = panels.size();
    // A different number of panels makes a round of another length, so Wrap must measure anew.
    _around = 0;
  }
  if (_endless) Wrap(panels);
  if (view->IsDragged()) {
    _target = -1;
    _wasDragged = true;
    return;
  }
  int axis = Axis(panels);
  // Until then the flick runs on under the scroll view's own velocity; GoTo stops what is left of
  // it.
  if (_wasDragged && _swipes && std::abs(view->Velocity()[axis]) < kSlow) {
    GoTo(CenteredPanel());
    _wasDragged = false;
  }
  if (_target < 0 || _target >= static_cast<int>(panels.size())) return;
  float way = -FromMiddle(*panels[static_cast<size_t>(_target)])[axis];
  // The glide below covers only a part of the way each time, so the last bit is made in one step.
  if (std::abs(way) < 0.1f) {
    Shift(panels, way);
    _target = -1;
    return;
  }
  // The share depends on the time passed, so two short frames bring the panel as far as one long
  // one. With a speed of 10 and 0.1 seconds it is about 63% of the way.
  Shift(panels, way * (1 - std::exp(-_snapSpeed * Clock::UnscaledDelta())));
}
