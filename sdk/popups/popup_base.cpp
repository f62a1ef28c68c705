/*
 * Opens and closes a panel by scaling it, with one tween at a time. The shown flag changes at
 * once, while OnShown, OnHidden and switching the root off wait for the end of the animation.
 */
#include "sdk/popups/popup_base.h"

namespace Welkor {

void PopupBase::Describe(Fields& fields) {
  fields("root", _root);
  fields("popup", _popup);
  fields("animDuration", _animDuration);
  fields("showStartScale", _showStartScale);
  fields("hideEndScale", _hideEndScale);
  fields("useUnscaledTime", _useUnscaledTime);
  fields("restartOnShow", _restartOnShow);
}

void PopupBase::OnCreate() { ForceHideImmediate(); }

void PopupBase::Show() {
  if (_isShown && !_restartOnShow) return;
  _isShown = true;
  _root->SetActive(true);
  Animate(_showStartScale, 1, [this] { OnShown(); });
}

void PopupBase::Hide() {
  if (!std::exchange(_isShown, false)) return;
  // Starts from the present scale, so hiding a half-opened panel doesn't make it jump.
  Animate(_popup->LocalScale().x, _hideEndScale, [this] {
    OnHidden();
    _root->SetActive(false);
  });
}

void PopupBase::ForceHideImmediate() {
  _anim.Kill();
  _isShown = false;
  _popup->SetLocalScale(Vec3(_hideEndScale));
  _root->SetActive(false);
}

void PopupBase::Animate(float from, float to, std::function<void()> onComplete) {
  // Two tweens must not drive the same scale.
  _anim.Kill();
  _popup->SetLocalScale(Vec3(from));
  _anim = Tween::Scale(_popup, to, _animDuration)
              .SetEase(Ease::OutQuad)
              .SetUnscaled(_useUnscaledTime)
              .OnComplete(std::move(onComplete));
}

}  // namespace Welkor
