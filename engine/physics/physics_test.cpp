/*
 * Tests rays, sweeps, overlaps, bodies, contacts, joints and flat physics through whole games.
 * Each test makes a TestGame, builds its objects with the helpers below and then either queries at
 * once or runs frames, mostly of 0.02 s, before it compares positions and the events that a
 * Listener collected. Expected numbers are mostly worked out from sizes, masses and step lengths,
 * so a change to a scene has to be carried over to them. Errors that a test provokes are announced
 * with ExpectError beforehand.
 */
#include "engine/physics/physics.h"

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics_2d.h"
#include "engine/physics/test_figure.h"
#include "engine/render/mesh.h"
#include "engine/testing/count_allocations.h"
#include "engine/testing/test_game.h"

namespace {

Ref<SceneObject> Make(const Vec3& position, Transform* parent = nullptr) {
  Ref<SceneObject> object = SceneObject::Create("Thing", parent);
  // A world position, so it holds whatever the parent's transform is.
  object->GetTransform().SetPosition(position);
  return object;
}

Ref<BoxCollider> Box(const Vec3& position, const Vec3& size) {
  return Make(position)->Add<BoxCollider>([&](BoxCollider& box) { box.SetSize(size); });
}

Shared<Mesh> Tetrahedron() {
  auto mesh = Shared<Mesh>::Make();
  // The slanted face lies in the plane x + y + z = 2, with the outward normal (1, 1, 1) / sqrt(3);
  // the ray test builds on this.
  mesh->SetPositions({{0, 0, 0}, {2, 0, 0}, {0, 2, 0}, {0, 0, 2}});
  mesh->SetTriangles({0, 2, 1, 0, 3, 2, 0, 1, 3, 1, 2, 3});
  return mesh;
}

// A floor at a height and a wall on it at x = 9 that faces the middle.
Shared<Mesh> Yard(float height) {
  auto mesh = Shared<Mesh>::Make();
  mesh->SetPositions({{-9, height, -9},
                      {-9, height, 9},
                      {9, height, 9},
                      {9, height, -9},
                      {9, height + 5, 9},
                      {9, height + 5, -9}});
  // The first two triangles are the floor and face up, the last two are the wall and face towards
  // -x. Turning the order of the corners would turn the faces.
  mesh->SetTriangles({0, 1, 2, 0, 2, 3, 3, 2, 4, 3, 4, 5});
  return mesh;
}

// Records events in the order in which they arrive; the same index in both lists belongs to the
// same event.
class Listener : public Component, public IContactReceiver {
 public:
  std::vector<std::string> heard;
  std::vector<Contact> contacts;
  void Hear(const char* what, const Contact& contact) {
    heard.push_back(what);
    contacts.push_back(contact);
  }
  void OnCollisionEnter(const Contact& contact) override { Hear("collision enter", contact); }
  void OnCollisionExit(const Contact& contact) override { Hear("collision exit", contact); }
  void OnTriggerEnter(const Contact& contact) override { Hear("trigger enter", contact); }
  void OnTriggerExit(const Contact& contact) override { Hear("trigger exit", contact); }
};

}  // namespace

