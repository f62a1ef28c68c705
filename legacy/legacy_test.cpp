/*
 * Exercises the older framework: ticks, state machines, save blocks, log texts, buses, extensions,
 * popups, views and timed destruction. Scenes and templates are given as JSON texts, and the tests
 * advance time through calls on the game, so the waits must fit the durations in the data or the
 * defaults. Several tests collect a sign from each callback in one string, which checks the order
 * and the number of calls together.
 */
#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/type_registry.h"
#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"
#include "legacy/data.h"
#include "legacy/events.h"
#include "legacy/extensions.h"
#include "legacy/popup.h"
#include "legacy/utils.h"
#include "legacy/view.h"

namespace Yarnkit {
namespace {

struct Ticking : MonoBase {
  std::string* row = nullptr;
  char sign = ' ';
  void Tick() override { *row += sign; }
};

TEST(LegacyTest, TicksFromTheFirstEnableInTheOrderOfJoining) {
  TestGame game;
  std::string row;
  auto make = [&](char sign) {
    return SceneObject::Create("Ticking")->Add<Ticking>([&](Ticking& made) {
      made.row = &row;
      made.sign = sign;
    });
  };
  Ref<Ticking> a = make('a');
  make('b');
  // The first ticking component has brought the hub into being. Its object is named after the
  // type, with a dot in place of the colons.
  EXPECT_TRUE(game.Find("Yarnkit.MonoCallback"));
  game.Frame();
  // The first frame gives "ab". Switching a off and on makes it join again behind b, so the second
  // frame gives "ba".
  a->SetEnabled(false);
  a->SetEnabled(true);
  game.Frame();
  EXPECT_EQ(row, "abba");
}

TEST(LegacyTest, AStateMachineEntersItsCurrentStateAgain) {
  StateMachine<int> outer, inner;
  std::string row;
  auto note = [&row](char sign) { return [&row, sign] { row += sign; }; };
  inner.AddState(1, note('i'), {}, note('o'));
  outer.AddState(1, note('a'), note('u'), note('z'));
  outer.AddState(2, inner, 1);
  outer.OnStateChanged.Add(nullptr, note('!'));
  outer.ChangeState(1);
  outer.Update();
  outer.ChangeState(1);
  outer.ChangeState(2);
  outer.ChangeState(2);
  // By call: "a!" on entering, "u" for the update, "za!" for entering 1 again, "zi!" for the
  // change to 2, "oi!" for entering 2 again. The "o" doesn't come from leaving the outer state,
  // which lets the inner machine run on; it comes from starting the inner machine at the label it
  // is already in.
  EXPECT_EQ(row, "a!uza!zi!oi!");
}

struct YBlock : YDataBlock<YBlock> {
  int coins = 5;
  void Describe(Fields& fields) override { fields("_coins", coins); }
};

TEST(LegacyTest, ABlockIsWrittenAtAPauseAndClearedWithAllOthers) {
  TestGame game;
  YBlock::Instance().coins = 8;
  // The pause is what writes the block; nothing here saves it explicitly. The restart below then
  // has to find the 8 in the file.
  Application::SetPaused(true);
  Application::SetPaused(false);
  EXPECT_EQ(Files::List(game.DataFolder() + "/Yarnkit").size(), 1u);
  game.Restart();
  EXPECT_EQ(YBlock::Instance().coins, 8);
  const std::string file = Files::List(game.DataFolder() + "/Yarnkit").at(0);
  game.Restart([&] {  // after a run that was cut off
    // The commit file maps a path in the data folder to the whole text meant for it. After the
    // restart its 9 wins over the 8 in the block's own file.
    Files::Write(game.DataFolder() + "/commit.json",
                 R"({"Yarnkit/)" + file + R"(": "{\"_coins\": 9}"})");
  });
  EXPECT_EQ(YBlock::Instance().coins, 9);
  EXPECT_EQ(YDataHelper::LoadFromDevice<YBlock>(file)->coins, 9);
  YDataBlockHelper::ClearDeviceData();
  EXPECT_TRUE(Files::List(game.DataFolder() + "/Yarnkit").empty());
  // The block was loaded when the data was cleared, so it must have dropped its 9 as well;
  // otherwise deleting the files alone would leave the old value in memory.
  EXPECT_EQ(YBlock::Instance().coins, 5);
  EXPECT_EQ(YDebug::HeaderColor("Pool").ToHex(), "#00FFFF");
  EXPECT_NE(YDebug::HeaderColor("Shop"), YDebug::HeaderColor("Pool"));
  EXPECT_EQ(YDebug::GetLog("Pool", 3), "[<color=#00FFFF>Pool</color>] 3");
  EXPECT_EQ(YDebug::GetLog("Pool", 3, Color{1, 0, 0, 1}), "[<color=#FF0000>Pool</color>] 3");
  // A Color as the second argument selects the overload without a header, because the other one
  // excludes Color as a message. So "full" is the message here and gets the colour itself.
  EXPECT_EQ(YDebug::GetLog("full", Color{1, 0, 0, 1}), "<color=#FF0000>full</color>");
  EXPECT_EQ(YDebug::GetLog("full"), "full");
  YDebug::LogWarning<YBlock>("full");
  EXPECT_EQ(game.CountLines("YBlock</color>] full"), 1);
}

TEST(LegacyTest, SharesNoChannelWithTheBaseLibrary) {
  struct Event_Ring : IEvent {};
  TestGame game;
  struct Listener : Object {
    std::string heard;
    void OnOld(const Event_Ring*) { heard += "old "; }
    void OnNew(const Event_Ring*) { heard += "new "; }
  } listener;
  StaticBus<Event_Ring>::Subscribe(&listener, &Listener::OnOld);
  Parlex::StaticBus<Event_Ring>::Subscribe(&listener, &Listener::OnNew);
  // The same event type has a listener on each bus, and a post on one must not reach the other.
  StaticBus<Event_Ring>::Post({});
  EXPECT_EQ(listener.heard, "old ");
}

TEST(LegacyTest, VisitsEveryObjectAndMeasuresTheActiveOnes) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Row", "children": [
    {"name": "Seen", "position": [2, 0, 0], "components": [{"type": "SpriteRenderer"}]},
    {"name": "Hidden", "active": false, "position": [9, 0, 0],
      "components": [{"type": "SpriteRenderer"}]}]}]})"}}});
  Ref<SceneObject> row = game.Find("Row");
  std::string found;
  ExtensionsTransform::RecursiveAction<SpriteRenderer>(
      row->GetTransform(), [&](const Ref<SpriteRenderer>& part) { found += part ? '+' : '-'; });
  // Row has no renderer and gives the minus. Hidden is visited although it is inactive.
  EXPECT_EQ(found, "-++");
  // If Hidden at 9 counted, the centre would move away from 2.
  EXPECT_EQ(ExtensionsGameObject::GetRendererBounds(*row).center, Vec3(2, 0, 0));
  row->GetTransform().SetPosition({5, 5, 5});
  ExtensionsTransform::SetActiveChildren(row->GetTransform(), false);
  // With no active renderer left, the box is the default one at the world's origin and does not
  // follow Row to its new position.
  EXPECT_EQ(ExtensionsGameObject::GetRendererBounds(*row), Bounds());
}

