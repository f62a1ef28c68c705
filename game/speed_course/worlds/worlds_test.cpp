/*
 * Plays the speed course as a person would, with keys, taps and popup rows, and then reads saved
 * values, the active scene and open popups. The fixture starts each test at home with the tutorial
 * done; the test then enters the course or switches to a world. RunInto walks the runner against a
 * gate, and Go presses a row of the world popup, so Go needs that popup open. The last test steers
 * with RunTowardsTheFinish, which decides anew on each call which keys are held.
 */
#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "game/key_field/keyboard.h"
#include "game/npc/ai.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/stations/step_stand.h"
#include "game/speed_course/teleports/teleport_gate.h"
#include "game/speed_course/teleports/teleport_popup.h"
#include "game/speed_course/worlds/world_popup.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct WorldsTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  }
  // Walks into a gate, as people do.
  void RunInto(std::string_view gate) {
    // The runner is set two units down the gate's own z axis and turned as the gate is, then
    // pushed along world x: a gate at x = -9 is entered with A, one at x = 9 with D.
    const Transform& place = game.Find(std::string(gate))->GetTransform();
    Road::Runner()->Teleport(place.PointToWorld({0, 0.1f, -2}), place.Rotation());
    float before = place.Position().x;
    InputScript::Press(before < 0 ? KeyCode::A : KeyCode::D);
    game.Until([] { return Parlex::PopupManager::Count() > 0; }, 2);
    InputScript::Release(before < 0 ? KeyCode::A : KeyCode::D);
    game.Seconds(0.5);
  }
  static Ref<ZTL_World_Popup_Item> World(int id) {
    for (const auto& item : Scenes::FindAll<ZTL_World_Popup_Item>())
      if (item->Asset() && item->Asset()->WorldID() == id) return item;
    return {};
  }
  static void Go(int world) {
    World(world)->GetTransform().Find("Go")->Owner().Get<Button>()->clicked.Raise();
  }

  Road game;
};

TEST_F(WorldsTest, TheGateLeadsToEveryWorldThatIsOpen) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1);
  game.Keep("world_1");
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  // Two taps bring the boost to step index 1, the step whose multiplier is expected in world 2
  // below.
  for (int ad = 0; ad < 2; ++ad) game.Tap("Game/Views/Course HUD/Root/Boost", 0.3);
  EXPECT_FALSE(QuestTargetArrowGuide::IsGuiding());
  // The exact requirement is enough to open a world. No frame runs before the next check, so the
  // arrow must react to the change of the value itself.
  Data_Zoomtile::Level().SetValue(Factory_Zoomtile::GetWorld(2)->LevelRequired());
  EXPECT_TRUE(QuestTargetArrowGuide::IsGuiding());
  game.Seconds(0.5);
  game.Keep("world_gate_guide");
  Road::Runner()->Teleport({-9, 0.3f, 44}, {1, 0, 0, 0});
  game.Seconds(0.7);
  game.Keep("gates");
  RunInto("World gate");
  ASSERT_TRUE(ZTL_World_Popup::HasInstance());
  EXPECT_FALSE(QuestTargetArrowGuide::IsGuiding());
  game.Keep("world_popup");
  Go(3);  // locked
  game.Seconds(0.3);
  EXPECT_TRUE(ZTL_World_Popup::HasInstance());

  Go(2);
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("World2") && !LoadingScreen::IsBusy(); }));
  game.Frames(30);
  const Ref<ZTL_Character> racer = Road::Runner()->Get<ZTL_Character>();
  EXPECT_TRUE(racer->IsAdsMultiplierEnabled()) << "the boost goes on";
  EXPECT_EQ(racer->AdsMultiplierValue(), Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(2, 1));
  EXPECT_TRUE(Data_Zoomtile::IsWorldGateGuideCompleted().Value());
  EXPECT_EQ(ZTL_Static::Now().WorldID.Value(), 2);
  EXPECT_EQ(Data_Zoomtile::LastWorldID().Value(), 2);
  game.Seconds(1);
  game.Keep("world_2");
  // The level meets world 3's requirement for no longer than one statement, with no frame in
  // between. Go(3) then works at level 1, so a world once opened stays open when the level falls.
  Data_Zoomtile::Level().SetValue(Factory_Zoomtile::GetWorld(3)->LevelRequired());
  Data_Zoomtile::Level().SetValue(1);  // after a rebirth
  RunInto("World gate");
  Go(3);
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("World3") && !LoadingScreen::IsBusy(); }));
  game.Seconds(1);
  game.Keep("world_3");
}

