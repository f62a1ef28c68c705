/*
 * Runs tweens and sequences as nodes that the frame loop steps stage by stage. RunStage calls
 * Advance, which uses up the delay and goes Forward or Backward cycle by cycle; Walk then applies
 * the action or, in a sequence, steps the items through StepAsPart. A callback may end the node or
 * give it a new command in the middle of this, so the steps compare _ended and often _version
 * afterwards and stop if they changed. Ended nodes stay in memory until the outermost Busy is
 * gone.
 */
#include "engine/tween/tween_node.h"

#include <algorithm>
#include <limits>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

constexpr double kTolerance = 1e-6;  // seconds; sixty frames of 1/60 s are a second
constexpr int kStageCount = 4;

// A running node is held here by plain pointers until End hands it over to ended. A part of a
// sequence is owned by its item instead and stands in no stage list.
struct Running {
  std::vector<TweenNode*> nodes;  // by handle; none where free
  std::vector<uint32_t> freeSlots;
  std::vector<TweenNode*> stages[kStageCount];  // none where one has left
  size_t gaps[kStageCount] = {};
  double time[kStageCount] = {}, unscaledTime[kStageCount] = {};  // of the last run
  int depth = 0;                                  // steps and commands that are running
  std::vector<std::unique_ptr<TweenNode>> ended;  // freed when there are none
};
RunStatic<Running> s_tweens;
// Counts up with each node, so an old handle does not match a new node in the same slot. 0 stands
// for no handle.
uint64_t lastId = 0;

bool StartTweens() {
  FrameLoop::Add(FrameSlot::StepTweens, [] { TweenNode::RunStage(TweenStage::Physics); });
  FrameLoop::Add(FrameSlot::Tweens, [] { TweenNode::RunStage(TweenStage::Normal); });
  FrameLoop::Add(FrameSlot::LateTweens, [] { TweenNode::RunStage(TweenStage::Late); });
  return true;
}
EngineModule module(StartOrder::Tweens, "tweens", &StartTweens, &TweenNode::EndAll);

}  // namespace

// Keeps ended tweens in memory while one of their callbacks may still be running.
struct TweenNode::Busy {
  Busy() { ++s_tweens->depth; }
  ~Busy() {
    // Freeing happens while depth is still 1: if a destructor ends another tween, the Busy in
    // there does not free anything itself, and this loop picks the tween up. The list is moved out
    // first because it may grow meanwhile.
    while (s_tweens->depth == 1 && !s_tweens->ended.empty()) {
      auto ended = std::move(s_tweens->ended);
      s_tweens->ended.clear();
      ended.clear();
    }
    --s_tweens->depth;
  }
};

// ---- The list of all that run

TweenNode* TweenNode::Create(Object* target, float duration, std::unique_ptr<TweenAction> action) {
  Running& all = *s_tweens;
  auto* node = new TweenNode;
  node->_target.node = node->_owner.node = node;
  node->_action = std::move(action);
  // A negative, infinite or NaN duration becomes 0, which is over at its first step.
  node->_cycle = std::isfinite(duration) ? std::max(0.0, static_cast<double>(duration)) : 0;
  if (target) {
    node->_target.LinkTo(*target);
    node->_about = target;
  }
  if (all.freeSlots.empty()) {
    node->_slot = static_cast<uint32_t>(all.nodes.size());
    all.nodes.push_back(node);
  } else {
    node->_slot = all.freeSlots.back();
    all.freeSlots.pop_back();
    all.nodes[node->_slot] = node;
  }
  node->_id = ++lastId;
  node->EnterList();
  // Marks the present frame, so that time from before the tween existed is not counted.
  node->Touch();
  return node;
}

TweenNode::~TweenNode() { ReleaseHandle(); }

TweenNode* TweenNode::Find(uint32_t slot, uint64_t id) {
  if (id == 0 || slot >= s_tweens->nodes.size()) return nullptr;
  TweenNode* node = s_tweens->nodes[slot];
  return node && node->_id == id ? node : nullptr;
}

int TweenNode::AliveCount() {
  return static_cast<int>(s_tweens->nodes.size() - s_tweens->freeSlots.size());
}

void TweenNode::Reserve(int count) {
  if (count <= 0) return;
  s_tweens->nodes.reserve(static_cast<size_t>(count));
  s_tweens->stages[0].reserve(static_cast<size_t>(count));
}

