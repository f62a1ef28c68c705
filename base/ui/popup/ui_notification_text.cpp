/*
 * Shows a short message above the popups and animates it. Push() creates the toast when there is
 * none, keeps it in s_toast and reuses it for later messages; Show() then restarts the animation.
 * While the sequence runs, OnUpdate() lets Place() turn the progress in _risen into a position.
 * The end of the sequence deactivates the object, so Push() activates it again.
 */
#include "base/ui/popup/ui_notification_text.h"

#include "base/core/components/parlex_factory.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"

namespace Parlex {

REGISTER_TYPE(UINotificationText, "Parlex.Notifications.UINotificationText", MonoCached);

static RunStatic<Ref<UINotificationText>> s_toast;

void UINotificationText::Describe(Fields& fields) {
  fields("_txtMain", _txtMain);
  fields("_fadeInDuration", _fadeInDuration);
  fields("_scaleDuration", _scaleDuration);
  fields("_scaleEase", _scaleEase);
  fields("_anchorY", _anchorY);
  fields("_anchorYOverPopup", _anchorYOverPopup);
  fields("_moveDuration", _moveDuration);
  fields("_moveEase", _moveEase);
  fields("_fadeOutDelay", _fadeOutDelay);
  fields("_fadeOutDuration", _fadeOutDuration);
}

void UINotificationText::OnCreate() {
  _canvasGroup = Get<CanvasGroup>();
  if (GetTransform().ChildCount() > 0) _target = GetTransform().Child(0).GetRect();
  if (_target) _offset.x = _target->AnchoredPosition().x;
}

void UINotificationText::Push(const std::string& message, float displayDuration) {
  if (Scenes::IsTearingDown() || !Application::IsPlaying()) return;
  const Ref<Transform> root = PopupManager::Root();
  if (!root) return;  // no canvas to show it on
  Ref<UINotificationText>& toast = *s_toast;
  if (!toast) {
    Ref<SceneObject> toastTemplate = Core::ParlexFactory::UINotificationText();
    if (!toastTemplate) return;
    toast = Clone(toastTemplate, {.parent = &*root})->Get<UINotificationText>();
  }
  if (!toast) return;
  toast->GetTransform().SetParent(&*root, false);
  // A reused toast keeps its old place among its siblings; as the last one it also covers popups
  // opened since.
  toast->GetTransform().SetAsLastSibling();
  toast->Owner().SetActive(true);
  toast->Show(message, displayDuration);
}

std::string UINotificationText::Shown() {
  const Ref<UINotificationText>& toast = *s_toast;
  return toast && toast->_txtMain && toast->_sequence.IsAlive() ? toast->_txtMain->Content() : "";
}

void UINotificationText::Show(const std::string& message, float displayDuration) {
  if (_txtMain) _txtMain->SetContent(message);
  // The old run would otherwise fade out the new message and deactivate its object.
  _sequence.Stop();
  if (!GetRect() || !_target || !_canvasGroup) return;
  // A canvas with a reference size already scales with the screen.
  Ref<Canvas> canvas = PopupManager::Canvas();
  bool growsItself = canvas && canvas->Root()->ReferenceSize().x > 0;
  float width = canvas && !growsItself ? canvas->PixelRect().width : 0;
  float scale = width > 0 ? width / DesignCanvasWidth : 1;
  // Half of the extra height keeps the lower edge in place if the pivot is centered: scale 2 and
  // height 100 give 50.
  _offset.y = (scale - 1) * _target->Size().y * 0.5f;
  _risen = 0;
  _isOverTexts = false;
  Place();
  _target->SetLocalScale(Vec3(0));
  _canvasGroup->SetAlpha(0);
  // The grouped tweens start together and the delay follows the longest. By default the rise ends
  // at 0.4 s and the fade-out runs from 0.9 s to 1.8 s; displayDuration replaces only the 0.5 s
  // between.
  _sequence = TweenGroup::Make(this)
                  .Group(Tween::Scale(_target, scale, _scaleDuration).SetEase(_scaleEase))
                  .Group(Tween::Fade(_canvasGroup, 1, _fadeInDuration))
                  .Group(Tween::Value(this, 0.f, 1.f, _moveDuration,
                                      [this](float risen) { _risen = risen; })
                             .SetEase(_moveEase))
                  .ChainDelay(displayDuration >= 0 ? displayDuration : _fadeOutDelay)
                  .Chain(Tween::Fade(_canvasGroup, 0, _fadeOutDuration))
                  .OnComplete([this] { Owner().SetActive(false); });
}

void UINotificationText::OnUpdate() {
  if (_sequence.IsAlive()) Place();
}

void UINotificationText::Place() {
  // Once true, this stays true until the next Show(), so the text doesn't drop back when the
  // others go.
  _isOverTexts |= PopupManager::Count() > 0 || IsPlaceTaken();
  const Vec2& heights = _isOverTexts ? _anchorYOverPopup : _anchorY;
  const float share = std::lerp(heights.x, heights.y, _risen);
  // Heights count from the middle: a share of 0.75 of 720 gives 180. If 0.2 of the width is
  // covered, the text moves right by 0.1, to the middle of the rest.
  _target->SetAnchoredPosition(_offset +
                               GetRect()->Size() * Vec2(CoveredWidth() / 2, share - 0.5f));
}

}  // namespace Parlex
