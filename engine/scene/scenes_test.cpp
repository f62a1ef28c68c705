/*
 * Runs small games made from scene and template files written as strings, and checks loading, the
 * order of hooks, frames, waits, saving and the opening of addresses. The Teller component writes
 * its hooks to the shared list calls, which outlives a single test, so a test clears it before the
 * part it measures. Game time moves in frames of a sixtieth of a second unless a test gives a
 * length. File work takes real time, so its results are awaited with UntilReal.
 */
#include "engine/scene/scenes.h"

#include <gtest/gtest.h>

#include <ctime>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "engine/core/random.h"
#include "engine/core/task.h"
#include "engine/core/type_registry.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/layers.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"

namespace {

std::vector<std::string> calls;
std::string activeInCreate;

// Records its hooks under the letter that its scene file gives it.
class Teller : public Component {
 public:
  std::string letter;
  Ref<Teller> other;
  std::vector<Ref<SceneObject>> others;
  // Runs inside the hook, after it has been recorded. Setting it also turns on the recording of
  // OnLateUpdate, which keeps the lists of other tests shorter.
  std::function<void(const std::string&)> also;

  void Describe(Fields& fields) override {
    fields("letter", letter);
    fields("other", other);
    fields("others", others);
  }
  void OnCreate() override {
    activeInCreate = Scenes::Active() ? Scenes::Active()->Name() : "";
    Tell("OnCreate");
  }
  void OnEnable() override { Tell("OnEnable"); }
  void OnStart() override { Tell("OnStart"); }
  void OnUpdate() override { Tell("OnUpdate"); }
  void OnLateUpdate() override {
    if (also) Tell("OnLateUpdate");
  }
  void OnDisable() override { Tell("OnDisable"); }
  void OnDestroy() override { Tell("OnDestroy"); }
  void OnQuit() override { Tell("OnQuit"); }

 private:
  void Tell(const std::string& hook) {
    calls.push_back(letter + " " + hook);
    if (also) also(hook);
  }
};
REGISTER_TYPE(Teller, "Test.Teller", Component);

// The letter is also the object's name, so Find("A") gives the object that records "A OnCreate".
std::string SceneWith(const std::string& letter) {
  return R"({"objects": [{"name": ")" + letter +
         R"(", "components": [{"type": "Test.Teller", "letter": ")" + letter + R"("}]}]})";
}

TEST(ScenesTest, OldSceneEndsBeforeTheNewOneBegins) {
  TestGame game({.files = {{"A.scene.json", SceneWith("A")}, {"B.scene.json", SceneWith("B")}}});
  Ref<SceneObject> survivor = SceneObject::Create("Survivor");
  // The letter S lets the filter below drop what the survivor records. What counts is that silent
  // outlives the change.
  Ref<Teller> silent = survivor->Add<Teller>([](Teller& teller) { teller.letter = "S"; });
  survivor->SurviveSceneChanges();
  Ref<SceneObject> late;
  // Creates an object in the middle of the teardown. It belongs to the old scene and has to end
  // with it, so late is empty afterwards.
  game.Get<Teller>("A")->also = [&](const std::string& hook) {
    if (hook == "OnDisable") late = SceneObject::Create("Late");
  };
  Scenes::Unloaded().Add(nullptr, [](Ref<Scene>) { calls.push_back("unloaded"); });
  Scenes::ActiveChanged().Add(nullptr, [](Ref<Scene> from, Ref<Scene> to) {
    calls.push_back("active " + from->Name() + to->Name());
  });
  Scenes::LoadedEvent().Add(nullptr, [](Ref<Scene>) {
    calls.push_back("loaded");
    // The exception may only reach the log: "B OnStart" still follows "loaded" in the expected
    // list, and the load gets done.
    throw std::runtime_error("a listener is no reason to stop");
  });
  game.ExpectError("no reason to stop");
  auto load = Scenes::Load("B");
  // This frame can only start the read, so the load is not done however fast the disk is.
  game.Frame();
  EXPECT_FALSE(load->IsDone());
  calls.clear();
  game.UntilReal([&] { return load->IsDone(); });
  // The read takes an unknown number of frames, in which A goes on updating, so those entries are
  // removed before the comparison.
  std::erase_if(calls, [](const std::string& call) {
    return call[0] == 'S' || call == "A OnUpdate" || call == "A OnLateUpdate";
  });
  EXPECT_EQ(calls, (std::vector<std::string>{"A OnDisable", "A OnDestroy", "unloaded", "B OnCreate",
                                             "B OnEnable", "active AB", "loaded", "B OnStart",
                                             "B OnUpdate"}));
  EXPECT_FALSE(late);
  EXPECT_TRUE(silent);
  // ReplaceAll makes B active before WakeAll runs its hooks.
  EXPECT_EQ(activeInCreate, "B");
}