int TweenNode::EndAllOf(const Object& target, bool complete) {
  std::vector<Tween> found;
  for (OwnedLink* link = target.FirstLink(); link; link = link->Next()) {
    auto* own = dynamic_cast<Link*>(link);
    // An object's links can be of other kinds, or belong to a node that has it as owner; a match
    // with _target leaves those out.
    if (own && &own->node->_target == own) found.push_back(Tween(*own->node));
  }
  // Killing unlinks nodes from the list walked above, and callbacks may kill further ones, so
  // handles are collected first.
  for (const Tween& tween : found) tween.Kill(complete);
  return static_cast<int>(found.size());
}

void TweenNode::RunStage(TweenStage stage) {
  Busy busy;
  auto index = static_cast<size_t>(stage);
  double seconds = Clock::StepLength(), unscaledSeconds = seconds;
  if (stage != TweenStage::Physics) {
    // These stages measure the time since their own last run, while physics uses the fixed step.
    seconds = Clock::Time() - s_tweens->time[index];
    unscaledSeconds = Clock::UnscaledTime() - s_tweens->unscaledTime[index];
    s_tweens->time[index] = Clock::Time();
    s_tweens->unscaledTime[index] = Clock::UnscaledTime();
  }
  auto& list = s_tweens->stages[index];
  size_t count = list.size();  // tweens that join meanwhile wait for the next frame
  for (size_t i = 0; i < count; ++i) {
    TweenNode* node = list[i];
    if (!node || !node->_playing) continue;
    // A tween started in this frame is still advanced, but by 0 seconds, so that it shows its
    // start before it moves.
    bool startsNow = stage == TweenStage::Physics ? node->_sinceStep == Clock::StepTime()
                                                  : node->_sinceFrame == Clock::Frame();
    node->Advance(startsNow ? 0 : node->unscaled ? unscaledSeconds : seconds);
  }
  CloseGaps(stage);
  if (stage == TweenStage::Normal) CloseGaps(TweenStage::Manual);  // which has no run of its own
}

void TweenNode::CloseGaps(TweenStage stage) {
  auto& list = s_tweens->stages[static_cast<size_t>(stage)];
  size_t& gaps = s_tweens->gaps[static_cast<size_t>(stage)];
  // Closing up waits until more than half the list is empty: 5 gaps in 10 stay, 6 are removed. It
  // moves the nodes, so it must not happen while a loop walks the list by index.
  if (gaps * 2 <= list.size()) return;
  std::erase(list, nullptr);
  for (size_t i = 0; i < list.size(); ++i) list[i]->_place = static_cast<int>(i);
  gaps = 0;
}

void TweenNode::EndAll() {
  // Puts off freeing until the loops are through. The nodes end without their kill callbacks.
  Busy busy;
  for (auto& list : s_tweens->stages)
    for (size_t i = 0; i < list.size(); ++i)
      if (list[i]) list[i]->End(false);
}

void TweenNode::EnterList() {
  auto& list = s_tweens->stages[static_cast<size_t>(_stage)];
  _place = static_cast<int>(list.size());
  list.push_back(this);
}

void TweenNode::LeaveList() {
  if (_place < 0) return;
  auto index = static_cast<size_t>(_stage);
  // The entry is emptied and not erased, since erasing would shift the places of other nodes, even
  // under a RunStage that is walking the list.
  s_tweens->stages[index][static_cast<size_t>(_place)] = nullptr;
  ++s_tweens->gaps[index];
  _place = -1;
}

void TweenNode::ReleaseHandle() {
  if (_id == 0) return;
  s_tweens->nodes[_slot] = nullptr;
  s_tweens->freeSlots.push_back(_slot);
  _id = 0;
}

void TweenNode::Touch() {
  _sinceFrame = Clock::Frame();
  // Outside a physics step -1 is stored, so the next step counts in full.
  _sinceStep = Clock::IsInStep() ? Clock::StepTime() : -1;
}

// ---- Building

void TweenNode::SetStage(TweenStage stage) {
  // A part is stepped by its sequence and has no list to change.
  if (_parent || _stage == stage) return;
  LeaveList();
  _stage = stage;
  EnterList();
}

void TweenNode::SetOwner(Object& owner) {
  _owner.LinkTo(owner);
  if (!_about) _about = &owner;
}

TweenNode::Callbacks& TweenNode::MakeCallbacks() {
  if (!_callbacks) _callbacks = std::make_unique<Callbacks>();
  return *_callbacks;
}

