/*
 * Builds tweens and steers them through a small handle. A maker wraps access to the target in an
 * action and gives it to a new TweenNode; the handle keeps only the node's slot and id and looks
 * the node up again for each call. When the lookup finds nothing, settings and playing calls do
 * nothing and queries answer false, 0 or null. Settings and callbacks are stored on the node, so
 * copies of a handle share them. A sequence is a node made without an action, and other nodes are
 * placed on its time line.
 */
#include "engine/tween/tween.h"

#include <algorithm>

#include "engine/tween/tween_actions.h"
#include "engine/tween/tween_node.h"

namespace {

// Reads and writes one property of a transform. The tween ends with the transform.
template <class T, class Target, class Read, class Write>
Tween MakeValue(const Ref<Target>& target, Read read, Write write, const T& end, float duration) {
  // Both functions below hold this raw pointer, not the Ref. That works only because the same
  // object goes to Make as the target, with which the tween ends.
  Target* object = target.Get();
  if (!object) return {};
  return Tween::Make(
      object, duration,
      std::make_unique<ValueAction<T>>(
          [object, read] { return T(std::invoke(read, object)); },
          [object, write](const T& value) { std::invoke(write, object, value); }, end));
}

// One axis of a position; the others stay free for other tweens.
Tween MakeAxisMove(const Ref<Transform>& target, bool local, int axis, float end, float duration) {
  auto read = [local](Transform* moved) {
    return local ? moved->LocalPosition() : moved->Position();
  };
  return MakeValue<float>(
      target, [=](Transform* moved) { return read(moved)[axis]; },
      [=](Transform* moved, float value) {
        // The whole position is read afresh at each step, so what other tweens did to the other
        // axes is kept: with axis 1 and value 5, (3, 2, 7) becomes (3, 5, 7).
        Vec3 position = read(moved);
        position[axis] = value;
        local ? moved->SetLocalPosition(position) : moved->SetPosition(position);
      },
      end, duration);
}

// The reference captured here and in the helpers below means the transform itself, not the
// parameter, so the function may outlive this call but not the transform. The method pointer is a
// local and has to be copied.
ReadPoint ReaderOf(Transform& moved, Vec3 (Transform::*read)() const) {
  return [&moved, read] { return (moved.*read)(); };
}
WritePoint WriterOf(Transform& moved, void (Transform::*write)(const Vec3&)) {
  return [&moved, write](const Vec3& value) { (moved.*write)(value); };
}
ReadRotation WorldRotationOf(Transform& moved) {
  return [&moved] { return moved.Rotation(); };
}
ReadRotation LocalRotationOf(Transform& moved) {
  return [&moved] { return moved.LocalRotation(); };
}
WriteRotation WorldRotationInto(Transform& moved) {
  return [&moved](const Quat& value) { moved.SetRotation(value); };
}
WriteRotation LocalRotationInto(Transform& moved) {
  return [&moved](const Quat& value) { moved.SetLocalRotation(value); };
}

// The earlier callback stays and runs first.
void Add(TweenNode::Callback& callback, std::function<void()> call) {
  // An empty function must not get into the chain, since calling an empty std::function throws.
  if (!call) return;
  // The new function holds the old one through its shared pointer and calls it first. Adding A, B
  // and C nests them as ((A, B), C), so they run in the order they were given.
  if (callback)
    call = [before = callback, after = std::move(call)] {
      (*before)();
      after();
    };
  callback = std::make_shared<const std::function<void()>>(std::move(call));
}

}  // namespace

// ---- Makers

Tween Tween::Make(Object* target, float duration, std::unique_ptr<TweenAction> action) {
  // Null is allowed and means a tween that belongs to nothing; only a target that exists but is no
  // longer alive is turned away. The action is then destroyed unused.
  if (target && !target->IsAlive()) return {};
  return Tween(*TweenNode::Create(target, duration, std::move(action)));
}

