/*
 * Turns a list of authored steps into one tween sequence and drives it as its component is enabled
 * and disabled. Get calls Build only when no live sequence is left, so a killed or auto-killed one
 * is replaced on demand. The enable and disable actions work on that same sequence, while the
 * rules decide whether it comes paused and whether enabling without an action builds it.
 */
#include "base/ui/animation/animation_sequence.h"

#include "base/ui/animation/animation_sequence_steps.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(AnimationSequence, "Parlex.Utilities.Animations.AnimationSequence", MonoBase)
    .Callable("Play", &AnimationSequence::Play)
    .Callable("Restart", &AnimationSequence::Restart)
    .Callable("PlayForward", &AnimationSequence::PlayForward)
    .Callable("PlayBackwards", &AnimationSequence::PlayBackwards)
    .Callable("Pause", &AnimationSequence::Pause);

AnimationSequencePlan::AnimationSequencePlan(Component& component,
                                             const AnimationSequenceRules& rules)
    : _component(component), _rules(rules) {}
// Defined where the step type is complete, which destroying the owned steps needs.
AnimationSequencePlan::~AnimationSequencePlan() = default;

void AnimationSequencePlan::Describe(Fields& fields) {
  fields("_steps", _steps);
  fields("_isAutoKill", _isAutoKill);
  fields("_actionOnEnable", _actionOnEnable);
  fields("_actionOnDisable", _actionOnDisable);
  fields("_loopCount", _loopCount);
  fields("_loopType", _loopType);
  fields("_updateType", _updateType);
  fields("_isIndependentUpdate", _isIndependentUpdate);
  fields("_delay", _delay);
}

Ref<RectTransform> AnimationSequencePlan::Rect() {
  if (!_rectTransform) _rectTransform = _component.GetRect();
  return _rectTransform;
}

Sequence AnimationSequencePlan::Get() {
  if (!_sequence.IsAlive()) Build();
  return _sequence;
}

void AnimationSequencePlan::Build() {
  _sequence = Sequence::Make(&_component);
  // List order counts: a step may read its target's value after the step before has moved it, so
  // two relative moves of 1 from 0 end at 1 and 2. Empty entries are skipped.
  for (Owned<AnimationSequenceStep>& step : _steps)
    if (step) step->AddToSequence(*this, _sequence);
  _sequence.SetAutoKill(_isAutoKill)
      .SetLoops(_loopCount, _loopType)
      .SetDelay(_delay)
      .SetStage(_updateType, _isIndependentUpdate);
  if (_rules.pausesWhenBuilt) _sequence.Pause();
}

void AnimationSequencePlan::OnEnable() {
  if (!_actionOnEnable && !_rules.buildsOnEnable) return;
  Get();
  if (_actionOnEnable.Has(ActionOnEnable::Complete)) {
    // If another action follows, it still needs the sequence.
    bool isLast = _actionOnEnable == FlagSet{ActionOnEnable::Complete};
    // Completing would end an auto-killed sequence; with Complete|Restart (4 + 2 = 6, not 4) it
    // stays alive for the Restart below.
    _sequence.SetAutoKill(_isAutoKill && isLast);
    _sequence.Complete();
    _sequence.SetAutoKill(_isAutoKill);
  }
  // Tested in this order however the names were authored, so PlayBackwards has the last word.
  if (_actionOnEnable.Has(ActionOnEnable::Restart)) _sequence.Restart();
  if (_actionOnEnable.Has(ActionOnEnable::PlayFoward)) _sequence.PlayForward();
  if (_actionOnEnable.Has(ActionOnEnable::PlayBackwards)) _sequence.PlayBackwards();
}

void AnimationSequencePlan::OnDisable() {
  if (_actionOnDisable.Has(ActionOnDisable::Pause)) _sequence.Pause();
  if (_actionOnDisable.Has(ActionOnDisable::Kill)) _sequence.Kill();
}

void AnimationSequence::OnEnable() {
  MonoBase::OnEnable();
  _plan.OnEnable();
}

void AnimationSequence::OnDisable() {
  MonoBase::OnDisable();
  _plan.OnDisable();
}

}  // namespace Parlex