void TweenNode::AddTween(double time, TweenNode* tween) {
  if (!tween || tween->_parent || _action) return;
  // A sequence put into itself or into one of its own parts would own itself, so that is refused.
  for (TweenNode* above = this; above; above = above->_parent)
    if (above == tween) return;
  tween->LeaveList();
  tween->_parent = this;
  // An endless part would give the sequence no end, so it plays once. This has to come before
  // Total is asked for.
  if (tween->loops < 0) tween->loops = 1;
  Item item;
  // The delay becomes part of the start: at time 2 with a delay of 0.5 and three cycles of 1 s,
  // the item runs from 2.5 to 5.5. Later changes to the part do not move these times.
  item.start = std::max(0.0, time) + tween->delay;
  item.end = item.start + tween->Total();
  item.tween.reset(tween);
  AddItem(std::move(item));
}

void TweenNode::AddCall(double time, std::function<void()> call) {
  if (!call || _action) return;
  Item item;
  item.start = item.end = std::max(0.0, time);
  item.call = std::make_shared<const std::function<void()>>(std::move(call));
  AddItem(std::move(item));
}

void TweenNode::AddItem(Item item) {
  _lastStart = item.start;
  _cycle = std::max(_cycle, item.end);
  // Items stay sorted by start, which the walks rely on. Those with the same start keep the order
  // in which they were added.
  auto place = std::ranges::upper_bound(_items, item.start, {}, &Item::start);
  _items.insert(place, std::move(item));
}

void TweenNode::AddPause(double seconds) {
  _lastStart = _cycle;
  _cycle += std::max(0.0, seconds);
}

double TweenNode::Total() const {
  return loops < 0 ? std::numeric_limits<double>::infinity() : _cycle * std::max(loops, 1);
}

// ---- Commands

void TweenNode::Play() {
  if (_playing || _done) return;
  _playing = true;
  Touch();
}

void TweenNode::PlayForward() {
  if (IsComplete()) return;
  // A new version makes a step that is still running, and whose callback gave this command, stop
  // after the callback.
  ++_version;
  _backwards = _done = false;
  Play();
}

void TweenNode::PlayBackwards() {
  if (!_backwards || _done) ++_version;
  _backwards = true;
  _done = false;
  Play();
}

void TweenNode::Rewind(bool withDelay) {
  Busy busy;
  ++_version;
  PutAtStart(0);
  _placed = true;
  _playing = _backwards = _done = false;
  _delayPassed = withDelay ? 0 : delay;
}

void TweenNode::Restart(bool withDelay) {
  Busy busy;
  Rewind(withDelay);
  // Putting the values at the start can fail and end the tween; Busy keeps the node in memory for
  // this check.
  if (_ended) return;
  _playing = true;
  Touch();
}

void TweenNode::Complete(bool withInnerCallbacks) {
  // An endless tween has no end to jump to.
  if (IsComplete() || loops < 0) return;
  Busy busy;
  int version = ++_version;
  _backwards = _done = false;
  _placed = true;
  _delayPassed = delay;
  // The start value has to be taken, and the start callback called, even if the tween has not run
  // yet.
  BeginRun(Calls::Own);
  if (_ended || version != _version) return;
  if (Forward(Total(), withInnerCallbacks ? Calls::All : Calls::Own, 0)) FinishForward();
}

void TweenNode::End(bool tellKill) {
  if (_ended) return;
  Busy busy;
  // Set before anything else, so that a nested End returns at once. The handle goes before the
  // kill callback, which therefore finds the tween already dead.
  _ended = true;
  ++_version;
  _playing = false;
  ReleaseHandle();
  _target.Unlink();
  _owner.Unlink();
  for (Item& item : _items)
    if (item.tween) item.tween->End(false);
  // The item of the sequence still owns the memory of a part, so it must not go into ended.
  if (_parent) return;  // the sequence goes on without it
  LeaveList();
  if (tellKill) Call(&Callbacks::kill);
  s_tweens->ended.emplace_back(this);
}

void TweenNode::Advance(double seconds) {
  if (_done || _ended) return;
  Busy busy;
  int version = _version;
  seconds *= static_cast<double>(timeScale);
  if (!_placed) {
    _placed = true;
    // In a sequence the targets are read before PutAtStart writes given start values over them.
    // With a delay this is left until the parts begin.
    if (delay <= 0) TakeFirstStarts();
    PutAtStart(0);
  }
  // Time beyond the delay goes into the movement: with a delay of 1 s, 0.9 s passed and a step of
  // 0.3 s, 0.2 s remain.
  if (!_backwards && _delayPassed < delay) {
    _delayPassed += seconds;
    if (_delayPassed + kTolerance < delay) return;
    seconds = std::max(0.0, _delayPassed - delay);
    _delayPassed = delay;
  }
  BeginRun(Calls::Own);
  if (_ended || version != _version) return;
  bool ends = _backwards ? Backward(_position - seconds, Calls::All, 0)
                         : Forward(_position + seconds, Calls::All, 0);
  if (_ended || version != _version) return;
  if (!ends) return Call(&Callbacks::update);
  if (!_backwards) return FinishForward();
  Call(&Callbacks::update);
  if (_ended || version != _version) return;
  // Back at its start the tween rests but stays alive, whatever autoKill says, and can be played
  // again with a new start callback.
  _playing = _begun = false;
  _done = true;
  Call(&Callbacks::rewind);
}

