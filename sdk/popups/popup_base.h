#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace Welkor {

// A panel that the services show over the game. It is not on the game's popup stack.
class PopupBase : public Component {
 public:
  virtual void Show();
  virtual void Hide();
  bool IsShown() const { return _isShown; }
  void ForceHideImmediate();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  virtual void OnShown() {}   // after its animation
  virtual void OnHidden() {}  // after its animation

 private:
  void Animate(float from, float to, std::function<void()> onComplete);

  Ref<SceneObject> _root;  // on while it is shown
  Ref<Transform> _popup;   // grows and shrinks
  float _animDuration = 0.25f;
  float _showStartScale = 0.85f, _hideEndScale = 0.85f;
  bool _useUnscaledTime = true;
  bool _restartOnShow = true;  // a second Show plays again

  Tween _anim;
  bool _isShown = false;
};

}  // namespace Welkor