TEST(Physics, RaysHitEveryShapeWhereItStands) {
  TestGame game;
  struct Case {
    Ref<Collider> collider;
    float height;
    Vec3 normal;
  };
  auto sphere =
      Make({10, 0, 0})->Add<SphereCollider>([](SphereCollider& made) { made.SetRadius(1); });
  auto capsule = Make({20, 0, 0})->Add<CapsuleCollider>();
  auto hull = Make({30, 0, 0})->Add<MeshCollider>([](MeshCollider& made) {
    made.SetMesh(Tetrahedron());
    made.SetConvex(true);
  });
  auto mesh =
      Make({40, 0, 0})->Add<MeshCollider>([](MeshCollider& made) { made.SetMesh(Tetrahedron()); });
  float third = 1 / std::sqrt(3.0f);
  // The top of a box of height 3 around the origin is at 1.5, that of a sphere of radius 1 is at
  // 1.
  Case cases[] = {{Box({0, 0, 0}, {2, 3, 2}), 1.5f, kUp},
                  {sphere, 1, kUp},
                  {capsule, 1, kUp},
                  {hull, 1.0f, Vec3(third)},
                  {mesh, 1.0f, Vec3(third)}};
  for (const Case& one : cases) {
    Vec3 above = one.collider->GetTransform().Position() + Vec3(0, 10, 0);
    // Straight above the corner at the origin the ray would run along an edge. Moved by 0.5 in x
    // and z it meets the slanted face at 2 - 0.5 - 0.5 = 1.
    if (one.collider == hull || one.collider == mesh) above += Vec3(0.5f, 0, 0.5f);
    auto hit = Physics::Raycast(above, -kUp);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, one.collider);
    EXPECT_NEAR(hit->point.y, one.height, 1e-4f);
    EXPECT_LT(glm::distance(hit->normal, one.normal), 1e-3f);
    // A ball stops earlier on a slope; the box cast finds the same place from straight above.
    auto ball = Physics::SphereCast(above, 0.1f, -kUp);
    ASSERT_TRUE(ball);
    // A ball of radius r touches a slope r / normal.y before its centre line would: 0.1 on level
    // ground, about 0.173 on the slanted face.
    EXPECT_NEAR(ball->distance, hit->distance - 0.1f / one.normal.y, 2e-3f);
    auto cast = Physics::BoxCast(above, Vec3(0.01f), Quat(1, 0, 0, 0), -kUp);
    ASSERT_TRUE(cast);
    // On the slope a corner of the small box touches first, 0.03 before the ray's distance instead
    // of 0.01, so the tolerance has to cover a difference of 0.02.
    EXPECT_NEAR(cast->distance, hit->distance - 0.01f, 0.03f);
  }
  EXPECT_FALSE(Physics::Raycast({0, 0, 0}, kUp)) << "what it starts in is not reported";
  EXPECT_FALSE(Physics::Raycast({0, 10, 0}, -kUp, 0));
  // The top of the box at 1.5 is 8.5 below the origin of the ray, just out of reach.
  EXPECT_FALSE(Physics::Raycast({0, 10, 0}, -kUp, 8));
}

// No frame runs between the changes and the queries, so each query has to take in the latest state
// of the collider by itself.
TEST(Physics, QueriesSeeEveryChangeAtOnce) {
  TestGame game;
  Ref<BoxCollider> box = Box({0, 0, 0}, {1, 1, 1});
  auto top = [] {
    auto hit = Physics::Raycast({0, 10, 0}, -kUp);
    // Stands for no hit; the surfaces expected in this test are all above 0.
    return hit ? hit->point.y : -1;
  };
  EXPECT_FLOAT_EQ(top(), 0.5f);
  box->SetSize({1, 3, 1});
  EXPECT_FLOAT_EQ(top(), 1.5f);
  box->GetTransform().SetLocalScale({1, 2, 1});
  // Height 3 at scale 2 is 6, half of it above the centre.
  EXPECT_FLOAT_EQ(top(), 3);
  box->GetTransform().SetPosition({0, 1, 0});
  EXPECT_FLOAT_EQ(top(), 4);
  EXPECT_EQ(box->WorldBounds(), (Bounds{{0, 1, 0}, {0.5f, 3, 0.5f}}));
  box->SetTrigger(true);
  // Queries leave triggers out unless asked to include them.
  EXPECT_FLOAT_EQ(top(), -1);
  box->SetTrigger(false);
  box->Owner().SetLayer(5);
  EXPECT_TRUE(Physics::Raycast({0, 10, 0}, -kUp, 100, LayerMask::Of(5)));
  EXPECT_FALSE(Physics::Raycast({0, 10, 0}, -kUp, 100, LayerMask::Of(0)));
  box->SetEnabled(false);
  EXPECT_FLOAT_EQ(top(), -1);
  box->SetSize({2, 2, 2});
  // The bounds follow a change of size even while the collider is disabled: 2 * (1, 2, 1) / 2.
  EXPECT_EQ(box->WorldBounds().extents, Vec3(1, 2, 1));
}

