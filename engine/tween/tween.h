#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/task.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/transform.h"
#include "engine/tween/ease.h"
#include "engine/tween/tween_action.h"

class TweenNode;

// Where in the frame a tween advances.
enum class TweenStage {
  Normal,   // after OnUpdate
  Late,     // after OnLateUpdate
  Physics,  // in each physics step
  Manual,   // only by Advance
};
ENUM_NAMES(TweenStage, Normal, Late, Physics, Manual)

enum class TweenLoop {
  Restart,      // again from the start
  Yoyo,         // there and back
  Incremental,  // on from where the last cycle ended
};
ENUM_NAMES(TweenLoop, Restart, Yoyo, Incremental)

enum class RotateMode {
  Fast,      // by the shorter way
  FullTurn,  // the whole difference of the angles, also beyond 360 degrees
  WorldAxisAdd,
  LocalAxisAdd,
};
ENUM_NAMES(RotateMode, Fast, FullTurn, WorldAxisAdd, LocalAxisAdd)

enum class PathType {
  Linear,
  CatmullRom,
  CubicBezier,  // points in threes: where the segment ends, then its two control points
};
ENUM_NAMES(PathType, Linear, CatmullRom, CubicBezier)

struct PathOptions {
  bool local = false;   // points are in the parent's space
  float lookAhead = 0;  // above 0: looks at the point this share of the path further on
  int resolution = 10;  // pieces a segment is measured with, for an even pace
};

// What a maker moves: written as a component, a pointer or a Ref.
template <class T>
class TweenTarget {
 public:
  template <IsA<T> U>
  TweenTarget(U& target) : _target(&target) {}
  template <IsA<T> U>
  TweenTarget(U* target) : _target(static_cast<T*>(target)) {}
  template <IsA<T> U>
  TweenTarget(const Ref<U>& target) : _target(target) {}
  TweenTarget(std::nullptr_t) {}
  const Ref<T>& operator*() const { return _target; }

 private:
  Ref<T> _target;
};

// A value that changes over time by itself. This is a small handle: copies mean the same tween.
//   Tween::LocalMove(GetTransform(), {0, 2, 0}, 0.5f).SetEase(Ease::OutBack).SetLoops(-1,
//   TweenLoop::Yoyo);
// It plays by itself once made; its first step is in the next tween phase, never inside the call.
// It ends silently with its target or owner, and after completing it is gone unless
// SetAutoKill(false) keeps it. Calls on a tween that is gone do nothing.
class Tween {
 public:
  Tween() = default;

  // ---- Makers. A missing target gives a tween that is gone already.

  static Tween Move(TweenTarget<Transform> target, const Vec3& end, float duration);
  static Tween LocalMove(TweenTarget<Transform> target, const Vec3& end, float duration);
  static Tween MoveY(TweenTarget<Transform> target, float end, float duration);
  static Tween LocalMoveX(TweenTarget<Transform> target, float end, float duration);
  static Tween LocalMoveY(TweenTarget<Transform> target, float end, float duration);
  static Tween AnchoredMove(TweenTarget<RectTransform> target, const Vec2& end, float duration);
  static Tween AnchoredMove3D(TweenTarget<RectTransform> target, const Vec3& end, float duration);
  static Tween Size(TweenTarget<RectTransform> target, const Vec2& end, float duration);

  static Tween Scale(TweenTarget<Transform> target, const Vec3& end, float duration);
  static Tween Scale(TweenTarget<Transform> target, float end, float duration);

  // Angles in degrees.
  static Tween Rotate(TweenTarget<Transform> target, const Vec3& angles, float duration,
                      RotateMode mode = RotateMode::Fast);
  static Tween LocalRotate(TweenTarget<Transform> target, const Vec3& angles, float duration,
                           RotateMode mode = RotateMode::Fast);
  static Tween RotateTo(TweenTarget<Transform> target, const Quat& end, float duration);
  static Tween LocalRotateTo(TweenTarget<Transform> target, const Quat& end, float duration);

