#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/object.h"
#include "engine/tween/tween.h"

// A running tween or sequence; the handles of tween.h lead here.
class TweenNode {
 public:
  // Shared, so that a callback may replace itself.
  using Callback = std::shared_ptr<const std::function<void()>>;

  struct Callbacks {
    Callback start, update, cycleEnd, complete, rewind, kill;
  };
  // Which callbacks run on the way.
  enum class Calls { None, Own, All };  // Own: not those of things inside a sequence

  // Something on a sequence's time line.
  struct Item {
    double start = 0, end = 0;
    std::unique_ptr<TweenNode> tween;
    Callback call;
    bool passed = false;  // of a call
  };

  // ---- The list of all that run

  static TweenNode* Create(Object* target, float duration, std::unique_ptr<TweenAction> action);
  static TweenNode* Find(uint32_t slot, uint64_t id);
  static int AliveCount();
  static void Reserve(int count);
  static int EndAllOf(const Object& target, bool complete);  // how many there were
  static void RunStage(TweenStage stage);
  static void EndAll();

  ~TweenNode();

  // ---- Building
  void SetStage(TweenStage stage);
  void SetOwner(Object& owner);
  Object* About() const { return _about.Get(); }  // target or owner
  void AddTween(double time, TweenNode* tween);
  void AddCall(double time, std::function<void()> call);
  void AddPause(double seconds);
  double LastStart() const { return _lastStart; }
  bool IsSequence() const { return !_action; }
  Callbacks& MakeCallbacks();

  // ---- Playing
  void Play();
  void PlayForward();
  void PlayBackwards();
  void Pause() { _playing = false; }
  void Rewind(bool withDelay = true);
  void Restart(bool withDelay);
  void Complete(bool withInnerCallbacks);
  void End(bool tellKill);  // gone from now on; as a part of a sequence it only stops acting
  void Advance(double seconds);

  bool IsPlaying() const { return _playing; }
  bool IsComplete() const { return _done && !_backwards; }
  bool IsBackwards() const { return _backwards; }
  double Total() const;  // infinite for an endless one
  double Position() const { return _position; }
  double CycleLength() const { return _cycle; }

  // ---- Settings
  EaseShape ease;
  double delay = 0;
  int loops = 1;
  TweenLoop loop = TweenLoop::Restart;
  float timeScale = 1;
  bool unscaled = false;
  bool autoKill = true;
  bool startGiven = false;  // by From
  TweenAction* Action() const { return _action.get(); }

  uint32_t Slot() const { return _slot; }
  uint64_t Id() const { return _id; }
  bool IsPart() const { return _parent != nullptr; }

 private:
  struct Link : OwnedLink {
    TweenNode* node = nullptr;
    void OnOwnerEnded() override { node->End(false); }
  };
  struct Busy;

  TweenNode() = default;
  void AddItem(Item item);
  void Touch();
  void EnterList();
  void LeaveList();
  static void CloseGaps(TweenStage stage);
  void ReleaseHandle();

  // Puts everything with a known start value back there, without callbacks, the last on the time
  // line first.
  void PutAtStart(float rounds);
  void PutItemsAtStart(float rounds);
  void TakeFirstStarts();
  void TakeStart();
  void BeginRun(Calls calls);
  void FinishForward();
  // Both move along the whole run, cycle by cycle, and return whether its end was reached.
  bool Forward(double to, Calls calls, float rounds);
  bool Backward(double to, Calls calls, float rounds);
  void Walk(double local, bool forward, Calls calls, float rounds);
  void WalkItems(double local, bool forward, Calls calls, float rounds);
  void StepAsPart(double to, bool forward, Calls calls, float rounds);
  float RoundsNow(float outer) const;
  void Call(Callback Callbacks::*which);
  template <class Work>
  void Guarded(Work&& work);

  uint32_t _slot = 0;
  uint64_t _id = 0;
  TweenNode* _parent = nullptr;
  Link _target, _owner;
  Ref<Object> _about;
  std::unique_ptr<TweenAction> _action;  // none for a sequence
  std::vector<Item> _items;              // by start, then in the order of adding
  std::unique_ptr<Callbacks> _callbacks;

  double _cycle = 0;
  double _lastStart = 0;
  double _position = 0;
  double _delayPassed = 0;
  double _walked = -1;  // where the items stand in this cycle; below 0: not begun
  int _cycleIndex = 0;
  int _version = 0;  // changes with every command, so that a step on the way notices
  TweenStage _stage = TweenStage::Normal;
  int _place = -1;           // in its stage's list
  int64_t _sinceFrame = -1;  // no time passes in the frame or step it starts in
  double _sinceStep = -1;
  bool _playing = true, _backwards = false;
  bool _done = false;    // this run has ended
  bool _placed = false;  // start values are in place
  bool _begun = false;   // this run has had its first step
  bool _startTaken = false;
  bool _ended = false;
};
