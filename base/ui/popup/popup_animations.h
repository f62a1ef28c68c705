#pragma once

#include "base/ui/popup/popup.h"
#include "engine/ui/pointer_event.h"

namespace Parlex {

// Dims what lies behind the popup, and closes it when that is tapped.
class PopupAnimationBackground : public PopupAnimation {
 public:
  Tween GetTween(Popup& popup, float duration) override;
  void OnPopupOpened(Popup& popup) override;
  void OnPopupGone() override;
  void Describe(Fields& fields) override;

 private:
  bool _closeOnClick = true;
  Color _color{0, 0, 0, 0.94f};
  Ref<SceneObject> _objBG;
};

class PopupAnimationFade : public PopupAnimation {
 public:
  Tween GetTween(Popup& popup, float duration) override;
};

class PopupAnimationScale : public PopupAnimation {
 public:
  Tween GetTween(Popup& popup, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Ref<Transform> _target;  // none: the popup itself
  float _scaleStart = 0.3f, _scaleEnd = 1;
  Ease _ease = Ease::OutBack;
};

}  // namespace Parlex