TEST(ScenesTest, TwoLoadsAtOnceAreDoneOneAfterTheOther) {
  TestGame game({.files = {{"A.scene.json", SceneWith("A")},
                           {"B.scene.json", SceneWith("B")},
                           {"C.scene.json", SceneWith("C")}}});
  std::string loaded;
  Scenes::LoadedEvent().Add(nullptr, [&](Ref<Scene> scene) { loaded += scene->Name(); });
  Preferences::SetInt("cups", 1);
  // Both are asked for in the same frame. C waits in the queue while B is read and built, so
  // IsLoading is still true when first is done.
  auto first = Scenes::Load("B"), second = Scenes::Load("C");
  EXPECT_TRUE(game.UntilReal([&] { return first->IsDone(); }));
  EXPECT_TRUE(Scenes::IsLoading());
  EXPECT_TRUE(game.UntilReal([&] { return second->IsDone(); }));
  EXPECT_FALSE(Scenes::IsLoading());
  EXPECT_EQ(loaded, "BC");
  EXPECT_TRUE(game.Find("C"));
  EXPECT_FALSE(game.Find("B"));
  const std::string saved = game.DataFolder() + "/preferences.json";
  EXPECT_TRUE(game.UntilReal([&] { return Files::Exists(saved); })) << "a change of scene saves";
}

TEST(ScenesTest, ASceneThatIsReadyWaitsForTheEndOfAnAd) {
  struct Ad : Component {
    bool opens = false;
    void OnInput() override {
      // std::exchange clears the flag as it reads it, so the game is not suspended again after
      // Resume.
      if (std::exchange(opens, false)) FrameLoop::Suspend(&Owner());
    }
  };
  TestGame game({.files = {{"A.scene.json", SceneWith("A")}, {"B.scene.json", SceneWith("B")}}});
  Ref<Ad> ad = SceneObject::Create("Ad")->Add<Ad>();
  game.Frame();
  auto load = Scenes::Load("B");
  game.Frame();
  ad->opens = true;
  // Even if the file has been read by now, no switch may happen in these frames: the ad lives in
  // scene A and would end with it.
  game.Frames(3);
  EXPECT_TRUE(ad);
  EXPECT_FALSE(load->IsDone());
  FrameLoop::Resume();
  EXPECT_TRUE(game.UntilReal([&] { return load->IsDone(); }));
}

TEST(ScenesTest, FailedLoadLeavesTheOldScene) {
  TestGame game({.files = {{"A.scene.json", SceneWith("A")},
                           {"Broken.scene.json", "{"},
                           {"List.scene.json", "[1]"}},
                 .expectedErrors = {"Broken.scene.json", "List.scene.json", "no scene 'Nowhere'"}});
  EXPECT_TRUE(Scenes::Load("Nowhere")->HasFailed());
  // Broken stops at parsing. List parses but is not an object, so ReadFile turns it down.
  for (const char* name : {"Broken", "List"}) {
    auto load = Scenes::Load(name);
    EXPECT_TRUE(game.UntilReal([&] { return load->IsDone(); })) << name;
    EXPECT_TRUE(load->HasFailed()) << name;
  }
  EXPECT_TRUE(game.Get<Teller>("A"));
}