Tween Tween::Move(TweenTarget<Transform> target, const Vec3& end, float duration) {
  return MakeValue<Vec3>(*target, &Transform::Position, &Transform::SetPosition, end, duration);
}
Tween Tween::LocalMove(TweenTarget<Transform> target, const Vec3& end, float duration) {
  return MakeValue<Vec3>(*target, &Transform::LocalPosition, &Transform::SetLocalPosition, end,
                         duration);
}
Tween Tween::MoveY(TweenTarget<Transform> target, float end, float duration) {
  return MakeAxisMove(*target, false, 1, end, duration);
}
Tween Tween::LocalMoveX(TweenTarget<Transform> target, float end, float duration) {
  return MakeAxisMove(*target, true, 0, end, duration);
}
Tween Tween::LocalMoveY(TweenTarget<Transform> target, float end, float duration) {
  return MakeAxisMove(*target, true, 1, end, duration);
}
Tween Tween::AnchoredMove(TweenTarget<RectTransform> target, const Vec2& end, float duration) {
  return MakeValue<Vec2>(*target, &RectTransform::AnchoredPosition,
                         &RectTransform::SetAnchoredPosition, end, duration);
}
Tween Tween::AnchoredMove3D(TweenTarget<RectTransform> target, const Vec3& end, float duration) {
  return MakeValue<Vec3>(*target, &RectTransform::AnchoredPosition3D,
                         &RectTransform::SetAnchoredPosition3D, end, duration);
}
Tween Tween::Size(TweenTarget<RectTransform> target, const Vec2& end, float duration) {
  return MakeValue<Vec2>(*target, &RectTransform::Size, &RectTransform::SetSize, end, duration);
}

Tween Tween::Scale(TweenTarget<Transform> target, const Vec3& end, float duration) {
  return MakeValue<Vec3>(*target, &Transform::LocalScale, &Transform::SetLocalScale, end, duration);
}
// The one number serves all three axes: 2 becomes (2, 2, 2).
Tween Tween::Scale(TweenTarget<Transform> target, float end, float duration) {
  return Scale(target, Vec3(end), duration);
}

Tween Tween::Rotate(TweenTarget<Transform> target, const Vec3& angles, float duration,
                    RotateMode mode) {
  Transform* moved = (*target).Get();
  // The helpers take a reference, so an empty target has to leave before the pointer is
  // dereferenced. The makers below do the same.
  if (!moved) return {};
  return Make(moved, duration,
              MakeTurn(WorldRotationOf(*moved), WorldRotationInto(*moved), angles, mode));
}
Tween Tween::LocalRotate(TweenTarget<Transform> target, const Vec3& angles, float duration,
                         RotateMode mode) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  return Make(moved, duration,
              MakeTurn(LocalRotationOf(*moved), LocalRotationInto(*moved), angles, mode));
}
// Blends two quaternions with slerp. A quaternion holds no count of whole turns, so an end 360
// degrees away is no movement; Rotate with a mode takes angles instead. Incremental loops do not
// add up here either, since Blend ignores the rounds for a Quat.
Tween Tween::RotateTo(TweenTarget<Transform> target, const Quat& end, float duration) {
  return MakeValue<Quat>(*target, &Transform::Rotation, &Transform::SetRotation, end, duration);
}
Tween Tween::LocalRotateTo(TweenTarget<Transform> target, const Quat& end, float duration) {
  return MakeValue<Quat>(*target, &Transform::LocalRotation, &Transform::SetLocalRotation, end,
                         duration);
}

Tween Tween::Path(TweenTarget<Transform> target, PathType type, std::vector<Vec3> points,
                  float duration, PathOptions options) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  // The action gets the transform itself, not a reader and a writer, because the options decide
  // whether the points are local.
  return Make(moved, duration, MakePath(*moved, type, std::move(points), options));
}

Tween Tween::Jump(TweenTarget<Transform> target, const Vec3& end, float height, int jumps,
                  float duration) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  // World and local jumps share one action; only the reader and writer handed to it differ.
  return Make(moved, duration,
              MakeJump(ReaderOf(*moved, &Transform::Position),
                       WriterOf(*moved, &Transform::SetPosition), end, height, jumps));
}
Tween Tween::LocalJump(TweenTarget<Transform> target, const Vec3& end, float height, int jumps,
                       float duration) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  return Make(moved, duration,
              MakeJump(ReaderOf(*moved, &Transform::LocalPosition),
                       WriterOf(*moved, &Transform::SetLocalPosition), end, height, jumps));
}

