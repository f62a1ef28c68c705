/*
 * Runs the toolbox components inside a TestGame, which each test creates for itself and moves on
 * by frames or seconds. Tests that need prepared objects describe them in inline scene JSON; the
 * others create them in code or get them through Instance. The small types between the tests play
 * the parts of a game's own event, listener, popup and saved record. Where Restart is called, the
 * checks after it show which values outlive the running game.
 */
#include <gtest/gtest.h>

#include "engine/core/type_registry.h"
#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"
#include "sdk/toolbox/base_popup.h"
#include "sdk/toolbox/data_base.h"
#include "sdk/toolbox/pool_manager.h"
#include "sdk/toolbox/scene_manager.h"
#include "sdk/toolbox/shake_detector.h"
#include "sdk/toolbox/sound_manager.h"
#include "sdk/toolbox/text_count_down.h"

namespace WelkorCommon {
namespace {

struct Scored : BaseEvent {
  static constexpr char kMessage[] = "scored";
  explicit Scored(int points) : by(points) {}
  int by;
};

class Board : public EventComponent {
 public:
  int total = 0;
  void OnScored(const Scored& event) {
    total += event.by;
    // Zero points destroy the owner from within its own handler, while the push that called it is
    // still running.
    if (event.by == 0) DestroyNow(Ref<SceneObject>(&Owner()));
  }

 protected:
  void LoadEvents() override { Listen(&Board::OnScored); }
};

TEST(ToolboxTest, EventsReachOnlyLivingListeners) {
  TestGame game;
  EventManager::PushEvent(Scored(1));  // nobody yet
  Ref<Board> first = SceneObject::Create("First")->Add<Board>();
  Ref<Board> second = SceneObject::Create("Second")->Add<Board>();
  EventManager::PushEvent(Scored(2));
  // Both boards got the 2, and the earlier 1 was not kept for late listeners: 2 + 2 = 4.
  EXPECT_EQ(first->total + second->total, 4);
  EXPECT_THROW(EventManager::AddEvent("scored", *first, {}), std::invalid_argument);
  // The second board stays alive but stops listening, so neither the 0 nor the 5 reaches it and
  // its total stays at 2.
  EventManager::RemoveEvent("scored", *second);
  EventManager::PushEvent(Scored(0));  // ends the first one
  EventManager::PushEvent(Scored(5));
  EXPECT_FALSE(first);
  EXPECT_EQ(second->total, 2);
}

class Offer : public BasePopup<Offer> {
 public:
  int shown = 0;

 protected:
  void PopupShowBegin() override {}
  void PopupShowComplete() override { ++shown; }
};
// The scene JSON of a later test creates the popup by this type name.
REGISTER_TYPE(Offer, "Test.Offer", Component);

struct Progress : DataBase<Progress> {
  static constexpr char kPref[] = "progress";
  int level = 1;
  void Describe(Fields& fields) override { fields("level", level); }
};

TEST(ToolboxTest, PopupsAndRecordsExistOncePerClass) {
  TestGame game;
  Offer::Instance()->Show({{"price", 5}, {"title", "Sale"}});
  EXPECT_EQ(Offer::Instance()->GetData("price", 1), 5);
  // A key that was not passed to Show yields the fallback, here 7, while "price" gave 5 in spite
  // of its fallback 1.
  EXPECT_EQ(Offer::Instance()->GetData("gift", 7), 7);
  EXPECT_EQ(Offer::Instance()->GetData("title", "none"), "Sale");
  // No frame has run since Show, so this popup finishes opening at once; the one with a body in
  // the next test takes time.
  EXPECT_EQ(Offer::Instance()->shown, 1);
  EXPECT_TRUE(game.Find("Offer"));
  Offer::Instance()->Close();
  game.Frame();
  EXPECT_FALSE(Offer::IsAwake());

  Progress::Init();
  // 8 differs from the default 1, so the value read after the restart can only come from the save.
  Progress::Instance()->level = 8;
  Progress::Save();
  game.Restart();
  Progress::Init();
  EXPECT_EQ(Progress::Instance()->level, 8);

  SceneManager::Instance()->ChangeScene("empty");
  // The lambda runs a frame before each check, so the scene change can move on while the test
  // waits.
  EXPECT_TRUE(game.UntilReal([&] {
    game.Frame();
    return !SceneManager::Instance()->IsChangeScene();
  }));
  EXPECT_EQ(SceneManager::Instance()->CurrentScene(), "empty");
}

TEST(ToolboxTest, APopupThatIsClosedWhileItOpensOnlyShrinks) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Offer",
      "components": [{"type": "Test.Offer", "body": "./Body"}], "children": [{"name": "Body"}]}]})"}}});
  const Ref<Offer> offer = Offer::Instance();
  offer->Show();
  // Long enough to be partway through the opening, but too short to complete it: shown must still
  // be 0 below.
  game.Seconds(0.15);
  offer->Close();
  // The loop ends when the popup is gone and its Ref turns false. That can happen inside Frame,
  // hence the second check before offer is used.
  for (float last = 1; offer;) {
    game.Frame();
    if (!offer) break;
    EXPECT_EQ(offer->shown, 0);
    const float scale = game.Find("Offer/Body")->GetTransform().LocalScale().x;
    // exchange returns the previous scale and stores the current one, so neighbouring frames are
    // compared: 0.6 then 0.5 passes, 0.5 then 0.6 fails.
    EXPECT_LE(scale, std::exchange(last, scale));
  }
}

