#include <gtest/gtest.h>

#include "engine/motor/test_walker.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_game.h"

using namespace test_world;

namespace {

constexpr double kSteps[] = {0.02, 1.0 / 30};

Vec3 PositionOf(const Ref<TestWalker>& walker) { return MotorOf(walker).TransientPosition(); }

}  // namespace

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
      float start = 49 - 4 - static_cast<float>(run) * 0.0037f;
      MotorOf(walker).SetPosition({start, 0.01f, 0});
      game.Frames(12, step);
      worst = std::max(worst, PositionOf(walker).x);
      fastest = std::max(fastest, glm::length(MotorOf(walker).BaseVelocity()));
    }
    EXPECT_LT(worst, 49.9f - 0.3f + 0.001f);
    EXPECT_GT(worst, 49.5f);
    EXPECT_LT(fastest, 0.1f);
  }
}

TEST(Motor, StandsOnEveryKeyWhileRunningAtFullSpeed) {
  for (double step : kSteps) {
    TestGame game;
    Clock::SetStepLength(static_cast<float>(step));
    uint32_t random = 7;
    for (int x = -3; x < 210; ++x)
      for (int z = -1; z <= 1; ++z) {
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
    walker->unstableSteps = 0;
    int frames = 3;
    while (PositionOf(walker).x < 200 && frames < 400) {
      game.Frame(step);
      ++frames;
    }
    EXPECT_EQ(walker->unstableSteps, 0) << step;
    EXPECT_NEAR(frames * step, 200 / 62.9, 0.15) << step;
  }
}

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

TEST(Motor, KeepsItsFootingUpToTheSlopeLimit) {
  TestGame game;
  for (float degrees : {59.0f, 61.0f}) {
    Vec3 place(degrees * 10, 0, 0);
    Box(place, {20, 1, 10}, false, {0, 0, degrees});
    Ref<TestWalker> walker = Walker(place + Vec3(0, 2.5f, 0));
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
      ASSERT_LT(Clock::StepTime(), 10);
    }
    EXPECT_NEAR(PositionOf(low).y, 0.295f, 0.01f) << speed;
    game.Frames(20, 0.02);
    EXPECT_LT(PositionOf(high).x, 2.71f) << speed;
    EXPECT_LT(PositionOf(high).y, 0.02f) << speed;
  }
}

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
    EXPECT_EQ(MotorOf(walker).Ground().stable, before < 5.0001f) << before;
    if (before > 5) break;
  }
}

namespace {

class Lift : public Component, public IMoverController {
 public:
  Vec3 velocity{0, 0, 0};
  float turn = 0;  // degrees a second
  Ref<TestWalker> rider;
  Vec3 riderPlace{0, 0, 0};  // in its own axes, at the step's start
  void OnCreate() override { Get<Mover>()->SetController(this); }
  void UpdateMovement(Vec3& position, Quat& rotation, float delta) override {
    if (rider) riderPlace = glm::inverse(rotation) * (PositionOf(rider) - position);
    position += velocity * delta;
    rotation = AngleAxis(turn * delta, kUp) * rotation;
  }
};

Ref<Lift> MakeLift(const Vec3& velocity, float turn) {
  Ref<BoxCollider> box = Box({0, -0.5f, 0}, {6, 1, 6});
  box->Owner().Add<Mover>();
  Ref<Lift> lift = box->Owner().Add<Lift>();
  lift->velocity = velocity;
  lift->turn = turn;
  return lift;
}

}  // namespace

TEST(Mover, TakesAlongWhoStandsOnIt) {
  TestGame game;
  Ref<Lift> lift = MakeLift({2, 0, 0}, 45);
  Ref<TestWalker> walker = Walker({1, 0, 1});
  lift->rider = walker;
  game.Frames(20, 0.02);
  Vec3 before = lift->riderPlace;
  for (int i = 0; i < 1000; ++i) {
    game.Frame(0.02);
    ASSERT_LT(glm::length(MotorOf(walker).BaseVelocity()), 1e-5f);
    ASSERT_LT(glm::length(lift->riderPlace - before), 0.01f);
  }
}

TEST(Mover, GivesItsSpeedToWhoJumps) {
  TestGame game;
  Ref<Lift> lift = MakeLift({2, 0, 0}, 0);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(20, 0.02);
  lift->rider = walker;
  game.Frame(0.02);
  Vec3 before = lift->riderPlace;
  walker->wantsJump = true;
  game.Frames(10, 0.02);
  EXPECT_GT(PositionOf(walker).y, 0.5f);
  game.Frames(60, 0.02);
  EXPECT_TRUE(MotorOf(walker).Ground().stable);
  EXPECT_LT(glm::length(lift->riderPlace - before), 0.1f);
}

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

TEST(Contacts, LeaningOnAGateIsOneTouch) {
  TestGame game;
  Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<BoxCollider> gate = Box({3, 1, 0}, {0.2f, 2, 4});
  Ref<TestWalker> walker = Walker({0, 0, 0});
  walker->move = {1, 0, 0};
  game.Seconds(60);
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

TEST(Contacts, ATeleportTouchesOnlyWhereItEnds) {
  TestGame game;
  Box({0, -0.5f, 0}, {100, 1, 20});
  Ref<BoxCollider> a = Box({0, 1, 0}, {2, 2, 2}, true), b = Box({10, 1, 0}, {2, 2, 2}, true);
  Box({5, 1, 0}, {2, 2, 2}, true);
  Ref<TestWalker> walker = Walker({0, 0, 0});
  game.Frames(20, 0.02);
  ASSERT_EQ(walker->entered.size(), 1u);
  MotorOf(walker).SetPosition({10, 0.01f, 0});
  Vec3 middle = PositionOf(walker) + Vec3(0, 0.85f, 0);
  EXPECT_EQ(b->ClosestPoint(middle), middle);
  EXPECT_TRUE(walker->left.empty());
  game.Frames(5, 0.02);
  ASSERT_EQ(walker->left.size(), 1u);
  ASSERT_EQ(walker->entered.size(), 2u);
  EXPECT_EQ(walker->left[0].other, a);
  EXPECT_EQ(walker->entered[1].other, b);
}

TEST(Contacts, HidingKeepsThemAndSwitchingTheTriggerOffEndsThem) {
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
  zone->SetEnabled(false);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->left.size(), 1u);
  zone->SetEnabled(true);
  game.Frames(5, 0.02);
  EXPECT_EQ(walker->entered.size(), 3u);
  EXPECT_EQ(walker->left.size(), 1u);
}

namespace {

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
    object->GetTransform().SetPosition({-static_cast<float>(run) * 0.00173f, 1, 0});
    shot->hits.clear();
    game.Frames(9, 0.02);
    ASSERT_EQ(shot->hits.size(), 2u);
    frontFirst += shot->hits[0].other == MotorOf(front).Capsule();
    worst = std::max(worst, std::abs(shot->hits[0].point.x - 4.7f));
    object->GetTransform().SetPosition({0, 30, 0});
    game.Frames(2, 0.02);
  }
  EXPECT_EQ(frontFirst, 1000);
  EXPECT_LT(worst, 0.02f);
  EXPECT_NEAR(PositionOf(front).x, 5, 1e-3f) << "shots do not shove";
}
