#pragma once

#include "base/core/components/mono_base.h"
#include "base/ui/animation/flag_set.h"
#include "engine/tween/tween.h"

namespace Parlex {

class AnimationSequenceStep;

enum class ActionOnEnable { Restart = 2, Complete = 4, PlayFoward = 8, PlayBackwards = 16 };
ENUM_NAMES(ActionOnEnable, Restart, Complete, PlayFoward, PlayBackwards)
enum class ActionOnDisable { Kill = 2, Pause = 4 };
ENUM_NAMES(ActionOnDisable, Kill, Pause)

// Where the libraries' sequences differ.
struct AnimationSequenceRules {
  bool pausesWhenBuilt = true;
  bool buildsOnEnable = true;         // else only when there is something to do
  bool leavesTargetsAtEnd = true;     // else building moves nothing
  bool transformsAlwaysStart = true;  // else only steps that ask for it have a start of their own
  bool measuresTheWay = true;         // a speed counts the way that a relative step really goes
};

// A list of authored steps and the sequence that is built from it, for the component it is in.
class AnimationSequencePlan {
 public:
  AnimationSequencePlan(Component& component, const AnimationSequenceRules& rules);
  ~AnimationSequencePlan();

  Sequence Get();  // built anew when it is gone
  Sequence Current() const { return _sequence; }

  void OnEnable();
  void OnDisable();
  void Describe(Fields& fields);

  // For use by the steps.
  Component& Owner() const { return _component; }
  const AnimationSequenceRules& Rules() const { return _rules; }
  Ref<RectTransform> Rect();

 private:
  void Build();

  Component& _component;
  const AnimationSequenceRules _rules;

  std::vector<Owned<AnimationSequenceStep>> _steps;
  bool _isAutoKill = true;  // gone when it has completed
  FlagSet<ActionOnEnable> _actionOnEnable;
  FlagSet<ActionOnDisable> _actionOnDisable;
  int _loopCount = 0;
  TweenLoop _loopType = TweenLoop::Restart;
  TweenStage _updateType = TweenStage::Normal;
  bool _isIndependentUpdate = false;  // on unscaled time
  float _delay = 0;

  Sequence _sequence;
  Ref<RectTransform> _rectTransform;
};

// Plays authored steps on its own object or on others:
//   _animCountdown->sequence().Restart();
// Building leaves every target where its last step ends; the start shows once it plays.
class AnimationSequence : public MonoBase {
 public:
  Sequence sequence() { return _plan.Get(); }  // built when there is none

  // These do nothing while there is no sequence.
  void Play() { _plan.Current().Play(); }
  void Restart() { _plan.Current().Restart(); }
  void PlayForward() { _plan.Current().PlayForward(); }
  void PlayBackwards() { _plan.Current().PlayBackwards(); }
  void Pause() { _plan.Current().Pause(); }

  void Describe(Fields& fields) override { _plan.Describe(fields); }
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { _plan.Current().Kill(); }

 private:
  AnimationSequencePlan _plan{*this, {}};
};

}  // namespace Parlex