TEST(Physics, BuffersGetTheNearestHitsAndTheOldestOverlaps) {
  TestGame game;
  std::vector<Ref<BoxCollider>> boxes;
  // Created out of order along x, so that sorting by distance and by age give different results.
  for (float x : {5.0f, 1.0f, 3.0f, 7.0f}) boxes.push_back(Box({x, 0, 0}, {1, 1, 1}));
  RayHit hits[2];
  auto found = Physics::RaycastAll({-2, 0, 0}, kRight, 100, hits);
  ASSERT_EQ(found.size(), 2u);
  // From x = -2 the boxes at 1 and 3 are nearest. They were created second and third, and the two
  // further ones find no room.
  EXPECT_EQ(found[0].collider, boxes[1]);
  EXPECT_EQ(found[1].collider, boxes[2]);
  Ref<Collider> overlaps[3];
  auto near = Physics::OverlapSphere({4, 0, 0}, 10, overlaps);
  ASSERT_EQ(near.size(), 3u);
  // All four boxes overlap the sphere, and the three that were created first are kept.
  for (size_t i = 0; i < 3; ++i) EXPECT_EQ(near[i], boxes[i]);
  // The boxes at 3 and 5 end 0.5 away from the centre, more than the radius of 0.4.
  EXPECT_EQ(Physics::OverlapSphere({4, 0, 0}, 0.4f, overlaps).size(), 0u);
  // The capsule reaches from 3.9 to 6.1 and so meets the box at 5, but not those that end at 3.5
  // or begin at 6.5.
  EXPECT_EQ(Physics::OverlapCapsule({4, 0, 0}, {6, 0, 0}, 0.1f, overlaps).size(), 1u);
}

TEST(Physics, AFreeBodyFallsLandsAndReportsItsImpulse) {
  TestGame game;
  Ref<BoxCollider> floor = Box({0, -0.5f, 0}, {20, 1, 20});
  Ref<BoxCollider> box = Box({0, 3, 0}, {1, 1, 1});
  Ref<RigidBody> body = box->Owner().Add<RigidBody>([](RigidBody& made) { made.SetMass(2); });
  Ref<Listener> listener = box->Owner().Add<Listener>();
  Ref<Listener> below = floor->Owner().Add<Listener>();
  game.Frames(20, 0.02);
  // Velocity is updated before position, so n steps of length d fall g * d * d * n * (n + 1) / 2.
  // For 20 steps of 0.02 s that is g * 0.4 * 0.42 / 2, about 0.82.
  EXPECT_NEAR(body->Position().y, 3 - 9.81f * 0.4f * 0.42f / 2, 0.03f);
  game.Frames(200, 0.02);
  EXPECT_NEAR(body->Position().y, 0.5f, 0.02f);
  EXPECT_LT(glm::length(body->Velocity()), 0.05f);
  ASSERT_EQ(listener->heard, std::vector<std::string>{"collision enter"});
  ASSERT_EQ(below->heard, std::vector<std::string>{"collision enter"});
  // It falls 2.5, from 3 to its resting height of 0.5, and arrives at about 7 m/s; stopping mass 2
  // takes an impulse of about 14.
  EXPECT_NEAR(listener->contacts[0].impulse, 2 * std::sqrt(2 * 9.81f * 2.5f), 1);
  EXPECT_NEAR(listener->contacts[0].normal.y, 1, 1e-3f);
  // Each side gets the normal from its own point of view, so the two are opposite.
  EXPECT_NEAR(below->contacts[0].normal.y, -1, 1e-3f);
  DestroyNow(Ref<SceneObject>(&floor->Owner()));
  game.Frames(50, 0.02);
  EXPECT_LT(body->Position().y, -1) << "nothing holds it any more";
  // Destroying the floor ends the touch without an exit event.
  EXPECT_EQ(listener->heard.size(), 1u);
}

