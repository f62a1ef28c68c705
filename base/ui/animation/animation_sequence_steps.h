/*
 * Declares the kinds of step a sequence can be authored from and the arithmetic that the tween
 * steps share. Callback and interval steps act on the sequence directly, while tween steps get a
 * tween from GetTween and pass it to their StepTiming. WayFrom and Started hold the common rules
 * for relative values, changed starts and speeds, and Target picks between the plan's own object
 * and an authored owner, so a concrete step adds little more than its property and its distance.
 */
#pragma once

#include "base/ui/animation/animation_sequence.h"
#include "engine/core/authored_event.h"
#include "engine/render/sprite.h"
#include "engine/text/graphic.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {

// One entry of an authored sequence.
class AnimationSequenceStep : public Object {
 public:
  enum class AddType { Append, Join, Insert };

  virtual void AddToSequence(AnimationSequencePlan&, const Sequence&) {}
};
ENUM_NAMES_IN_CLASS(AnimationSequenceStep::AddType, Append, Join, Insert)

class AnimationSequenceStepCallback : public AnimationSequenceStep {
 public:
  void AddToSequence(AnimationSequencePlan& plan, const Sequence& sequence) override;
  void Describe(Fields& fields) override;

 private:
  bool _isInserted = false;  // else at the end of what is there already
  float _insertTime = 0;
  AuthoredEvent<> _callback;
};

class AnimationSequenceStepInterval : public AnimationSequenceStep {
 public:
  void AddToSequence(AnimationSequencePlan&, const Sequence& sequence) override {
    sequence.AppendInterval(_duration);
  }
  void Describe(Fields& fields) override { fields("_duration", _duration); }

 private:
  float _duration = 0;
};

// When and how a step's tween plays within its sequence.
class StepTiming {
 public:
  // A speed instead of seconds when the step is speed-based; the tween's real duration is the one
  // in WayFrom's result.
  float Duration() const { return _duration; }
  void AddTo(const Sequence& sequence, const Tween& tween) const;
  void Describe(Fields& fields);

 private:
  AnimationSequenceStep::AddType _addType = AnimationSequenceStep::AddType::Append;
  float _insertTime = 0;
  float _duration = 1;
  Ease _ease = Ease::Linear;
  TweenStage _updateType = TweenStage::Normal;
  bool _isIndependentUpdate = false;
  // A count, passed to SetLoops, not a time.
  int _loopTime = 0;
  TweenLoop _loopType = TweenLoop::Restart;
};

// A step that moves one property; the classes below say which.
class AnimationSequenceStepTween : public AnimationSequenceStep {
 public:
  // Empty when there is no target. It may also move the target to its end, so calling it twice for
  // one build would add a relative value twice.
  virtual Tween GetTween(AnimationSequencePlan& plan) = 0;

  void AddToSequence(AnimationSequencePlan& plan, const Sequence& sequence) override;
  void Describe(Fields& fields) override;

 protected:
  template <class V>
  struct Way {
    V end;
    float duration;
    std::optional<V> start;  // none: the target's value when it plays
  };
  template <class V, class Distance>
  Way<V> WayFrom(const AnimationSequencePlan& plan, const V& now, const V& value,
                 const V& valueStart, Distance distance, bool isTransform = false) const {
    // Relative from 5 by 2 ends at 7. The start is recorded as 5 now, so that moving the target to
    // its end afterwards doesn't lose it.
    Way<V> way{_relative ? now + value : value, _timing.Duration(), now};
    if (_changeStartValue) way.start = valueStart;
    // Under this rule a step without a changed start begins wherever the target is when it plays,
    // and an authored start follows _relative too: 1 from 5 means 6, not 1.
    if (isTransform && !plan.Rules().transformsAlwaysStart) {
      way.start.reset();
      if (_changeStartValue) way.start = _relative ? now + valueStart : valueStart;
    }
    if (_isSpeedBased) {
      // From 5 by 2, the travelled way is 2; without measuresTheWay it is the distance between 5
      // and the bare value 2, which is 3. At a speed of 2 that makes 1 or 1.5 seconds. Absolute
      // steps measure from the present value, even with a changed start.
      bool travelled = _relative && plan.Rules().measuresTheWay;
      float length = travelled ? distance(way.start.value_or(now), way.end) : distance(now, value);
      // A speed of 0 or less gives a duration of 0 instead of a division by zero.
      way.duration = _timing.Duration() > 0 ? length / _timing.Duration() : 0;
    }
    return way;
  }
  template <class V>
  static Tween Started(const Tween& tween, const Way<V>& way) {
    return way.start ? tween.From(*way.start) : tween;
  }

  bool _isSelf = true;    // the target is on the sequence's own object
  bool _relative = true;  // the value is added to the target's own
 private:
  StepTiming _timing;
  bool _isSpeedBased = false;  // its duration is then a speed, in units a second
  bool _changeStartValue = false;
};

template <class T>
class AnimationSequenceStepAction : public AnimationSequenceStepTween {
 public:
  void Describe(Fields& fields) override {
    AnimationSequenceStepTween::Describe(fields);
    fields("_owner", _owner);
  }

 protected:
  Ref<T> Target(const AnimationSequencePlan& plan) const {
    // The result may be null, so each GetTween tests it before use.
    return _isSelf ? plan.Owner().Get<T>() : _owner;
  }

  // Used only when _isSelf is off.
  Ref<T> _owner;
};

class AnimationSequenceStepCanvasGroup : public AnimationSequenceStepAction<CanvasGroup> {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
  void Describe(Fields& fields) override;

 private:
  float _alpha = 1, _alphaStart = 0;
};

template <class T>
class AnimationSequenceStepColor : public AnimationSequenceStepAction<T> {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
  void Describe(Fields& fields) override;

 private:
  Color _value = Color::White, _valueStart = Color::White;
};
class AnimationSequenceStepGraphicColor : public AnimationSequenceStepColor<Graphic> {};
class AnimationSequenceStepSpriteRenderer : public AnimationSequenceStepColor<SpriteRenderer> {};

class AnimationSequenceStepRectTransform : public AnimationSequenceStepAction<RectTransform> {
 public:
  void Describe(Fields& fields) override;

 protected:
  Vec3 _value{0, 0, 0}, _valueStart{0, 0, 0};
  bool _snapping = false;  // to whole units
};

class AnimationSequenceStepRectTransformAnchorPos : public AnimationSequenceStepRectTransform {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
};

class AnimationSequenceStepRectTransformAnchorPos3D : public AnimationSequenceStepRectTransform {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
};

class AnimationSequenceStepTransform : public AnimationSequenceStepAction<Transform> {
 public:
  void Describe(Fields& fields) override;

 protected:
  Vec3 _value{0, 0, 0}, _valueStart{0, 0, 0};
};

class AnimationSequenceStepTransformMove : public AnimationSequenceStepTransform {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
  void Describe(Fields& fields) override;

 private:
  bool _snapping = false;
};

class AnimationSequenceStepTransformRotate : public AnimationSequenceStepTransform {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
  void Describe(Fields& fields) override;

 private:
  RotateMode _rotateMode = RotateMode::Fast;
};

class AnimationSequenceStepTransformScale : public AnimationSequenceStepTransform {
 public:
  Tween GetTween(AnimationSequencePlan& plan) override;
};

}  // namespace Parlex
