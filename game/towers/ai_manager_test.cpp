/*
 * Posts the construct event again while a filled level is running, and checks that new bots
 * replace the old ones.
 */
#include "game/towers/ai_manager.h"

#include "game/npc/ai.h"
#include "game/shell/shell_events.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(AIManagerTest, ASecondCallReplacesEverybody) {
  Road game("scenes/CamoTower.scene.json");
  auto bots = [] { return Scenes::FindAll<AI>(); };
  const size_t managers = Scenes::FindAll<AI_Manager>().size();
  ASSERT_TRUE(game.Until([&] { return bots().size() == 2 * managers; }, 20));
  const std::vector<Ref<AI>> first = bots();
  game.Seconds(1);
  // From here the count must go from two per manager to one at once, and back to two between 2.5
  // and 3.5 seconds later.
  Parlex::StaticBus<Event_AI_ConstructAllowed>::Post();
  game.Frames(2);
  EXPECT_EQ(bots().size(), managers);
  for (const Ref<AI>& bot : first) EXPECT_FALSE(bot);
  game.Seconds(2.5);
  EXPECT_EQ(bots().size(), managers) << "the first call spawns no more bots";
  game.Seconds(1);
  EXPECT_EQ(bots().size(), 2 * managers);
}

}  // namespace
}  // namespace Game
