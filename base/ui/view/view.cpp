#include "base/ui/view/view.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(ViewExtra, "Parlex.UIView.ViewExtra");
REGISTER_TYPE(ViewTransition, "Parlex.UIView.ViewTransition");
REGISTER_TYPE(ViewTransitionEntity, "Parlex.UIView.ViewTransitionEntity", MonoBase);
REGISTER_TYPE(View, "Parlex.UIView.View", MonoCached).Callable("Close", &View::Close);

void ViewTransitionEntity::Describe(Fields& fields) {
  fields("_duration", _duration);
  fields("_insertTime", _insertTime);
  fields("_transitions", _transitions);
}

void ViewTransitionEntity::Apply(const Sequence& sequence) {
  for (const Owned<ViewTransition>& transition : _transitions) {
    Tween tween = transition ? transition->GetTween(*this, _duration) : Tween();
    if (!tween.IsAlive()) continue;
    if (_insertTime > 0)
      sequence.Insert(_insertTime, tween);
    else
      sequence.Join(tween);
  }
}

void View::Describe(Fields& fields) {
  fields("_openDuration", _openDuration);
  fields("_closeDuration", _closeDuration);
  fields("_extras", _extras);
  fields("_hideOnBlock", _hideOnBlock);
  fields("_transitionEntities", _transitionEntities);
  fields("_destroyOnClose", _destroyOnClose);
  fields("_destroyOnHide", _destroyOnHide);
  fields("_setInactiveOnCloseIfNotDestroy", _setInactiveOnCloseIfNotDestroy);
  fields("_onOpenStart", onOpenStart);
  fields("_onOpenEnd", onOpenEnd);
  fields("_onCloseStart", onCloseStart);
  fields("_onCloseEnd", onCloseEnd);
  fields("_onShowStart", onShowStart);
  fields("_onShowEnd", onShowEnd);
  fields("_onHideStart", onHideStart);
  fields("_onHideEnd", onHideEnd);
}

Ref<::CanvasGroup> View::CanvasGroup() {
  if (!_canvasGroup) _canvasGroup = Get<::CanvasGroup>();
  return _canvasGroup;
}

void View::SetInteractable(bool interactable) {
  if (Ref<::CanvasGroup> group = CanvasGroup()) group->SetInteractable(interactable);
}

void View::ConstructSequence() {
  if (_sequence.IsAlive()) return;
  _sequence = Sequence::Make(this);
  _sequence.SetAutoKill(false);
  _sequence.SetUnscaled();
  if (_extras.empty() && _transitionEntities.empty()) _sequence.AppendInterval(1);
  for (const Owned<ViewExtra>& extra : _extras)
    if (extra) _sequence.Join(extra->GetTween(*this, 1));
  for (const Ref<ViewTransitionEntity>& entity : _transitionEntities)
    if (entity) entity->Apply(_sequence);
}

Task<> View::ProcessOpen(bool isShow) {
  _cancelToken.Cancel();
  CancelToken token = _cancelToken;
  _isClosing = false;
  ConstructSequence();
  (isShow ? onShowStart : onOpenStart).Raise();
  Owner().SetActive(true);
  SetInteractable(false);
  if (_openDuration > 0) {
    _sequence.SetTimeScale(1 / _openDuration);
    _sequence.Complete();
    _sequence.Restart();
    co_await WaitSeconds(static_cast<double>(_openDuration), TaskClock::Unscaled, token);
  }
  _sequence.Complete();
  (isShow ? onShowEnd : onOpenEnd).Raise();
  SetInteractable(!_isBlocked);
}

void View::Close() {
  if (!_isClosing) ProcessClose(false);
}

Task<> View::ProcessClose(bool isHiding) {
  _cancelToken.Cancel();
  CancelToken token = _cancelToken;
  if (!isHiding) _isClosing = true;
  ConstructSequence();
  (isHiding ? onHideStart : onCloseStart).Raise();
  SetInteractable(false);
  if (_closeDuration > 0) {
    _sequence.SetTimeScale(1 / _closeDuration);
    _sequence.Complete();
    _sequence.PlayBackwards();
    co_await WaitSeconds(static_cast<double>(_closeDuration), TaskClock::Unscaled, token);
  } else {
    _sequence.Rewind();
  }
  (isHiding ? onHideEnd : onCloseEnd).Raise();
  if (isHiding ? _destroyOnHide : _destroyOnClose)
    Destroy(Ref<SceneObject>(&Owner()));
  else if (isHiding || _setInactiveOnCloseIfNotDestroy)
    Owner().SetActive(false);
}

void View::Block() {
  _isBlocked = true;
  SetInteractable(false);
  if (_hideOnBlock) ProcessClose(true);
}

void View::Reveal() {
  _isBlocked = false;
  SetInteractable(true);
  if (_hideOnBlock) ProcessOpen(true);
}

void View::OnDestroy() {
  _cancelToken.Cancel();
  _sequence.Kill();
  for (const Owned<ViewExtra>& extra : _extras)
    if (extra) extra->OnViewClosed();
}

}  // namespace Parlex
