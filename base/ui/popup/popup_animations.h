#pragma once

#include "base/ui/popup/popup_core.h"
#include "base/ui/widgets/backdrop.h"

namespace Parlex {

// Dims whatever is behind the popup, and closes the popup when that is tapped.
class PopupAnimationBackground : public PopupAnimation {
 public:
  explicit PopupAnimationBackground(Color color = {0, 0, 0, 0.94f}) : _backdrop(color) {}

  Tween GetTween(PopupBody& popup, float duration) override;
  // Only now: the second half of a double click on the opening button must not close it again.
  void OnPopupOpened(PopupBody& popup) override { _backdrop.CloseOnClick(popup); }
  void OnPopupGone() override { _backdrop.Remove(); }
  void Describe(Fields& fields) override;

 private:
  Backdrop _backdrop;
};

class PopupAnimationFade : public PopupAnimation {
 public:
  Tween GetTween(PopupBody& popup, float duration) override;
};

class PopupAnimationScale : public PopupAnimation {
 public:
  Tween GetTween(PopupBody& popup, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Ref<Transform> _target;  // none: the popup itself
  float _scaleStart = 0.3f, _scaleEnd = 1;
  Ease _ease = Ease::OutBack;
};

}  // namespace Parlex
