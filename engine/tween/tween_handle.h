#pragma once

#include "engine/tween/tween.h"

struct TweenSettings {
  EaseShape ease{};
  int cycles = 1;  // -1 for ever
  TweenLoop cycleMode = TweenLoop::Restart;
  float startDelay = 0;
  float endDelay = 0;  // a rest after each cycle
  bool unscaled = false;
};

// The plain way to run a tween: start it, keep the handle, stop it. It works with every maker of
// Tween: TweenHandle fade = Tween::Scale(GetTransform(), 0, 0.3f); On a finished handle every call
// does nothing, even if its place has been used again.
class TweenHandle {
 public:
  TweenHandle() = default;
  TweenHandle(const Tween& tween) : _tween(tween) {}

  // Calls a function with the value of every step; the owner may be none.
  template <class T, class Step>
  static TweenHandle Value(Object* owner, T from, std::type_identity_t<T> to, float duration,
                           Step step, const TweenSettings& settings = {}) {
    return Tuned(Tween::Value(owner, from, to, duration, std::move(step)), settings);
  }
  static TweenHandle Delay(Object* owner, float seconds, std::function<void()> onEnd = {},
                           bool unscaled = false);
  static TweenHandle Tuned(const Tween& tween, const TweenSettings& settings);

  TweenHandle OnComplete(std::function<void()> call) const;

  bool IsAlive() const { return _tween.IsAlive(); }
  void Stop() const { _tween.Kill(); }          // leaves things where they are, calls nothing
  void Complete() const { _tween.Complete(); }  // jumps to the end

  static void Reserve(int tweens, int groups);  // room made in advance, no limit

  bool operator==(const TweenHandle&) const = default;

 private:
  friend class TweenGroup;
  friend Wait WaitFor(const TweenHandle&, CancelToken, CancelToken);
  Tween _tween;
};

// Several tweens one after another or together.
class TweenGroup {
 public:
  TweenGroup() = default;
  static TweenGroup Make(Object* owner = nullptr, const TweenSettings& settings = {});

  TweenGroup Chain(const TweenHandle& tween) const;  // after all so far
  TweenGroup Chain(const TweenGroup& group) const;
  TweenGroup Group(const TweenHandle& tween) const;  // together with the last
  TweenGroup Group(const TweenGroup& group) const;
  TweenGroup ChainDelay(float seconds) const;
  TweenGroup OnComplete(std::function<void()> call) const;

  bool IsAlive() const { return _sequence.IsAlive(); }
  void Stop() const { _sequence.Kill(); }
  void Complete() const { _sequence.Complete(true); }

 private:
  friend Wait WaitFor(const TweenGroup&, CancelToken, CancelToken);
  Sequence _sequence;
};

Wait WaitFor(const TweenHandle& tween, CancelToken = {}, CancelToken = {});
Wait WaitFor(const TweenGroup& group, CancelToken = {}, CancelToken = {});