  // From where the target stands, through the points.
  static Tween Path(TweenTarget<Transform> target, PathType type, std::vector<Vec3> points,
                    float duration, PathOptions options = {});
  // Moves in this many arcs, each of this height above the straight way.
  static Tween Jump(TweenTarget<Transform> target, const Vec3& end, float height, int jumps,
                    float duration);
  static Tween LocalJump(TweenTarget<Transform> target, const Vec3& end, float height, int jumps,
                         float duration);
  // Moves outwards in a spiral around the axis: the speed turns it, a higher frequency winds it
  // closer.
  static Tween Spiral(TweenTarget<Transform> target, const Vec3& axis, float duration, float speed,
                      float frequency, float depth = 0);

  // Swings round the rest pose and comes back to it. Elasticity is how far it swings past the
  // rest, 0 to 1.
  static Tween PunchScale(TweenTarget<Transform> target, const Vec3& strength, float duration,
                          int swings = 10, float elasticity = 1);
  static Tween PunchLocalPosition(TweenTarget<Transform> target, const Vec3& strength,
                                  float duration, int swings = 10, float elasticity = 1);
  static Tween PunchLocalRotation(TweenTarget<Transform> target, const Vec3& degrees,
                                  float duration, int swings = 10, float elasticity = 1);
  // Shakes less and less towards its end.
  static Tween ShakeLocalRotation(TweenTarget<Transform> target, const Vec3& degrees,
                                  float duration, float shakesPerSecond = 10);

  // Any property with a reader and a writer:
  //   Tween::Property(image, &Image::Alpha, &Image::SetAlpha, 0.5f, 1)
  template <class Target, class Read, class Write, class End>
  static Tween Property(const Ref<Target>& target, Read read, Write write, const End& end,
                        float duration) {
    Target* object = target.Get();
    if (!object) return {};
    using T = std::remove_cvref_t<std::invoke_result_t<Read, Target&>>;
    return Make(
        dynamic_cast<Object*>(object), duration,
        std::make_unique<ValueAction<T>>(
            [object, read] { return T(std::invoke(read, *object)); },
            [object, write](const T& value) { std::invoke(write, *object, value); }, T(end)));
  }
  template <class Target, class Read, class Write, class End>
  static Tween Property(Target* target, Read read, Write write, const End& end, float duration) {
    return Property(Ref<Target>(target), read, write, end, duration);
  }

  // The alpha or colour of whatever has one: image, text, canvas group, sprite.
  template <class Target>
  static Tween Fade(const Ref<Target>& target, float alpha, float duration);
  template <class Target>
  static Tween Tint(const Ref<Target>& target, const Color& color, float duration);

  // Calls a function with the value of every step. The tween ends with its owner, if it has one.
  //   Tween::Value(this, 0.f, 1.f, 2, [this](float share) { ... });
  template <class T, class Step>
  static Tween Value(Object* owner, T from, std::type_identity_t<T> to, float duration, Step step) {
    auto action = std::make_unique<ValueAction<T>>(nullptr, std::move(step), to);
    action->SetStart(from);
    return Make(owner, duration, std::move(action));
  }

  // Calls the function once after some seconds.
  static Tween Call(Object* owner, float delay, std::function<void()> function);

  // The tween belongs to the target that it moves, so that KillAllOf finds it.
  static Tween Make(Object* target, float duration, std::unique_ptr<TweenAction> action);

  // ---- Settings, to be given before it runs

  Tween SetEase(EaseShape ease) const;
  Tween SetDelay(float seconds) const;
  // 0 and 1 play once, -1 for ever.
  Tween SetLoops(int cycles, TweenLoop loop = TweenLoop::Restart) const;
  Tween SetTimeScale(float scale) const;  // at any time
  Tween SetStage(TweenStage stage, bool unscaled = false) const;
  Tween SetUnscaled(bool unscaled = true) const;
  Tween SetAutoKill(bool goneWhenComplete) const;
  Tween SetRelative() const;                  // the end counts from the start
  Tween SetSnapping(bool snap = true) const;  // to whole units
  Tween From(const TweenValue& start) const;  // else where the target stands at the first run
  Tween SetOwner(Object& owner) const;        // ends with this one too

