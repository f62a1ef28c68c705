/*
 * Plays a real scene to check which harm reaches the runner while a popup is open and shortly
 * after it has closed. The fixture loads the scene and lets a second pass before each test; the
 * tests then open the settings popup, do harm and step the game's time. Most checks come in pairs,
 * one that harm is held back and one that it works once the popup is out of the way.
 */
#include "game/character/player/popup_shelter.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "game/character/attack/character_attack.h"
#include "game/character/parts/character_effect.h"
#include "game/presentation/fx/factory_pool.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct PopupShelterTest : testing::Test {
  PopupShelterTest() : game("scenes/World1.scene.json") { game.Seconds(1); }
  static bool IsWell() { return Road::Runner()->State() == Character_State::Alive; }

  Road game;
};

TEST_F(PopupShelterTest, OnlyAFallHarmsAPlayerBehindAPopupOrJustAfterIt) {
  // Each harm is done three times in a round: behind the popup, one second after it has closed,
  // and once the shelter has ended.
  const std::vector<std::function<void(Character&)>> harms = {
      [](Character& runner) { runner.Kill(Killer_Type::Boss); },
      [](Character& runner) { runner.Kill(Killer_Type::ObstacleBypassImmortal); },
      [](Character& runner) { runner.Effect()->AddEffect(Effect_Type::Burning); },
      [](Character& runner) {
        runner.Attack()->OnHitRope(&runner, {1, 0, 0});
      },
  };
  for (size_t i = 0; i < harms.size(); ++i) {
    Ref<Parlex::Popup> settings = Road::OpenSettings();
    harms[i](*Road::Runner());
    game.Seconds(2);
    EXPECT_TRUE(IsWell()) << i;
    EXPECT_TRUE(Road::Runner()->Effect()->IsEffectActive(Effect_Type::None)) << i;
    settings->Close();
    game.Seconds(1);
    harms[i](*Road::Runner());
    EXPECT_TRUE(game.Until([] { return !PopupShelter::IsOn(); }, 5)) << i;
    EXPECT_TRUE(IsWell()) << i;
    // The third time the same harm must succeed. Without this, a harm that does nothing at all
    // would pass the checks above.
    harms[i](*Road::Runner());
    EXPECT_TRUE(game.Until([] { return !IsWell(); }, 2)) << i;
    Road::Runner()->Revive({0, 0.1f, 3}, {1, 0, 0, 0});
  }
  Road::OpenSettings();
  Road::Runner()->Kill(Killer_Type::Fall);
  EXPECT_TRUE(Road::Runner()->IsDead());
  game.Seconds(3);
  // The fall killed the runner behind the popup. To be well here it must have revived within the
  // three seconds, with the shelter covering its new life too.
  Road::Runner()->Kill(Killer_Type::Boss);
  EXPECT_TRUE(IsWell()) << "revived behind the popup";
}

TEST_F(PopupShelterTest, FireAndFallsPauseWhileAPopupIsOpen) {
  Road::Runner()->Effect()->AddEffect(Effect_Type::Burning);
  game.Seconds(0.3);
  Ref<Parlex::Popup> settings = Road::OpenSettings();
  game.Seconds(3);
  EXPECT_TRUE(IsWell());
  settings->Close();
  EXPECT_TRUE(game.Until([] { return !IsWell(); }, 6));

  // The same for a player who has been knocked over the edge.
  game.Seconds(5);
  Road::Runner()->Revive({9.5f, 0.1f, 10}, {1, 0, 0, 0});
  Road::Runner()->Attack()->OnHitRope(Road::Runner(), {1, 0, 0});
  game.Seconds(0.5);
  const Vec3 place = Road::RunnersPlace();
  settings = Road::OpenSettings();
  game.Seconds(2);
  EXPECT_LT(glm::distance(Road::RunnersPlace(), place), 0.3f);
  settings->Close();
  game.Seconds(0.5);
  EXPECT_GT(glm::distance(Road::RunnersPlace(), place), 0.5f);
}

TEST_F(PopupShelterTest, TheBubbleStaysAsLongAsOneShieldHolds) {
  Parlex::PoolPrefab& pool = Parlex::PoolPrefabGlobal::GetPool(Factory_Pool::FxShield());
  // Counted before the popup opens, so one less means that the popup's shelter and the runner's
  // own shield share a single bubble.
  const int waiting = pool.WaitingCount();
  Ref<Parlex::Popup> settings = Road::OpenSettings();
  Road::Runner()->SetShield(4);
  EXPECT_EQ(pool.WaitingCount(), waiting - 1);
  settings->Close();
  game.Seconds(3);
  EXPECT_EQ(pool.WaitingCount(), waiting - 1);
  // 3 + 1.2 = 4.2 seconds after closing, a shield of 4 is over and the bubble is back in the pool.
  game.Seconds(1.2);
  EXPECT_EQ(pool.WaitingCount(), waiting);
}

}  // namespace
}  // namespace Game