TEST(Physics, AHiddenBodyMayEndAfterTheGroundItLayOn) {
  TestGame game;
  Ref<SceneObject> grounds[2], bodies[2];
  for (int i : {0, 1}) {
    const float x = static_cast<float>(i) * 10;
    grounds[i] = &Box({x, -0.5f, 0}, {4, 1, 4})->Owner();
    bodies[i] = &Box({x, 0.5f, 0}, {1, 1, 1})->Owner();
    bodies[i]->Add<RigidBody>();
  }
  game.Frames(20, 0.02);
  // Hidden while it still rests on the ground, which is then destroyed before it.
  bodies[0]->SetActive(false);
  DestroyNow(grounds[0]);
  DestroyNow(bodies[0]);
  DestroyNow(grounds[1]);  // searches all touches
  game.Frames(50, 0.02);
  // The second body loses its ground in the ordinary way and has to fall.
  EXPECT_LT(bodies[1]->GetTransform().Position().y, -1);
}

TEST(Physics, ABodyMayBePushedWhileItsObjectEnds) {
  struct LastPush : Component {
    Ref<RigidBody> body;
    // Uses the body in the middle of its object's destruction, when the body may already be on its
    // way out.
    void OnDestroy() override { body->SetVelocity({1, 0, 0}); }
  };
  TestGame game;
  Ref<SceneObject> object = Make({0, 0, 0});
  object->Add<LastPush>()->body = object->Add<RigidBody>();
  game.Frames(2, 0.02);
  Destroy(object);
  game.Frames(2, 0.02);
  // The reference turns empty once the object is gone.
  EXPECT_FALSE(object);
}

TEST(Physics, WithoutBodiesATouchEndsOnlyWhenOneHasABodyAgain) {
  TestGame game;
  Ref<SceneObject> left = &Box({0, 0, 0}, {1, 1, 1})->Owner();
  // Centres 1 apart with size 1: the boxes share the face at x = 0.5, which counts as a touch.
  Ref<SceneObject> right = &Box({1, 0, 0}, {1, 1, 1})->Owner();
  auto hold = [](RigidBody& body) { body.SetKinematic(true); };
  Ref<RigidBody> bodies[] = {left->Add<RigidBody>(hold), right->Add<RigidBody>(hold)};
  Ref<Listener> listener = left->Add<Listener>();
  game.Frames(2, 0.02);
  for (const Ref<RigidBody>& body : bodies) DestroyNow(Ref<Component>(body));
  right->GetTransform().SetPosition({5, 0, 0});
  game.Frames(2, 0.02);
  // They are far apart by now, but with no body on either side the touch is not looked at again,
  // so no exit has come.
  EXPECT_EQ(listener->heard, std::vector<std::string>{"collision enter"});
  // A body on one side is enough for the pending exit to be told.
  right->Add<RigidBody>(hold);
  game.Frames(2, 0.02);
  EXPECT_EQ(listener->heard, (std::vector<std::string>{"collision enter", "collision exit"}));
}

TEST(Physics, LayersThatIgnoreEachOtherDontTouch) {
  TestGame game;
  Layers::SetMeet(5, 6, false);
  Ref<SceneObject> moved = &Box({0, 0, 0}, {1, 1, 1})->Owner();
  moved->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  Ref<Listener> listener = moved->Add<Listener>();
  moved->SetLayer(5);
  Ref<SceneObject> other = &Box({1, 0, 0}, {1, 1, 1})->Owner();
  other->SetLayer(6);
  game.Frames(2, 0.02);
  EXPECT_TRUE(listener->heard.empty());
  // Layer 7 still meets layer 5, so the boxes that touched all along are reported now.
  other->SetLayer(7);
  game.Frames(2, 0.02);
  EXPECT_EQ(listener->heard, std::vector<std::string>{"collision enter"});
}

