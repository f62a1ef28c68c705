/*
 * Works out the alpha and the two switches that hold for a place in the tree by walking up through
 * its enabled groups, and tells the canvas when a group changes. Alphas multiply on the way, while
 * the first group that says no settles a switch. Values are read at each call, nothing is stored.
 */
#include "engine/ui/canvas_group.h"

#include "engine/core/fields.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(CanvasGroup, "CanvasGroup")
    .Callable("SetAlpha", &CanvasGroup::SetAlpha)
    .Callable("SetInteractable", &CanvasGroup::SetInteractable)
    .Callable("SetTakesHits", &CanvasGroup::SetTakesHits);

namespace {

// Walks up from a transform while the call returns true.
template <class Call>
void ForGroupsAbove(const Transform& transform, Call call) {
  for (const Transform* at = &transform; at; at = at->Parent()) {
    Ref<CanvasGroup> group = at->Owner().Get<CanvasGroup>();
    if (!group || !group->IsEnabled()) continue;
    // A group that ignores its parents still counts itself, since the call comes first.
    if (!call(*group) || group->IgnoresParents()) return;
  }
}

}  // namespace

void CanvasGroup::Describe(Fields& fields) {
  fields("alpha", _alpha);
  fields("interactable", _interactable);
  fields("takesHits", _takesHits);
  fields("ignoresParents", _ignoresParents);
}

void CanvasGroup::SetAlpha(float alpha) {
  alpha = Clamp01(alpha);
  if (_alpha == alpha) return;
  _alpha = alpha;
  Changed();
}

void CanvasGroup::Changed() {
  // A group that is off has no effect on the picture, and OnEnable tells the canvas later.
  if (!_isOn) return;
  if (Ref<Canvas> canvas = GetInParents<Canvas>(true)) canvas->GroupsChanged();
}

void CanvasGroup::OnEnable() {
  _isOn = true;
  Canvas::GroupJoinedOrLeft(*this);
}
void CanvasGroup::OnDisable() {
  _isOn = false;
  Canvas::GroupJoinedOrLeft(*this);
}

float CanvasGroup::AlphaOf(const Transform& transform) {
  float alpha = 1;
  ForGroupsAbove(transform, [&](CanvasGroup& group) {
    alpha *= group.Alpha();
    return true;
  });
  return alpha;
}

bool CanvasGroup::IsInteractable(const Transform& transform) {
  bool interactable = true;
  // The assigned value is also the answer to the walk: false ends it and remains as the result.
  ForGroupsAbove(transform, [&](CanvasGroup& group) { return interactable = group._interactable; });
  return interactable;
}

bool CanvasGroup::TakesHits(const Transform& transform) {
  bool takes = true;
  ForGroupsAbove(transform, [&](CanvasGroup& group) { return takes = group._takesHits; });
  return takes;
}
