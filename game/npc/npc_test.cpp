/*
 * Tests how an NPC walks, avoids, jumps and finds its way, each time in a small scene written as
 * JSON in the test. Field builds that scene around one NPC at the origin, and Box writes the
 * floors and walls. The tests give a goal through waypoints or Chase, let the game run, and judge
 * by the position that the NPC reaches. The last ones use frames of 0.1 s, where a single step
 * covers much ground.
 */
#include "engine/core/clock.h"
#include "engine/navigation/crowd_agent.h"
#include "engine/navigation/navigation_mesh.h"
#include "game/character/character.h"
#include "game/character/parts/character_effect.h"
#include "game/npc/ai.h"
#include "game/npc/ai_avoidance.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/ai_waypoint.h"
#include "game/testing/own_content.h"
#include "gtest/gtest.h"

namespace Game {
namespace {

// A scene with an NPC in its middle that looks along z.
struct Field : TestGame {
  // Both arguments are pasted into the JSON. The parts go between two components, so they begin
  // with a comma; the objects follow a comma, so they must not be empty or begin with one.
  explicit Field(const std::string& objects, const std::string& ownParts = {})
      : TestGame(OwnContent(
            {{"a.scene.json",
              R"({"objects": [{"name": "Npc", "position": [0, 0.05, 0], "components": [
                {"type": "Motor", "radius": 0.3, "height": 1.3, "centerHeight": 0.65},
                {"type": "Game.CharacterKC"},
                {"type": "Game.Character"},
                {"type": "Game.AI"})" +
                  ownParts + R"(, {"type": "Game.AI_Avoidance"}]}, )" + objects + "]}"},
             {"project.json", R"({"type": "ProjectSettings", "scenes": ["a.scene.json"],
                                  "layers": ["Default", "Ladder"]})"},
             {"Parlex/ConfigAssets/Game.Factory_CharacterKC.json",
              R"({"type": "Game.Factory_CharacterKC", "_ladderMask": "Ladder"})"},
             {"Parlex/ConfigAssets/Game.Factory_Effect.json", R"({"type": "Game.Factory_Effect"})"},
             {"Parlex/ConfigAssets/Game.Factory_AI.json",
              R"({"type": "Game.Factory_AI", "_avoidanceLayerObstacle": "Default"})"},
             {"Parlex/ConfigAssets/Game.Factory_Config.json",
              R"({"type": "Game.Factory_Config", "_layerDefault": "Default"})"}})) {}

  Ref<AI> Npc() { return Get<AI>("Npc"); }
  Vec3 Place() { return Npc()->GetTransform().Position(); }
};

// The position is the middle of the box: a floor at -0.5 with a height of 1 has its top at 0. More
// is pasted in after the position and has to begin with a comma.
std::string Box(const char* name, const char* position, const char* size, const char* more = "") {
  return std::string(R"({"name": ")") + name + R"(", "position": )" + position + more +
         R"(, "components": [{"type": "BoxCollider", "size": )" + size + "}]}";
}

TEST(NpcTest, GoesFromWaypointToWaypointAndLeapsOverAWall) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[60, 1, 60]") + "," +
                 Box("Wall", "[0, 0.3, 5]", "[60, 0.6, 0.3]") + R"(,
    {"name": "Ways",
     "components": [{"type": "Game.AI_Waypoint_Manager",
                     "_waypoints": ["./Beyond the wall", "./Aside"]}],
     "children": [
      {"name": "Beyond the wall", "position": [0, 0, 10], "components": [
       {"type": "Game.AI_Waypoint", "_next": ["../Aside"], "_x": 2, "_z": 2}]},
      {"name": "Aside", "position": [10, 0, 10], "components": [
       {"type": "Game.AI_Waypoint", "_next": ["../Beyond the wall"], "_x": 4, "_z": 4}]}]})",
             R"(, {"type": "Game.AI_Follow_Waypoint"})");
  float highest = 0;
  // The highest place is noted inside the condition, as the leap is over by the time the NPC gets
  // past z = 9.
  ASSERT_TRUE(game.Until([&] {
    highest = std::max(highest, game.Place().y);
    return game.Place().z > 9;
  }));
  // The wall is 0.6 high around 0.3, so its top is at 0.6.
  EXPECT_GT(highest, 0.6f);
  // Beyond 8 it has nearly reached the waypoint at x = 10, and below 2 it has come back to the one
  // at x = 0.
  EXPECT_TRUE(game.Until([&] { return game.Place().x > 8; }));
  EXPECT_TRUE(game.Until([&] { return game.Place().x < 2; }));
}

