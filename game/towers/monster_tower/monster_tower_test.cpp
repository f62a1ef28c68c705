#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/npc/ai.h"
#include "game/testing/climb.h"

namespace Game {
namespace {

TEST(MonsterTowerTest, MonstersClimbAndComeBackFromALongFall) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  InputScript::Click({505, 70});
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("MonsterTower"); }));
  game.Seconds(4.5);
  game.Keep("monster_flight");
  game.Seconds(4);
  game.Keep("monster_start");

  auto isOnLadder = [](const Ref<AI>& bot) {
    return bot->Character()->Controller()->CurrentState() == CharacterKC::State::ClimbingLadder;
  };
  Ref<AI> climber;
  ASSERT_TRUE(game.Until(
      [&] {
        for (const Ref<AI>& bot : Scenes::FindAll<AI>())
          if (isOnLadder(bot)) climber = bot;
        return static_cast<bool>(climber);
      },
      40));
  const Transform& place = climber->Character()->GetTransform();
  const float start = place.Position().y;
  Road::Runner()->SetPositionAndRotation(
      place.Position() - place.Forward() * 1.2f + Vec3(0, 0.3f, 0), place.Rotation());
  game.Frames(12);
  game.Keep("monster_climbs");
  EXPECT_TRUE(game.Until([&] { return place.Position().y > start + 1; }, 5));

  // From the highest floor to the second one: it starts again where it was.
  const Ref<Character>& monster = climber->Character();
  climber->SetEnabled(false);
  monster->DisableDieByFalling();
  monster->Checkpoint()->Now().SetValue(7);
  const Vec3 top = Tower_Manager::CHECKPOINTS()[7]->GetTransform().Position();
  const Vec3 floor = game.Find("Floors/Floor 2")->GetTransform().Position();
  monster->Revive(top + Vec3(0, 0.1f, 0), {1, 0, 0, 0});
  game.Seconds(2.1);
  monster->SetPositionAndRotation(floor + Vec3(0, 0.2f, 0), {1, 0, 0, 0});
  game.Seconds(0.4);
  EXPECT_LT(monster->GetTransform().Position().y, floor.y + 1);
  game.Seconds(0.5);
  EXPECT_NEAR(monster->GetTransform().Position().y, top.y, 0.2f);
}

TEST(MonsterTowerTest, CanBeClimbedToItsTop) {
  Road game("scenes/MonsterTower.scene.json");
  game.Seconds(7);
  EXPECT_TRUE(ClimbToTheTop(game, 90)) << Road::RunnersPlace().y;
  game.Keep("monster_top");
}

}  // namespace
}  // namespace Game
