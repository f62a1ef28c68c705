/*
 * Turns the settings of floating text animations into tweens and places them on a timeline. Apply
 * and ApplyB work out length and start from the text's live time and the shares in _durationRage,
 * then ask GetTween or GetTweenB for the movement itself. The subclasses fade the canvas group or
 * move or scale a transform, and random points are drawn anew for each tween. For moves and scales
 * the second path differs mainly in the ease, which passes through EaseMapper first.
 */
#include "base/ui/widgets/world_text_animations.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(TextWorldCanvasAnimation, "Parlex.Utilities.Text.TextWorldCanvasAnimation");
REGISTER_TYPE(TextWorldCanvasAnimationFade, "Parlex.Utilities.Text.TextWorldCanvasAnimationFade",
              TextWorldCanvasAnimation);
REGISTER_TYPE(TextWorldCanvasAnimationLocalMove,
              "Parlex.Utilities.Text.TextWorldCanvasAnimationLocalMove", TextWorldCanvasAnimation);
REGISTER_TYPE(TextWorldCanvasAnimationMove, "Parlex.Utilities.Text.TextWorldCanvasAnimationMove",
              TextWorldCanvasAnimation);
REGISTER_TYPE(TextWorldCanvasAnimationScale, "Parlex.Utilities.Text.TextWorldCanvasAnimationScale",
              TextWorldCanvasAnimation);

namespace {

Transform& MovedBy(const Ref<Transform>& target, UITextWorldCanvas& text) {
  return target ? *target : text.GetTransform();
}

// In 3D the second number becomes z, so the circle lies flat: (1, 2) gives (1, 0, 2). Otherwise
// the circle stands upright and the result is (1, 2, 0).
Vec3 OnPlane(const Vec2& point, bool is3D) {
  return is3D ? Vec3(point.x, 0, point.y) : Vec3(point, 0);
}

// The length of the random point is normalized away, so callers that multiply by a radius land on
// the edge of the circle, not somewhere inside it.
Vec2 RandomDirection() { return Normalized(Random::Global().InsideUnitCircle()); }

}  // namespace

Ease EaseMapper::MapEase(Ease ease) {
  // The numbers 2 to 31 pass unchanged. All others, such as 1 and 32, come out as Linear.
  int number = static_cast<int>(ease);
  return number >= 2 && number < 32 ? ease : Ease::Linear;
}

// A live time of 2 seconds with the shares 0.25 and 0.75 gives 1 second. The lower bound keeps the
// length positive when the shares are equal or reversed or the live time is 0.
float TextWorldCanvasAnimation::Duration(const UITextWorldCanvas& text) const {
  return std::max(text.LiveTime() * (_durationRage.y - _durationRage.x), 0.01f);
}

// Places the tween at a time of the sequence: a live time of 2 and a first share of 0.25 insert it
// at 0.5 seconds. A start of 0 or below is joined instead.
void TextWorldCanvasAnimation::Apply(UITextWorldCanvas& text, const Sequence& sequence) {
  Tween tween = GetTween(text, Duration(text));
  float start = text.LiveTime() * _durationRage.x;
  if (start > 0)
    sequence.Insert(start, tween);
  else
    sequence.Join(tween);
}

// Uses the same length and start as Apply, but the start becomes a chained delay. With a start of
// 0.5 seconds, a group that already lasts 1 second begins this tween at 1.5 seconds.
void TextWorldCanvasAnimation::ApplyB(UITextWorldCanvas& text, const TweenGroup& sequence) {
  TweenHandle tween = GetTweenB(text, Duration(text));
  float start = text.LiveTime() * _durationRage.x;
  if (start > 0)
    sequence.ChainDelay(start).Chain(tween);
  else
    sequence.Group(tween);
}

// Sets the start value explicitly, so the fade does not depend on the alpha the group happens to
// have.
Tween TextWorldCanvasAnimationFade::GetTween(UITextWorldCanvas& text, float duration) {
  return Tween::Fade(text.CanvasGroup(), _fadeEnd, duration).From(_fadeStart).SetEase(_curve);
}

void TextWorldCanvasAnimationFade::Describe(Fields& fields) {
  // The base call adds _durationRage. Without it the timing would be missing from the described
  // fields.
  TextWorldCanvasAnimation::Describe(fields);
  fields("_fadeStart", _fadeStart);
  fields("_fadeEnd", _fadeEnd);
  fields("_curve", _curve);
}

void TextWorldCanvasAnimationLocalMove::Config::Describe(Fields& fields) {
  fields("type", type);
  fields("absolutePoint", absolutePoint);
  fields("randomRadius", randomRadius);
}

// A random point lies inside a sphere around the parent's origin. Without _is3D the z is dropped
// from fixed points too: (1, 2, 3) becomes (1, 2, 0).
Vec3 TextWorldCanvasAnimationLocalMove::PointOf(const Config& config) const {
  Vec3 point = config.type == Point::Absolutely
                   ? config.absolutePoint
                   : Random::Global().InsideUnitSphere() * config.randomRadius;
  return _is3D ? point : Vec3(Vec2(point), 0);
}

Tween TextWorldCanvasAnimationLocalMove::Make(UITextWorldCanvas& text, float duration, Ease ease) {
  // Both points are settled when the tween is made. Two random ones are independent draws, and the
  // next tween gets new ones.
  Vec3 start = PointOf(_startConfig), end = PointOf(_endConfig);
  return Tween::LocalMove(MovedBy(_target, text), end, duration).From(start).SetEase(ease);
}

