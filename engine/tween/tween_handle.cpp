/*
 * Gives tweens and sequences a smaller set of calls, passed on to the Tween or Sequence held
 * inside. Settings become the matching Set calls when a handle or group is made. The building
 * calls return a copy of the handle they were called on, so that they can be strung together.
 */
#include "engine/tween/tween_handle.h"

#include "engine/tween/tween_node.h"

TweenHandle TweenHandle::Delay(Object* owner, float seconds, std::function<void()> onEnd,
                               bool unscaled) {
  return Tween::Call(owner, seconds, std::move(onEnd)).SetUnscaled(unscaled);
}

TweenHandle TweenHandle::Tuned(const Tween& tween, const TweenSettings& settings) {
  // Without a rest the settings go onto the tween itself. Otherwise a sequence around it makes the
  // rest part of each cycle, and the handle returned is that of the sequence: 1 s of tween, 0.5 s
  // of rest and 3 cycles complete after 4.5 s, start delay aside. The ease stays on the tween, so
  // it shapes the movement and not the rest.
  if (settings.endDelay <= 0)
    return tween.SetEase(settings.ease)
        .SetLoops(settings.cycles, settings.cycleMode)
        .SetDelay(settings.startDelay)
        .SetUnscaled(settings.unscaled);
  return Sequence::Make(tween.About())
      .Append(tween.SetEase(settings.ease))
      .AppendInterval(settings.endDelay)
      .SetLoops(settings.cycles, settings.cycleMode)
      .SetDelay(settings.startDelay)
      .SetUnscaled(settings.unscaled);
}

TweenHandle TweenHandle::OnComplete(std::function<void()> call) const {
  _tween.OnComplete(std::move(call));
  return *this;
}

// A group is a node like a tween, so both take room in the same table.
void TweenHandle::Reserve(int tweens, int groups) { TweenNode::Reserve(tweens + groups); }

TweenGroup TweenGroup::Make(Object* owner, const TweenSettings& settings) {
  TweenGroup group;
  group._sequence = Sequence::Make(owner)
                        .SetLoops(settings.cycles, settings.cycleMode)
                        .SetDelay(settings.startDelay)
                        .SetUnscaled(settings.unscaled);
  return group;
}

TweenGroup TweenGroup::Chain(const TweenHandle& tween) const {
  _sequence.Append(tween._tween);
  return *this;
}
TweenGroup TweenGroup::Chain(const TweenGroup& group) const {
  _sequence.Append(group._sequence);
  return *this;
}
TweenGroup TweenGroup::Group(const TweenHandle& tween) const {
  _sequence.Join(tween._tween);
  return *this;
}
TweenGroup TweenGroup::Group(const TweenGroup& group) const {
  _sequence.Join(group._sequence);
  return *this;
}
TweenGroup TweenGroup::ChainDelay(float seconds) const {
  _sequence.AppendInterval(seconds);
  return *this;
}
TweenGroup TweenGroup::OnComplete(std::function<void()> call) const {
  _sequence.OnComplete(std::move(call));
  return *this;
}

Wait WaitFor(const TweenHandle& tween, CancelToken first, CancelToken second) {
  return WaitFor(tween._tween, std::move(first), std::move(second));
}
Wait WaitFor(const TweenGroup& group, CancelToken first, CancelToken second) {
  return WaitFor(group._sequence, std::move(first), std::move(second));
}