TEST_F(WorldsTest, StagesThatWereReachedCanBeBought) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(0.5);
  // Stage 3 is entered before stage 2, and the saved progress must still read 3: a checkpoint can
  // raise it but not lower it.
  Road::Runner()->Teleport(
      game.Find("Stages/Stage 3")->GetTransform().Position() + Vec3(0, 0.2f, 0), {1, 0, 0, 0});
  game.Seconds(0.5);
  game.Keep("stage");
  Road::Runner()->Teleport(
      game.Find("Stages/Stage 2")->GetTransform().Position() + Vec3(0, 0.2f, 0), {1, 0, 0, 0});
  game.Seconds(0.5);
  EXPECT_EQ(Data_Zoomtile::GetTeleport(1).Value(), 3);
  Data_Checkpoint::Get().SetValue(0);  // as after the finish
  const double price = Factory_Zoomtile::GetTeleports(1)->at(1)->Price();
  // Exactly two cups are left after the purchase, so a wrong or double charge shows in the cups
  // below.
  Data_Currency::Cup().SetValue(price + 2);
  EXPECT_TRUE(game.Find("Stage gate/Gate/Root")->ActiveInHierarchy()) << "the gate is in sight";
  RunInto("Stage gate");
  ASSERT_TRUE(ZTL_Teleport_Popup::HasInstance());
  game.Get<ZTL_Teleport_Gate>("Stage gate/Gate")
      ->OnCollisionExitFunc(Scenes::FindFirst<ZTL_AI>()->AI()->Character());
  game.Seconds(0.5);
  ASSERT_TRUE(ZTL_Teleport_Popup::HasInstance()) << "only a racer has left the gate";
  game.Keep("stage_popup");
  auto stages = Scenes::FindAll<ZTL_Teleport_Popup_Item>();
  // Progress 3 gives two rows. Row 0 leads to checkpoint 1, which is stage 2, and row 1 to
  // checkpoint 2, which is stage 3; the start has no row.
  ASSERT_EQ(stages.size(), 2u);
  EXPECT_EQ(stages[1]->GetTransform().Find("Cups/Text")->Owner().Get<Text>()->Content(),
            stages[1]->Asset()->PriceStr());
  EXPECT_TRUE(stages[1]->TriggerEntrophyClick());
  EXPECT_EQ(Road::Cups(), 2);
  game.Seconds(0.5);
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 2);
  EXPECT_NEAR(Road::RunnersPlace().z, game.Find("Stages/Stage 3")->GetTransform().Position().z, 2);
  EXPECT_FALSE(ZTL_Teleport_Popup::HasInstance());

  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  RunInto("Stage gate");
  game.TapInPopup("Video", 1);
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 1) << "the first row's ad leads to the second stage";
  EXPECT_EQ(Road::Cups(), 2);
}

TEST_F(WorldsTest, AGateAsksAgainOnlyWhenItWasLeft) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(0.5);
  RunInto("World gate");
  ASSERT_TRUE(ZTL_World_Popup::HasInstance());
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(2);
  // A quarter of a second away from the gate is too short to count as leaving, so the closed popup
  // must not return.
  for (KeyCode key : {KeyCode::D, KeyCode::A}) {  // a step back, and against it again
    InputScript::Press(key);
    game.Seconds(0.25);
    InputScript::Release(key);
  }
  EXPECT_FALSE(ZTL_World_Popup::HasInstance());
  InputScript::Press(KeyCode::W);  // along the gate
  InputScript::Press(KeyCode::A);
  game.Seconds(0.3);
  InputScript::Release(KeyCode::W);
  InputScript::Release(KeyCode::A);
  EXPECT_FALSE(ZTL_World_Popup::HasInstance());
  Road::Runner()->Teleport({0, 0.3f, 44}, {1, 0, 0, 0});
  game.Seconds(0.5);
  RunInto("World gate");
  ASSERT_TRUE(ZTL_World_Popup::HasInstance());
  Go(1);  // the world where the player is
  game.Seconds(0.6);
  EXPECT_FALSE(ZTL_World_Popup::HasInstance());
  EXPECT_LT(Road::RunnersPlace().z, 12) << "back at its start";
}