Tween Tween::Spiral(TweenTarget<Transform> target, const Vec3& axis, float duration, float speed,
                    float frequency, float depth) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  // The duration is needed twice: by the node, which times the tween, and by the spiral action
  // itself.
  return Make(moved, duration, MakeSpiral(*moved, axis, duration, speed, frequency, depth));
}

Tween Tween::PunchScale(TweenTarget<Transform> target, const Vec3& strength, float duration,
                        int swings, float elasticity) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  // Linear replaces the default OutQuad, which would have the share at 0.75 by half time and crowd
  // the swings into the first half. A later SetEase by the caller still overrides it. The other
  // punches do the same.
  return Make(
             moved, duration,
             MakeSwing([moved] { return moved->LocalScale(); },
                       WriterOf(*moved, &Transform::SetLocalScale), {strength, swings, elasticity}))
      .SetEase(Ease::Linear);
}
Tween Tween::PunchLocalPosition(TweenTarget<Transform> target, const Vec3& strength, float duration,
                                int swings, float elasticity) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  return Make(moved, duration,
              MakeSwing(ReaderOf(*moved, &Transform::LocalPosition),
                        WriterOf(*moved, &Transform::SetLocalPosition),
                        {strength, swings, elasticity}))
      .SetEase(Ease::Linear);
}
Tween Tween::PunchLocalRotation(TweenTarget<Transform> target, const Vec3& degrees, float duration,
                                int swings, float elasticity) {
  Transform* moved = (*target).Get();
  if (!moved) return {};
  return Make(moved, duration,
              MakeRotationSwing(LocalRotationOf(*moved), LocalRotationInto(*moved),
                                {degrees, swings, elasticity}))
      .SetEase(Ease::Linear);
}
Tween Tween::ShakeLocalRotation(TweenTarget<Transform> target, const Vec3& degrees, float duration,
                                float shakesPerSecond) {
  // Turns a rate into a whole number of swings, at least one: 0.5 seconds at 10 a second give 5,
  // while 0.04 seconds give 0.4, which rounds to 0 and is raised to 1.
  int swings = std::max(1, static_cast<int>(std::lround(duration * shakesPerSecond)));
  return PunchLocalRotation(target, degrees, duration, swings, 1);
}

// The action does nothing; the function is simply the complete callback. The wait is the tween's
// duration and not its delay, so Duration and Elapsed report it.
Tween Tween::Call(Object* owner, float delay, std::function<void()> function) {
  struct Nothing : TweenAction {
    void TakeStart() override {}
    void Apply(float, float) override {}
  };
  return Make(owner, delay, std::make_unique<Nothing>()).OnComplete(std::move(function));
}

// ---- Settings

Tween::Tween(const TweenNode& node) : _slot(node.Slot()), _id(node.Id()) {}
// Null is how the rest of the class learns that the tween is gone. Look the node up again after
// anything that may have ended it, rather than keeping the pointer.
TweenNode* Tween::Node() const { return TweenNode::Find(_slot, _id); }

