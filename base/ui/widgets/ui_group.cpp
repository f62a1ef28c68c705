/*
 * Fades panels in and out through their CanvasGroup, and blanks objects by a global switch. Show
 * and Hide share one tween and each stops the other's, so the last call wins. Hits and interaction
 * change at the start of a fade, whereas the object is switched off only at the end of a hide.
 */
#include "base/ui/widgets/ui_group.h"

#include "base/core/data/data_master.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(UIGroup, "Parlex.Utilities.UI.UIGroup", MonoBase)
    .Callable("Show", &UIGroup::Show)
    .Callable("Hide", &UIGroup::Hide);
REGISTER_TYPE(UIHidden, "Parlex.Utilities.UI.UIHidden", MonoBase);

void UIGroup::Describe(Fields& fields) {
  fields("_fadeInDuration", _fadeInDuration);
  fields("_fadeInEase", _fadeInEase);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_fadeOutEase", _fadeOutEase);
  fields("_eventShow", _eventShow);
  fields("_eventHide", _eventHide);
}

Ref<CanvasGroup> UIGroup::Group() {
  if (!_canvasGroup) _canvasGroup = Get<CanvasGroup>();
  return _canvasGroup;
}

void UIGroup::Show() {
  Owner().SetActive(true);
  Ref<CanvasGroup> group = Group();
  group->SetTakesHits(true);
  group->SetInteractable(true);
  // A show that interrupts a fade-out has less to do: from alpha 0.5 the default 0.3 seconds
  // shrink to 0.15.
  float missing = 1 - group->Alpha();
  OnShow.Raise();
  _eventShow.Raise();
  // Stopping a running fade-out also keeps its EndHide from switching the panel off again.
  _tween.Stop();
  _tween =
      TweenHandle::Tuned(Tween::Fade(group, 1, _fadeInDuration * missing), {.ease = _fadeInEase})
          .OnComplete([this] { OnShowComplete.Raise(); });
}

void UIGroup::Hide(bool immediately) {
  if (!Owner().ActiveInHierarchy()) return;
  Ref<CanvasGroup> group = Group();
  group->SetTakesHits(false);
  group->SetInteractable(false);
  OnHide.Raise();
  _eventHide.Raise();
  _tween.Stop();
  if (immediately) return EndHide();
  _tween = TweenHandle::Tuned(Tween::Fade(group, 0, _fadeOutDuration), {.ease = _fadeOutEase})
               .OnComplete([this] { EndHide(); });
}

void UIGroup::EndHide() {
  // Listeners are called while the object is still active.
  OnHideComplete.Raise();
  Owner().SetActive(false);
}

void UIHidden::OnCreate() {
  _canvasGroup = Get<CanvasGroup>();
  if (!_canvasGroup) _canvasGroup = Owner().Add<CanvasGroup>();
  Data::DataMaster::UIHidden().OnValueChanged.Add(this, &UIHidden::Refresh);
  // The event tells only of changes, so the present state is applied once here. The argument is
  // ignored.
  Refresh(false);
}

// Reads the switch itself: it may have changed again while listeners were called.
void UIHidden::Refresh(const bool&) {
  if (_canvasGroup) _canvasGroup->SetAlpha(Data::DataMaster::UIHidden().Value() ? 0 : 1);
}

}  // namespace Parlex