TEST(ToolboxTest, ThePoolCreatesMissingObjects) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
      {"name": "Coin", "active": false},
      {"name": "Pool", "components": [{"type": "WelkorCommon.PoolManager", "listPoolGroup": [
          {"id": 1, "listPoolObject": [{"id": 5, "ob": "Coin", "amount": 1},
                                       {"id": 6, "ob": "Coin", "amount": 0}]}]}]}]})"}}});
  game.Frame();
  Ref<PoolManager> pool = PoolManager::Instance();
  // The group holds one Coin for id 5, so the second call has to create another.
  Ref<SceneObject> first = pool->Activate(1, 5), second = pool->Activate(1, 5);
  EXPECT_TRUE(first->ActiveSelf() && second->ActiveSelf() && first != second);
  // With an amount of 0 the result is empty; nothing is created on demand as it was for id 5.
  EXPECT_FALSE(pool->Activate(1, 6));
  pool->Deactivate(1, 5, first);
  // The second coin is still in use, so the one just handed back must be reused.
  EXPECT_EQ(pool->Activate(1, 5), first);
}

TEST(ToolboxTest, SwitchesTurnOffSoundsAndVibration) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
      {"name": "Sounds", "components": [{"type": "WelkorCommon.SoundManager"}], "children": [
          {"name": "Tune", "components": [{"type": "AudioSource", "volume": 0.5},
                                          {"type": "WelkorCommon.Sound", "isMusic": true}]}]}]})"}}});
  Ref<AudioSource> tune = game.Get<AudioSource>("Sounds/Tune");
  SoundManager::OnMusic(false);
  SoundManager::Play("Tune");
  EXPECT_EQ(tune->Volume(), 0);
  SoundManager::OnMusic(true);
  // The volume returns to the 0.5 set in the scene, not to full volume.
  EXPECT_EQ(tune->Volume(), 0.5f);
  SoundManager::OnVibration(false);
  game.Restart();
  EXPECT_TRUE(SoundManager::IsOnMusic());
  EXPECT_FALSE(SoundManager::IsOnVibration());
}

TEST(ToolboxTest, CountsDownAndDetectsAShake) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Left", "components": [
      {"type": "WorldText"}, {"type": "WelkorCommon.TextCountDown", "textTarget": "."}]}]})"}}});
  int finished = 0, shaken = 0;
  Ref<TextCountDown> left = game.Get<TextCountDown>("Left");
  // The callback starts another countdown from inside the first one's end. That one has an empty
  // callback, so finished can only reach 1.
  left->StartCountDown(3, 0, [&finished, left] {
    left->StartCountDown(9, 0, {});
    ++finished;
  });
  game.Seconds(0.5);
  EXPECT_EQ(game.Get<Text>("Left")->Content(), "2");
  game.Seconds(2.4);
  // After 2.9 seconds about 0.1 is left, which shows as 0 although the countdown has not ended
  // yet.
  EXPECT_EQ(game.Get<Text>("Left")->Content(), "0");
  game.Seconds(0.2);
  // The first countdown ended on the way and the new one has already dropped just below 9.
  EXPECT_EQ(game.Get<Text>("Left")->Content(), "8");
  EXPECT_EQ(finished, 1);

  Ref<ShakeDetector> detector = SceneObject::Create("Hand")->Add<ShakeDetector>();
  detector->WaitingShake([&shaken, detector] {
    // Puts an empty callback in place of this one, so the swings that remain cannot raise shaken
    // again.
    detector->WaitingShake({});
    ++shaken;
  });
  // Swings between both sides on x, holding each position for five frames.
  for (float side : {1.0f, -1.0f, 1.0f, -1.0f}) {
    InputScript::Accelerate({side, -0.5f, 0});
    game.Frames(5);
  }
  EXPECT_EQ(shaken, 1);
}

}  // namespace
}  // namespace WelkorCommon