TEST(Physics, ShapesPassCloseOverAMeshAndHitItsWall) {
  TestGame game;
  Make({0, 0, 0})->Add<MeshCollider>([](MeshCollider& made) { made.SetMesh(Yard(0)); });
  // One height just above the floor and one well clear of it; neither may count as touching the
  // floor.
  for (float gap : {0.015f, 0.2f}) {
    Vec3 start(-6.5f, 0.1f + gap, 0.3f);  // no step of the flight below ends at the wall
    auto ball = Physics::SphereCast(start, 0.1f, kRight);
    auto box = Physics::BoxCast(start, Vec3(0.1f), Quat(1, 0, 0, 0), kRight);
    ASSERT_TRUE(ball && box);
    // The wall is at x = 9, the start at -6.5 and the half size is 0.1: 9 + 6.5 - 0.1 = 15.4.
    EXPECT_NEAR(ball->distance, 15.4f, 1e-3f);
    EXPECT_NEAR(box->distance, 15.4f, 1e-3f);

    Ref<SceneObject> shot = Make(start);
    if (gap < 0.1f)
      shot->Add<SphereCollider>([](SphereCollider& made) { made.SetRadius(0.1f); });
    else
      shot->Add<BoxCollider>([](BoxCollider& made) { made.SetSize(Vec3(0.2f)); });
    shot->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
    struct Flight : Component {
      // Steps of 1 take the shot from 8.5 to 9.5, across the wall and clear of it on both sides,
      // so the touch has to be found on the way between two steps.
      void OnFixedUpdate() override { GetTransform().Translate({1, 0, 0}, false); }
    };
    Ref<Listener> listener = shot->Add<Listener>();
    shot->Add<Flight>();
    game.Frames(25, 0.02);
    // One enter and one exit, although the shot flew over the floor all along.
    ASSERT_EQ(listener->heard, (std::vector<std::string>{"collision enter", "collision exit"}));
    EXPECT_NEAR(listener->contacts[0].point.x, 9, 1e-3f);
    DestroyNow(shot);
  }
}

TEST(Physics, QueriesNearALargeMeshAllocateNothing) {
  TestGame game;
  Make({0, 0, 0})->Add<MeshCollider>(
      [](MeshCollider& made) { made.SetMesh(Mesh::Builtin("sphere")); });
  std::array<Ref<Collider>, 4> found;
  long before = 0;
  for (int round = 0; round < 2; ++round) {  // the first one looks at the new collider
    // Taken again in each round, so the comparison at the end covers the second round alone. A
    // first look at a new collider may allocate.
    before = allocationCount;
    EXPECT_TRUE(Physics::Raycast({0, 3, 0}, -kUp));
    EXPECT_TRUE(Physics::SphereCast({0, 3, 0}, 0.1f, -kUp));
    EXPECT_TRUE(Physics::BoxCast({0, 3, 0}, Vec3(0.1f), Quat(1, 0, 0, 0), -kUp));
    EXPECT_EQ(Physics::OverlapSphere({0, 0.5f, 0}, 0.1f, found).size(), 1u);
  }
  EXPECT_EQ(allocationCount, before);
}

TEST(Physics, ABoxCastKnowsTheFaceThatItMeets) {
  TestGame game;
  Ref<BoxCollider> wall = Box({0, 0, 0}, {4, 4, 0.2f});
  // Steps of 7 degrees cover slanted positions as well as the straight one; faults in choosing a
  // face may show at a few angles only.
  for (int turn = 0; turn < 360; turn += 7) {
    const Quat rotation = EulerDegrees({0, static_cast<float>(turn), 0});
    wall->GetTransform().SetRotation(rotation);
    // The wall is thinnest along z, so this is the normal of the broad face from which the cast
    // comes.
    const Vec3 face = rotation * Vec3(0, 0, -1);
    for (float askew : {-25.0f, 0.0f, 10.0f}) {
      const Quat look = EulerDegrees({0, static_cast<float>(turn) + askew, 0});
      // Starts 0.5 from the wall's centre and flies along its own z axis, up to 25 degrees off the
      // normal. The hit must still carry the normal of the face, not one of the box's own.
      auto hit = Physics::BoxCast(face * 0.5f, Vec3(0.1f), look, look * kForward, 1);
      ASSERT_TRUE(hit);
      EXPECT_LT(Angle(hit->normal, face), 1) << turn << " " << askew;
      // Half the thickness of 0.2 lies between the centre and the face.
      EXPECT_NEAR(glm::dot(hit->point, face), 0.1f, 2e-3f);
    }
  }
}