void TweenNode::FinishForward() {
  int version = _version;
  Call(&Callbacks::update);
  if (_ended || version != _version) return;
  _playing = _begun = false;
  _done = true;
  Call(&Callbacks::complete);
  // A complete callback that restarts the tween changes _version and so saves it from being ended.
  if (!_ended && version == _version && autoKill) End(true);
}

// ---- Moving along

void TweenNode::TakeStart() {
  // Actions may turn their stored values into differences here, which must not happen twice.
  if (_startTaken || !_action) return;
  _startTaken = true;
  Guarded([this] { _action->TakeStart(); });
}

// Remembers where the targets stand now, before start values are put in place.
void TweenNode::TakeFirstStarts() {
  if (!_parent && _action) return;
  TakeStart();
  for (Item& item : _items) {
    // Items are sorted, so the rest start later too. Those read their start when they begin, after
    // earlier items have moved the target.
    if (item.start > kTolerance) break;
    if (item.tween && !item.tween->_ended) item.tween->TakeFirstStarts();
  }
}

void TweenNode::PutAtStart(float rounds) {
  if (_ended) return;
  _position = 0;
  _cycleIndex = 0;
  _begun = _done = false;
  if (!_action) return PutItemsAtStart(RoundsNow(rounds));
  // Without a given start the target is left alone: reading it now would be too early for a part
  // that begins later.
  if (!_startTaken && !startGiven) return;
  TakeStart();
  Guarded([&] { _action->Apply(ease(0), RoundsNow(rounds)); });
}

void TweenNode::PutItemsAtStart(float rounds) {
  _walked = -1;
  // Runs from last to first, so that where several items move one target, the earliest writes last
  // and its start stands. With _walked at -1, a call at time 0 still counts as ahead.
  for (size_t i = _items.size(); i-- > 0;) {
    _items[i].passed = false;
    if (_items[i].tween) _items[i].tween->PutAtStart(rounds);
  }
}

void TweenNode::BeginRun(Calls calls) {
  if (_begun) return;
  _begun = true;
  TakeStart();
  if (!_ended && calls != Calls::None && !_backwards) Call(&Callbacks::start);
}

// Takes a time counted over all cycles and returns true when the last one is done. With cycles of
// 1 s, a step from 0.9 to 1.2 first walks to exactly 1.0, calls cycleEnd and then walks 0.2 into
// the next. False also comes back when a callback ended or redirected the tween.
bool TweenNode::Forward(double to, Calls calls, float rounds) {
  int version = _version;
  while (true) {
    double cycleStart = _cycleIndex * _cycle;
    bool ends = to + kTolerance >= cycleStart + _cycle;
    _position = ends ? cycleStart + _cycle : std::max(to, cycleStart);
    Walk(_position - cycleStart, true, calls, rounds);
    if (_ended || version != _version) return false;
    if (!ends) return false;
    if (calls != Calls::None) Call(&Callbacks::cycleEnd);
    if (_ended || version != _version) return false;
    if (loops >= 0 && _cycleIndex + 1 >= loops) return true;
    ++_cycleIndex;
    // The items need setting back for a new cycle, while a yoyo turns round where it stands.
    if (loop != TweenLoop::Yoyo && !_action) PutItemsAtStart(RoundsNow(rounds));
    if (_cycle <= kTolerance && loops < 0) return false;  // endless without a length: once a frame
  }
}

bool TweenNode::Backward(double to, Calls calls, float rounds) {
  int version = _version;
  while (true) {
    double cycleStart = _cycleIndex * _cycle;
    bool ends = to - kTolerance <= cycleStart;
    _position = ends ? cycleStart : to;
    Walk(_position - cycleStart, false, calls, rounds);
    if (_ended || version != _version) return false;
    if (!ends) return false;
    if (calls != Calls::None) Call(&Callbacks::cycleEnd);
    if (_ended || version != _version) return false;
    if (_cycleIndex == 0) return true;
    --_cycleIndex;
    // Going back into an earlier cycle needs its items at their end, so they are walked there
    // without callbacks.
    if (loop != TweenLoop::Yoyo && !_action)
      WalkItems(_cycle, true, Calls::None, RoundsNow(rounds));
  }
}