Tween TextWorldCanvasAnimationLocalMove::GetTween(UITextWorldCanvas& text, float duration) {
  return Make(text, duration, _ease);
}
TweenHandle TextWorldCanvasAnimationLocalMove::GetTweenB(UITextWorldCanvas& text, float duration) {
  return Make(text, duration, EaseMapper::MapEase(_ease));
}

void TextWorldCanvasAnimationLocalMove::Describe(Fields& fields) {
  TextWorldCanvasAnimation::Describe(fields);
  fields("_target", _target);
  fields("_startConfig", _startConfig);
  fields("_endConfig", _endConfig);
  fields("_is3D", _is3D);
  fields("_ease", _ease);
}

void TextWorldCanvasAnimationMove::MoveLocalConfig::Describe(Fields& fields) {
  fields("startType", startType);
  fields("startRadius", startRadius);
  fields("startPosition", startPosition);
  fields("endType", endType);
  fields("endRadius", endRadius);
  fields("endPosition", endPosition);
  fields("is3D", is3D);
}

// LocalMove means a fixed position here, while RandomInCircle means a point on the edge of a
// circle around the parent's origin. The plane follows the is3D of the config, not _is3D, and a
// fixed position keeps its z either way.
Vec3 TextWorldCanvasAnimationMove::Start() const {
  if (_localConfig.startType == MoveType::LocalMove) return _localConfig.startPosition;
  return OnPlane(RandomDirection() * _localConfig.startRadius, _localConfig.is3D);
}
Vec3 TextWorldCanvasAnimationMove::End() const {
  if (_localConfig.endType == MoveType::LocalMove) return _localConfig.endPosition;
  return OnPlane(RandomDirection() * _localConfig.endRadius, _localConfig.is3D);
}

// Moves in world space, from where the transform stands when the tween is made to a point exactly
// _radius away from base.
Tween TextWorldCanvasAnimationMove::MoveOut(Transform& moved, const Vec3& base, float duration,
                                            Ease ease) const {
  Vec3 end = base + OnPlane(RandomDirection() * _radius, _is3D);
  return Tween::Move(moved, end, duration).From(moved.Position()).SetEase(ease);
}

Tween TextWorldCanvasAnimationMove::GetTween(UITextWorldCanvas& text, float duration) {
  Transform& moved = MovedBy(_target, text);
  // The end lies around the text even when _target names another transform, which still sets out
  // from its own position.
  if (_type == MoveType::RandomInCircle)
    return MoveOut(moved, text.GetTransform().Position(), duration, _ease);
  // The end is drawn first here, the start first in GetTweenB. With two random points this decides
  // which draw goes to which.
  Vec3 end = End(), start = Start();
  return Tween::LocalMove(moved, end, duration).From(start).SetEase(_ease);
}

TweenHandle TextWorldCanvasAnimationMove::GetTweenB(UITextWorldCanvas& text, float duration) {
  Transform& moved = MovedBy(_target, text);
  Ease ease = EaseMapper::MapEase(_ease);
  // The end lies around the moved transform itself. This equals GetTween only while no _target is
  // set.
  if (_type == MoveType::RandomInCircle) return MoveOut(moved, moved.Position(), duration, ease);
  Vec3 start = Start(), end = End();
  return Tween::LocalMove(moved, end, duration).From(start).SetEase(ease);
}

void TextWorldCanvasAnimationMove::Describe(Fields& fields) {
  TextWorldCanvasAnimation::Describe(fields);
  fields("_target", _target);
  fields("_type", _type);
  fields("_radius", _radius);
  fields("_localConfig", _localConfig);
  fields("_is3D", _is3D);
  fields("_ease", _ease);
}

Tween TextWorldCanvasAnimationScale::Make(UITextWorldCanvas& text, float duration,
                                          Ease ease) const {
  Transform& scaled = MovedBy(_target, text);
  // Only x is read, and it stands for all three axes: at a scale of 2 the defaults run from 0.6 to
  // 2. It is read when the tween is made, so a scale tween still running then would pass on its
  // size of that moment.
  float unit = _relative ? scaled.LocalScale().x : 1;
  // The curve wins over the ease, so with _useCurve the mapping in GetTweenB has no effect.
  return Tween::Scale(scaled, _scaleEnd * unit, duration)
      .From(Vec3(_scaleStart * unit))
      .SetEase(_useCurve ? EaseShape(_curve) : EaseShape(ease));
}

Tween TextWorldCanvasAnimationScale::GetTween(UITextWorldCanvas& text, float duration) {
  return Make(text, duration, _ease);
}
TweenHandle TextWorldCanvasAnimationScale::GetTweenB(UITextWorldCanvas& text, float duration) {
  return Make(text, duration, EaseMapper::MapEase(_ease));
}

void TextWorldCanvasAnimationScale::Describe(Fields& fields) {
  TextWorldCanvasAnimation::Describe(fields);
  fields("_target", _target);
  fields("_scaleStart", _scaleStart);
  fields("_scaleEnd", _scaleEnd);
  fields("_relative", _relative);
  fields("_useCurve", _useCurve);
  fields("_ease", _ease);
  fields("_curve", _curve);
}

}  // namespace Parlex