TEST(Physics, ABodyFallsOnWhenItsGroundOrItsOwnColliderChanges) {
  TestGame game;
  Ref<MeshCollider> ground =
      Make({0, 0, 0})->Add<MeshCollider>([](MeshCollider& made) { made.SetMesh(Yard(0)); });
  Ref<RigidBody> body = Box({0, 0.6f, 0}, {1, 1, 1})->Owner().Add<RigidBody>();
  game.Frames(50, 0.02);
  EXPECT_NEAR(body->Position().y, 0.5f, 0.01f);
  // Swaps the shape under a body at rest, which has to notice that its support is gone. The new
  // floor at -2 puts its centre at -1.5.
  ground->SetMesh(Yard(-2));
  game.Frames(100, 0.02);
  EXPECT_NEAR(body->Position().y, -1.5f, 0.01f);
  // Raises the collider by 1 within its object, so its underside is 0.5 above the body's position,
  // which has to sink to -2.5.
  body->Get<BoxCollider>()->SetCenter({0, 1, 0});
  game.Frames(100, 0.02);
  EXPECT_NEAR(body->Position().y, -2.5f, 0.01f);
}

TEST(Physics, ATurntableCarriesLooseThingsInEveryStep) {
  struct Turning : Component {
    float angle = 0;
    // One degree in each step.
    void OnFixedUpdate() override { GetTransform().SetLocalRotation(AngleAxis(++angle, kUp)); }
  };
  TestGame game;
  const Ref<SceneObject> table = Make({0, 0, 0});
  const Ref<SceneObject> disc = Make({0, -0.3f, 0}, &table->GetTransform());
  // The uneven scale sits on the child, while the parent does the turning.
  disc->GetTransform().SetLocalScale({6, 0.6f, 6});
  disc->Add<MeshCollider>([](MeshCollider& made) {
    made.SetMesh(Mesh::Builtin("cylinder"));
    made.SetConvex(true);
  });
  const Ref<RigidBody> box = Box({2, 0.25f, 0}, Vec3(0.5f))->Owner().Add<RigidBody>();
  table->Add<Turning>();
  // Gives the box time to settle before its movement is measured.
  game.Frames(100, 0.02);
  for (int i = 0; i < 100; ++i) {
    const Vec3 before = box->Position();
    game.Frame(0.02);
    // At radius 2 one degree is an arc of 2 * pi / 180, about 0.035. The limit just below it fails
    // if the box is left behind in a single step.
    ASSERT_GT(glm::distance(before, box->Position()), 0.03f) << i;
  }
}

TEST(Physics, EachForceModeHasItsOwnEffect) {
  TestGame game;
  auto speedAfter = [&](const std::function<void(RigidBody&)>& push) {
    Ref<RigidBody> body = Make({0, 0, 0})->Add<RigidBody>([](RigidBody& made) {
      // The expected speeds below divide by this mass where the mode counts it.
      made.SetMass(4);
      made.SetGravity(false);
    });
    push(*body);
    game.Frame(0.02);
    return body->Velocity();
  };
  // A force lasts for one step: 100 * 0.02 / 4 = 0.5.
  EXPECT_NEAR(speedAfter([](RigidBody& b) { b.AddForce({100, 0, 0}); }).x, 0.5f, 1e-3f);
  // An impulse ignores the step length: 8 / 4 = 2.
  EXPECT_NEAR(speedAfter([](RigidBody& b) {
                b.AddForce({8, 0, 0}, ForceMode::Impulse);
              }).x,
              2, 1e-3f);
  // A change of velocity ignores the mass as well.
  EXPECT_NEAR(speedAfter([](RigidBody& b) {
                b.AddForce({3, 0, 0}, ForceMode::VelocityChange);
              }).x,
              3, 1e-3f);
  // At 5 of a radius of 10 half the force is left: 500 * 0.02 / 4 = 2.5.
  EXPECT_NEAR(speedAfter([](RigidBody& b) {
                b.AddExplosionForce(1000, {-5, 0, 0}, 10);
              }).x,
              2.5f, 1e-3f);
  // 11 away is outside the radius, so nothing happens.
  EXPECT_NEAR(speedAfter([](RigidBody& b) {
                b.AddExplosionForce(1000, {-11, 0, 0}, 10);
              }).x,
              0, 1e-3f);
  game.ExpectError("not finite");
  // The refused force leaves the velocity at zero instead of turning it into NaN.
  EXPECT_EQ(speedAfter([](RigidBody& b) { b.AddForce({NAN, 0, 0}); }).x, 0);
}