TEST(LegacyTest, AnExplosionPushesAsIfItWereLower) {
  TestGame game;
  Ref<RigidBody2D> body = SceneObject::Create("Body")->Add<RigidBody2D>();
  struct Case {
    Vec2 position;
    float upwardsModifier;
    Vec2 velocity;
  };
  // At (3, 0) the distance is half the radius, so the strength is 10 * (1 - 3/6) = 5, and the
  // modifier 4 turns the direction to (3, 4) / 5. The fading uses the distance before that tilt.
  // At the centre the push goes up, or down with a negative modifier, and at the radius there is
  // none.
  for (auto [position, modifier, velocity] :
       {Case{{3, 0}, 4, {3, 4}}, {{0, 0}, 0, {0, 10}}, {{0, 0}, -2, {0, -10}}, {{6, 0}, 4, {}}}) {
    body->SetPosition(position);
    body->SetVelocity({0, 0});
    ExtensionsRigidbody2D::AddExplosionForce(*body, 10, {0, 0}, 6, modifier,
                                             ForceMode::VelocityChange);
    EXPECT_TRUE(NearlyEqual(body->Velocity(), velocity)) << position.x << ' ' << modifier;
  }
}

constexpr char kScene[] = R"({"objects": [{"name": "Canvas", "rect": {}, "components": [
  {"type": "Canvas"}]}]})";

