/*
 * Builds the tweens of the authored steps and adds them to a sequence. For a tween step,
 * AddToSequence calls GetTween, which finds the target and lets WayFrom work out start, end and
 * duration from its present value; StepTiming::AddTo then sets ease, stage and loops and places
 * the tween. Under the rule leavesTargetsAtEnd, GetTween also moves the target to the end value,
 * so that the next step on that target measures from there.
 */
#include "base/ui/animation/animation_sequence_steps.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(AnimationSequenceStep, "Parlex.Utilities.Animations.AnimationSequenceStep");
REGISTER_TYPE(AnimationSequenceStepCallback,
              "Parlex.Utilities.Animations.AnimationSequenceStepCallback", AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepInterval,
              "Parlex.Utilities.Animations.AnimationSequenceStepInterval", AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepCanvasGroup,
              "Parlex.Utilities.Animations.AnimationSequenceStepCanvasGroup",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepGraphicColor,
              "Parlex.Utilities.Animations.AnimationSequenceStepGraphicColor",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepSpriteRenderer,
              "Parlex.Utilities.Animations.AnimationSequenceStepSpriteRenderer",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepRectTransformAnchorPos,
              "Parlex.Utilities.Animations.AnimationSequenceStepRectTransformAnchorPos",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepRectTransformAnchorPos3D,
              "Parlex.Utilities.Animations.AnimationSequenceStepRectTransformAnchorPos3D",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepTransformMove,
              "Parlex.Utilities.Animations.AnimationSequenceStepTransformMove",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepTransformRotate,
              "Parlex.Utilities.Animations.AnimationSequenceStepTransformRotate",
              AnimationSequenceStep);
REGISTER_TYPE(AnimationSequenceStepTransformScale,
              "Parlex.Utilities.Animations.AnimationSequenceStepTransformScale",
              AnimationSequenceStep);

namespace {

// The net change over all four channels, summed before the sign is dropped: from (1, 1, 1, 1) to
// (1, 1, 1, 0) is 1, which takes half a second at a speed of 2.
float ColorDistance(const Color& from, const Color& to) {
  return std::abs((to.r + to.g + to.b + to.a) - (from.r + from.g + from.b + from.a));
}
float Distance(const Vec3& from, const Vec3& to) { return glm::distance(from, to); }
// Leaves out z: from (0, 0, 0) to (3, 4, 12) is 5 here and 13 with Distance.
float FlatDistance(const Vec3& from, const Vec3& to) { return glm::distance(Vec2(from), Vec2(to)); }

}  // namespace

void AnimationSequenceStepCallback::AddToSequence(AnimationSequencePlan&,
                                                  const Sequence& sequence) {
  // The call keeps a bare pointer to this step, so the step must live as long as the sequence can
  // raise it.
  auto call = [this] { _callback.Raise(); };
  if (_isInserted)
    sequence.InsertCallback(_insertTime, call);
  else
    sequence.AppendCallback(call);
}

void AnimationSequenceStepCallback::Describe(Fields& fields) {
  fields("_isInserted", _isInserted);
  fields("_insertTime", _insertTime);
  fields("_callback", _callback);
}

void StepTiming::AddTo(const Sequence& sequence, const Tween& tween) const {
  using AddType = AnimationSequenceStep::AddType;
  // A step without a target comes with an empty tween; it is left out and takes no time in the
  // sequence.
  if (!tween.IsAlive()) return;
  // These loops repeat this one step; the loops of the whole sequence are set by the plan when it
  // is built.
  tween.SetEase(_ease).SetStage(_updateType, _isIndependentUpdate).SetLoops(_loopTime, _loopType);
  switch (_addType) {
    case AddType::Append: sequence.Append(tween); break;
    case AddType::Join: sequence.Join(tween); break;
    case AddType::Insert: sequence.Insert(_insertTime, tween); break;
  }
}

