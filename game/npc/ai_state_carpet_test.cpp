/*
 * Plays the tower scene and watches carpet riders from outside, through their state and position.
 * One test follows a single rider through flight, a hit and its revival; the other squeezes the
 * bounds flat and checks over a long run that no rider lingers in one place.
 */
#include "engine/core/clock.h"
#include "engine/physics/collider.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/npc/ai.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(CarpetRiderTest, FliesAboutItsTower) {
  Road game("scenes/SnakeTower.scene.json");
  auto fliesHere = [](const Ref<AI>& npc) {  // on this side of the tower
    return npc->State() == AI_State::Carpet && npc->Character()->GetTransform().Position().z < -9;
  };
  Ref<AI> rider;
  ASSERT_TRUE(game.Until(
      [&] {
        for (const Ref<AI>& npc : Scenes::FindAll<AI>())
          if (fliesHere(npc)) rider = npc;
        // An empty reference keeps the wait going, so the scene has up to 75 seconds to bring a
        // rider to this side.
        return static_cast<bool>(rider);
      },
      75));
  auto place = [&rider] { return rider->Character()->GetTransform().Position(); };
  const Vec3 start = place();
  Road::Runner()->Teleport(start - Vec3(0, 0.5f, 4), {1, 0, 0, 0});
  game.Seconds(0.3);
  game.Keep("carpet_rider");
  game.Seconds(3);
  EXPECT_GT(glm::distance(start, place()), 3);
  // In a rush it turns widely.
  EXPECT_LT(glm::distance(place(), Tower_Manager::Bounds().ClosestPoint(place())), 15);

  rider->Character()->OnHit();
  ASSERT_TRUE(game.Until([&] { return rider->Character()->State() == Character_State::Alive; }, 9));
  game.Seconds(0.5);
  // Being alive again isn't enough: the flying state and the movement without collisions must both
  // have been restored.
  EXPECT_EQ(rider->Character()->Controller()->CurrentState(), CharacterKC::State::FlyCarpet);
  EXPECT_FALSE(rider->Character()->Motor()->SolvesMovement()) << "it flies through walls again";
}

TEST(CarpetRiderTest, CirclesNoPlaceForLong) {
  Road game("scenes/SnakeTower.scene.json");
  const Ref<BoxCollider> bounds = game.Get<BoxCollider>("Tower");
  bounds->SetCenter({0, 0, 0});  // all its places are near the ground, where a rider hardly gets
  bounds->SetSize({20, 1, 20});
  struct Stay {
    Vec3 place;
    double since;
  };
  std::map<uint32_t, Stay> stays;
  while (Clock::Time() < 240) {
    game.Frame(0.1);
    for (const Ref<AI>& rider : Scenes::FindAll<AI>()) {
      if (rider->State() != AI_State::Carpet) continue;
      const Vec3 place = rider->Character()->GetTransform().Position();
      // try_emplace leaves an existing entry alone, so the clock starts when a rider is first seen
      // and isn't reset by later frames.
      Stay& stay = stays.try_emplace(rider.Id(), Stay{place, Clock::Time()}).first->second;
      // More than 8 metres from the remembered place begins a new stay; 15 seconds without that
      // fail the test.
      if (glm::distance(place, stay.place) > 8) stay = {place, Clock::Time()};
      ASSERT_LT(Clock::Time() - stay.since, 15);
    }
  }
  // Without a rider the loop would check nothing and still pass.
  EXPECT_FALSE(stays.empty());
}

}  // namespace
}  // namespace Game