TEST(Ragdoll, HoldsTogetherComesToRestAndGetsUp) {
  TestGame game;
  Box({0, -0.5f, 0}, {200, 1, 200});
  TestFigure figure({0, 0, 0});
  ASSERT_EQ(figure.limbs.size(), 12u);
  game.Frames(5, 0.02);
  // The pose before the fall, to which the figure has to return at the end.
  std::vector<Vec3> places;
  std::vector<Quat> turns;
  for (auto& limb : figure.limbs) {
    places.push_back(limb->GetTransform().LocalPosition());
    turns.push_back(limb->GetTransform().LocalRotation());
  }
  figure.Switch(true);
  for (auto& limb : figure.limbs) limb->AddForceAt({0, 5, 30}, {0, 0, 0}, ForceMode::Impulse);
  float widest = 0;
  for (int i = 0; i < 200; ++i) {
    game.Frame(0.02);
    // Measured in every frame, because a joint may open during the fall and be closed again by its
    // end.
    for (auto& joint : figure.joints) widest = std::max(widest, joint->Opening());
  }
  EXPECT_LT(widest, 0.05f);
  // The push along z has to move the figure, or the checks for rest would pass without a fall.
  EXPECT_GT(figure.limbs[0]->Position().z, 1);
  for (auto& limb : figure.limbs) {
    EXPECT_LT(glm::length(limb->Velocity()), 2);
    EXPECT_GT(limb->Position().y, -0.05f);
    EXPECT_LT(limb->Position().y, 1);
  }
  figure.Switch(false);
  for (size_t i = 0; i < places.size(); ++i) {
    figure.limbs[i]->GetTransform().SetLocalPosition(places[i]);
    figure.limbs[i]->GetTransform().SetLocalRotation(turns[i]);
  }
  // Frames of 0.013 s don't line up with steps of 0.02 s. The limbs must keep the pose set by hand
  // in frames with and without a step.
  game.Frames(10, 0.013);
  for (size_t i = 0; i < places.size(); ++i)
    EXPECT_LT(glm::distance(figure.limbs[i]->GetTransform().LocalPosition(), places[i]), 1e-4f);
}

TEST(Ragdoll, FliesApartWhenItExplodes) {
  TestGame game;
  Box({0, -0.5f, 0}, {200, 1, 200});
  TestFigure figure({0, 0, 0});
  game.Frames(5, 0.02);
  // Without joints nothing holds the limbs together, so each one flies by itself.
  for (auto& joint : figure.joints) DestroyNow(Ref<Component>(joint));
  std::vector<Vec3> before;
  for (auto& limb : figure.limbs) {
    before.push_back(limb->Position());
    limb->Get<Collider>()->SetEnabled(true);
    limb->SetKinematic(false);
    limb->AddExplosionForce(1000, figure.root->GetTransform().Position(), 10);
    // Hangs all limbs directly under the root after they were pushed; the change of parent must
    // not stop them.
    limb->GetTransform().SetParent(&figure.root->GetTransform());
  }
  game.Frames(25, 0.02);
  for (size_t i = 0; i < before.size(); ++i)
    EXPECT_GT(glm::distance(figure.limbs[i]->Position(), before[i]), 1) << i;
}