void StepTiming::Describe(Fields& fields) {
  fields("_addType", _addType);
  fields("_insertTime", _insertTime);
  fields("_duration", _duration);
  fields("_ease", _ease);
  fields("_updateType", _updateType);
  fields("_isIndependentUpdate", _isIndependentUpdate);
  fields("_loopTime", _loopTime);
  fields("_loopType", _loopType);
}

void AnimationSequenceStepTween::AddToSequence(AnimationSequencePlan& plan,
                                               const Sequence& sequence) {
  _timing.AddTo(sequence, GetTween(plan));
}

void AnimationSequenceStepTween::Describe(Fields& fields) {
  // Described straight among the step's own fields, so in a file _duration stands beside _value,
  // not in a nested object.
  _timing.Describe(fields);
  fields("_isSelf", _isSelf);
  fields("_isSpeedBased", _isSpeedBased);
  fields("_relative", _relative);
  fields("_changeStartValue", _changeStartValue);
}

Tween AnimationSequenceStepCanvasGroup::GetTween(AnimationSequencePlan& plan) {
  Ref<CanvasGroup> group = Target(plan);
  if (!group) return {};
  // Must read the alpha before SetAlpha below changes it: the present value is the default start
  // and the base of a relative step. The tween gets that start from way, although the target
  // already stands at the end.
  auto way = WayFrom(plan, group->Alpha(), _alpha, _alphaStart,
                     [](float from, float to) { return std::abs(to - from); });
  if (plan.Rules().leavesTargetsAtEnd) group->SetAlpha(way.end);
  return Started(Tween::Fade(group, way.end, way.duration), way);
}

void AnimationSequenceStepCanvasGroup::Describe(Fields& fields) {
  AnimationSequenceStepAction::Describe(fields);
  fields("_alpha", _alpha);
  fields("_alphaStart", _alphaStart);
}

template <class T>
Tween AnimationSequenceStepColor<T>::GetTween(AnimationSequencePlan& plan) {
  // The base class depends on T, so its members are found only through this->.
  Ref<T> target = this->Target(plan);
  if (!target) return {};
  auto way = this->WayFrom(plan, target->GetColor(), _value, _valueStart, ColorDistance);
  if (plan.Rules().leavesTargetsAtEnd) target->SetColor(way.end);
  return this->Started(Tween::Tint(target, way.end, way.duration), way);
}

template <class T>
void AnimationSequenceStepColor<T>::Describe(Fields& fields) {
  AnimationSequenceStepAction<T>::Describe(fields);
  fields("_value", _value);
  fields("_valueStart", _valueStart);
}
// The member bodies are only in this source file, so a step for another T needs its own line here.
template class AnimationSequenceStepColor<Graphic>;
template class AnimationSequenceStepColor<SpriteRenderer>;

void AnimationSequenceStepRectTransform::Describe(Fields& fields) {
  AnimationSequenceStepAction::Describe(fields);
  fields("_value", _value);
  fields("_valueStart", _valueStart);
  fields("_snapping", _snapping);
}

Tween AnimationSequenceStepRectTransformAnchorPos::GetTween(AnimationSequencePlan& plan) {
  // Rect() keeps the transform it finds, so the anchor steps on the plan's own object share one
  // lookup.
  Ref<RectTransform> rect = _isSelf ? plan.Rect() : _owner;
  if (!rect) return {};
  // Only x and y of the authored values count; z is dropped before anything is measured.
  auto way = WayFrom(plan, rect->AnchoredPosition(), Vec2(_value), Vec2(_valueStart),
                     [](const Vec2& from, const Vec2& to) { return glm::distance(from, to); });
  if (plan.Rules().leavesTargetsAtEnd) rect->SetAnchoredPosition(way.end);
  return Started(Tween::AnchoredMove(rect, way.end, way.duration), way).SetSnapping(_snapping);
}