// The setters are const because they change the node and not the handle. The copy they return
// means the same tween, which allows chaining.
Tween Tween::SetEase(EaseShape ease) const {
  if (TweenNode* node = Node()) node->ease = std::move(ease);
  return *this;
}
Tween Tween::SetDelay(float seconds) const {
  // Negative delays become 0. With 0.0 as the first argument, std::max gives 0 for NaN too.
  if (TweenNode* node = Node()) node->delay = std::max(0.0, static_cast<double>(seconds));
  return *this;
}
Tween Tween::SetLoops(int cycles, TweenLoop loop) const {
  if (TweenNode* node = Node()) {
    // Only 0 is changed, to 1. Negative numbers reach the node as they are.
    node->loops = cycles == 0 ? 1 : cycles;
    node->loop = loop;
  }
  return *this;
}
Tween Tween::SetTimeScale(float scale) const {
  // A negative scale becomes 0 and does not turn the tween round; PlayBackwards is for that.
  if (TweenNode* node = Node()) node->timeScale = std::max(0.0f, scale);
  return *this;
}
// Sets the clock as well as the stage, so the order of calls matters:
// SetUnscaled().SetStage(TweenStage::Late) ends up scaled again, because `unscaled` defaults to
// false here.
Tween Tween::SetStage(TweenStage stage, bool unscaled) const {
  if (TweenNode* node = Node()) {
    node->SetStage(stage);
    node->unscaled = unscaled;
  }
  return *this;
}
Tween Tween::SetUnscaled(bool unscaled) const {
  if (TweenNode* node = Node()) node->unscaled = unscaled;
  return *this;
}
Tween Tween::SetAutoKill(bool goneWhenComplete) const {
  if (TweenNode* node = Node()) node->autoKill = goneWhenComplete;
  return *this;
}
Tween Tween::SetRelative() const {
  TweenNode* node = Node();
  // A sequence has no action, hence the second test. A ValueAction only notes the wish and applies
  // it once in TakeStart: start 3 and end 2 give the end 5.
  if (node && node->Action()) node->Action()->SetRelative();
  return *this;
}
Tween Tween::SetSnapping(bool snap) const {
  TweenNode* node = Node();
  // Actions have no call that takes snapping back, so false changes nothing.
  if (snap && node && node->Action()) node->Action()->SetSnapping();
  return *this;
}
Tween Tween::From(const TweenValue& start) const {
  TweenNode* node = Node();
  if (node && node->Action()) {
    // A ValueAction converts the start to its own type: 2 becomes (2, 2, 2) for a Vec3, and a Vec2
    // gets z = 0. Types with no conversion, such as a Color for a float, give a default value, so
    // pass the type that the tween moves.
    node->Action()->SetStart(start);
    node->startGiven = true;
  }
  return *this;
}
Tween Tween::SetOwner(Object& owner) const {
  if (TweenNode* node = Node()) node->SetOwner(owner);
  return *this;
}

// ---- Callbacks

Tween Tween::OnStart(std::function<void()> call) const {
  // This and the five setters below pass Add a reference to the node's own callback, so its rules
  // on order and empty functions hold for them too.
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().start, std::move(call));
  return *this;
}
Tween Tween::OnUpdate(std::function<void()> call) const {
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().update, std::move(call));
  return *this;
}
Tween Tween::OnCycleEnd(std::function<void()> call) const {
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().cycleEnd, std::move(call));
  return *this;
}
Tween Tween::OnComplete(std::function<void()> call) const {
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().complete, std::move(call));
  return *this;
}
Tween Tween::OnRewind(std::function<void()> call) const {
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().rewind, std::move(call));
  return *this;
}
Tween Tween::OnKill(std::function<void()> call) const {
  if (TweenNode* node = Node()) Add(node->MakeCallbacks().kill, std::move(call));
  return *this;
}

// ---- Playing. What is a part of a sequence follows that sequence.

namespace {
// Gives null for a part as well as for no node, so one test in the caller covers both. It does not
// lead up to the sequence: calling Pause on a part does nothing.
TweenNode* Whole(TweenNode* node) { return node && !node->IsPart() ? node : nullptr; }
}  // namespace

void Tween::Play() const {
  if (TweenNode* node = Whole(Node())) node->Play();
}
void Tween::PlayForward() const {
  if (TweenNode* node = Whole(Node())) node->PlayForward();
}
void Tween::PlayBackwards() const {
  if (TweenNode* node = Whole(Node())) node->PlayBackwards();
}
void Tween::Pause() const {
  if (TweenNode* node = Whole(Node())) node->Pause();
}
void Tween::Restart(bool withDelay) const {
  if (TweenNode* node = Whole(Node())) node->Restart(withDelay);
}
void Tween::Rewind() const {
  if (TweenNode* node = Whole(Node())) node->Rewind();
}
void Tween::Complete(bool withInnerCallbacks) const {
  if (TweenNode* node = Whole(Node())) node->Complete(withInnerCallbacks);
}
// Completing has to come first, as there is nothing left to complete after End. The node is then
// looked up anew because completing may already have removed it. End uses Node and not Whole, so a
// part can be killed alone, while Complete passes over it.
void Tween::Kill(bool complete) const {
  if (complete) Complete();
  if (TweenNode* node = Node()) node->End(true);
}
void Tween::Advance(float seconds) const {
  if (TweenNode* node = Whole(Node())) node->Advance(static_cast<double>(seconds));
}