// Forward, round what stands in the way, towards the middle of the floor ahead, with a jump where
// it ends.
void RunTowardsTheFinish() {
  // Sends a key event only when the state has to change, so calling this every frame does not
  // press a held key again.
  auto hold = [](KeyCode key, bool isHeld) {
    if (isHeld != Input::IsHeld(key)) isHeld ? InputScript::Press(key) : InputScript::Release(key);
  };
  const Vec3 place = Road::RunnersPlace();
  const Vec3 ahead = place + Vec3(0, 1, 1.3f);
  Ref<Transform> next;
  for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>()) {
    const Vec3 way = field->GetTransform().Position() - place;
    // Fields whose centre is less than 5 or more than 24 ahead do not count; among the rest the
    // one with the smallest sideways distance wins.
    if (way.z < 5 || way.z > 24) continue;
    if (!next || std::abs(way.x) < std::abs(next->Position().x - place.x))
      next = &field->GetTransform();
  }
  // Within 4 units of the field's middle line neither side is steered to. From x = 0 towards a
  // field at x = 6, D is held until x reaches 2; with no field the side is 0.
  const float side = next ? next->Position().x - place.x : 0;
  hold(KeyCode::W, true);
  hold(KeyCode::A, side < -4);
  hold(KeyCode::D, side > 4 || Physics::SphereCast(place + kUp, 0.4f, {0, 0, 1}, 2));
  // Looks down from 1 above and 1.3 ahead, 3 units deep: no floor there means a jump. Space is let
  // go in the air, so the next edge gets a fresh press.
  hold(KeyCode::Space, Road::Runner()->IsGrounded() && !Physics::Raycast(ahead, -kUp, 3));
}

TEST_F(WorldsTest, EveryWorldCanBeRunToItsEnd) {
  for (const Shared<ZTL_World_Asset>& world : Factory_Zoomtile::Worlds()) {
    Data_Zoomtile::Level().SetValue(world->LevelRequired() + 20);
    ASSERT_TRUE(world->Switch());
    ASSERT_TRUE(
        game.Reaches([&] { return game.IsIn(world->SceneName()) && !LoadingScreen::IsBusy(); }));
    for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>())
      EXPECT_TRUE(field->IsRuntimeBaked());
    EXPECT_EQ(Scenes::FindAll<ZTL_Step_Stand>().size(), world->StepBonusAssets().size());
    game.Find("Boxes")->SetActive(false);  // nobody and nothing is in the way
    for (const Ref<ZTL_AI>& npc : Scenes::FindAll<ZTL_AI>()) npc->Owner().SetActive(false);
    // Cups carry over from world to world, so the finish shows as a rise and not as a fixed
    // number.
    const double cups = Road::Cups();
    int frame = 0;
    EXPECT_TRUE(game.Until(
        [&] {
          RunTowardsTheFinish();
          if (++frame % 300 == 0)
            game.Keep(world->SceneName() + "_run_" + std::to_string(frame / 300));
          return Road::Cups() > cups;
        },
        90))
        << world->SceneName() << " at " << Road::RunnersPlace().x << " " << Road::RunnersPlace().z;
    // Progress is stored as checkpoint index + 1, so a world with 4 teleports ends at 5.
    EXPECT_EQ(Data_Zoomtile::GetTeleport(world->WorldID()).Value(),
              static_cast<int>(world->Teleports().size()) + 1);
    EXPECT_EQ(Data_Checkpoint::Get().Value(), 0) << "the next run starts at the start";
  }
}

}  // namespace
}  // namespace Game