TEST(LegacyTest, APopupIgnoresACloseWhileItMoves) {
  TestGame game({.files = {{"a.scene.json", kScene}, {"ask.template.json", R"({
    "name": "Ask", "rect": {}, "components": [{"type": "CanvasGroup"}, {"type": "Yarnkit.Popup",
      "_closeDuration": 0.4, "_animations": [{"type": "Yarnkit.PopupAnimationBackground"}]}]})"}}});
  Ref<Popup> first = PopupManager::Create(Template::Load("ask.template.json"));
  Ref<Popup> second;
  PopupManager::EventPopupOpened().Add(nullptr, [&](const Ref<Popup>& popup) { second = popup; });
  PopupManager::CreateAsync("ask.template.json");
  game.Frames(2);
  // The popup is still opening, so this call has no effect and is not made up for later: the popup
  // is still open 0.3 seconds on.
  second->Close();
  game.Seconds(0.3);
  EXPECT_TRUE(second->IsOpen());
  EXPECT_TRUE(game.Find("Canvas/Ask Background"));
  auto escape = [&] {
    InputScript::Tap(KeyCode::Escape);
    game.Seconds(0.3);
    EXPECT_TRUE(second) << "it closes slower than it has opened";
    game.Seconds(0.2);
  };
  escape();
  EXPECT_FALSE(second);
  // Escape closes only the popup on top.
  EXPECT_TRUE(first->IsOpen());
  first->SetLocked(true);
  first->Close();
  // Longer than the close duration of 0.4, so an unlocked popup would be gone by now.
  game.Seconds(0.5);
  EXPECT_TRUE(first);
}

TEST(LegacyTest, AViewHidesBelowAnotherOne) {
  TestGame game({.files = {{"a.scene.json", kScene}, {"hud.template.json", R"({
    "name": "Hud", "rect": {}, "components": [{"type": "CanvasGroup"},
      {"type": "Yarnkit.View", "_hideOnBlock": true}]})"}}});
  auto push = [&] {
    ViewHelper::PushAsync("hud.template.json");
    game.Seconds(0.5);
    return ViewContainer::Instance()->GetTopView();
  };
  Ref<View> below = push(), top = push();
  // The view below is deactivated, not destroyed, and comes back both active and interactable once
  // the upper one has closed.
  EXPECT_FALSE(below->Owner().ActiveSelf());
  top->Close();
  game.Seconds(0.7);
  EXPECT_FALSE(top);
  EXPECT_TRUE(below->Owner().ActiveSelf());
  EXPECT_TRUE(below->CanvasGroup()->IsInteractable());
}

TEST(LegacyTest, AnObjectGoesSomeTimeAfterItsLastEnable) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Spark", "components": [
    {"type": "Yarnkit.GameObjectAutoDestruct", "_delay": 1}]}]})"}}});
  Ref<SceneObject> spark = game.Find("Spark");
  int told = 0;
  spark->Get<GameObjectAutoDestruct>()->eventDestruct.Add(nullptr,
                                                          [&](const Ref<SceneObject>&) { ++told; });
  game.Seconds(0.7);
  spark->SetActive(false);
  spark->SetActive(true);
  // 1.4 seconds have passed in all but only 0.7 since the last enable, which started the delay of
  // 1 anew. The next 0.4 bring it to 1.1.
  game.Seconds(0.7);
  EXPECT_TRUE(spark);
  game.Seconds(0.4);
  EXPECT_FALSE(spark);
  // The event comes twice though only one object goes, so its calls can't be counted as destroyed
  // objects.
  EXPECT_EQ(told, 2);
}

}  // namespace
}  // namespace Yarnkit