TEST(Physics2D, OverlapsRaiseEnterAndExitOnce) {
  TestGame game;
  Ref<SceneObject> still = Make({0, 0, 0}), moving = Make({-3, 0, 0});
  still->Add<BoxCollider2D>();
  // A trigger on one side is enough to make the touch a trigger contact for both.
  moving->Add<CircleCollider2D>([](CircleCollider2D& circle) { circle.SetTrigger(true); });
  struct Ears : Component, IContactReceiver2D {
    int entered = 0, left = 0;
    void OnTriggerEnter2D(const Contact2D&) override { ++entered; }
    void OnTriggerExit2D(const Contact2D&) override { ++left; }
  };
  // The listener sits on the object without a body; the body of the other one suffices.
  Ref<Ears> ears = still->Add<Ears>();
  Ref<RigidBody2D> body = moving->Add<RigidBody2D>();
  game.Frame();
  // An impulse of 3 on the default mass of 1 gives 3 units a second, from x = -3 to 0 in the first
  // second and to 3 in the next.
  body->AddForce({3, 0}, ForceMode::Impulse);
  game.Seconds(1);
  EXPECT_EQ(ears->entered, 1);
  EXPECT_EQ(ears->left, 0);
  // This point is inside the corner of the box but about 0.64 from its centre, outside the circle
  // of radius 0.5 that is there now, so the box is what is found.
  EXPECT_TRUE(Physics2D::RayIntersection({0.45f, 0.45f, -5}, kForward));
  game.Seconds(1);
  EXPECT_EQ(ears->entered, 1);
  EXPECT_EQ(ears->left, 1);
  // Just beyond the box's edge at 0.5, while the circle has moved on to about x = 3.
  EXPECT_FALSE(Physics2D::RayIntersection({0.55f, 0, -5}, kForward));
}

TEST(Physics, AColliderWithoutAnEndLeavesTheOthersAlone) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Endless", "components":
      [{"type": "BoxCollider", "size": ["Infinity", 1, 1]}]}]})"}}});
  game.ExpectError("beyond 1e12 m");
  // Three ways to be out of bounds: an infinite size from a scene file, a huge finite size and a
  // huge distance from the origin.
  std::vector<Ref<BoxCollider>> odd = {game.Get<BoxCollider>("Endless"),
                                       Box({0, 0, 0}, Vec3(1e13f)), Box({0, 1e13f, 0}, Vec3(1))};
  auto row = [] {  // of boxes that rays find
    int found = 0;
    // One ray for each box of the row, so the count shows how many can still be found.
    for (float x = 0; x < 400; x += 2) found += Physics::Raycast({x, 10, 0}, -kUp).has_value();
    return found;
  };
  std::vector<Ref<BoxCollider>> boxes;
  for (float x = 0; x < 400; x += 2) boxes.push_back(Box({x, 0, 0}, Vec3(1)));
  EXPECT_EQ(row(), 200);
  boxes[0]->GetTransform().SetLocalScale(Vec3(1e30f));
  // The box that was scaled beyond bounds is missed, and its neighbours are still found.
  EXPECT_EQ(row(), 199);
  boxes[0]->GetTransform().SetLocalScale(Vec3(1));
  for (const Ref<BoxCollider>& box : odd) DestroyNow(Ref<SceneObject>(&box->Owner()));
  // Back at its normal scale the first box counts again, and removing the odd ones disturbs
  // nothing.
  EXPECT_EQ(row(), 200);
}

TEST(Physics, FaultyCollidersAndJointsAreIgnored) {
  TestGame game;
  for (const char* error : {"box without a size", "sphere without a radius",
                            "without a readable mesh", "needs two bodies"})
    game.ExpectError(error);
  // A height of zero makes it a box that cannot be hit until its size is mended below.
  Ref<BoxCollider> flat = Box({0, 0, 0}, {1, 0, 1});
  Make({0, 0, 0})->Add<SphereCollider>([](SphereCollider& made) {
    made.SetCenter({1, 2, 3});
    made.SetRadius(0);
  });
  Ref<SceneObject> object = Make({0, 0, 0});
  object->Add<MeshCollider>();
  // Neither side of this joint has a body.
  object->Add<Joint>();
  game.Frames(3, 0.02);
  EXPECT_FALSE(Physics::Raycast({0, 10, 0}, -kUp));
  flat->SetSize({1, 1, 1});
  game.ExpectError("not finite");
  flat->SetCenter({0, NAN, 0});
  // The size is valid now, and the refused centre has left the old one in place.
  EXPECT_TRUE(Physics::Raycast({0, 10, 0}, -kUp));
}