Tween AnimationSequenceStepRectTransformAnchorPos3D::GetTween(AnimationSequencePlan& plan) {
  Ref<RectTransform> rect = _isSelf ? plan.Rect() : _owner;
  if (!rect) return {};
  // Matters for speed-based steps alone: at a speed of 5, a way of (3, 4, 12) lasts 2.6 seconds,
  // or 1 second when z isn't counted.
  auto way = WayFrom(plan, rect->AnchoredPosition3D(), _value, _valueStart,
                     plan.Rules().measuresTheWay ? Distance : FlatDistance);
  if (plan.Rules().leavesTargetsAtEnd) rect->SetAnchoredPosition3D(way.end);
  return Started(Tween::AnchoredMove3D(rect, way.end, way.duration), way).SetSnapping(_snapping);
}

void AnimationSequenceStepTransform::Describe(Fields& fields) {
  AnimationSequenceStepAction::Describe(fields);
  fields("_value", _value);
  fields("_valueStart", _valueStart);
}

Tween AnimationSequenceStepTransformMove::GetTween(AnimationSequencePlan& plan) {
  Ref<Transform> moved = Target(plan);
  if (!moved) return {};
  auto way = WayFrom(plan, moved->LocalPosition(), _value, _valueStart, Distance, true);
  if (plan.Rules().leavesTargetsAtEnd) moved->SetLocalPosition(way.end);
  return Started(Tween::LocalMove(moved, way.end, way.duration), way).SetSnapping(_snapping);
}

void AnimationSequenceStepTransformMove::Describe(Fields& fields) {
  AnimationSequenceStepTransform::Describe(fields);
  fields("_snapping", _snapping);
}

Tween AnimationSequenceStepTransformRotate::GetTween(AnimationSequencePlan& plan) {
  Ref<Transform> turned = Target(plan);
  if (!turned) return {};
  // A relative turn is measured over the Euler angles, so (0, 90, 0) at a speed of 2 lasts 45
  // seconds if the start isn't changed. An absolute one, under measuresTheWay, takes the angle
  // between the two triples as vectors, and counts 0 where a triple is zero and has no direction.
  bool isWay = _relative || !plan.Rules().measuresTheWay;
  auto distance = [isWay](const Vec3& from, const Vec3& to) {
    if (isWay) return glm::distance(from, to);
    return glm::length(from) * glm::length(to) < 1e-15f ? 0.0f : Angle(from, to);
  };
  auto way = WayFrom(plan, turned->LocalEulerAngles(), _value, _valueStart, distance, true);
  // These modes add their angles to the start by themselves.
  bool adds = _rotateMode == RotateMode::WorldAxisAdd || _rotateMode == RotateMode::LocalAxisAdd;
  // WayFrom has already added the present angles to the end, and the mode would add them again:
  // from (0, 30, 0) by (0, 90, 0) the end is 120 so far, and the mode needs 90. The duration is
  // worked out by then and stays as it is.
  if (adds && _relative) way.end = _value;
  Tween tween = Started(Tween::LocalRotate(turned, way.end, way.duration, _rotateMode), way);
  if (plan.Rules().leavesTargetsAtEnd) {
    Quat start = EulerDegrees(way.start.value_or(turned->LocalEulerAngles()));
    Quat end = EulerDegrees(way.end);
    // Quaternion products depend on their order: start * end adds the turn about the target's own
    // turned axes, end * start about the axes outside it.
    turned->SetLocalRotation(!adds                                     ? end
                             : _rotateMode == RotateMode::LocalAxisAdd ? start * end
                                                                       : end * start);
  }
  return tween;
}

void AnimationSequenceStepTransformRotate::Describe(Fields& fields) {
  AnimationSequenceStepTransform::Describe(fields);
  fields("_rotateMode", _rotateMode);
}

Tween AnimationSequenceStepTransformScale::GetTween(AnimationSequencePlan& plan) {
  Ref<Transform> scaled = Target(plan);
  if (!scaled) return {};
  // A relative scale is added, not multiplied: 2 with a value of 0.5 becomes 2.5.
  auto way = WayFrom(plan, scaled->LocalScale(), _value, _valueStart, Distance, true);
  if (plan.Rules().leavesTargetsAtEnd) scaled->SetLocalScale(way.end);
  return Started(Tween::Scale(scaled, way.end, way.duration), way);
}

}  // namespace Parlex