TEST(ScenesTest, ReportsWhatIsWrongAndLoadsTheRest) {
  // Five mistakes: a misspelt type, a misspelt field, a reference to "Box/Fin", a number as type
  // and a template path without its folder. Each is reported, and what stands beside it still
  // loads.
  TestGame game(
      {.files = {{"A.scene.json", R"({"objects": [
      {"name": "Box", "components": [{"type": "Test.Telller"}, {"type": "Test.Teller", "leter": "x", "other": "Box/Fin"}, {"type": 5}],
       "children": [{"name": "Inner", "template": "gone.template.json"},
         {"name": "Fine", "components": [{"type": "Test.Teller"}]}]}]})"},
                 {"parts/gone.template.json", R"({"name": "Gone"})"}},
       .expectedErrors = {"Telller", "leter", "Box/Fin", "component ''", "gone.template.json"}});
  EXPECT_EQ(game.CountLines("nearest is 'parts/gone.template.json'"), 1);
  EXPECT_EQ(game.CountLines("nearest is 'Box/Fine'"), 1);
  EXPECT_EQ(game.CountLines("nearest is 'Test.Teller'"), 1);
  EXPECT_EQ(game.CountLines("nearest is 'letter'"), 1);
  EXPECT_TRUE(game.Find("Box/Fine"));
  EXPECT_TRUE(game.Get<Teller>("Box"));
}

TEST(SceneObjectTest, DestroyedInItsTickItFinishesTheFrame) {
  TestGame game;
  Ref<SceneObject> object = SceneObject::Create("Short");
  Ref<Teller> teller = object->Add<Teller>();
  game.Frames(2);
  calls.clear();
  teller->also = [&](const std::string& hook) {
    if (hook != "OnUpdate") return;
    // Destroy only marks the object: teller stays usable and OnLateUpdate still comes, though Find
    // no longer gives the object. The second call adds nothing, as the single OnDestroy shows.
    Destroy(object);
    Destroy(object);
    EXPECT_TRUE(teller);
    EXPECT_FALSE(game.Find("Short"));
  };
  game.Frame();
  // The letter was never set, so each entry begins with a space.
  EXPECT_EQ(calls,
            (std::vector<std::string>{" OnUpdate", " OnLateUpdate", " OnDisable", " OnDestroy"}));
  EXPECT_FALSE(teller);
}

TEST(SceneObjectTest, WhatWakesInAnObjectThatEndsGoesWithIt) {
  // Static because Farewell uses it, and a local class cannot use automatic variables of the
  // function around it.
  static auto add = [](const Ref<SceneObject>& object, const char* letter) {
    return object->Add<Teller>([letter](Teller& teller) { teller.letter = letter; });
  };
  struct Worker : Component {
    struct Farewell {
      Ref<SceneObject> object;
      // Runs when the unfinished coroutine is thrown away. By then nothing more can wake in the
      // object: "too late" is not in the expected list.
      ~Farewell() {
        object->SetActive(false);
        object->SetActive(true);
        add(object, "too late");
      }
    };
    Task<> Work() {
      Farewell farewell{&Owner()};
      co_await WaitSeconds(100);
    }
  };
  TestGame game;
  for (bool withItsScene : {false, true}) {
    Ref<SceneObject> object = SceneObject::Create("Top");
    Ref<Teller> ending = add(object, "ending"), asleep = add(object, "asleep");
    object->Add<Worker>()->Work();
    game.Frames(2);
    asleep->SetEnabled(false);
    // Wakes things while the object is ending. asleep and added still get OnEnable, but each is
    // then taken down with OnDisable and OnDestroy. Switching the object off and on leaves no
    // entry of its own.
    ending->also = [&](const std::string& hook) {
      if (hook != "OnDestroy") return;
      object->SetActive(false);
      object->SetActive(true);
      asleep->SetEnabled(true);
      add(object, "added");
    };
    calls.clear();
    if (withItsScene)
      game.Restart();
    else
      DestroyNow(object);
    game.Frames(2);
    // Only the restart sends OnQuit; without it both rounds must give the same list.
    std::erase_if(calls, [](const std::string& call) { return call.ends_with("OnQuit"); });
    EXPECT_EQ(calls,
              (std::vector<std::string>{"ending OnDisable", "ending OnDestroy", "asleep OnEnable",
                                        "added OnCreate", "added OnEnable", "asleep OnDisable",
                                        "added OnDisable", "asleep OnDestroy", "added OnDestroy"}));
  }
}

