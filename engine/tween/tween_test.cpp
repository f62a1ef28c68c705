/*
 * Drives tweens through their public handles and checks what they do to one scene object and which
 * callbacks they raise. Each fixture test builds tweens, lets time pass with game.Frame and
 * game.Frames or, in the Manual stage, with Advance, and then compares the transform with
 * hand-worked values. Callbacks made by Note append letters to a shared log, so one string
 * comparison checks both order and count. Frames without a length last 1/60 s. Tweens are killed
 * by themselves at completion unless SetAutoKill(false) keeps them, which tests need if they play,
 * rewind or query them afterwards.
 */
#include "engine/tween/tween.h"

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/testing/test_game.h"
#include "engine/tween/tween_handle.h"

namespace {

class TweenTest : public testing::Test {
 protected:
  // Lets go of the object while the game still stands; the members themselves are destroyed only
  // after this.
  void TearDown() override { object = nullptr; }

  Transform& Moved() { return object->GetTransform(); }
  // The text is copied into the callback, but it writes to the fixture's log at the time of the
  // call, so clearing log between steps is enough to start afresh.
  std::function<void()> Note(std::string text) {
    return [this, text] { log += text; };
  }

  // Declared before the object, so it is constructed first and destroyed last; the object needs a
  // running game at both ends.
  TestGame game;
  Ref<SceneObject> object = SceneObject::Create("Moved");
  std::string log;
};

// Building the tween neither calls back nor moves the object, even with a From value: the position
// is still 0 until the first frame. From 3 to 6 over 60 frames gives 3 + 3 * 59 / 60 = 5.95 after
// 59 frames, and the 60th lands exactly on 6, completes and ends the tween.
TEST_F(TweenTest, OneSecondIsSixtyFramesAndNothingHappensInTheCall) {
  Tween tween = Tween::LocalMove(Moved(), {6, 0, 0}, 1)
                    .SetEase(Ease::Linear)
                    .From(Vec3(3, 0, 0))
                    .OnStart(Note("s"))
                    .OnComplete(Note("c"));
  EXPECT_EQ(log, "");
  EXPECT_EQ(Moved().LocalPosition(), Vec3(0));
  game.Frame();
  EXPECT_EQ(log, "s");
  game.Frames(58);
  EXPECT_TRUE(tween.IsAlive());
  EXPECT_NEAR(Moved().LocalPosition().x, 3 + 3 * 59 / 60.0, 1e-4);
  game.Frame();
  EXPECT_EQ(log, "sc");
  EXPECT_FALSE(tween.IsAlive());
  EXPECT_EQ(Moved().LocalPosition(), Vec3(6, 0, 0));
}

// Append fills 0 to 0.2, Join starts alongside it at 0, and Insert occupies 0.5 to 0.6, so the
// length is the latest end, 0.6, and not the sum of the parts.
TEST_F(TweenTest, SequenceLengthBackwardsAndSpeed) {
  auto move = [&](float seconds) { return Tween::LocalMove(Moved(), {1, 0, 0}, seconds); };
  Sequence sequence = Sequence::Make();
  sequence.Append(move(0.2f)).SetAutoKill(false);
  sequence.Join(move(0.1f));
  sequence.Insert(0.5f, move(0.1f));
  sequence.OnRewind(Note("r")).OnComplete(Note("c"));
  EXPECT_FLOAT_EQ(sequence.Duration(), 0.6f);

  sequence.Complete();
  EXPECT_EQ(log, "c");
  // Completing what is already complete must not raise the callback a second time.
  sequence.Complete();
  EXPECT_EQ(log, "c");
  sequence.SetTimeScale(4);
  sequence.PlayBackwards();
  // At four times the speed two frames cover 2 * 0.07 * 4 = 0.56 of the 0.6 seconds, just short of
  // the start. The next one adds 0.01 * 4 = 0.04 and reaches it, which raises the rewind callback
  // once; the ten frames after that add nothing.
  game.Frames(2, 0.07);
  EXPECT_EQ(log, "c");
  game.Frames(1, 0.01);
  EXPECT_EQ(log, "cr");
  game.Frames(10);
  EXPECT_EQ(log, "cr");
  EXPECT_EQ(Moved().LocalPosition(), Vec3(0));
  sequence.Kill();
}

// Join takes the start of the inserted b, 0.5, not that of the appended a. The calls therefore
// fall due at a 0.2, e 0.3, c 0.55, b 0.6 and, after the interval that follows the latest end, d
// 0.7.
TEST_F(TweenTest, JoinStartsWithWhatWasAddedJustBefore) {
  std::string order;
  auto call = [&](float delay, const char* name) {
    return Tween::Call(nullptr, delay, [&order, name] { order += name; });
  };
  auto play = [&](int frames, double seconds) {
    order.clear();
    Sequence::Make()
        .Append(call(0.2f, "a"))
        .Insert(0.5f, call(0.1f, "b"))
        .Join(call(0.05f, "c"))
        .AppendInterval(0.1f)
        .AppendCallback([&] { order += "d"; })
        .InsertCallback(0.3f, [&] { order += "e"; });
    game.Frames(frames, seconds);
    return order;
  };
  EXPECT_EQ(play(100, 0.01), "aecbd");
  // With frames of 0.09 the seventh goes from 0.54 to 0.63 and passes the ends of both c and b.
  // Only the number of calls is checked here, not their order.
  EXPECT_EQ(play(12, 0.09).size(), 5u) << "long frames leave nothing out";
}

// What ends a run, and how often. Each run is given its time in one frame that is long enough.
TEST_F(TweenTest, RunsEndOnceInATweenStep) {
  // In the expected logs u stands for a stretch of updates, c for complete and r for rewind. A
  // command given twice must still log its end once, while "completed and back" has two ends and
  // so two stretches.
  struct {
    const char* name;
    float duration;
    void (*start)(const Tween&);
    const char* log;
  } cases[] = {
      {"forward", 0.05f, [](const Tween& t) { t.Play(); }, "uc"},
      {"length 0", 0, [](const Tween& t) { t.Play(); }, "uc"},
      {"backward from the start", 0.05f, [](const Tween& t) { t.PlayBackwards(); }, "ur"},
      {"backward, length 0", 0, [](const Tween& t) { t.PlayBackwards(); }, "ur"},
      {"restarted", 0.05f,
       [](const Tween& t) {
         t.Restart();
         t.Restart();
       },
       "uc"},
      {"rewound", 0.05f, [](const Tween& t) { t.Rewind(); }, ""},
      {"completed", 0.05f,
       [](const Tween& t) {
         t.Complete();
         t.Complete();
       },
       "uc"},
      {"completed and back", 0.05f,
       [](const Tween& t) {
         t.Complete();
         t.PlayBackwards();
       },
       "ucur"},
  };
  for (const auto& run : cases) {
    log = "";
    std::string updates;
    Tween tween = Tween::Scale(Moved(), 2, run.duration)
                      .SetAutoKill(false)
                      .OnUpdate([&] {
                        // Folds successive updates into one letter, so the expected text doesn't
                        // depend on how many there are.
                        if (!log.ends_with("u")) log += "u";
                      })
                      .OnComplete(Note("c"))
                      .OnRewind(Note("r"));
    run.start(tween);
    // The first frame of 0.06 already covers the whole 0.05; the other two would show an end that
    // is told again.
    game.Frames(3, 0.06);
    EXPECT_EQ(log, run.log) << run.name;
    tween.Kill();
  }
}

// Runs from 5 to 1 in 0.1 seconds after a delay of 0.1.
TEST_F(TweenTest, RestartPutsStartValuesInPlaceAndCountsTheDelayAgain) {
  Tween fade = Tween::LocalMove(Moved(), {1, 0, 0}, 0.1f)
                   .From(Vec3(5, 0, 0))
                   .SetDelay(0.1f)
                   .SetAutoKill(false);
  game.Frames(30);
  EXPECT_EQ(Moved().LocalPosition().x, 1);
  // The start value is back within the call itself, before the next frame and although the delay
  // has yet to pass.
  fade.Restart();
  EXPECT_EQ(Moved().LocalPosition().x, 5);
  // Two frames make 0.08, still inside the delay. The third makes 0.12, which is 0.02 into the
  // move, so x has left 5.
  game.Frames(2, 0.04);
  EXPECT_EQ(Moved().LocalPosition().x, 5);
  game.Frames(1, 0.04);
  EXPECT_LT(Moved().LocalPosition().x, 5);
  // Without the delay a single frame of 0.04 is enough to move it; with the delay x would still be
  // 5.
  fade.Restart(false);
  game.Frames(1, 0.04);
  EXPECT_LT(Moved().LocalPosition().x, 5);
  fade.Kill();
}

// Three steps on one property: the earliest start shows first, each later one where it stands.
TEST_F(TweenTest, StartValuesOfASequenceShowFromItsBeginning) {
  Sequence sequence = Sequence::Make();
  sequence.AppendInterval(0.1f);
  sequence.Append(Tween::LocalMoveX(Moved(), 2, 0.1f).From(1.0f))
      .Append(Tween::LocalMoveX(Moved(), 4, 0.1f).From(3.0f));
  sequence.SetAutoKill(false);
  // Moves the object away after building, so that the 1 found below can only have been put there
  // by the sequence. The frame of length 0 shows that this needs no time to pass, even though the
  // sequence begins with an interval.
  Moved().SetLocalPosition({9, 0, 0});
  game.Frame(0);
  EXPECT_EQ(Moved().LocalPosition().x, 1);
  sequence.Complete();
  EXPECT_EQ(Moved().LocalPosition().x, 4);
  sequence.Restart();
  EXPECT_EQ(Moved().LocalPosition().x, 1);
  sequence.Kill();
}

// Either way the inner tween reaches its end value and the sequence is killed. The flag decides
// only whether the inner complete and the appended callback are heard, and these come in time line
// order before the sequence's own.
TEST_F(TweenTest, CompletingASequenceLeavesOutInnerCallbacksUnlessAsked) {
  for (bool inner : {false, true}) {
    log = "";
    Sequence sequence = Sequence::Make();
    sequence.Append(Tween::Scale(Moved(), 3, 1).OnComplete(Note("i"))).AppendCallback(Note("e"));
    sequence.OnComplete(Note("c"));
    sequence.Complete(inner);
    EXPECT_EQ(log, inner ? "iec" : "c");
    EXPECT_EQ(Moved().LocalScale(), Vec3(3));
    EXPECT_FALSE(sequence.IsAlive());
  }
}

TEST_F(TweenTest, Loops) {
  struct {
    TweenLoop loop;
    float after[4];  // at 0.5, 1.5, 2.5 cycles and at the end of three
  } cases[] = {
      {TweenLoop::Restart, {0.5f, 0.5f, 0.5f, 1}},
      {TweenLoop::Yoyo, {0.5f, 0.5f, 0.5f, 1}},
      {TweenLoop::Incremental, {0.5f, 1.5f, 2.5f, 3}},
  };
  // Runs the same table on a bare tween and on a sequence around it. In the second case the handle
  // is replaced by the sequence, so the loops, stage and callback below are set on the outside and
  // the inner tween plays once a cycle.
  for (bool inSequence : {false, true})
    for (const auto& run : cases) {
      // No From is given, so the run starts where the object stands; without this reset it would
      // start from the previous case's end.
      Moved().SetLocalPosition({0, 0, 0});
      Tween tween = Tween::LocalMoveX(Moved(), 1, 0.1f).SetEase(Ease::Linear);
      if (inSequence) tween = Sequence::Make().Append(tween);
      tween.SetLoops(3, run.loop).SetStage(TweenStage::Manual).OnCycleEnd(Note("."));
      log = "";
      for (int i = 0; i < 4; ++i) {
        // Steps of 0.05, 0.1, 0.1 and 0.1 stop in the middle of each cycle of 0.1 and then
        // overshoot the end at 0.3 by 0.05. The overshoot must leave the end value in place: for
        // Incremental 3, for the others 1.
        tween.Advance(i == 0 ? 0.05f : 0.1f);
        EXPECT_NEAR(Moved().LocalPosition().x, run.after[i], 1e-4)
            << EnumText(run.loop) << " " << i << inSequence;
      }
      EXPECT_EQ(log, "...");
      EXPECT_FALSE(tween.IsAlive());
    }

  // Endless there-and-back with a callback at the turning point: once each time.
  Sequence blink = Sequence::Make();
  blink.Append(Tween::Scale(Moved(), 2, 0.1f))
      .AppendCallback(Note("t"))
      .SetLoops(-1, TweenLoop::Yoyo);
  log = "";
  blink.SetStage(TweenStage::Manual);
  // 80 steps make 0.8 seconds, or eight cycles of 0.1. The far end is reached at 0.1, 0.3, 0.5 and
  // 0.7, hence four calls; the turns at the near end make none.
  for (int i = 0; i < 80; ++i) blink.Advance(0.01f);
  EXPECT_EQ(log, "tttt");
  blink.Kill();
}

// A paused Manual sequence stands still through frames but still obeys Advance. After 0.25 + 1
// seconds it is a quarter into the way back, at 0.75.
TEST_F(TweenTest, StagesAndClocks) {
  Sequence platform = Sequence::Make();
  platform.Append(Tween::LocalMoveX(Moved(), 1, 1).SetEase(Ease::Linear));
  platform.SetStage(TweenStage::Manual).SetLoops(-1, TweenLoop::Yoyo);
  platform.Pause();
  game.Frames(10);
  EXPECT_EQ(Moved().LocalPosition().x, 0);
  platform.Advance(0.25f);
  EXPECT_NEAR(Moved().LocalPosition().x, 0.25, 1e-5);
  platform.Advance(1);
  EXPECT_NEAR(Moved().LocalPosition().x, 0.75, 1e-5);
  platform.Kill();

  int steps = 0;
  Tween::Value(nullptr, 0.f, 1, 0.1f, [&](float) { ++steps; }).SetStage(TweenStage::Physics);
  game.Frames(20);
  // Five updates for 0.1 seconds fit physics steps of 0.02; updated once a frame, it would be six.
  EXPECT_EQ(steps, 5);

  float game0 = 0, unscaled = 0;
  Tween::Value(nullptr, 0.f, 1, 1, [&](float share) { game0 = share; }).SetEase(Ease::Linear);
  Tween::Value(nullptr, 0.f, 1, 1, [&](float share) { unscaled = share; })
      .SetEase(Ease::Linear)
      .SetUnscaled();
  // With game time stopped, 30 frames pass half a second of unscaled time only.
  Clock::SetTimeScale(0);
  game.Frames(30);
  EXPECT_EQ(game0, 0);
  EXPECT_NEAR(unscaled, 0.5, 1e-4);
}

// Switching the object off changes nothing: the move finishes and logs complete, then kill.
TEST_F(TweenTest, DeadTargetEndsItSilentlyInactiveDoesNot) {
  Tween::LocalMoveX(Moved(), 1, 0.1f).OnComplete(Note("c")).OnKill(Note("k"));
  object->SetActive(false);
  game.Frames(10);
  EXPECT_EQ(log, "ck");
  EXPECT_EQ(Moved().LocalPosition().x, 1);

  Ref<SceneObject> owner = SceneObject::Create("Owner");
  Tween owned = Tween::LocalMoveX(Moved(), 5, 1).SetOwner(*owner).OnKill(Note("!"));
  Sequence mixed = Sequence::Make();
  mixed.Append(Tween::Scale(owner->GetTransform(), 2, 0.1f)).AppendCallback(Note("s"));
  // Destroying the owner ends the owned tween within this call and without its kill callback,
  // although its target lives on. The sequence merely loses the part that acted on the owner's
  // transform and still reaches its appended callback.
  DestroyNow(owner);
  EXPECT_FALSE(owned.IsAlive());
  game.Frames(10);
  EXPECT_EQ(log, "cks");
}

TEST_F(TweenTest, CallbacksMayKillRestartAndThrow) {
  // Declared before it is assigned, because the callback holds the handle by reference and must
  // find the finished one when it runs.
  Tween self;
  self = Tween::LocalMoveX(Moved(), 1, 1).OnUpdate([&] { self.Kill(); }).OnComplete(Note("c"));
  int runs = 0;
  Tween again;
  // Restarts itself from within its own callback twice, then lets the third run end: 3 * 0.05
  // seconds, well inside the 60 frames.
  again = Tween::Call(nullptr, 0.05f, [&] {
    if (++runs < 3) again.Restart();
  });
  game.ExpectError("no such shop");
  Tween bad =
      Tween::Scale(Moved(), 2, 1).OnUpdate([] { throw std::runtime_error("no such shop"); });
  game.ExpectError("no way back");
  // Throws as soon as a value is lower than the one before. That can't happen while it plays
  // forward, so after one of its two seconds it is still fine; Restart then writes the start value
  // 0, and the exception inside that call ends the tween.
  Tween oneWay = Tween::Value(nullptr, 0.f, 1, 2, [last = 0.f](float value) mutable {
    if (value < std::exchange(last, value)) throw std::runtime_error("no way back");
  });
  game.Frames(60);
  oneWay.Restart();
  EXPECT_FALSE(oneWay.IsAlive());
  EXPECT_EQ(log, "");
  EXPECT_FALSE(self.IsAlive());
  EXPECT_FALSE(bad.IsAlive());
  EXPECT_EQ(runs, 3);
  EXPECT_FALSE(again.IsAlive());
  // One line in the log shows that the first exception ended the tween, as another update would
  // have thrown again.
  EXPECT_EQ(game.CountLines("no such shop"), 1);
}

// Counts and ends the two on this transform; the one without a target is left alone.
TEST_F(TweenTest, KillAllOfATarget) {
  Tween a = Tween::LocalMoveX(Moved(), 1, 1), b = Tween::Scale(Moved(), 2, 1);
  Tween other = Tween::Value(nullptr, 0.f, 1, 1, [](float) {});
  EXPECT_EQ(Tween::KillAllOf(Moved()), 2);
  EXPECT_FALSE(a.IsAlive() || b.IsAlive());
  EXPECT_TRUE(other.IsAlive());
}

TEST_F(TweenTest, Rotations) {
  struct {
    RotateMode mode;
    float from, angle, halfway, end;  // about y
  } cases[] = {
      {RotateMode::Fast, 350, 10, 0, 10},          {RotateMode::FullTurn, 350, 10, 180, 10},
      {RotateMode::FullTurn, 0, 720, 0, 0},        {RotateMode::LocalAxisAdd, 20, 90, 65, 110},
      {RotateMode::WorldAxisAdd, 20, 90, 65, 110},
  };
  // Fast takes the short way, so 350 to 10 passes 0, while FullTurn runs through the plain numbers
  // and is at 180 halfway. The two adding modes turn by the angle: 20 + 90 / 2 = 65, then 110.
  // Comparing by DeltaAngle makes 360 and 720 equal to 0.
  for (const auto& turn : cases) {
    Moved().SetLocalEulerAngles({0, turn.from, 0});
    Tween tween = Tween::LocalRotate(Moved(), {0, turn.angle, 0}, 1, turn.mode)
                      .SetEase(Ease::Linear)
                      .SetStage(TweenStage::Manual);
    tween.Advance(0.5f);
    EXPECT_NEAR(DeltaAngle(Moved().LocalEulerAngles().y, turn.halfway), 0, 0.01);
    tween.Advance(0.5f);
    EXPECT_NEAR(DeltaAngle(Moved().LocalEulerAngles().y, turn.end), 0, 0.01);
  }
}

TEST_F(TweenTest, PathsJumpsAndSpirals) {
  // The tween is created as an argument, before the object is put back to the origin here. The
  // expected positions hold because a tween takes its start at its first step and not when it is
  // made. Each lasts one second, so seconds and share are the same number.
  auto at = [&](Tween tween, float share) {
    Moved().SetPositionAndRotation({0, 0, 0}, Quat(1, 0, 0, 0));
    tween.SetEase(Ease::Linear).SetStage(TweenStage::Manual).SetAutoKill(false);
    tween.Advance(share);
    tween.Kill();
    return Moved().Position();
  };
  auto near = [](const Vec3& a, const Vec3& b, float distance) {
    return glm::length(a - b) < distance;
  };

  // Even pace over segments of different lengths, looking ahead.
  std::vector<Vec3> corner{{1, 0, 0}, {1, 0, 3}};
  PathOptions ahead{.lookAhead = 0.01f};
  // From the origin the path is 1 + 3 = 4 long. Half of it is 2: the whole first segment and 1
  // along the second, where the object faces along z.
  EXPECT_TRUE(
      near(at(Tween::Path(Moved(), PathType::Linear, corner, 1, ahead), 0.5f), {1, 0, 1}, 1e-4f));
  EXPECT_TRUE(near(Moved().Forward(), {0, 0, 1}, 1e-3f));
  EXPECT_TRUE(near(at(Tween::Path(Moved(), PathType::CatmullRom, corner, 1), 1), {1, 0, 3}, 1e-4f));
  // A straight line as one segment with its two control points.
  std::vector<Vec3> bezier{{9, 0, 0}, {3, 0, 0}, {6, 0, 0}};
  EXPECT_TRUE(near(at(Tween::Path(Moved(), PathType::CubicBezier, bezier, 1), 0.25f), {2.25f, 0, 0},
                   1e-2f));

  // Two hops of height 3 in one second: at 0.25 the first is at its top, which is 3 above the
  // straight line's 2 * 0.25 = 0.5.
  EXPECT_TRUE(near(at(Tween::Jump(Moved(), {4, 2, 0}, 3, 2, 1), 0.25f), {1, 3.5f, 0}, 1e-4f));
  EXPECT_TRUE(near(at(Tween::Jump(Moved(), {4, 2, 0}, 3, 2, 1), 1), {4, 2, 0}, 1e-6f));

  Vec3 burst = at(Tween::Spiral(Moved(), {0, 0, 1}, 1, 0.75f, 0.03f), 1);
  EXPECT_NEAR(glm::length(burst), 250, 0.1);

  Moved().SetLocalScale({1, 1, 1});
  Tween punch =
      Tween::PunchScale(Moved(), {0.4f, 0.4f, 0.4f}, 1, 4, 0.5f).SetStage(TweenStage::Manual);
  // The first peak has the full 0.4. The second, at 0.375, swings the other way and is weaker: 1 -
  // 0.4 * 0.75 * 0.5 = 0.85. Past the end the scale must be exactly the one it started from.
  punch.Advance(0.125f);
  EXPECT_NEAR(Moved().LocalScale().x, 1.4, 1e-4);
  punch.Advance(0.25f);
  EXPECT_NEAR(Moved().LocalScale().x, 1 - 0.4 * 0.75 * 0.5, 1e-4);
  punch.Advance(1);
  EXPECT_EQ(Moved().LocalScale(), Vec3(1));
}

// The handle is taken by value because the coroutine outlives the call; the text is only pointed
// to and must live until the wait is over.
Task<> Follow(Tween tween, std::string* text) {
  co_await WaitFor(tween);
  *text += "done";
}

TEST_F(TweenTest, TasksWaitForTheEnd) {
  std::string completed, killed;
  // Never killed by itself, so its waiter can only be released by the completion; the other waiter
  // is released by Kill, long before its ten seconds.
  Tween kept = Tween::LocalMoveX(Moved(), 1, 0.1f).SetAutoKill(false);
  Tween lost = Tween::Scale(Moved(), 2, 10);
  Follow(kept, &completed);
  Follow(lost, &killed);
  game.Frames(4);
  EXPECT_EQ(completed, "");
  lost.Kill();
  game.Frames(5);
  EXPECT_EQ(completed + killed, "donedone");
  kept.Kill();
}

TEST_F(TweenTest, ManyHandlesFinishAndAStaleOneStopsNothing) {
  // Fewer than the 3000 started below, so the list also has to grow beyond what was reserved.
  TweenHandle::Reserve(2000, 500);
  int finished = 0;
  TweenHandle first;
  for (int i = 0; i < 3000; ++i) {
    TweenHandle handle = TweenHandle::Value(nullptr, 0.f, 1, 0.1f, [](float) {});
    handle.OnComplete([&] { ++finished; });
    if (i == 0) first = handle;
  }
  game.Frames(10);
  EXPECT_EQ(finished, 3000);
  std::vector<TweenHandle> later;
  for (int i = 0; i < 3000; ++i)
    later.push_back(TweenHandle::Delay(nullptr, 0.1f, [&] { ++finished; }));
  // This tween ended long ago and its slot may belong to one of the later ones. Neither command
  // may reach that one, or a handle would be dead below.
  first.Stop();
  first.Complete();
  for (const TweenHandle& handle : later) EXPECT_TRUE(handle.IsAlive());
  game.Frames(10);
  EXPECT_EQ(finished, 6000);
}

TEST_F(TweenTest, GroupsChainAndStop) {
  std::string text;
  auto part = [&](float seconds, const char* name) {
    return TweenHandle::Delay(nullptr, seconds, [&text, name] { text += name; });
  };
  TweenGroup group = TweenGroup::Make();
  // Chain puts a at 0 to 0.1 and Group starts b with it, until 0.2. The delay lasts until 0.3 and
  // c until 0.4, so 41 frames of 0.01 are just enough.
  group.Chain(part(0.1f, "a")).Group(part(0.2f, "b")).ChainDelay(0.1f).Chain(part(0.1f, "c"));
  group.OnComplete([&] { text += "."; });
  game.Frames(41, 0.01);
  EXPECT_EQ(text, "abc.");

  TweenSettings blink{
      .ease = Ease::Linear, .cycles = 2, .cycleMode = TweenLoop::Yoyo, .startDelay = 0.1f};
  float value = -1;
  TweenHandle handle = TweenHandle::Value(
      nullptr, 0.f, 1, 0.1f, [&](float v) { value = v; }, blink);
  game.Frames(5, 0.01);
  // Within the start delay the setter isn't called at all, so the -1 stays.
  EXPECT_EQ(value, -1);
  // 0.2 seconds in all: the delay and one full cycle, the turning point. Four more frames go 0.04
  // back to 0.6, where Stop leaves the value.
  game.Frames(15, 0.01);
  EXPECT_NEAR(value, 1, 1e-4);
  game.Frames(4, 0.01);
  handle.Stop();
  game.Frames(10, 0.01);
  EXPECT_NEAR(value, 0.6, 1e-4);
}

TEST(TweenRuns, NothingIsLeftAfterTheStop) {
  TestGame game;
  // Endless and without a target, so nothing but the game's restart can end it.
  Tween endless = Tween::Value(nullptr, 0.f, 1, 1, [](float) {}).SetLoops(-1);
  game.Frames(2);
  game.Restart();
  EXPECT_FALSE(endless.IsAlive());
  EXPECT_EQ(Tween::AliveCount(), 0);
}

}  // namespace
