/*
 * Runs agents over small worlds made of boxes and checks where they end up, how fast they go and
 * what they report on the way. A test makes its boxes and links first and bakes after that, since
 * the bake takes in only what is there when it begins. Agents that don't move their own object
 * need Walk for their velocity to have an effect.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/navigation/crowd_agent.h"
#include "engine/navigation/navigation_link.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/path_follower.h"
#include "engine/physics/collider.h"
#include "engine/testing/test_game.h"

namespace {

// What RemainingDistance gives before a way is planned, and once a crowd agent has stopped.
constexpr float kNone = std::numeric_limits<float>::max();
constexpr double kFrame = 1.0 / 60;

// Floors are 1 thick with their center at -0.5, so their top is at height 0, where the agents
// stand.
void MakeBox(Vec3 center, Vec3 size) {
  Ref<SceneObject> object = SceneObject::Create("Box");
  object->GetTransform().SetPosition(center);
  object->Add<BoxCollider>([&](BoxCollider& box) { box.SetSize(size); });
}

Ref<NavigationMesh> Bake(TestGame& game) {
  Ref<NavigationMesh> mesh = SceneObject::Create("Navigation")->Add<NavigationMesh>();
  // The bake runs on a thread of its own, so the wait goes by real time. Data without ground
  // counts as ready, too.
  EXPECT_TRUE(game.UntilReal([&] { return mesh->IsReady(); }, 30));
  return mesh;
}

// A room of 40 x 40 with a wall that leaves a gap at one side.
void MakeMaze() {
  MakeBox({0, -0.5f, 0}, {40, 1, 40});
  // This wall runs from x -20 to 14, the next one from -14 to 20. The way across must go round on
  // the right and then back to the left, in an S.
  MakeBox({-3, 1.5f, 0}, {34, 3, 0.5f});
  MakeBox({3, 1.5f, 6}, {34, 3, 0.5f});
}

template <class Agent>
Ref<Agent> MakeAgent(Vec3 position) {
  Ref<SceneObject> object = SceneObject::Create("Agent");
  object->GetTransform().SetPosition(position);
  return object->Add<Agent>();
}

// Moves the character as its AI would.
void Walk(const Ref<PathFollower>& agent) {
  Transform& transform = agent->GetTransform();
  transform.SetPosition(transform.Position() +
                        agent->DesiredVelocity() * static_cast<float>(kFrame));
}
void Walk(const Ref<CrowdAgent>& agent) {
  Transform& transform = agent->GetTransform();
  transform.SetPosition(transform.Position() +
                        agent->DesiredVelocity() * static_cast<float>(kFrame));
  // A crowd agent is planned for from the position it is told, not from its transform, and others
  // avoid it by the velocity it is told.
  agent->SetPosition(transform.Position());
  agent->SetVelocity(agent->DesiredVelocity());
}

template <class Agent>
void FindsTheWayAfterAKnock() {
  TestGame game;
  MakeMaze();
  Bake(game);
  Ref<Agent> agent = MakeAgent<Agent>({-15, 0, -10});
  Vec3 goal(-15, 0, 15);
  agent->SetMaxSpeed(8);
  agent->SetDestination(goal);
  EXPECT_EQ(agent->RemainingDistance(), kNone);
  Transform& transform = agent->GetTransform();
  bool hasArrived = false;
  for (int frame = 0; frame < 60 * 30 && !hasArrived; ++frame) {
    game.Frame(kFrame);
    float distance = glm::distance(transform.Position(), goal);
    hasArrived = agent->Reached();
    if (!hasArrived) {
      // Just under 0.2, the slowest that an agent on its way asks for, to leave room for rounding.
      // It has to hold from the first frame on.
      EXPECT_GE(glm::length(agent->DesiredVelocity()), 0.199f) << frame;
    }
    if (agent->RemainingDistance() <= 0.5f) {
      // A short rest of the way must mean that the goal is near in truth, even after the knock.
      EXPECT_LE(distance, 0.6f);
    }
    Walk(agent);
    if (frame == 60) transform.SetPosition(transform.Position() + Vec3(10, 0, 0));
    // A crowd agent learns of the knock only through this second Walk.
    if (frame == 60) Walk(agent);
  }
  EXPECT_TRUE(hasArrived) << transform.Position().x << " " << transform.Position().z;
}

}  // namespace

TEST(Navigation, AFollowerFindsTheWayAfterAKnock) { FindsTheWayAfterAKnock<PathFollower>(); }
TEST(Navigation, ACrowdAgentFindsTheWayAfterAKnock) { FindsTheWayAfterAKnock<CrowdAgent>(); }

TEST(Navigation, AGoalOnAnIslandEndsAtTheNearestShore) {
  TestGame game;
  MakeBox({0, -0.5f, 0}, {20, 1, 20});
  MakeBox({20, -0.5f, 5}, {10, 1, 10});
  Ref<NavigationMesh> mesh = Bake(game);
  EXPECT_FALSE(mesh->Nearest({0, 8, 0}, 5));
  ASSERT_TRUE(mesh->Nearest({0, 4, 0}, 5));
  EXPECT_NEAR(mesh->Nearest({0, 4, 0}, 5)->y, 0, 0.1f);
  Ref<PathFollower> agent = MakeAgent<PathFollower>({-5, 0, -5});
  agent->SetDestination({20, 3, 5});  // in mid-air over the island, too
  EXPECT_TRUE(game.Until(
      [&] {
        Walk(agent);
        return agent->Reached();
      },
      20));
  Vec3 shore = agent->GetTransform().Position();
  // The ground ends at x 10 and the island starts at 15. The mesh keeps its radius of 0.3 from the
  // edge: 10 - 0.3 = 9.7. On z the agent can match the goal.
  EXPECT_NEAR(shore.x, 9.7f, 0.4f);
  EXPECT_NEAR(shore.z, 5, 0.4f);
}

TEST(Navigation, AMovingFollowerCoversItsSpeed) {
  TestGame game;
  MakeMaze();
  Bake(game);
  Ref<PathFollower> agent = MakeAgent<PathFollower>({-15, 0, -10});
  agent->SetMovesObject(true);
  agent->SetMaxSpeed(3.5f);
  agent->SetDestination({-15, 0, 15});
  float covered = 0;
  Vec3 last = agent->GetTransform().Position();
  for (int frame = 0; frame < 600; ++frame) {
    game.Frame(kFrame);
    Vec3 now = agent->GetTransform().Position();
    covered += glm::distance(last, now);
    last = now;
  }
  // 600 frames are 10 seconds, which at a speed of 3.5 make 35. The way through the maze is
  // longer, so no arrival cuts it short.
  EXPECT_NEAR(covered, 35, 0.5f);
  game.Seconds(15);
  EXPECT_TRUE(agent->Reached());
  agent->SetDestination({-15, 0, 15});
  EXPECT_TRUE(agent->Reached());
  agent->SetDestination({-14, 0, 15});
  // The new goal is 1 away, within the slack of a reached one (0.2 + 1), so the change of
  // destination itself has to clear the flag, before any frame.
  EXPECT_FALSE(agent->Reached());
  EXPECT_EQ(agent->RemainingDistance(), kNone);
}

TEST(Navigation, ACrowdAgentStopsOneFrameAfterItsArrival) {
  TestGame game;
  MakeBox({0, -0.5f, 0}, {20, 1, 20});
  Bake(game);
  Ref<CrowdAgent> agent = MakeAgent<CrowdAgent>({0, 0, 0});
  agent->SetDestination({0, 0, 0.1f});
  game.Frame();
  // 0.1 away is within the arrival distance of 0.2, so the first frame arrives and the second one
  // stops.
  EXPECT_TRUE(agent->Reached());
  EXPECT_FALSE(agent->IsStopped());
  game.Frame();
  EXPECT_TRUE(agent->IsStopped());
  EXPECT_EQ(agent->RemainingDistance(), kNone);
  // 5 is more than the 1.2 that a stopped agent puts up with. Only its own position changes; the
  // transform stays.
  agent->SetPosition({5, 0, 0});  // carried away: it goes back by itself
  game.Frames(2);
  EXPECT_FALSE(agent->IsStopped());
  EXPECT_LT(agent->DesiredVelocity().x, -3);
}

TEST(Navigation, ALinkIsHandedOverOnceAndGoesOnFromItsEnd) {
  TestGame game;
  MakeBox({-10, -0.5f, 0}, {10, 1, 10});
  MakeBox({10, -0.5f, 0}, {10, 1, 10});
  Ref<SceneObject> start = SceneObject::Create("Start"), end = SceneObject::Create("End");
  start->GetTransform().SetPosition({-5.5f, 0, 1});
  end->GetTransform().SetPosition({5.5f, 0, 1});
  Ref<NavigationLink> link = start->Add<NavigationLink>();
  link->SetEnd(&end->GetTransform());
  Ref<NavigationLink> lost = end->Add<NavigationLink>();  // from its own place into the gap
  Ref<SceneObject> nowhere = SceneObject::Create("Nowhere");
  lost->SetEnd(&nowhere->GetTransform());
  game.ExpectError("off the walkable ground");
  Bake(game);
  EXPECT_EQ(game.CountLines("off the walkable ground"), 1);

  Ref<CrowdAgent> agent = MakeAgent<CrowdAgent>({10, 0, -2});  // it is crossed both ways
  agent->SetHandsOverLinks(true);
  agent->SetDestination({-10, 0, 0});
  Transform& transform = agent->GetTransform();
  ASSERT_TRUE(game.Until(
      [&] {
        Walk(agent);
        return agent->TraversingLink();
      },
      10));
  // The ends come in the order of travel: the agent enters at the link's end, so that is its
  // start.
  EXPECT_LT(glm::distance(agent->LinkStart(), Vec3(5.5f, 0, 1)), 0.1f);
  EXPECT_LT(glm::distance(agent->LinkEnd(), Vec3(-5.5f, 0, 1)), 0.1f);
  for (int frame = 1; frame <= 133; ++frame) {
    float share = static_cast<float>(frame) / 133;
    // An arc through the air, highest in the middle: 8 * 0.5 * 0.5 = 2.
    transform.SetPosition(agent->LinkStart() + (agent->LinkEnd() - agent->LinkStart()) * share +
                          Vec3(0, 8 * share * (1 - share), 0));
    agent->SetPosition(transform.Position());
    game.Frame();
    ASSERT_TRUE(agent->TraversingLink());
    EXPECT_EQ(agent->DesiredVelocity(), Vec3(0, 0, 0));
    if (frame == 60) agent->SetDestination({-12, 0, 0});  // its prey has moved on
  }
  agent->EndLink();
  int handovers = 0;
  EXPECT_TRUE(game.Until(
      [&] {
        Walk(agent);
        // The agent lands at the link's other end, where a new handover could begin at once, so
        // each frame with one is counted.
        handovers += agent->TraversingLink();
        return agent->Reached();
      },
      10));
  EXPECT_EQ(handovers, 0);
  EXPECT_NEAR(transform.Position().x, -12, 0.5f);
}

TEST(Navigation, WithoutTheSwitchALinkIsWalkedStraightAcross) {
  TestGame game;
  MakeBox({-10, -0.5f, 0}, {10, 1, 10});
  MakeBox({10, -0.5f, 0}, {10, 1, 10});
  Ref<SceneObject> start = SceneObject::Create("Start"), end = SceneObject::Create("End");
  start->GetTransform().SetPosition({-5.5f, 0, 0});
  end->GetTransform().SetPosition({5.5f, 0, 0});
  start->Add<NavigationLink>([&](NavigationLink& link) { link.SetEnd(&end->GetTransform()); });
  Bake(game);
  Ref<CrowdAgent> crowd = MakeAgent<CrowdAgent>({-10, 0, -2});
  Ref<PathFollower> follower = MakeAgent<PathFollower>({-10, 0, 2});
  crowd->SetDestination({10, 0, 0});
  follower->SetDestination({10, 0, 2});
  bool hasCrowdArrived = false;
  EXPECT_TRUE(game.Until(
      [&] {
        Walk(crowd);
        Walk(follower);
        // Kept once seen, as the two needn't arrive in the same frame.
        hasCrowdArrived |= crowd->Reached();
        return hasCrowdArrived && follower->Reached();
      },
      20));
}

TEST(Navigation, CrowdAgentsPassEachOther) {
  TestGame game;
  MakeBox({0, -0.5f, 0}, {30, 1, 30});
  Bake(game);
  Ref<CrowdAgent> left = MakeAgent<CrowdAgent>({-8, 0, 0});
  // The 0.01 breaks the symmetry, so that there is a side to pass on.
  Ref<CrowdAgent> right = MakeAgent<CrowdAgent>({8, 0, 0.01f});
  left->SetDestination({8, 0, 0});
  right->SetDestination({-8, 0, 0});
  float closest = 100;
  EXPECT_TRUE(game.Until(
      [&] {
        Walk(left);
        Walk(right);
        closest = std::min(closest, glm::distance(left->GetTransform().Position(),
                                                  right->GetTransform().Position()));
        return left->Reached() || right->Reached();
      },
      20));
  EXPECT_GT(closest, 0.55f);
}

TEST(Navigation, WithoutGroundAgentsFindNoWay) {
  TestGame game;
  game.ExpectError("no walkable ground");
  Bake(game);
  Ref<CrowdAgent> crowd = MakeAgent<CrowdAgent>({0, 0, 0});
  Ref<PathFollower> follower = MakeAgent<PathFollower>({0, 0, 0});
  crowd->SetDestination({5, 0, 0});
  follower->SetDestination({5, 0, 0});
  // Time enough to plan, had there been ground. Having no way must not be taken for an arrival.
  game.Frames(3);
  EXPECT_EQ(crowd->DesiredVelocity(), Vec3(0, 0, 0));
  EXPECT_EQ(crowd->RemainingDistance(), kNone);
  EXPECT_EQ(follower->RemainingDistance(), kNone);
  EXPECT_FALSE(follower->Reached());
}