TEST(SceneObjectTest, ACloneRefersToItsOwnPartsAndTheSameOutsideObjects) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
      {"name": "Outside", "components": [{"type": "Test.Teller"}]},
      {"name": "Top", "components": [{"type": "Test.Teller", "other": "Top/One"}], "children": [
        {"name": "One", "components": [{"type": "Test.Teller", "other": "../Two"}]},
        {"name": "Two", "components": [{"type": "Test.Teller", "other": "Outside", "others": ["Top", "Outside"]}]}
      ]}]})"}}});
  Ref<SceneObject> top = game.Find("Top");
  Ref<SceneObject> copy = Clone(top);
  copy->SetName("Copy");
  // References inside the cloned tree turn to the copy's own parts: "Top/One" becomes "Copy/One".
  // "Outside" lies beyond the tree, so original and copy share it.
  EXPECT_EQ(copy->Get<Teller>()->other, game.Get<Teller>("Copy/One"));
  EXPECT_EQ(game.Get<Teller>("Copy/One")->other, game.Get<Teller>("Copy/Two"));
  EXPECT_EQ(game.Get<Teller>("Copy/Two")->other, game.Get<Teller>("Outside"));
  EXPECT_EQ(game.Get<Teller>("Copy/Two")->others[0], copy);
  // Only One is cloned here. Two is now outside what is copied, so the clone refers to the
  // original "Top/Two".
  Ref<Teller> part = Clone(game.Get<Teller>("Top/One"));
  EXPECT_EQ(part->other, game.Get<Teller>("Top/Two"));
  Ref<Teller> ending = game.Get<Teller>("Top/Two");
  Destroy(ending);
  EXPECT_FALSE(Clone(ending));
}

TEST(SceneObjectTest, TemplatesBuildOnEachOther) {
  // The Teller entry in more adds to the first Teller of base, which keeps the letter "b" and
  // gains others. Part is changed in place, and Extra is new.
  TestGame game(
      {.files =
           {{"base.template.json",
             R"({"name": "Base", "components": [{"type": "Test.Teller", "letter": "b"}, {"type": "Test.Teller"}],
         "children": [{"name": "Part", "position": [1, 2, 3]}]})"},
            {"more.template.json", R"({"name": "More", "template": "base.template.json",
         "components": [{"type": "Test.Teller", "others": ["Part"]}],
         "children": [{"name": "Part", "position": [4, 5, 6]}, {"name": "Extra"}]})"},
            {"loop.template.json",
             R"({"name": "L", "children": [{"name": "C", "template": "loop.template.json"}]})"},
            {"high.template.json", R"({"name": "High", "layer": "High"})"},
            {"typo.template.json", R"({"template": "high.template.json", "layer": "Hihg"})"},
            {"a.scene.json",
             R"({"objects": [{"name": "Here", "template": "more.template.json", "scale": 2}]})"}},
       .expectedErrors = {"in a circle", "no template 'loop", "no layer 'Hihg'"}});
  EXPECT_EQ(game.Get<Teller>("Here")->letter, "b");
  EXPECT_EQ(game.Get<Teller>("Here")->others.at(0), game.Find("Here/Part"));
  // The position [4, 5, 6] from more replaces [1, 2, 3] from base, and the scale 2 of Here doubles
  // it.
  EXPECT_EQ(game.Find("Here/Part")->GetTransform().Position(), Vec3(8, 10, 12));
  EXPECT_TRUE(game.Find("Here/Extra"));
  Template::Load("loop.template.json");
  EXPECT_EQ(game.CountLines("in a circle"), 1);
  // High gets index 1. The unknown "Hihg" is reported and the layer from high.template.json stays,
  // so the result is 1.
  Layers::Set({"Default", "High"}, {});
  EXPECT_EQ(Template::Load("typo.template.json")->Layer(), 1);
}

TEST(FrameLoopTest, StepsFollowGameTime) {
  TestGame game;
  int steps = 0;
  FrameLoop::Add(FrameSlot::Bodies, [&] { ++steps; });
  game.Frames(600);
  // 600 frames are 10 seconds, so 500 steps mean 50 a second, or 0.02 seconds each.
  EXPECT_EQ(steps, 500);
  steps = 0;
  game.Frame(5);
  // 5 seconds would be 250 steps at that rate. A single long frame runs only 5 and does not catch
  // up on the rest.
  EXPECT_EQ(steps, 5);
  Clock::SetTimeScale(0);
  steps = 0;
  game.Seconds(1);
  EXPECT_EQ(steps, 0);
}

