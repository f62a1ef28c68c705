/*
 * Declares the extras and movements that a view file can list. They only describe tweens: the view
 * asks for these with a duration of 1 and stretches the whole sequence to its own opening and
 * closing times. The three transform movements share one base that chooses their start and end
 * values.
 */
#pragma once

#include "base/ui/view/view_core.h"
#include "base/ui/widgets/backdrop.h"

namespace Parlex {

// Dims whatever is behind the view, and closes the view when that is tapped.
class ViewExtraBackground : public ViewExtra {
 public:
  Tween GetTween(ViewBody& view, float duration) override;
  void SetActive(bool active) override { _backdrop.SetActive(active); }
  // The view calls this when it is destroyed, so that the backdrop does not outlive it.
  void OnViewDestroyed() override { _backdrop.Remove(); }
  void Describe(Fields& fields) override { _backdrop.Describe(fields); }

 private:
  Backdrop _backdrop{{0, 0, 0, 0.8f}};
};

// In these, "keep" means the value that the part has when the view is made.
class ViewTransitionCanvasGroup : public ViewTransition {
 public:
  Tween GetTween(Component& part, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Ease _ease = Ease::Linear;
  // By default a part fades in from 0 to the alpha it has.
  bool _keepEnd = true, _keepStart = false;
  float _alphaEnd = 0, _alphaStart = 0;
};

class ViewTransitionTransform : public ViewTransition {
 public:
  void Describe(Fields& fields) override;

 protected:
  // An authored value counts only while its "keep" flag is off.
  Vec3 EndOr(const Vec3& now) const { return _keepEnd ? now : _valueEnd; }
  Vec3 StartOr(const Vec3& now) const { return _keepStart ? now : _valueStart; }

  Ease _ease = Ease::Linear;

 private:
  // With these defaults a movement starts at zero and ends where the part already is.
  bool _keepEnd = true, _keepStart = false;
  Vec3 _valueEnd{0, 0, 0}, _valueStart{0, 0, 0};
};

class ViewTransitionTransformMove : public ViewTransitionTransform {
 public:
  Tween GetTween(Component& part, float duration) override;
};

class ViewTransitionTransformRotate : public ViewTransitionTransform {
 public:
  Tween GetTween(Component& part, float duration) override;
  void Describe(Fields& fields) override;

 private:
  RotateMode _rotateMode = RotateMode::FullTurn;
};

class ViewTransitionTransformScale : public ViewTransitionTransform {
 public:
  Tween GetTween(Component& part, float duration) override;
};

}  // namespace Parlex
