/*
 * Tests the timers, the dispatcher, global routines, the review flow and the internet settings.
 * The timer tests call Tick directly; the others make a TestGame, step it where time has to pass,
 * and check what the callbacks left behind.
 */
#include <thread>

#include <gtest/gtest.h>

#include "base/core/services/app_store.h"
#include "base/core/services/internet_settings.h"
#include "base/core/services/main_thread_dispatcher.h"
#include "base/core/services/routine_global.h"
#include "base/core/services/timer.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

TEST(TimerTest, CountsDownAndStopsOnce) {
  CountdownTimer timer(1);
  int started = 0, stopped = 0;
  timer.OnStarted = [&] { ++started; };
  timer.OnStopped = [&] { ++stopped; };
  // Not started yet, so this tick takes nothing off the time.
  timer.Tick(0.4f);
  timer.Start();
  // Sets the time back again but does not call OnStarted, since the timer already runs.
  timer.Start();
  // From 1 the ticks lead to 0.6 and 0.2, then 0.2 - 0.4 is held at 0 and stops the timer. The
  // fourth tick finds it stopped, so OnStopped is not called again.
  for (float left : {0.6f, 0.2f, 0.0f, 0.0f}) {
    timer.Tick(0.4f);
    EXPECT_NEAR(timer.Time(), left, 1e-6f);
  }
  EXPECT_EQ(started, 1);
  EXPECT_EQ(stopped, 1);
  // A duration of zero would mean a division by zero, so Progress answers 1.
  EXPECT_EQ(CountdownTimer(0).Progress(), 1);
}

TEST(TimerTest, AStopwatchCountsOnlyWhileItRuns) {
  StopwatchTimer watch;
  watch.Tick(1);
  watch.Start();
  watch.Tick(0.25f);
  watch.Tick(0.25f);
  watch.Stop();
  watch.Tick(1);
  // Only the two ticks of 0.25 between Start and Stop count.
  EXPECT_FLOAT_EQ(watch.Elapsed(), 0.5f);
}

TEST(MainThreadDispatcherTest, RunsOneActionAFrameFromAnyThread) {
  TestGame game;
  std::string ran;
  // The thread is joined before the first frame, so all three actions have been enqueued in order
  // by then.
  std::thread([&] {
    MainThreadDispatcher::Enqueue([&] { ran += "1"; });
    MainThreadDispatcher::Enqueue([&] { throw std::runtime_error("second"); });
    MainThreadDispatcher::Enqueue([&] { ran += "3"; });
  }).join();
  game.ExpectError("MainThreadDispatcher: second");
  game.Frame();
  EXPECT_EQ(ran, "1");
  game.Frame();
  // The action that throws takes the whole second frame, so "3" has to wait for the third.
  EXPECT_EQ(game.CountLines("second"), 1);
  EXPECT_EQ(ran, "1");
  game.Frame();
  EXPECT_EQ(ran, "13");
}

Task<> Twice(int& steps) {
  ++steps;
  co_await WaitNextFrame();
  ++steps;
}

TEST(RoutineGlobalTest, RunsTasksWithoutAComponent) {
  TestGame game;
  int steps = 0, ends = 0, late = 0;
  RoutineGlobal::Run(Twice(steps), [&] { ++ends; });
  Task<> stopped = RoutineUtility::Start(Twice(steps));
  RoutineUtility::Stop(stopped);
  RoutineUtility::WaitSeconds(0.5f, [&] { ++late; });
  RoutineUtility::WaitUntil([&] { return ends > 0; }, [&] { ++late; });
  game.Frames(3);
  // The first routine makes both its steps; the second makes one at the call and is stopped while
  // it waits, so 2 + 1 = 3.
  EXPECT_EQ(steps, 3);
  EXPECT_EQ(ends, 1);
  // Only the WaitUntil action has run; the other one still waits for its half second.
  EXPECT_EQ(late, 1);
  game.Seconds(0.5);
  EXPECT_EQ(late, 2);
}

class Waiter : public MonoBase {
 public:
  std::shared_ptr<int> held = std::make_shared<int>(0);

  Task<> WaitAndCount() {
    std::shared_ptr<int> local = held;
    co_await WaitSeconds(0.1);
    ++*local;
  }
};

TEST(TaskTest, EndsWithItsComponent) {
  TestGame game;
  Ref<Waiter> waiter = SceneObject::Create("Waiter")->Add<Waiter>();
  std::shared_ptr<int> count = waiter->held;
  waiter->WaitAndCount();
  // The three holders are the component's field, count, and the local in the waiting coroutine.
  EXPECT_EQ(count.use_count(), 3);
  Destroy(Ref<Component>(waiter));
  game.Seconds(0.5);
  EXPECT_EQ(*count, 0);
  // With the component gone its field and the coroutine's local are released too, and the step
  // after the wait was not reached.
  EXPECT_EQ(count.use_count(), 1);
}

TEST(AppStoreTest, OnlyTheLastCallShowsAnything) {
  using AppStore::AppStore;
  TestGame game({.files = {{"a.scene.json", R"({"objects": []})"},
                           {"Parlex/ConfigAssets/Parlex.AppStore.AppStoreSettings.json",
                            R"({"type": "Parlex.AppStore.AppStoreSettings",
                                "_address": "https://example.org/app?id={0}",
                                "_applicationId": "keyfield"})"}}});
  std::vector<std::string> opened;
  Application::SetAddressOpener([&](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  AppStore::Answers() = {.hasInformation = true, .canShow = true};
  AppStore::Init();
  AppStore::Review();
  AppStore::Review();
  game.Frames(5);
  // The first Review cancels Init and the second cancels the first, so a single review is left.
  EXPECT_EQ(game.CountLines("the review is shown"), 1);
  EXPECT_TRUE(opened.empty());
  // The review shown above used up its information, so the next one asks again and now gets false,
  // which opens the page.
  AppStore::Answers().hasInformation = false;
  AppStore::Review();
  AppStore::Review();
  game.Frames(5);
  EXPECT_EQ(opened, std::vector<std::string>{"https://example.org/app?id=keyfield"});
}

TEST(InternetSettingsTest, HasItsDefaultsWithoutAFile) {
  TestGame game;
  // The missing file is reported as an error, which the test has to announce; the getters still
  // answer.
  game.ExpectError("InternetSettings.json is missing");
  EXPECT_EQ(Internet::InternetSettings::Url(), "");
  EXPECT_EQ(Internet::InternetSettings::RequestTimeout(), 5);
}

}  // namespace
}  // namespace Parlex