  // ---- Callbacks. Those given earlier stay and run first.

  Tween OnStart(std::function<void()> call) const;     // its first step, after the delay
  Tween OnUpdate(std::function<void()> call) const;    // each step
  Tween OnCycleEnd(std::function<void()> call) const;  // each cycle, forwards or backwards
  Tween OnComplete(std::function<void()> call) const;  // a forward run has ended
  Tween OnRewind(std::function<void()> call) const;    // a backward run has ended at the start
  // Gone, whatever the reason but a dead object. Never called for a part of a sequence.
  Tween OnKill(std::function<void()> call) const;

  // ---- Playing

  void Play() const;
  void PlayForward() const;
  void PlayBackwards() const;
  void Pause() const;
  void Restart(bool withDelay = true) const;  // start values in place, plays forward
  void Rewind() const;                        // start values in place, paused
  // Jumps to the end and completes. Callbacks inside a sequence run only when asked for. Endless
  // ones cannot complete.
  void Complete(bool withInnerCallbacks = false) const;
  void Kill(bool complete = false) const;
  void Advance(float seconds) const;  // by hand, a paused one too

  bool IsAlive() const { return Node() != nullptr; }
  bool IsPlaying() const;
  bool IsComplete() const;  // false once it is gone
  bool IsBackwards() const;
  float Duration(bool withLoops = true) const;  // without the delay; infinite for an endless one
  float Elapsed() const;                        // from 0 to the whole duration

  Object* About() const;  // what it moves or belongs to, may be none

  static int KillAllOf(const Object& target, bool complete = false);
  static int AliveCount();

  bool operator==(const Tween&) const = default;

 protected:
  friend class TweenNode;
  friend class Sequence;
  explicit Tween(const TweenNode& node);
  TweenNode* Node() const;

  uint32_t _slot = 0;
  uint64_t _id = 0;  // never used twice
};

// Tweens, pauses and callbacks on one time line. A tween given to it plays as a part of it from
// then on; inside, the clock and speed of the outermost rule. When a part's target dies
// the rest plays on, so a sequence whose callbacks use an object needs that object as its owner.
class Sequence : public Tween {
 public:
  Sequence() = default;
  Sequence(const Tween& tween);  // none when it is no sequence
  static Sequence Make(Object* owner = nullptr);

  Sequence Append(const Tween& tween) const;
  Sequence Join(const Tween& tween) const;  // starts with the one added just before
  Sequence Insert(float time, const Tween& tween) const;
  Sequence AppendInterval(float seconds) const;
  Sequence AppendCallback(std::function<void()> call) const;
  Sequence InsertCallback(float time, std::function<void()> call) const;
};

// Goes on when the tween has completed or is gone.
Wait WaitFor(const Tween& tween, CancelToken = {}, CancelToken = {});

template <class Target>
Tween Tween::Fade(const Ref<Target>& target, float alpha, float duration) {
  if constexpr (requires(Target & t) { t.SetAlpha(t.Alpha()); })
    return Property(
        target, [](Target& t) { return t.Alpha(); },
        [](Target& t, float value) { t.SetAlpha(value); }, alpha, duration);
  else if constexpr (requires(Target & t) { t.SetColor(t.GetColor()); })
    return Property(
        target, [](Target& t) { return t.GetColor().a; },
        [](Target& t, float value) { t.SetColor(t.GetColor().WithAlpha(value)); }, alpha, duration);
  else
    return Property(
        target, [](Target& t) { return t.Color().a; },
        [](Target& t, float value) { t.SetColor(t.Color().WithAlpha(value)); }, alpha, duration);
}

template <class Target>
Tween Tween::Tint(const Ref<Target>& target, const Color& color, float duration) {
  if constexpr (requires(Target & t) { t.GetColor(); })
    return Property(
        target, [](Target& t) { return t.GetColor(); },
        [](Target& t, const auto& value) { t.SetColor(value); }, color, duration);
  else
    return Property(
        target, [](Target& t) { return t.Color(); },
        [](Target& t, const auto& value) { t.SetColor(value); }, color, duration);
}