TEST(FrameLoopTest, AComponentGetsEveryFrameWhileItIsShown) {
  struct Counter : Component {
    int frames = 0;
    bool isBroken = false;
    void OnUpdate() override {
      // Thrown before the count goes up. It must not keep the other Counter from its updates.
      if (isBroken) throw std::runtime_error("broken on purpose");
      ++frames;
    }
  };
  TestGame game({.expectedErrors = {"broken on purpose"}});
  SceneObject::Create("Broken")->Add<Counter>()->isBroken = true;
  Ref<SceneObject> object = SceneObject::Create("Popup");
  Ref<Counter> counter = object->Add<Counter>();
  game.Frames(10);
  EXPECT_EQ(counter->frames, 10);
  object->SetActive(false);
  game.Frames(10);
  object->SetActive(true);
  game.Frames(10);
  EXPECT_EQ(counter->frames, 20);
  // Looked at after 0.4 and 0.6 seconds, on both sides of the delay.
  Destroy(object, 0.5f);
  game.Seconds(0.4);
  EXPECT_TRUE(object);
  game.Seconds(0.2);
  EXPECT_FALSE(object);
}

TEST(FrameLoopTest, InputComesOncePerFrameBeforeItsSteps) {
  struct Order : Component {
    std::string order;
    void OnInput() override { order += "i"; }
    void OnFixedUpdate() override { order += "s"; }
    void OnUpdate() override { order += "u "; }
  };
  TestGame game;
  Ref<Order> order = SceneObject::Create("Order")->Add<Order>();
  game.Frame(0.02);
  order->order.clear();
  for (double seconds : {0.06, 0.01, 0.01}) game.Frame(seconds);
  // With steps of 0.02 seconds, 0.06 gives three. The first 0.01 is too short for a step but is
  // kept, and the second completes it. Input comes even in the frame without a step.
  EXPECT_EQ(order->order, "isssu iu isu ");
}

TEST(FrameLoopTest, SuspendedOnlyTheOverlayAndRealTimeGoOn) {
  TestGame game;
  SceneObject::Create("Game")->Add<Teller>([](Teller& t) { t.letter = "g"; });
  Ref<Teller> overlay = SceneObject::Create("Ad")->Add<Teller>([](Teller& t) { t.letter = "o"; });
  game.Frames(2);
  double time = Clock::Time(), unscaledTime = Clock::UnscaledTime();
  std::string waitsDone;
  auto wait = [](const char* name, Wait until, std::string* done) -> Task<> {
    co_await std::move(until);
    *done += name;
  };
  wait("real ", WaitSeconds(1, TaskClock::Real), &waitsDone);
  wait("game ", WaitSeconds(1), &waitsDone);
  wait("unscaled ", WaitSeconds(1, TaskClock::Unscaled), &waitsDone);
  wait("frame ", WaitNextFrame(), &waitsDone);
  FrameLoop::Resumed().Add(nullptr, [&waitsDone] { waitsDone += "resumed "; });
  FrameLoop::Suspend(&overlay->Owner());
  calls.clear();
  game.Seconds(2);
  EXPECT_EQ(waitsDone, "real ");
  EXPECT_EQ(Clock::Time(), time);
  EXPECT_EQ(Clock::UnscaledTime(), unscaledTime);
  // 2 seconds of 60 frames for the overlay named to Suspend, and none for the other object.
  EXPECT_EQ(std::ranges::count(calls, "o OnUpdate"), 120);
  EXPECT_EQ(std::ranges::count(calls, "g OnUpdate"), 0);
  FrameLoop::Resume();
  game.Frame();
  EXPECT_GT(Clock::Time(), time);
  // One frame after Resume is enough for WaitNextFrame. The game and unscaled waits stood still
  // and have most of their second to go.
  EXPECT_EQ(waitsDone, "real resumed frame ");
}