TEST(NpcTest, MakesRoomWhereItsWayEnds) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[60, 1, 60]") + R"(,
    {"name": "Ways",
     "components": [{"type": "Game.AI_Waypoint_Manager", "_waypoints": ["./First", "./Last"]}],
     "children": [
      {"name": "First", "position": [0, 0, 1], "components": [
       {"type": "Game.AI_Waypoint", "_next": ["../Last"]}]},
      {"name": "Last", "position": [0, 0, 12], "components": [{"type": "Game.AI_Waypoint"}]}]})",
             R"(, {"type": "Game.AI_Follow_Waypoint"})");
  const auto away = [&game] { return glm::distance(game.Place(), Vec3(0, 0, 12)); };
  ASSERT_TRUE(game.Until([&] { return away() < 1; }));
  game.Seconds(2);
  const Vec3 place = game.Place();
  // The last waypoint leads nowhere, so the NPC should step off it, though not far, and then stand
  // still for the next two seconds.
  EXPECT_GT(away(), 0.9f);
  EXPECT_LT(away(), 6);
  game.Seconds(2);
  EXPECT_LT(glm::distance(game.Place(), place), 0.1f) << "it waits there";
}

TEST(NpcTest, TurnsFromAWallWithoutAJump) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[60, 1, 60]") + "," +
             Box("Wall", "[0, 1, 0.8]", "[60, 2, 0.4]"));
  game.Seconds(0.5);
  game.Npc()->Chase({20, 0, 0});
  float highest = 0;
  // The wall begins at z = 0.6, only 0.3 from the NPC's side, while the goal lies along x. The
  // comma updates the highest place before the test for x, and the checks below judge the outcome,
  // even after a timeout.
  game.Until([&] { return (highest = std::max(highest, game.Place().y)), game.Place().x > 2; }, 2);
  EXPECT_GT(game.Place().x, 2);
  EXPECT_LT(highest, 0.1f);
}

TEST(NpcTest, DetectsObstaclesAhead) {
  struct Case {
    const char* what;
    std::string object;
    bool isObstacle, isLow, isFall;
  };
  // This floor ends at z = 0.2, just ahead of the NPC, while the further one reaches z = 10. The
  // same name is no problem, as no case uses both.
  const std::string ground = Box("Floor", "[0, -0.5, -9.8]", "[20, 1, 20]");
  const std::string further = Box("Floor", "[0, -0.5, 0]", "[20, 1, 20]");
  const Case cases[] = {
      {"nothing", further, false, false, false},
      {"a cliff", ground, false, false, true},
      {"a wall", further + "," + Box("Wall", "[0, 1, 0.8]", "[4, 2, 0.4]"), true, true, false},
      {"a step", further + "," + Box("Step", "[0, 0.1, 0.8]", "[4, 0.3, 0.2]"), false, true, false},
      {"a ramp",
       further + "," + Box("Ramp", "[0, 0, 2]", "[4, 0.2, 4]", R"(, "rotation": [-30, 0, 0])"),
       false, false, false},
  };
  for (const Case& each : cases) {
    // A new scene for each case keeps the obstacles of one from affecting the next.
    Field game(each.object);
    const Ref<AI_Avoidance>& eyes = game.Npc()->Avoidance();
    EXPECT_EQ(eyes->IsObstacleAhead(), each.isObstacle) << each.what;
    EXPECT_EQ(eyes->IsObstacleKill(), each.isLow) << each.what;
    EXPECT_EQ(eyes->IsFallAhead(), each.isFall) << each.what;
  }
}

TEST(NpcTest, ReachesOneGoalAfterAnother) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[30, 1, 30]") + "," +
                 Box("Wall", "[0, 1, 4]", "[8, 2, 0.5]") +
                 R"(, {"name": "Navigation", "components": [{"type": "NavigationMesh"}]})",
             R"(, {"type": "CrowdAgent"}, {"type": "Game.AI_Pathfinding_AgentNavigation"})");
  // The mesh has to be ready before the first Chase, because the first goal lies behind a wall
  // from x = -4 to 4 and the NPC must find a way around it.
  ASSERT_TRUE(
      game.UntilReal([&] { return game.Get<NavigationMesh>("Navigation")->IsReady(); }, 30));
  game.Npc()->UsePathfinding = true;
  bool isThere = false;
  game.Npc()->EventChaseComplete.Add(game.Npc().Get(), [&isThere] { isThere = true; });
  for (const Vec3& goal : {Vec3(0, 0, 8), Vec3(0, 0, 1), Vec3(9, 0, -3), Vec3(-5, 0, 7)}) {
    // Cleared before Chase, else the completion of the previous goal would count for this one.
    isThere = false;
    game.Npc()->Chase(goal);
    EXPECT_TRUE(game.Until([&] { return isThere; }, 12));
    EXPECT_LT(glm::distance(game.Place(), goal), 0.8f);
  }
}

TEST(NpcTest, WalksTheWrongWayWhileItIsPoisoned) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[60, 1, 60]"), R"(, {"type": "Game.Character_Effect"})");
  game.Npc()->Chase({0, 0, 20});
  game.Seconds(1);
  const float reached = game.Place().z;
  EXPECT_GT(reached, 1);
  game.Get<Character_Effect>("Npc")->AddEffect(Effect_Type::Poison);
  game.Seconds(1);
  // The goal is unchanged, so a smaller z means that the poison has turned the walk around.
  EXPECT_LT(game.Place().z, reached);
}

