#include "base/ui/popup/popup.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"

namespace Parlex {

REGISTER_TYPE(PopupAnimation, "Parlex.UIPopup.PopupAnimation");
REGISTER_TYPE(Popup, "Parlex.UIPopup.Popup", MonoCached)
    .Callable("Close", &Popup::Close)
    .Callable("CloseForced", &Popup::CloseForced);

void Popup::Describe(Fields& fields) {
  fields("_canvasGroup", _canvasGroup);
  fields("_openDuration", _openDuration);
  fields("_closeDuration", _closeDuration);
  fields("_ignoreTimeScale", _ignoreTimeScale);
  fields("_sfxOpen", _sfxOpen);
  fields("_sfxClose", _sfxClose);
  fields("_animations", _animations);
  fields("_onOpenStart", OnOpenStart);
  fields("_onOpenEnd", OnOpenEnd);
  fields("_onCloseStart", OnCloseStart);
  fields("_onCloseEnd", OnCloseEnd);
}

Ref<::CanvasGroup> Popup::CanvasGroup() {
  if (!_canvasGroup) _canvasGroup = Get<::CanvasGroup>();
  return _canvasGroup;
}

void Popup::SetInteractable(bool interactable) {
  if (Ref<::CanvasGroup> group = CanvasGroup()) group->SetInteractable(interactable);
}

void Popup::OnCreate() { CanvasGroup(); }

void Popup::SetEnabledForBackKey(bool enabled) {
  _obeysBackKeySince = enabled ? Clock::Frame() + 1 : INT64_MAX;
}

// ---- Opening

void Popup::OnEnable() {
  _stage = Stage::Opening;
  _closeRequested = false;
  PopupManager::PushToStack(this);
  OnOpenStart.Raise();
  if (_stage != Stage::Opening) return;
  BuildSequence();
  if (_sfxOpen) Audio::AudioManager::Play(_sfxOpen);
}

void Popup::BuildSequence() {
  _sequence = Sequence::Make(this);
  _sequence.SetAutoKill(false);
  _sequence.SetUnscaled(_ignoreTimeScale);
  if (_animations.empty()) _sequence.AppendInterval(_openDuration);
  for (const Owned<PopupAnimation>& animation : _animations) {
    if (!animation) continue;
    const Vec2& range = animation->DurationRange();
    Tween tween = animation->GetTween(*this, std::max(_openDuration * (range.y - range.x), 0.01f));
    if (!tween.IsAlive()) continue;
    if (float start = _openDuration * range.x; start > 0)
      _sequence.Insert(start, tween);
    else
      _sequence.Join(tween);
  }
  _sequence.OnComplete([this] { OnOpened(); });
  _sequence.OnRewind([this] { Destroy(Ref<SceneObject>(&Owner())); });
}

void Popup::OnOpened() {
  if (_stage != Stage::Opening) return;
  _stage = Stage::Open;
  OnOpenEnd.Raise();
  if (_stage != Stage::Open) return;
  if (_closeRequested) return BeginClosing();
  SetInteractable(true);
  for (const Owned<PopupAnimation>& animation : _animations)
    if (animation) animation->OnPopupOpened(*this);
}

// ---- Closing

void Popup::Close() {
  if (_stage == Stage::Open) return BeginClosing();
  if (_stage != Stage::Opening) return;
  _closeRequested = true;
  SetInteractable(false);
}

void Popup::CloseForced(bool immediately) {
  if (!immediately) return Close();
  if (_stage == Stage::Gone) return;
  if (_stage != Stage::Closing) OnCloseStart.Raise();
  DestroyNow(Ref<SceneObject>(&Owner()));
}

void Popup::BeginClosing() {
  _stage = Stage::Closing;
  SetInteractable(false);
  OnCloseStart.Raise();
  if (_stage != Stage::Closing) return;
  if (_sfxClose) Audio::AudioManager::Play(_sfxClose);
  if (_openDuration > 0 && _closeDuration > 0)
    _sequence.SetTimeScale(_openDuration / _closeDuration);
  _sequence.PlayBackwards();
}

void Popup::OnUpdate() {
  // A press belongs to the popup that was on top when the frame began.
  if (Clock::Frame() >= _obeysBackKeySince &&
      (Input::WentDown(KeyCode::Escape) || Input::WentDown(KeyCode::Back)))
    Close();
}

void Popup::OnDisable() {
  if (_stage == Stage::Gone) return;
  _stage = Stage::Gone;
  _sequence.Kill();
  PopupManager::PopFromStack(this);
  for (const Owned<PopupAnimation>& animation : _animations)
    if (animation) animation->OnPopupGone();
  OnCloseEnd.Raise();
}

}  // namespace Parlex
