#include "game/character/checkpoint/tower_manager.h"
#include "game/npc/ai.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(CarpetRiderTest, FliesAboutItsTower) {
  Road game("scenes/SnakeTower.scene.json");
  auto flies = [](const Ref<AI>& npc) { return npc->State() == AI_State::Carpet; };
  Ref<AI> rider;
  ASSERT_TRUE(game.Until(
      [&] {
        for (const Ref<AI>& npc : Scenes::FindAll<AI>())
          if (flies(npc)) rider = npc;
        return static_cast<bool>(rider);
      },
      45));
  auto place = [&rider] { return rider->Character()->GetTransform().Position(); };
  EXPECT_TRUE(game.Until([&] { return place().z < -9; }, 30));  // on this side of the tower
  const Vec3 start = place();
  Road::Runner()->SetPositionAndRotation(start - Vec3(0, 0.5f, 4), {1, 0, 0, 0});
  game.Seconds(0.3);
  game.Keep("carpet_rider");
  game.Seconds(3);
  EXPECT_GT(glm::distance(start, place()), 3);
  EXPECT_TRUE(Tower_Manager::Bounds().Contains(place()));
}

}  // namespace
}  // namespace Game
