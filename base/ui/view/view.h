#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/core/authored_event.h"
#include "engine/core/task.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {

class View;

// A tween over a view's whole transition, which is one unit long.
class ViewExtra : public Object {
 public:
  virtual Tween GetTween(View&, float /*duration*/) { return {}; }
  virtual void OnViewClosed() {}
};

class ViewTransitionEntity;

// One movement of a part of the view.
class ViewTransition : public Object {
 public:
  virtual Tween GetTween(ViewTransitionEntity&, float /*duration*/) { return {}; }
};

// On a part of a view that moves when the view comes and goes.
class ViewTransitionEntity : public MonoBase {
 public:
  void Apply(const Sequence& sequence);
  void Describe(Fields& fields) override;

 private:
  float _duration = 1, _insertTime = 0;  // in shares of the transition
  std::vector<Owned<ViewTransition>> _transitions;
};

// A screen-sized part of the interface on the view stack. Transitions run on unscaled time; a new
// one ends the running one without a word.
class View : public MonoCached {
 public:
  AuthoredEvent<> onOpenStart, onOpenEnd, onCloseStart, onCloseEnd;
  AuthoredEvent<> onShowStart, onShowEnd, onHideStart, onHideEnd;

  void Open() { ProcessOpen(false); }
  void Close();
  void Block();   // another view lies on top
  void Reveal();  // and is gone again
  bool IsClosing() const { return _isClosing; }
  Ref<::CanvasGroup> CanvasGroup();

  Task<> ProcessOpen(bool isShow);
  Task<> ProcessClose(bool isHiding);

  void Describe(Fields& fields) override;
  void OnDestroy() override;

 private:
  void ConstructSequence();
  void SetInteractable(bool interactable);

  float _openDuration = 0.1f, _closeDuration = 0.1f;  // seconds
  std::vector<Owned<ViewExtra>> _extras;
  bool _hideOnBlock = false;
  std::vector<Ref<ViewTransitionEntity>> _transitionEntities;
  bool _destroyOnClose = true, _destroyOnHide = false, _setInactiveOnCloseIfNotDestroy = false;

  CancelToken _cancelToken;
  Sequence _sequence;
  Ref<::CanvasGroup> _canvasGroup;
  bool _isClosing = false;
  bool _isBlocked = false;  // stays so when its opening ends below another view
};

}  // namespace Parlex
