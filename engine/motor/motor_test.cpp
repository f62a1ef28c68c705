/*
 * Plays small scenes and checks where characters, movers, ragdolls and contacts end up. A test
 * builds boxes and walkers, sets what a walker wants (move, speed, wantsJump), advances the
 * TestGame by frames or seconds and then reads the motor's position or the contacts the walker has
 * recorded. Two numbers recur in the expected places: a capsule radius of 0.3 and a resting height
 * of 0.005 above the ground. Scenes with random input use a fixed seed, so that a failure can be
 * repeated.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/motor/test_walker.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/test_figure.h"
#include "engine/render/mesh.h"
#include "engine/testing/test_game.h"

using namespace test_world;

namespace {

// Tests that depend on how far a character gets in one step run with both lengths. At a speed of
// 62.9 that is 1.26 or 2.1 units a step.
constexpr double kSteps[] = {0.02, 1.0 / 30};

// Reads the place from the motor and not from the transform, which ShowPoses sets to a blend of
// two steps.
Vec3 PositionOf(const Ref<TestWalker>& walker) { return MotorOf(walker).TransientPosition(); }

}  // namespace

// The track has one entry per physics step, so both runs can be compared entry by entry although
// one draws 30 frames a second and the other 144. The comparison is exact: any influence of the
// frame length on the movement shows up.
TEST(Motor, JumpsTheSameAtEveryFrameRate) {
  std::vector<Vec3> tracks[2];
  for (int run : {0, 1}) {
    TestGame game;
    Box({0, -0.5f, 0}, {20, 1, 20});
    Ref<TestWalker> walker = Walker({0, 0, 0});
    double frame = run == 0 ? 1.0 / 30 : 1.0 / 144;
    game.Frames(100, frame);
    float floor = PositionOf(walker).y, apex = floor;
    walker->wantsJump = walker->isTracked = true;
    while (walker->track.size() < 50) game.Frame(frame);
    walker->track.resize(50);
    // The index of the last airborne step plus one is the number of steps in the air: 37 gives 38
    // * 0.02 = 0.76 seconds. The tolerance of 0.021 allows one step more or less.
    int last = 0;  // step in which it is still above the ground
    for (int i = 0; i < 50; ++i) {
      apex = std::max(apex, walker->track[i].y);
      if (walker->track[i].y > floor + 0.001f) last = i;
    }
    EXPECT_NEAR(apex - floor, 2.08f, 0.05f);
    EXPECT_NEAR(static_cast<float>(last + 1) * 0.02f, 0.76f, 0.021f);
    tracks[run] = walker->track;
  }
  EXPECT_EQ(tracks[0], tracks[1]);
}

// The wall is 0.2 thick and a single step covers far more than that, so a motor that only tested
// its end position would jump through.
TEST(Motor, RunsIntoWallsAtFullSpeedAndStaysOutside) {
  for (double step : kSteps) {
    TestGame game;
    Clock::SetStepLength(static_cast<float>(step));
    Box({0, -0.5f, 0}, {400, 1, 20});
    Box({50, 2, 0}, {0.2f, 4, 20});
    Ref<TestWalker> walker = Walker({0, 0.01f, 0});
    walker->speed = 62.9f;
    walker->move = {1, 0, 0};
    float worst = 0, fastest = 0;
    for (int run = 0; run < 1000; ++run) {
      // Moves the start back by 0.0037 per run, 3.7 over all runs. That is more than one step's
      // way at either step length, so the wall is met at many different fractions of a step.
      float start = 49 - 4 - static_cast<float>(run) * 0.0037f;
      MotorOf(walker).SetPosition({start, 0.01f, 0});
      game.Frames(12, step);
      worst = std::max(worst, PositionOf(walker).x);
      fastest = std::max(fastest, glm::length(MotorOf(walker).BaseVelocity()));
    }
    // The wall's face is at 49.9 and the radius 0.3, so the centre may reach 49.6. The lower bound
    // of 49.5 proves that the wall was reached at all.
    EXPECT_LT(worst, 49.9f - 0.3f + 0.001f);
    EXPECT_GT(worst, 49.5f);
    EXPECT_LT(fastest, 0.1f);
  }
}

// The block's front edge is at x = 49.6 and its top at 1.2, below the height of a jump, so the
// capsule's round lower end meets the edge while rising or falling. Pushing it out of the edge
// must not turn into extra height or speed.
TEST(Motor, AnEdgeThrowsARunnerNeitherUpNorAhead) {
  TestGame game;
  Box({0, -0.5f, 0}, {400, 1, 20});
  Box({50, 0.6f, 0}, {0.8f, 1.2f, 20});
  Ref<TestWalker> walker = Walker({0, 0.01f, 0});
  walker->move = {1, 0, 0};
  for (float speed : {8.0f, 40.0f}) {
    walker->speed = speed;
    for (int run = 0; run < 60; ++run) {
      // Each run starts 0.6 of a step's way further back (0.096 at a speed of 8), so that the edge
      // is met in different phases of the jump.
      MotorOf(walker).SetPosition({49 - speed * 0.012f * static_cast<float>(run), 0.01f, 0});
      walker->wantsJump = true;
      for (int frame = 0; frame < 40; ++frame) {
        game.Frame(0.02);
        ASSERT_LT(PositionOf(walker).y, 2.3f) << "a jump reaches 2.08";
        ASSERT_LT(MotorOf(walker).BaseVelocity().x, speed * 1.001f);
      }
    }
  }
}

// The ground is a field of boxes 0.95 wide at a distance of 1, with gaps of 0.05 and tops between
// 0 and 0.1. At full speed a step crosses more than one of them, and none of the gaps or height
// differences may cost the character its footing.
TEST(Motor, StandsOnEveryKeyWhileRunningAtFullSpeed) {
  for (double step : kSteps) {
    TestGame game;
    Clock::SetStepLength(static_cast<float>(step));
    uint32_t random = 7;
    for (int x = -3; x < 210; ++x)
      for (int z = -1; z <= 1; ++z) {
        // Unsigned overflow wraps, so this gives the same heights for both step lengths. The upper
        // 24 bits divided by 2^24 give a number from 0 up to, but not including, 1.
        random = random * 1664525u + 1013904223u;
        float height = 0.1f * static_cast<float>(random >> 8) / 16777216.0f;
        Box({static_cast<float>(x), height - 0.5f, static_cast<float>(z)}, {0.95f, 1, 0.95f});
      }
    Ref<TestWalker> walker = Walker({0, 0.2f, 0});
    walker->followsGround = false;
    game.Frames(20, step);
    walker->speed = 62.9f;
    walker->move = {1, 0, 0};
    game.Frames(3, step);
    // Cleared only after the start, so that settling and speeding up do not count. Those three
    // frames still count as running time, which is why frames begins at 3.
    walker->unstableSteps = 0;
    int frames = 3;
    while (PositionOf(walker).x < 200 && frames < 400) {
      game.Frame(step);
      ++frames;
    }
    EXPECT_EQ(walker->unstableSteps, 0) << step;
    // 200 / 62.9 is 3.18 seconds; a motor that is slowed down by the edges would take longer.
    EXPECT_NEAR(frames * step, 200 / 62.9, 0.15) << step;
  }
}

// Trigger and capsule together measure 0.2 + 0.6 = 0.8 along the way, less than one step. A step
// can therefore begin before the trigger and end behind it, and the contact is found only if the
// way between is tested. The jump back to the start must add no contact, or the counts would
// exceed 1000.
TEST(Motor, TouchesEveryTriggerOnItsWay) {
  for (double step : kSteps) {
    TestGame game;
    Clock::SetStepLength(static_cast<float>(step));
    Box({0, -0.5f, 0}, {400, 1, 20});
    Box({50, 1, 0}, {0.2f, 2, 20}, true);
    Ref<TestWalker> walker = Walker({0, 0.01f, 0});
    walker->speed = 62.9f;
    walker->move = {1, 0, 0};
    for (int run = 0; run < 1000; ++run) {
      MotorOf(walker).SetPosition({45 - static_cast<float>(run) * 0.0037f, 0.01f, 0});
      game.Frames(12, step);
    }
    EXPECT_EQ(walker->entered.size(), 1000u);
    EXPECT_EQ(walker->left.size(), 1000u);
  }
}

// One slope lies just below the limit and one just above. They are 20 apart in x, so both can
// stand in the same scene.
TEST(Motor, KeepsItsFootingUpToTheSlopeLimit) {
  TestGame game;
  for (float degrees : {59.0f, 61.0f}) {
    Vec3 place(degrees * 10, 0, 0);
    Box(place, {20, 1, 10}, false, {0, 0, degrees});
    Ref<TestWalker> walker = Walker(place + Vec3(0, 2.5f, 0));
    // The walker is dropped from above and needs this time to land; the drift is measured only
    // afterwards.
    game.Seconds(1.5);
    Vec3 before = PositionOf(walker);
    game.Seconds(10);
    float way = glm::length(PositionOf(walker) - before);
    if (degrees < 60)
      EXPECT_LT(way, 1e-4f);
    else
      EXPECT_GT(way, 5);
  }
}

// Two walkers run side by side in one scene, one towards a step of 0.29 and one towards a step of
// 0.31, with the limit between them. Slow and fast speeds are both needed, because a slow capsule
// only just reaches over the edge in a step.
TEST(Motor, ClimbsStepsUpToTheirLimit) {
  for (float speed : {1.0f, 4.5f, 20.0f}) {
    TestGame game;
    Box({0, -0.5f, 0}, {100, 1, 100});
    Box({5, 0.145f, 0}, {4, 0.29f, 4});
    Box({5, 0.155f, 20}, {4, 0.31f, 4});
    Ref<TestWalker> low = Walker({0, 0, 0}), high = Walker({0, 0, 20});
    for (auto& walker : {low, high}) {
      walker->speed = speed;
      walker->move = {1, 0, 0};
    }
    while (PositionOf(low).x < 4) {
      game.Frame(0.02);
      // Ends the loop if the walker gets stuck in front of the step.
      ASSERT_LT(Clock::StepTime(), 10);
    }
    EXPECT_NEAR(PositionOf(low).y, 0.295f, 0.01f) << speed;
    game.Frames(20, 0.02);
    // The step's face is at x = 3, so the blocked walker stops near 3 - 0.3 = 2.7, still at ground
    // level.
    EXPECT_LT(PositionOf(high).x, 2.71f) << speed;
    EXPECT_LT(PositionOf(high).y, 0.02f) << speed;
  }
}

// The floor ends at x = 5. The capsule still touches the edge with its round end after its axis
// has passed it, but that does not count as stable ground.
TEST(Motor, LosesItsFootingWhenItsAxisPassesAnEdge) {
  TestGame game;
  Box({0, -0.5f, 0}, {10, 1, 10});
  Ref<TestWalker> walker = Walker({4.5f, 0, 0});
  walker->speed = 1;
  game.Frames(20, 0.02);
  walker->move = {1, 0, 0};
  for (int i = 0; i < 60; ++i) {
    float before = PositionOf(walker).x;
    game.Frame(0.02);
    // The report belongs to the place where the step began, so it is compared with the position
    // before the frame.
    EXPECT_EQ(MotorOf(walker).Ground().stable, before < 5.0001f) << before;
    if (before > 5) break;
  }
}

namespace {

// A moving platform that also notes where its rider is, in the platform's own axes. A rider that
// is carried well keeps the same values however far the platform moves or turns.
class Lift : public Component, public IMoverController {
 public:
  Vec3 velocity{0, 0, 0};
  float turn = 0;  // degrees a second
  Ref<TestWalker> rider;
  Vec3 riderPlace{0, 0, 0}, riderAhead{0, 0, 0};  // in its own axes, at the step's start
  // Needs the Mover on the same object, so MakeLift adds that one first.
  void OnCreate() override { Get<Mover>()->SetController(this); }
  void UpdateMovement(Vec3& position, Quat& rotation, float delta) override {
    // Taken before position and rotation change, while lift and rider both still have the places
    // of the step's start. Measured later, the rider would seem to lag by one step.
    if (rider) {
      riderPlace = glm::inverse(rotation) * (PositionOf(rider) - position);
      riderAhead = glm::inverse(rotation) * MotorOf(rider).Forward();
    }
    position += velocity * delta;
    rotation = AngleAxis(turn * delta, kUp) * rotation;
  }
};

Ref<Lift> MakeLift(const Vec3& velocity, float turn) {
  // The top face is at y = 0, so a walker placed at height 0 stands on it.
  Ref<BoxCollider> box = Box({0, -0.5f, 0}, {6, 1, 6});
  box->Owner().Add<Mover>();
  Ref<Lift> lift = box->Owner().Add<Lift>();
  lift->velocity = velocity;
  lift->turn = turn;
  return lift;
}

}  // namespace

// In 1000 steps the lift travels 40 units and turns 900 degrees. The rider's own base velocity has
// to stay zero during this, since being carried is not a movement of its own.
TEST(Mover, CarriesCharactersThatStandOnIt) {
  TestGame game;
  Ref<Lift> lift = MakeLift({2, 0, 0}, 45);
  Ref<TestWalker> walker = Walker({1, 0, 1});
  lift->rider = walker;
  game.Frames(20, 0.02);
  const Vec3 before = lift->riderPlace, ahead = lift->riderAhead;
  for (int i = 0; i < 1000; ++i) {
    game.Frame(0.02);
    ASSERT_LT(glm::length(MotorOf(walker).BaseVelocity()), 1e-5f);
    ASSERT_LT(glm::length(lift->riderPlace - before), 0.01f);
    ASSERT_LT(glm::length(lift->riderAhead - ahead), 0.01f);
  }
  lift->Get<Mover>()->SetEnabled(false);
  game.Frame(0.02);
  // The rider must not glide on with the lift's speed of 2 after the mover has been switched off.
  EXPECT_LT(glm::length(MotorOf(walker).BaseVelocity()), 0.01f) << "it stops, too";
  lift->Get<Mover>()->SetEnabled(true);
  game.Frames(5, 0.02);
  MotorOf(walker).SetPosition({300, 0, 0});
  game.Frame(0.02);
  // The lift turns by 0.785 radians a second. Applied to a rider some 260 units away, that would
  // be about 200 units a second along z.
  EXPECT_LT(std::abs(MotorOf(walker).BaseVelocity().z), 0.01f) << "what it left turns without it";
}

// A rigid body has no motor and so is not moved by Carry; it has to take on the lift's speed
// through physics, which the 100 frames give it time for.
TEST(Mover, CarriesThingsThatLieOnIt) {
  TestGame game;
  Ref<Lift> lift = MakeLift({2, 0, 0}, 0);
  Ref<RigidBody> box = Box({0, 0.5f, 0}, {1, 1, 1})->Owner().Add<RigidBody>();
  game.Frames(100, 0.02);
  EXPECT_NEAR(box->Velocity().x, 2, 0.05f);
  // A lift that is moved by hand hits nobody with its speed.
  lift->GetTransform().Translate({0, 0, 20}, false);
  game.Frames(5, 0.02);
  // Moving 20 units within one step of 0.02 would be a speed of 1000. The bound leaves room for
  // the 2 the box already has and for a short fall.
  EXPECT_LT(glm::length(box->Velocity()), 3);
}

// The lift moves on by about 1.5 during the 0.76 seconds of a jump. The walker lands on its old
// place only if it takes the lift's speed along into the air.
TEST(Mover, GivesItsSpeedToCharactersThatJumpOff) {
  TestGame game;
  Ref<Lift> lift = MakeLift({2, 0, 0}, 0);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(20, 0.02);
  lift->rider = walker;
  game.Frame(0.02);
  Vec3 before = lift->riderPlace;
  walker->wantsJump = true;
  game.Frames(10, 0.02);
  // Proves that the walker has really left the lift; otherwise the final check would pass for one
  // that never jumped.
  EXPECT_GT(PositionOf(walker).y, 0.5f);
  game.Frames(60, 0.02);
  EXPECT_TRUE(MotorOf(walker).Ground().stable);
  EXPECT_LT(glm::length(lift->riderPlace - before), 0.1f);
}

// Two walkers stand on one platform and only one ignores it. The platform itself is not changed,
// so the other must not notice anything, and the first loses its ground in the very next step.
TEST(Motor, FallsThroughWhatItsOwnControllerIgnores) {
  TestGame game;
  Ref<BoxCollider> platform = Box({0, -0.5f, 0}, {10, 1, 10});
  Ref<TestWalker> one = Walker({-2, 0, 0}), other = Walker({2, 0, 0});
  game.Frames(20, 0.02);
  one->ignored.push_back(platform.Get());
  game.Frame(0.02);
  EXPECT_FALSE(MotorOf(one).Ground().stable);
  EXPECT_TRUE(MotorOf(other).Ground().stable);
  game.Frames(20, 0.02);
  EXPECT_LT(PositionOf(one).y, -0.5f);
  EXPECT_NEAR(PositionOf(other).y, 0.005f, 0.001f);
}

// Pressing against something for a minute must neither repeat the contact nor end it. A motor that
// keeps a small gap could otherwise flicker between touching and not touching.
TEST(Contacts, LeaningOnAGateIsOneTouch) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<BoxCollider> gate = Box({3, 1, 0}, {0.2f, 2, 4});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  walker->move = {1, 0, 0};
  game.Seconds(60);
  // Counts contacts with the gate alone, because the lists may also hold the floor.
  auto count = [&](const std::vector<Contact>& contacts) {
    int found = 0;
    for (const Contact& contact : contacts) found += contact.other == gate;
    return found;
  };
  EXPECT_EQ(count(walker->bumped), 1);
  EXPECT_EQ(count(walker->parted), 0);
  walker->move = {-1, 0, 0};
  game.Seconds(1);
  EXPECT_EQ(count(walker->bumped), 1);
  EXPECT_EQ(count(walker->parted), 1);
}

// The third trigger lies between the other two and would be entered if a teleport were treated as
// a movement. Walking into it would raise the number of entries above the exact counts expected
// here.
TEST(Contacts, ATeleportTouchesOnlyWhereItEnds) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<BoxCollider> a = Box({0, 1, 0}, {2, 2, 2}, true), b = Box({10, 1, 0}, {2, 2, 2}, true);
  Box({5, 1, 0}, {2, 2, 2}, true);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(20, 0.02);
  ASSERT_EQ(walker->entered.size(), 1u);
  MotorOf(walker).MoveTo({1, 0.01f, 0});  // counts no more
  // The later call wins over the MoveTo before it. The new place can be read at once, but the
  // contacts follow only with the next step, so left is still empty below.
  MotorOf(walker).SetPosition({10, 0.01f, 0});
  Vec3 middle = PositionOf(walker) + Vec3(0, 0.85f, 0);
  EXPECT_EQ(b->ClosestPoint(middle), middle);
  EXPECT_TRUE(walker->left.empty());
  game.Frames(5, 0.02);
  ASSERT_EQ(walker->left.size(), 1u);
  ASSERT_EQ(walker->entered.size(), 2u);
  EXPECT_EQ(walker->left[0].other, a);
  EXPECT_EQ(walker->entered[1].other, b);

  struct Teleporter : Component {
    Ref<TestWalker> walker;
    void OnFixedUpdate() override {
      // Teleports from inside a step, unlike the calls above that come between frames. The
      // exchange clears the reference, so it happens once.
      if (walker) MotorOf(std::exchange(walker, nullptr)).SetPosition({0, 0.01f, 0});
    }
  };
  SceneObject::Create("Teleporter")->Add<Teleporter>()->walker = walker;
  game.Frames(5, 0.02);
  ASSERT_EQ(walker->entered.size(), 3u);
  EXPECT_EQ(walker->entered[2].other, a);
}

// Both walkers start at the same distance on opposite sides and reach the coin in the same step.
// The first message switches the coin off, and a second one already found in that step must then
// be dropped.
TEST(Contacts, WhatOneCharacterTakesNoOtherTakesInTheSameStep) {
  struct Coin : Component, IContactReceiver {
    int taken = 0;
    void OnTriggerEnter(const Contact&) override {
      ++taken;
      Owner().SetActive(false);
    }
  };
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<Coin> coin = Box({0, 1, 0}, {2, 2, 2}, true)->Owner().Add<Coin>();
  for (float side : {-1.0f, 1.0f}) Walker({3 * side, 0, 0})->move = {-side, 0, 0};
  game.Frames(50, 0.02);
  EXPECT_EQ(coin->taken, 1);
}

// Goes through the ways in which a contact can be interrupted. Hiding and showing the walker in
// the same place reports nothing, while a walker shown again elsewhere has left.
TEST(Contacts, HidingKeepsContactsAndDisablingTheTriggerEndsThem) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<BoxCollider> zone = Box({0, 1, 0}, {2, 2, 2}, true);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  SceneObject& object = walker->Owner();
  game.Frames(20, 0.02);
  ASSERT_EQ(walker->entered.size(), 1u);

  object.SetActive(false);
  game.Frames(5, 0.02);
  object.SetActive(true);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 1u);
  EXPECT_EQ(walker->left.size(), 0u);

  object.SetActive(false);
  game.Frames(5, 0.02);
  MotorOf(walker).SetPosition({10, 0.01f, 0});
  object.SetActive(true);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 1u);
  EXPECT_EQ(walker->left.size(), 1u);

  MotorOf(walker).SetPosition({0, 0.01f, 0});
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 2u);
  // Disabling the trigger ends the contact without a message, so left stays at 1. That it did end
  // shows when the trigger is enabled again and reports a third entry.
  zone->SetEnabled(false);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->left.size(), 1u);
  zone->SetEnabled(true);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 3u);
  EXPECT_EQ(walker->left.size(), 1u);
}

namespace {

// Moves by its transform in each fixed update and keeps its hits in the order in which they are
// reported.
class Shot : public Component, public IContactReceiver {
 public:
  Vec3 velocity{0, 0, 0};
  std::vector<Contact> hits;
  void OnFixedUpdate() override {
    GetTransform().SetPosition(GetTransform().Position() + velocity * Clock::Delta());
  }
  void OnCollisionEnter(const Contact& contact) override { hits.push_back(contact); }
};

}  // namespace

// The shot flies 1 unit per step and the two walkers are only 0.7 apart, so both can be hit in one
// step. The order must then follow the distance along the way and not the order in which the
// colliders were found.
TEST(Contacts, AShotHitsTheFrontOneFirst) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<TestWalker> front = Walker({5, 0, 0});
  Walker({5.7f, 0, 0});
  Ref<SceneObject> object = SceneObject::Create("Shot");
  object->Add<SphereCollider>([](SphereCollider& ball) { ball.SetRadius(0.05f); });
  object->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  Ref<Shot> shot = object->Add<Shot>();
  shot->velocity = {50, 0, 0};
  game.Frames(5, 0.02);
  int frontFirst = 0;
  float worst = 0;
  for (int run = 0; run < 1000; ++run) {
    // The starts spread over 1.73 units, more than the way of one step, so the walkers are met at
    // many points within a step.
    object->GetTransform().SetPosition({-static_cast<float>(run) * 0.00173f, 1, 0});
    shot->hits.clear();
    game.Frames(9, 0.02);
    ASSERT_EQ(shot->hits.size(), 2u);
    frontFirst += shot->hits[0].other == MotorOf(front).Capsule();
    // The front walker's surface is at 5 - 0.3 = 4.7.
    worst = std::max(worst, std::abs(shot->hits[0].point.x - 4.7f));
    // Parks the shot far above for two steps, so that its contacts end and the next run can report
    // new ones.
    object->GetTransform().SetPosition({0, 30, 0});
    game.Frames(2, 0.02);
  }
  EXPECT_EQ(frontFirst, 1000);
  EXPECT_LT(worst, 0.02f);
  EXPECT_NEAR(PositionOf(front).x, 5, 1e-3f) << "shots do not shove";
}

// Runs up and down, with and without followsGround. The pace is measured along the surface, so a
// walker that kept only its horizontal speed would come out wrong.
TEST(Motor, FollowsSlopesWithoutLosingPace) {
  for (float degrees : {-40.0f, -20.0f, 20.0f, 40.0f})
    for (bool followsGround : {true, false}) {
      TestGame game;
      float radians = degrees * kDegreesToRadians;
      Box({-10, -0.5f, 0}, {20, 1, 10});
      // out is along turned by 90 degrees and is the slope's surface normal. Shifting the box by
      // half its length along the one and half its thickness against the other puts the start of
      // its top face at the origin, flush with the flat box.
      Vec3 along(std::cos(radians), std::sin(radians), 0), out(-along.y, along.x, 0);
      Box(along * 20.0f - out * 0.5f, {40, 1, 10}, false, {0, 0, degrees});
      Ref<TestWalker> walker = Walker({-8, 0.01f, 0});
      walker->speed = 8;
      walker->followsGround = followsGround;
      walker->move = {1, 0, 0};
      game.Frames(3, 0.02);
      walker->unstableSteps = 0;
      walker->isTracked = true;
      game.Frames(150, 0.02);
      EXPECT_EQ(walker->unstableSteps, 0) << degrees << " " << followsGround;
      float way = 0;
      for (size_t i = 1; i < walker->track.size(); ++i)
        way += glm::distance(walker->track[i], walker->track[i - 1]);
      // 150 positions have 149 distances between them, each 8 * 0.02 = 0.16, so 23.84 in all.
      EXPECT_NEAR(way, 149 * 0.16f, 0.5f) << degrees << " " << followsGround;
    }
}

// Twenty walkers run and jump at random through 250 boxes, half of them tilted. No particular path
// is expected; what must hold after each step is that nobody is below the floor, outside the walls
// or inside a box.
TEST(Motor, StaysOutOfEverythingWhateverItDoes) {
  TestGame game;
  uint32_t seed = 99;
  auto random = [&](float from, float to) {
    seed = seed * 1664525u + 1013904223u;
    return from + (to - from) * static_cast<float>(seed >> 8) / 16777216.0f;
  };
  Box({0, -0.5f, 0}, {60, 1, 60});
  for (float side : {-1.0f, 1.0f}) {
    // The walls are 200 high, so that no jump or climb leads over them.
    Box({side * 20, 100, 0}, {0.2f, 200, 41});
    Box({0, 100, side * 20}, {41, 200, 0.2f});
  }
  std::vector<Ref<BoxCollider>> boxes;
  for (int i = 0; i < 250; ++i)
    boxes.push_back(Box({random(-19, 19), random(0, 3), random(-19, 19)},
                        {random(0.2f, 3), random(0.1f, 2), random(0.2f, 3)}, false,
                        i % 2 ? Vec3(0) : Vec3(random(0, 90), random(0, 90), random(0, 90))));
  std::vector<Ref<TestWalker>> walkers;
  for (int i = 0; i < 20; ++i) {
    walkers.push_back(Walker({random(-18, 18), 8, random(-18, 18)}));
    walkers.back()->speed = random(2, 63);
  }
  int inside = 0;
  for (int step = 0; step < 3000; ++step) {
    for (auto& walker : walkers) {
      if (random(0, 1) < 0.05f) {
        float angle = random(0, 6.28f);
        walker->move = {std::cos(angle), 0, std::sin(angle)};
      }
      walker->wantsJump = random(0, 1) < 0.02f;
    }
    game.Frame(0.02);
    for (auto& walker : walkers) {
      Vec3 place = PositionOf(walker);
      ASSERT_GT(place.y, -0.01f) << step;
      // The inner faces are at 19.9, which leaves 19.6 for the centre of a capsule; the bound adds
      // 0.1.
      ASSERT_LT(std::max(std::abs(place.x), std::abs(place.z)), 19.7f) << step;
      Ref<Collider> buffer[8];
      // The capsule asked for is 0.005 thinner than the walker's, so that mere touching does not
      // count as being inside. Colliders with a carrier are left out of the count.
      auto found = Physics::OverlapCapsule(place + Vec3(0, 0.3f, 0), place + Vec3(0, 1.4f, 0),
                                           0.295f, buffer);
      for (auto& one : found) inside += !one->Carrier();
    }
  }
  EXPECT_EQ(inside, 0);
}

// The first walker stops at 3 - 2 * 0.3 = 2.4, and the one that stands still is not pushed. Each
// of them gets one contact with the other, although only one moves.
TEST(Motor, CharactersBlockAndTouchEachOther) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<TestWalker> walker = Walker({0, 0, 0}), other = Walker({3, 0, 0});
  walker->move = {1, 0, 0};
  game.Seconds(2);
  EXPECT_NEAR(PositionOf(walker).x, 2.4f, 0.02f);
  EXPECT_NEAR(PositionOf(other).x, 3, 0.001f);
  for (auto& one : {walker, other})
    EXPECT_EQ(std::ranges::count_if(
                  one->bumped, [](const Contact& c) { return c.other->Get<Motor>() != nullptr; }),
              1);
  // The setting pairs layer 5 with itself, so both walkers have to be on it before one can pass
  // through the other.
  Layers::SetMeet(5, 5, false);
  for (auto& one : {walker, other}) one->Owner().SetLayer(5);
  game.Seconds(1);
  EXPECT_GT(PositionOf(walker).x, 4) << "layers that ignore each other";
}

// The wall's face is at 1.5 and the walker at 1.1. With a radius of 0.9 it reaches into the wall
// and has to move back to 1.5 - 0.9 = 0.6. The third argument is half the height, which keeps the
// lower end at the feet.
TEST(Motor, AGrownCapsuleIsPushedOutOfAWall) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Box({2, 2, 0}, {1, 4, 10});
  Ref<TestWalker> walker = Walker({1.1f, 0, 0});
  game.Frames(5, 0.02);
  MotorOf(walker).SetCapsule(0.9f, 5.1f, 2.55f);
  game.Frames(5, 0.02);
  EXPECT_NEAR(PositionOf(walker).x, 0.6f, 0.02f);
  EXPECT_TRUE(MotorOf(walker).Ground().stable);
  // This radius is smaller than the usual resting gap of 0.005, so distances that suit a normal
  // capsule could lose the ground here.
  MotorOf(walker).SetCapsule(0.003f, 0.017f, 0.0085f);
  game.Frames(5, 0.02);
  EXPECT_FLOAT_EQ(MotorOf(walker).CapsuleRadius(), 0.003f);
  EXPECT_TRUE(MotorOf(walker).Ground().stable);
}

// While the motor is on, it alone decides the position and an impulse does nothing. With the motor
// off the body hangs still until it is thrown.
TEST(Motor, TheRigidBodyBesideItOnlyReactsToAThrow) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  Ref<RigidBody> body = walker->Owner().Add<RigidBody>();
  game.Frames(10, 0.02);
  body->AddForce({5, 0, 0}, ForceMode::Impulse);
  game.Frames(10, 0.02);
  EXPECT_NEAR(PositionOf(walker).x, 0, 1e-4f) << "the motor is on";
  MotorOf(walker).SetEnabled(false);
  MotorOf(walker).SetPosition({0, 2, 0});
  game.Frames(10, 0.02);
  EXPECT_NEAR(PositionOf(walker).y, 2, 1e-4f) << "it does not fall";
  body->AddForce({5, 1, 0}, ForceMode::Impulse);
  game.Frames(10, 0.02);
  // In 0.2 seconds the impulse of (5, 1, 0) moves it by 1 and 0.2, so it flies straight on without
  // falling. The tolerance in x is about one step's way.
  EXPECT_NEAR(PositionOf(walker).x, 1, 0.11f);
  EXPECT_NEAR(PositionOf(walker).y, 2.2f, 0.03f);
  MotorOf(walker).SetEnabled(true);
  game.Frames(100, 0.02);
  // The motor takes over where the throw has ended: the speed of the body no longer counts, and
  // the walker falls to the ground below.
  EXPECT_NEAR(PositionOf(walker).x, 1, 0.11f);
  EXPECT_NEAR(PositionOf(walker).y, 0.005f, 0.001f);
}

// Without gravity the walker hovers at 0.1, above the field's top at 0, so its capsule does not
// touch. The foot's sphere of radius 0.2 does reach down into it, and the walker receives that
// contact with the sole as its own collider.
TEST(Contacts, TwoTriggersTouchAndABodyGetsTheContactsOfItsParts) {
  TestGame game;
  Ref<TestWalker> walker = Walker({0, 0.1f, 0});
  walker->gravity = Vec3(0);
  Ref<SceneObject> foot = SceneObject::Create("Foot", &walker->GetTransform());
  Ref<SphereCollider> sole = foot->Add<SphereCollider>([](SphereCollider& ball) {
    ball.SetRadius(0.2f);
    ball.SetTrigger(true);
  });
  Ref<BoxCollider> field = Box({0, -0.2f, 0}, {4, 0.4f, 4}, true);
  game.Frames(3, 0.02);
  ASSERT_EQ(walker->entered.size(), 1u);
  EXPECT_EQ(walker->entered[0].own, sole);
  EXPECT_EQ(walker->entered[0].other, field);
}

// A body that is added to or removed from the zone may change how physics holds the collider, but
// for the walker inside it remains the same contact.
TEST(Contacts, GoOnWhenAZoneGetsABodyOrLosesIt) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<BoxCollider> zone = Box({0, 1, 0}, {2, 2, 2}, true);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(5, 0.02);
  Ref<RigidBody> body =
      zone->Owner().Add<RigidBody>([](RigidBody& made) { made.SetKinematic(true); });
  game.Frames(5, 0.02);
  DestroyNow(Ref<Component>(body));
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 1u);
  EXPECT_EQ(walker->left.size(), 0u);
  MotorOf(walker).SetPosition({20, 0.01f, 0});
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->left.size(), 1u);
}

// The wall begins 0.2 above the lift, which passes beneath it while the rider is held back. Its
// face is at 4.5, so the rider stops at 4.2 and slides over the lift.
TEST(Mover, CannotTakeItsRiderThroughAWall) {
  TestGame game;
  MakeLift({2, 0, 0}, 0);
  Box({5, 1.2f, 0}, {1, 2, 10});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(150, 0.02);
  EXPECT_NEAR(PositionOf(walker).x, 4.2f, 0.02f);
}

namespace {

// A square of ground made of small triangles.
Ref<MeshCollider> Terrain(const std::function<float(float, float)>& height) {
  // 81 points at a distance of 0.5 make 80 cells a side, a square of 40 units around the origin.
  constexpr int kSide = 81;
  std::vector<Vec3> points;
  std::vector<uint32_t> corners;
  for (int z = 0; z < kSide; ++z)
    for (int x = 0; x < kSide; ++x) {
      float px = static_cast<float>(x - 40) * 0.5f, pz = static_cast<float>(z - 40) * 0.5f;
      points.push_back({px, height(px, pz), pz});
      // The last point of a row or column has no cell beyond it, so it adds a position but no
      // triangles.
      if (x + 1 == kSide || z + 1 == kSide) continue;
      uint32_t at = static_cast<uint32_t>(z * kSide + x);
      // Two triangles per cell that share a diagonal. The order of their corners makes the normals
      // point up.
      for (uint32_t corner : {at, at + kSide, at + 1, at + 1, at + kSide, at + kSide + 1})
        corners.push_back(corner);
    }
  auto mesh = Shared<Mesh>::Make();
  mesh->SetPositions(points);
  mesh->SetTriangles(corners);
  return SceneObject::Create("Terrain")->Add<MeshCollider>(
      [&](MeshCollider& made) { made.SetMesh(mesh); });
}

}  // namespace

// The way runs at a slant across many inner edges of a flat mesh. None of them may act as an
// obstacle: after 3 seconds at a speed of 8 the distance has to be 24, within 0.02.
TEST(Motor, RunsOverTrianglesAsOverOnePlane) {
  TestGame game;
  Terrain([](float, float) { return 0.0f; });
  Ref<TestWalker> walker = Walker({-15, 0.01f, 0.13f});
  walker->speed = 8;
  game.Frames(3, 0.02);
  walker->unstableSteps = 0;
  walker->move = Normalized(Vec3(1, 0, 0.3f));
  game.Frames(150, 0.02);
  EXPECT_EQ(walker->unstableSteps, 0);
  EXPECT_NEAR(glm::length(PositionOf(walker) - Vec3(-15, 0.005f, 0.13f)), 24, 0.02f);
  EXPECT_NEAR(PositionOf(walker).y, 0.005f, 0.001f);
}

// The steepest slope has a gradient of 0.8, about 39 degrees, so a walker could stand anywhere on
// these hills. Fast ones may lift off at the tops, which is why some unstable steps are allowed.
TEST(Motor, KeepsOnTopOfHillsOfTriangles) {
  TestGame game;
  auto height = [](float x, float z) { return std::sin(x * 0.8f) * std::cos(z * 0.7f); };
  Terrain(height);
  std::vector<Ref<TestWalker>> walkers;
  for (int i = 0; i < 10; ++i) {
    walkers.push_back(Walker({static_cast<float>(i - 5), 2, 0}));
    walkers.back()->speed = 3 + static_cast<float>(i) * 2;
  }
  for (int step = 0; step < 2000; ++step) {
    game.Frame(0.02);
    for (auto& walker : walkers) {
      Vec3 place = PositionOf(walker);
      // The direction turns by 1 radian a second, so the radius of a circle equals the speed. For
      // the fastest walker that is 21, more than the 20 from the centre to the border.
      float angle = static_cast<float>(step) * 0.02f + walker->speed;
      // In circles, and back when it comes near the border.
      walker->move = glm::length(place) > 14 ? -Normalized(Vec3(place.x, 0, place.z))
                                             : Vec3(std::cos(angle), 0, std::sin(angle));
      // The triangles are flat between their corners and lie a little below the curve at the tops;
      // the 0.1 allows for that.
      ASSERT_GT(place.y, height(place.x, place.z) - 0.1f) << step;
    }
  }
  for (auto& walker : walkers) EXPECT_LT(walker->unstableSteps, 200) << walker->speed;
}

// Throws a ragdoll whose limbs start inside the capsule of their own character. The capsule stays
// behind in the first case and is set onto the hips after each frame in the other two, the last
// time with the figure detached from it. If limbs and capsule collided, the figure would be held
// back or shot away.
TEST(Ragdoll, PassesThroughItsCharactersCapsuleEvenIfThatFollowsIt) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 100});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  walker->Owner().Add<RigidBody>();
  TestFigure figure({0, 0, 0}, &walker->GetTransform());
  game.Frames(10, 0.02);
  for (auto [follows, isDetached] :
       {std::pair(false, false), std::pair(true, false), std::pair(true, true)}) {
    MotorOf(walker).SetPosition({0, 0.005f, 0});
    MotorOf(walker).SetEnabled(false);
    if (isDetached) figure.root->GetTransform().SetParent(nullptr);
    for (auto& limb : figure.limbs) limb->SetCharacter(walker->Get<Motor>());
    std::vector<Vec3> places;
    // The local positions are kept before the figure is switched on, since the limbs move away and
    // the next case needs the original pose again.
    for (auto& limb : figure.limbs) places.push_back(limb->GetTransform().LocalPosition());
    figure.Switch(true);
    for (auto& limb : figure.limbs) limb->AddForceAt({0, 5, 30}, {0, 0, 0}, ForceMode::Impulse);
    Vec3 last = figure.limbs[0]->Position();
    for (int i = 0; i < 100; ++i) {
      game.Frame(0.02);
      Vec3 now = figure.limbs[0]->Position();
      // 0.3 in a step is a speed of 15. A limb that was pushed out of the capsule would jump
      // further.
      ASSERT_LT(glm::distance(now, last), 0.3f) << i;
      last = now;
      if (follows) MotorOf(walker).SetPosition(now);
    }
    EXPECT_GT(last.z, 2) << "the capsule did not hold it back";
    figure.Switch(false);
    for (size_t i = 0; i < places.size(); ++i)
      figure.limbs[i]->GetTransform().SetLocalPosition(places[i]);
    MotorOf(walker).SetEnabled(true);
    game.Frames(10, 0.02);
    // A detached figure no longer follows the walker, so the check of the hips below does not
    // apply.
    if (isDetached) break;
    Vec3 hips = figure.limbs[0]->GetTransform().Position();
    EXPECT_LT(glm::distance(hips, walker->GetTransform().Position() + Vec3(0, 1, 0)), 0.01f);
  }
  for (const Contact& bump : walker->bumped) EXPECT_FALSE(bump.other->Get<RigidBody>());
}

// The lying character's own capsule is moved 30 away, so the runner meets only the limbs. It
// passes over them at a speed of 25, and the figure may hardly shift.
TEST(Ragdoll, IsNotShotAwayByARunnerPassingOverIt) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 100});
  Ref<TestWalker> lying = Walker({0, 0, 0});
  TestFigure figure({0, 0, 0}, &lying->GetTransform());
  figure.root->GetTransform().SetParent(nullptr);
  for (auto& limb : figure.limbs) limb->SetCharacter(lying->Get<Motor>());
  MotorOf(lying).SetPosition({30, 0, 0});
  figure.Switch(true);
  // Gives the figure 3 seconds to come to rest; its place is noted only then.
  game.Frames(150, 0.02);
  const Vec3 place = figure.limbs[0]->Position();

  Ref<TestWalker> runner = Walker({place.x, 0, place.z - 10});
  runner->speed = 25;
  runner->move = {0, 0, 1};
  game.Frames(60, 0.02);
  // Proves that the runner got past the figure and was not stopped before it.
  EXPECT_GT(PositionOf(runner).z, place.z + 5);
  EXPECT_LT(glm::distance(figure.limbs[0]->Position(), place), 0.3f);
}

// A step of 0.02 spans almost three frames at 144 a second. Without blending the transform would
// stand still in some frames and jump by 0.16 in others; it has to move by 8 / 144 = 0.056 in
// each.
TEST(Motor, IsDrawnBetweenTwoSteps) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  walker->speed = 8;
  walker->move = {1, 0, 0};
  game.Frames(20, 1.0 / 144);
  for (int i = 0; i < 144; ++i) {
    float before = walker->GetTransform().Position().x;
    game.Frame(1.0 / 144);
    ASSERT_NEAR(walker->GetTransform().Position().x - before, 8.0f / 144, 1e-3f);
  }
  MotorOf(walker).SetPosition({20, 0.005f, 0});
  EXPECT_EQ(walker->GetTransform().Position().x, 20) << "a teleport is not drawn in between";
  game.Frame(1.0 / 144);
  // A step may have passed since the teleport, and the walker moves by up to 0.16 in it.
  EXPECT_NEAR(walker->GetTransform().Position().x, 20, 0.17f);
}

namespace {

// Behaves like its base class until the test sets call: 1 throws and 2 returns a velocity that is
// not a number.
class Broken : public TestWalker {
 public:
  int call = 0;
  void UpdateVelocity(Vec3& velocity, float delta) override {
    TestWalker::UpdateVelocity(velocity, delta);
    if (call == 1) {
      // Set before the throw, so that the test also shows whether a half-finished result is used.
      velocity = {100, 0, 0};
      throw std::runtime_error("broken on purpose");
    }
    if (call == 2) velocity.x = std::numeric_limits<float>::quiet_NaN();
  }
};

}  // namespace

// A controller that fails may only stop its own motor; the other walker has to keep its pace
// meanwhile.
TEST(Motor, FaultyControllersDoNotStopTheStep) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<SceneObject> object = SceneObject::Create("Broken");
  object->Add<Motor>();
  Ref<Broken> broken = object->Add<Broken>();
  Ref<TestWalker> other = Walker({3, 0, 0});
  other->move = {1, 0, 0};
  game.Frames(10, 0.02);
  game.ExpectError("broken on purpose");
  game.ExpectError("not finite");
  game.ExpectError("without a controller");
  for (int call : {1, 2}) {
    broken->call = call;
    game.Frames(10, 0.02);
    EXPECT_LT(glm::length(PositionOf(broken)), 0.01f);
  }
  // The controller throws in each of the ten steps, but the same error is logged once.
  EXPECT_EQ(game.CountLines("broken on purpose"), 1);
  EXPECT_GT(PositionOf(other).x, 5);
  MotorOf(broken).SetPosition({0, std::numeric_limits<float>::infinity(), 0});
  MotorOf(broken).SetBaseVelocity(Vec3(std::numeric_limits<float>::quiet_NaN()));
  // Neither the infinite position nor the speed that is not a number may be taken over, so the
  // walker is still where it was.
  EXPECT_LT(glm::length(PositionOf(broken)), 0.01f);

  Ref<SceneObject> idle = SceneObject::Create("Idle");
  idle->GetTransform().SetPosition({0, 5, 0});
  idle->Add<Motor>();
  game.Frames(10, 0.02);
  EXPECT_EQ(idle->GetTransform().Position().y, 5) << "without a controller it stands still";
}

// Keeps its own count per walker and zone from the messages, which has to switch between 0 and 1,
// and at the end compares it with what an overlap query finds. Teleports and moving zones are
// mixed in, since they change contacts without a walk.
TEST(Contacts, EnterAndExitAlternateAndMatchTheFinalPlaces) {
  TestGame game;
  uint32_t seed = 5;
  auto random = [&](float from, float to) {
    seed = seed * 1664525u + 1013904223u;
    return from + (to - from) * static_cast<float>(seed >> 8) / 16777216.0f;
  };
  Box({0, -0.5f, 0}, {60, 1, 60});
  std::vector<Ref<BoxCollider>> zones;
  for (int i = 0; i < 60; ++i)
    zones.push_back(Box({random(-15, 15), 1, random(-15, 15)},
                        {random(0.1f, 4), 2, random(0.1f, 4)}, true, {0, random(0, 90), 0}));
  std::vector<Ref<TestWalker>> walkers;
  for (int i = 0; i < 12; ++i) {
    walkers.push_back(Walker({random(-15, 15), 0, random(-15, 15)}));
    walkers.back()->speed = random(1, 60);
  }
  std::map<std::pair<uint32_t, uint32_t>, int> inside;
  for (int step = 0; step < 2000; ++step) {
    for (auto& walker : walkers) {
      Vec3 place = PositionOf(walker);
      if (random(0, 1) < 0.1f || glm::length(place) > 16) {
        float angle = random(0, 6.28f);
        walker->move = glm::length(place) > 16 ? -Normalized(Vec3(place.x, 0, place.z))
                                               : Vec3(std::cos(angle), 0, std::sin(angle));
      }
      if (random(0, 1) < 0.01f) MotorOf(walker).SetPosition({random(-9, 9), 0.01f, random(-9, 9)});
    }
    // Moves one zone every 50 steps, so 40 of the 60 in the course of the test.
    if (step % 50 == 0)  // a zone moves, perhaps onto a walker
      zones[static_cast<size_t>(step / 50)]->GetTransform().SetPosition({random(-9, 9), 1, 0});
    game.Frame(0.02);
    for (size_t i = 0; i < walkers.size(); ++i) {
      // Exits are counted before entries. A missing key starts at 0, so an exit without an earlier
      // entry gives -1 and fails, and so does a second entry without an exit between.
      for (const Contact& contact : walkers[i]->left)
        ASSERT_EQ((--inside[{i, contact.other.Id()}]), 0) << step;
      for (const Contact& contact : walkers[i]->entered)
        ASSERT_EQ((++inside[{i, contact.other.Id()}]), 1) << step;
      walkers[i]->entered.clear();
      walkers[i]->left.clear();
    }
  }
  // The walkers stop and get a few steps, so that the last messages belong to the places that are
  // queried below.
  for (auto& walker : walkers) walker->move = Vec3(0);
  game.Frames(5, 0.02);
  for (size_t i = 0; i < walkers.size(); ++i) {
    for (const Contact& contact : walkers[i]->left) --inside[{i, contact.other.Id()}];
    for (const Contact& contact : walkers[i]->entered) ++inside[{i, contact.other.Id()}];
    Vec3 place = PositionOf(walkers[i]);
    Ref<Collider> buffer[70];
    std::set<uint32_t> now;
    // Uses the walker's full radius and includes triggers. Other colliders it finds, such as the
    // floor, are filtered out afterwards.
    auto found = Physics::OverlapCapsule(place + Vec3(0, 0.3f, 0), place + Vec3(0, 1.4f, 0), 0.3f,
                                         buffer, LayerMask::Everything(), Triggers::Include);
    for (auto& one : found)
      if (one->IsTrigger()) now.insert(one.Id());
    for (auto& zone : zones) EXPECT_EQ((inside[{i, zone.Id()}]), now.contains(zone.Id()));
  }
}