TEST(NpcTest, LeapsAcrossTheGapsOnItsPath) {
  Field game(Box("Near", "[0, -0.5, 0]", "[8, 1, 8]") + "," +
                 Box("Far", "[0, -0.5, 17]", "[8, 1, 8]") + R"(,
    {"name": "Start", "position": [0, 0, 3.4],
     "components": [{"type": "NavigationLink", "end": "End"}]},
    {"name": "End", "position": [0, 0, 13.6]},
    {"name": "Navigation", "components": [{"type": "NavigationMesh"}]})",
             R"(, {"type": "CrowdAgent", "handsOverLinks": true},
                {"type": "Game.AI_Pathfinding_AgentNavigation"},
                {"type": "Game.Character_AgentLinkTraversal"})");
  ASSERT_TRUE(
      game.UntilReal([&] { return game.Get<NavigationMesh>("Navigation")->IsReady(); }, 30));
  game.Npc()->UsePathfinding = true;
  game.Npc()->Chase({0, 0, 17});
  // The platforms end at z = 4 and begin again at z = 13, so the link is the only way over.
  ASSERT_TRUE(game.Until([&] { return game.Get<CrowdAgent>("Npc")->TraversingLink(); }));
  const double start = Clock::Time();
  float highest = 0;
  ASSERT_TRUE(game.Until([&] {
    highest = std::max(highest, game.Place().y);
    return !game.Get<CrowdAgent>("Npc")->TraversingLink();
  }));
  // The link is 10.2 m long and adds 1% of that, 0.102, to the height of a free jump, which makes
  // up the other 2.02 or so.
  EXPECT_NEAR(highest, 2.12, 0.1);
  // The duration is the length over the speed: 10.2 m at 4.5 m/s take about 2.27 s.
  EXPECT_NEAR(Clock::Time() - start, 10.2 / 4.5, 0.1);
  // Once the link is given back the agent has to walk on to the goal by itself.
  EXPECT_TRUE(game.Until([&] { return game.Place().z > 16; }));
}

// ---- At ten frames a second

TEST(NpcTest, AFastOneStepsOverNoWaypoint) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[400, 1, 400]") + R"(,
    {"name": "Ways",
     "components": [{"type": "Game.AI_Waypoint_Manager", "_waypoints": ["./One", "./Other"]}],
     "children": [
      {"name": "One", "position": [10, 0, 70], "components": [
       {"type": "Game.AI_Waypoint", "_next": ["../Other"], "_x": 6, "_z": 2, "_isExact": true}]},
      {"name": "Other", "position": [0, 0, 0], "components": [
       {"type": "Game.AI_Waypoint", "_next": ["../One"], "_x": 6, "_z": 2, "_isExact": true}]}]})",
             R"(, {"type": "Game.AI_Follow_Waypoint"})");
  const Ref<AI_Follow_Waypoint> follower = game.Npc()->FollowWaypoint();
  follower->UsePassThrough = true;
  // The added speed alone makes 4.4 m in a frame of 0.1 s, so the NPC can be in front of a
  // waypoint in one frame and behind it in the next.
  game.Npc()->Character()->Controller()->SetStableMoveSpeedAdd(44);
  int legs = 0;
  Ref<AI_Waypoint> goal;
  for (int frame = 0; frame < 600; ++frame) {
    game.Frame(0.1);
    // Counts each change of the goal, the first one included.
    legs += std::exchange(goal, follower->Waypoint()) != follower->Waypoint();
  }
  // The waypoints are about 70.7 m apart, 1.6 s at 44 m/s, so a minute has room for some 37 legs.
  // One missed waypoint would cost many of them.
  EXPECT_GT(legs, 25);
}

TEST(NpcTest, DoesNotJumpAgainWhereItLands) {
  Field game(Box("Floor", "[0, -0.5, 0]", "[20, 1, 20]"));
  // Different heights make the landing fall at different moments within a frame.
  for (float height : {5.0f, 5.5f, 6.0f, 6.5f, 7.0f}) {
    game.Npc()->SetState(AI_State::Stop);  // or it would jump off the air at once
    game.Npc()->Character()->Teleport({0, height, 0}, {1, 0, 0, 0});
    game.Frames(3, 0.1);
    game.Npc()->SetState(AI_State::Idle);
    for (int frame = 0; frame < 7; ++frame) {
      game.Frame(0.1);
      // An upward velocity would mean a new jump, as the NPC has no goal and should only fall or
      // stand.
      EXPECT_LE(game.Npc()->Character()->Motor()->BaseVelocity().y, 0) << height;
    }
  }
}

}  // namespace
}  // namespace Game