bool Tween::IsPlaying() const {
  TweenNode* node = Node();
  return node && node->IsPlaying();
}
bool Tween::IsComplete() const {
  TweenNode* node = Node();
  return node && node->IsComplete();
}
bool Tween::IsBackwards() const {
  TweenNode* node = Node();
  return node && node->IsBackwards();
}
// 0 may also mean a tween that is gone; IsAlive tells the two apart.
float Tween::Duration(bool withLoops) const {
  TweenNode* node = Node();
  return node ? static_cast<float>(withLoops ? node->Total() : node->CycleLength()) : 0;
}
float Tween::Elapsed() const {
  TweenNode* node = Node();
  return node ? static_cast<float>(node->Position()) : 0;
}

// Null has two meanings: the tween is gone, or it belongs to nothing.
Object* Tween::About() const {
  TweenNode* node = Node();
  return node ? node->About() : nullptr;
}

int Tween::KillAllOf(const Object& target, bool complete) {
  return TweenNode::EndAllOf(target, complete);
}
int Tween::AliveCount() { return TweenNode::AliveCount(); }

// ---- Sequences

Sequence::Sequence(const Tween& tween) : Tween(tween) {
  TweenNode* node = Node();
  // Clears the handle when the tween is an ordinary one, so that the calls below cannot add parts
  // to a node that is no sequence.
  if (!node || !node->IsSequence()) *this = Sequence();
}

// The Tween returned here becomes a Sequence through the constructor above. It starts with length
// 0 and no action.
Sequence Sequence::Make(Object* owner) { return Tween::Make(owner, 0, nullptr); }

Sequence Sequence::Append(const Tween& tween) const {
  // Starts at the present end of one cycle, not at Total, which counts the loops: after 2 seconds
  // of content the tween starts at 2. Whole turns a tween that already is part of a sequence into
  // null, so it is not taken from there.
  if (TweenNode* node = Node()) node->AddTween(node->CycleLength(), Whole(tween.Node()));
  return *this;
}
Sequence Sequence::Join(const Tween& tween) const {
  if (TweenNode* node = Node()) node->AddTween(node->LastStart(), Whole(tween.Node()));
  return *this;
}
Sequence Sequence::Insert(float time, const Tween& tween) const {
  if (TweenNode* node = Node()) node->AddTween(static_cast<double>(time), Whole(tween.Node()));
  return *this;
}
Sequence Sequence::AppendInterval(float seconds) const {
  if (TweenNode* node = Node()) node->AddPause(static_cast<double>(seconds));
  return *this;
}
Sequence Sequence::AppendCallback(std::function<void()> call) const {
  // The time is read now, so what is appended later does not move the callback.
  if (TweenNode* node = Node()) node->AddCall(node->CycleLength(), std::move(call));
  return *this;
}
Sequence Sequence::InsertCallback(float time, std::function<void()> call) const {
  if (TweenNode* node = Node()) node->AddCall(static_cast<double>(time), std::move(call));
  return *this;
}

Wait WaitFor(const Tween& tween, CancelToken first, CancelToken second) {
  // Both tests are needed: a tween that removes itself on completing is gone, and IsComplete is
  // then false. The captured handle does not keep the tween alive. An endless tween cannot
  // complete, so this wait goes on only once it is gone or a token cancels it.
  return WaitUntil([tween] { return !tween.IsAlive() || tween.IsComplete(); }, std::move(first),
                   std::move(second));
}
