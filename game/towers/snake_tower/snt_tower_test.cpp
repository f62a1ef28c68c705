#include "game/towers/snake_tower/snt_tower.h"
#include "game/character/character.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/npc/ai.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/testing/climb.h"
#include "game/towers/snake_tower/character_snt_tower.h"
#include "game/towers/snake_tower/snt_tower_master.h"

namespace Game {
namespace {

struct SnakeTowerTest : testing::Test {
  SnakeTowerTest() : game("scenes/SnakeTower.scene.json") {}

  Ref<SNT_Snake> Snake() { return Scenes::FindFirst<SNT_Snake>(); }
  Ref<SNT_Tower_Master> Master() { return Scenes::FindFirst<SNT_Tower_Master>(); }
  void WaitForTheSnake() {
    ASSERT_TRUE(game.Until([&] { return static_cast<bool>(Snake()); }, 40));
  }

  Road game;
};

TEST_F(SnakeTowerTest, TheSnakeComesHuntsAndLeaves) {
  game.Seconds(3.5);
  game.Keep("tower_flight");
  game.Seconds(4);
  game.Keep("tower_start");
  WaitForTheSnake();
  game.Keep("snake_comes");
  Ref<SNT_Snake> snake = Snake();
  Road::Runner()->SetPositionAndRotation(snake->GetTransform().Position() + Vec3{0, 0.1f, 5},
                                         {1, 0, 0, 0});
  game.Seconds(0.6);
  game.Keep("snake_hunts");
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 10));
  game.Keep("snake_bites");
  ASSERT_TRUE(game.Until([&] { return !Snake(); }, 26));
}

TEST_F(SnakeTowerTest, BotsClimbAndHideFromTheSnake) {
  game.Seconds(25);
  game.Keep("tower_bots");
  std::map<uint32_t, float> heights;
  auto climbs = [&](const Ref<AI>& bot) {
    const float height = bot->Character()->GetTransform().Position().y;
    return height > heights.try_emplace(bot.Id(), height).first->second + 3;
  };
  EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(Scenes::FindAll<AI>(), climbs); }, 30));
  WaitForTheSnake();
  auto hides = [](const Ref<AI>& bot) {
    return bot->State() == AI_State::HideToSafeZone && bot->Character()->IsInSafeZone().Value();
  };
  EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(Scenes::FindAll<AI>(), hides); }, 20));
}

TEST_F(SnakeTowerTest, TheFloorsCanBeClimbed) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  game.Seconds(9);
  EXPECT_TRUE(ClimbToTheTop(game, 90)) << Road::RunnersPlace().y;
  game.Keep("tower_top");
}

}  // namespace
}  // namespace Game
