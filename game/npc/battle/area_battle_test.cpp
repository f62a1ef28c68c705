/*
 * Plays the SnakeTower scene without its bots and watches the two warriors of the arena. The first
 * test samples them for three minutes, then checks that a beaten warrior comes back, that a player
 * who leaves is no longer held as a target, and that an open settings popup protects the player.
 * The second test runs long frames and counts how often warriors are knocked down.
 */
#include "game/npc/battle/area_battle.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/camera/camera_manager.h"
#include "game/npc/ai.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(AreaBattleTest, WarriorsFightOnAndNeverWalkOffTheirGround) {
  Road game("scenes/SnakeTower.scene.json");
  DestroyNow(game.Find("Bots"));
  game.Seconds(12);
  const Vec3 arena = game.Find("Arena")->GetTransform().Position();
  Road::Runner()->IsHitImmune = true;  // the player only looks on
  // Puts the player 3.6 m from the arena's middle, facing it, and brings the camera along, because
  // warriors out of its view do not fight.
  auto standAt = [&](float angle) {
    const Vec3 out = AngleAxis(angle, kUp) * kForward;
    Road::Runner()->Teleport(arena + out * 3.6f + kUp * 0.1f, LookRotation(-out));
    CameraManager::Instance()->FollowPlayer();
  };

  const std::vector<Ref<AI>> warriors = Scenes::FindAll<AI>();
  ASSERT_EQ(warriors.size(), 2u);
  int strikes = 0, spins = 0, walkedOff = 0;  // in frames, and in falls
  ptrdiff_t mostAtPlayer = 0;
  std::map<uint32_t, bool> stood;
  std::map<uint32_t, Vec3> looked;
  auto watch = [&] {
    mostAtPlayer = std::max(mostAtPlayer, std::ranges::count_if(warriors, [](const auto& warrior) {
                              return warrior->Character()->CharacterFocus == Road::Runner();
                            }));
    for (const Ref<AI>& warrior : warriors) {
      const Ref<Character>& character = warrior->Character();
      const Vec3 ahead = character->GetTransform().Forward();
      // The exchange stores the new direction and returns that of the last sample, so a turn of
      // more than 30 degrees between two samples counts as a spin.
      spins += Angle(std::exchange(looked[warrior.Id()], ahead), ahead) > 30;
      strikes += character->Attack()->IsAnimatingAttack() &&
                 !character->OtherDetector()->GetSnapshotArray().empty();
      // Falls count only for warriors that walked over the edge, not for those that were knocked
      // over it or got up on the very rim.
      const bool isUp = character->State() == Character_State::Alive;
      const Vec3 place = character->GetTransform().Position() - arena;
      bool& isStanding = stood[warrior.Id()];
      // Uses the mark of the previous sample, before it is renewed below. A warrior that stood and
      // is now at -0.4 counts once, since the next line clears its mark.
      walkedOff += isStanding && isUp && place.y < -0.3f;
      isStanding = isUp && place.y > -0.3f && (isStanding || std::hypot(place.x, place.z) < 6);
    }
    // Never satisfied, so each call of Until samples for its full second.
    return false;
  };
  for (int minute = 0; minute < 3; ++minute) {
    for (int second = 0; second < 60; ++second) {
      // In the first minute the player moves on by 50 degrees each second; afterwards it stays in
      // one place.
      standAt(minute == 0 ? 50.0f * static_cast<float>(second) : 270);  // 270: the gate is in view
      game.Until(watch, 1);
    }
    // The counter starts again from 0, so every minute needs strikes of its own.
    EXPECT_GT(std::exchange(strikes, 0), 0) << "minute " << minute;
  }
  EXPECT_EQ(walkedOff, 0);
  EXPECT_LT(spins, 100);
  EXPECT_EQ(mostAtPlayer, 1) << "only one at a time attacks the player";

  const auto area = Scenes::FindFirst<Area_Battle>();
  const Ref<Character>& beaten = warriors[0]->Character();
  standAt(90);  // the gate is behind the camera
  game.Seconds(0.5);
  beaten->Kill(Killer_Type::Other);
  EXPECT_TRUE(game.Until([&] { return !area->IsContains(beaten); }, 1));
  EXPECT_TRUE(game.Until([&] { return area->IsContains(beaten); }, 15)) << "it rests at its gate";

  // When the player has gone, the place at him is free again.
  EXPECT_TRUE(area->ShopStand().As<IGuarded>()) << "a lone warrior guards the free carpet";
  const auto isAttacked = [&area] { return !!area->CharacterFocusingOnPlayer(); };
  ASSERT_TRUE(game.Until(isAttacked, 60));
  Road::Runner()->Teleport(game.Find("Jetty")->GetTransform().Position() + kUp, {1, 0, 0, 0});
  game.Seconds(0.2);
  // Leaving the trigger must have cleared the focus in OnTriggerExitFunc.
  EXPECT_FALSE(isAttacked());

  EXPECT_TRUE(Area_Battle::CanFight(Road::Runner()));
  Road::OpenSettings();
  game.Seconds(0.5);
  EXPECT_FALSE(Area_Battle::CanFight(Road::Runner())) << "the player is reading";
}

TEST(AreaBattleTest, WarriorsHitEachOtherAtTenFramesASecond) {
  Road game("scenes/SnakeTower.scene.json");
  DestroyNow(game.Find("Bots"));
  game.Seconds(12);
  Road::Runner()->IsHitImmune = true;
  const Vec3 arena = game.Find("Arena")->GetTransform().Position();
  std::map<uint32_t, bool> lies;
  int falls = 0;
  // 600 frames of 0.1 s make one minute.
  for (int frame = 0; frame < 600; ++frame) {
    Road::Runner()->Teleport(arena + Vec3(-5.8f, 0.1f, 0), LookRotation({1, 0, 0}));
    CameraManager::Instance()->FollowPlayer();
    game.Frame(0.1);
    for (const Ref<AI>& warrior : Scenes::FindAll<AI>()) {
      const bool liesNow = warrior->Character()->State() == Character_State::Ragdoll;
      // Counts only the change to lying. While a warrior is up the exchange is not reached, so the
      // line below has to clear its mark for the next fall.
      falls += liesNow && !std::exchange(lies[warrior.Id()], liesNow);
      lies[warrior.Id()] = liesNow;
    }
  }
  EXPECT_GT(falls, 5);
}

}  // namespace
}  // namespace Game