TEST(TaskTest, WaitsCountFromTheirFrame) {
  TestGame game;
  int64_t start = Clock::Frame(), ended = 0, unscaledEnded = 0, zeroEnded = 0;
  auto wait = [](double seconds, TaskClock clock, int64_t* frame) -> Task<> {
    co_await WaitSeconds(seconds, clock);
    *frame = Clock::Frame();
  };
  wait(1, TaskClock::Game, &ended);
  wait(0, TaskClock::Game, &zeroEnded);
  game.Frames(61);
  // One second is 60 frames, counted from the frame where the wait began. A wait of 0 still lasts
  // until the next frame.
  EXPECT_EQ(ended - start, 60);
  EXPECT_EQ(zeroEnded - start, 1);
  Clock::SetTimeScale(0);
  // Reset so that a new value could only come from the next wait, which must not end while the
  // time scale is 0.
  ended = 0;
  wait(1, TaskClock::Game, &ended);
  wait(1, TaskClock::Unscaled, &unscaledEnded);
  game.Seconds(1.1);
  EXPECT_EQ(ended, 0);
  EXPECT_GT(unscaledEnded, 0);
}

TEST(ApplicationTest, SavesWhenItIsLeftAndFinishesASaveThatWasCutOff) {
  TestGame game;
  const std::string file = game.DataFolder() + "/preferences.json";
  Preferences::SetInt("cups", 0);
  Preferences::Flush();
  EXPECT_TRUE(game.UntilReal([&] { return Files::ReadText(file) == "{\n  \"cups\": 0\n}\n"; }));
  Preferences::SetInt("cups", 1);
  // The file is read right after this call without polling, so the save must be complete when it
  // returns, unlike after Flush.
  Application::SetPaused(true);  // a phone may end it now without a word
  EXPECT_EQ(Files::ReadText(file), "{\n  \"cups\": 1\n}\n");
  Application::SetPaused(false);
  Preferences::SetInt("cups", 2);
  // The callback sees the 2 already saved by the ending run. It then leaves a commit.json like
  // that of a save cut off midway, which the next start has to carry out, giving 3.
  game.Restart([&] {
    EXPECT_EQ(Files::ReadText(file), "{\n  \"cups\": 2\n}\n");
    Files::Write(game.DataFolder() + "/commit.json", R"({"preferences.json": "{\"cups\": 3}"})");
  });
  EXPECT_EQ(Preferences::GetInt("cups"), 3);
}

TEST(ApplicationTest, StartsInTheUsersLanguageWithTheRealDateAndNewChances) {
  ::setenv("LC_ALL", "pt_BR.UTF-8", 1);
  // The language has to be read while the game is being built, as LC_ALL is removed right after.
  // Without a seed each run draws different numbers.
  TestGame game({.seed = std::nullopt});
  ::unsetenv("LC_ALL");
  EXPECT_EQ(DeviceInfo::Facts().language, "pt-BR");
  Clock::Current().handTurnedUtc = -1;
  EXPECT_LE(std::abs(Clock::UtcSeconds() - std::time(nullptr)), 1);
  const uint32_t drawn = Random::Global().Next();
  game.Restart();
  EXPECT_NE(Random::Global().Next(), drawn);
}

TEST(ApplicationTest, OpensWebAndMailAddressesOnly) {
  TestGame game;
  std::vector<std::string> opened;
  // Records addresses in place of opening them. It returns true every time, so a false below comes
  // from OpenAddress itself, and opened shows that refused addresses never get here.
  Application::SetAddressOpener([&opened](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  const std::vector<std::string> known = {"https://game.example/rate", "mailto:us@game.example"};
  for (const std::string& address : known) EXPECT_TRUE(Application::OpenAddress(address));
  for (const char* other : {"file:///etc/passwd", "--help", "/bin/sh", ""})
    EXPECT_FALSE(Application::OpenAddress(other));
  EXPECT_EQ(opened, known);
}

TEST(ApplicationTest, ManyRunsInOneProcessLeaveNothing) {
  TestGame game({.files = {{"A.scene.json", SceneWith("A")}}});
  for (int run = 0; run < 100; ++run) {
    game.Frames(2);
    calls.clear();
    game.Restart();
    // A leftover from an earlier run that still recorded hooks could put another entry first.
    EXPECT_EQ(calls[0], "A OnQuit");
  }
}

}  // namespace