void TweenNode::Walk(double local, bool forward, Calls calls, float rounds) {
  // Odd cycles of a yoyo run mirrored: 0.5 s into a cycle of 2 s going forward becomes 1.5 s going
  // backward.
  if (loop == TweenLoop::Yoyo && _cycleIndex % 2 == 1) {
    local = _cycle - local;
    forward = !forward;
  }
  if (!_action) return WalkItems(local, forward, calls, RoundsNow(rounds));
  // A cycle without length has no share to work out, so it lands on the end it is heading for.
  float share = _cycle > 0 ? static_cast<float>(local / _cycle) : forward ? 1.0f : 0.0f;
  Guarded([&] { _action->Apply(ease(share), RoundsNow(rounds)); });
}

void TweenNode::WalkItems(double local, bool forward, Calls calls, float rounds) {
  int version = _version;
  // Own lets the sequence's callbacks be heard but keeps its items silent.
  Calls inner = calls == Calls::All ? Calls::All : Calls::None;
  double from = _walked;
  _walked = local;
  // By index: a callback may add items.
  auto visit = [&](size_t i) {
    if (TweenNode* tween = _items[i].tween.get()) {
      tween->StepAsPart(local - _items[i].start, forward, inner, rounds);
    } else if (_items[i].passed != forward) {
      // A yoyo with a call at its very end makes that call on arriving; on the way back the mark
      // is cleared without calling again.
      _items[i].passed = forward;
      // At a turning point it was already called on arriving.
      bool leavesIt = forward ? _items[i].start <= from + kTolerance && from >= 0
                              : _items[i].start + kTolerance >= from;
      if (inner == Calls::All && !leavesIt) {
        // The copy keeps the function in memory if it adds items and the vector moves them.
        Callback call = _items[i].call;
        Guarded(*call);
      }
    }
    return !_ended && version == _version;
  };
  if (forward) {
    for (size_t i = 0; i < _items.size() && _items[i].start <= local + kTolerance; ++i)
      if (!visit(i)) return;
  } else {
    // Ends are not sorted, so the whole list is looked through, latest start first.
    for (size_t i = _items.size(); i-- > 0;)
      if (_items[i].end >= local - kTolerance && !visit(i)) return;
  }
}

// Its clock, delay and speed are those of the sequence around it.
void TweenNode::StepAsPart(double to, bool forward, Calls calls, float rounds) {
  // A part that is complete has nothing left forward, and one that has not begun has nothing to
  // undo backward.
  if (_ended || (forward ? IsComplete() : !_begun && !_done)) return;
  _backwards = !forward;
  _done = false;
  BeginRun(calls);
  if (_ended) return;
  bool ends = forward ? Forward(to, calls, rounds) : Backward(to, calls, rounds);
  if (_ended) return;
  if (calls != Calls::None) Call(&Callbacks::update);
  if (!ends || _ended) return;
  _begun = false;
  _done = forward;
  _backwards = false;
  if (calls != Calls::None) Call(forward ? &Callbacks::complete : &Callbacks::rewind);
}

float TweenNode::RoundsNow(float outer) const {
  // Own cycles are counted on across those of the sequence: in cycle 1 of 3, with 2 outer rounds,
  // the result is 1 + 2 * 3 = 7.
  if (loop == TweenLoop::Incremental)
    return static_cast<float>(_cycleIndex) + outer * static_cast<float>(std::max(loops, 1));
  // A yoyo with an even number of loops ends where it began, so outer rounds move it no further.
  bool comesBack = loop == TweenLoop::Yoyo && loops % 2 == 0;
  return comesBack ? 0 : outer;
}

void TweenNode::Call(Callback Callbacks::*which) {
  if (!_callbacks) return;
  // The copy keeps the callback in memory even if it replaces itself while it runs.
  if (Callback call = (*_callbacks).*which) Guarded(*call);
}

template <class Work>
void TweenNode::Guarded(Work&& work) {
  // A failure ends this node alone, and a sequence around it goes on. Callers have to look at
  // _ended before they continue.
  try {
    work();
  } catch (const std::exception& error) {
    Log::Error(std::string("a tween ends because its callback failed: ") + error.what(),
               _about.Get());
    End(true);
  }
}
