/*
 * Runs small games to check the collider lookups and the timed layout group. The collision tests
 * move a ball through a trigger and compare the letters that the touched owners add to a shared
 * string, so both the set of owners and their order show. Owners are disabled and destroyed in the
 * middle of a call to check that the list being walked stays valid. The script lookup is tested
 * across a scene change, and the layout test counts frames.
 */
#include <gtest/gtest.h>

#include "base/core/optimize/canvas_layout.h"
#include "base/core/optimize/collision_lookup.h"
#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Declared ahead because ITouched takes a Ball, while Ball derives from a sensor of ITouched.
class Ball;
class ITouched {
 public:
  virtual ~ITouched() = default;
  virtual void OnTriggerEnterFunc(Ref<Ball> ball) = 0;
};

// Shared by the tests with balls, so each clears it before recording.
std::string touched;

class Ball : public OptCollisionSensor<ITouched> {
 protected:
  // Called once for each owner of the touched collider; it hands the ball on to that owner.
  void OnTriggerEnterFunc(Ref<ITouched> owner) override { owner->OnTriggerEnterFunc(this); }
};

class Plate : public OptCollisionRegister<ITouched> {
 public:
  char letter = '?';
  // Runs inside the dispatch, after the letter is recorded, so a test can change the registrations
  // during a call.
  std::function<void()> also;
  void OnTriggerEnterFunc(Ref<Ball>) override {
    touched += letter;
    if (also) also();
  }
};

TEST(OptCollisionLookupTest, OwnersAreCalledInTheOrderOfRegistering) {
  TestGame game;
  Ref<SceneObject> trigger = SceneObject::Create("Trigger");
  Ref<SceneObject> hidden = SceneObject::Create("Hidden", &trigger->GetTransform());
  Ref<Collider> box = hidden->Add<BoxCollider>([](BoxCollider& made) { made.SetTrigger(true); });
  Ref<SceneObject> far = SceneObject::Create("Far", &trigger->GetTransform());
  // Out of the path of the ball, which moves along y = 0. This collider only serves to show that a
  // plate owns several.
  far->GetTransform().SetPosition({0, 9, 0});
  Ref<Collider> second = far->Add<BoxCollider>();
  // Inactive while the plates are created, so they own the box only if their search includes
  // inactive objects.
  hidden->SetActive(false);
  auto add = [&](char letter) {
    return trigger->Add<Plate>([letter](Plate& plate) { plate.letter = letter; });
  };
  Ref<Plate> p = add('P'), q = add('Q');
  hidden->SetActive(true);

  Ref<SceneObject> ball = SceneObject::Create("Ball");
  ball->GetTransform().SetPosition({5, 0, 0});
  ball->Add<SphereCollider>();
  // Kinematic, so that only the test moves the ball.
  ball->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  ball->Add<Ball>();
  // One pass goes from x = 5 into the trigger at 0 and back out, with frames after each move for
  // the contact to be noticed. The result holds the letters of that pass alone.
  auto rollThrough = [&] {
    touched.clear();
    for (float x : {5.0f, 0.0f, 5.0f}) {
      ball->GetTransform().SetPosition({x, 0, 0});
      game.Frames(2, 0.02);
    }
    return touched;
  };
  // P disables itself during its own call. Q is still reached because the walk holds the old list,
  // giving "PQ"; the next pass finds only Q. Enabling P again appends it behind Q, hence "QP".
  p->also = [&] { p->SetEnabled(false); };
  EXPECT_EQ(rollThrough(), "PQ");
  EXPECT_EQ(rollThrough(), "Q");
  p->also = nullptr;
  p->SetEnabled(true);
  EXPECT_EQ(rollThrough(), "QP");
  // The list being walked is still Q, P, but P is dead when its turn comes and is skipped.
  q->also = [&] { DestroyNow(Ref<Component>(p)); };
  EXPECT_EQ(rollThrough(), "Q");

  // The two empty entries have to vanish: the snapshot clears the list before filling it, so the
  // size is 1 and not 3.
  std::vector<Ref<ITouched>> owners{nullptr, nullptr};
  OptCollisionLookup::GetSnapshot(box, owners);
  EXPECT_EQ(owners.size(), 1u);
  EXPECT_TRUE(OptCollisionLookup::TryGetFirst<ITouched>(second)) << "it owns all its colliders";
  OptCollisionLookup::Clear();
  EXPECT_FALSE(OptCollisionLookup::TryGetFirst<ITouched>(box));
  // Registration happens in OnEnable, so after a Clear an owner is found again only once it has
  // been disabled and enabled.
  q->SetEnabled(false);
  q->SetEnabled(true);
  EXPECT_TRUE(OptCollisionLookup::TryGetFirst<ITouched>(box));
  DestroyNow(trigger);
  EXPECT_FALSE(OptCollisionLookup::TryGetFirst<ITouched>(box));
}

class FlatBall : public OptCollisionSensor2D<ITouched> {
 protected:
  // Passes null because a FlatBall is not a Ball; FlatPlate ignores the argument.
  void OnTriggerEnterFunc(Ref<ITouched> owner) override { owner->OnTriggerEnterFunc(nullptr); }
};

class FlatPlate : public OptCollisionRegister2D<ITouched> {
 public:
  void OnTriggerEnterFunc(Ref<Ball>) override { touched += 'F'; }
};

TEST(OptCollisionLookupTest, FlatCollidersHaveOwnersOfTheirOwn) {
  TestGame game;
  Ref<SceneObject> trigger = SceneObject::Create("Trigger"), ball = SceneObject::Create("Ball");
  trigger->Add<BoxCollider2D>([](BoxCollider2D& made) { made.SetTrigger(true); });
  // Added after the collider, since OnCreate is where a plate collects its colliders.
  Ref<FlatPlate> plate = trigger->Add<FlatPlate>();
  ball->Add<CircleCollider2D>();
  Ref<RigidBody2D> body = ball->Add<RigidBody2D>();
  ball->Add<FlatBall>();
  touched.clear();
  // Each round ends with a dot. The enabled rounds give "F." and the disabled one only ".", which
  // makes "F..F.".
  for (bool isOn : {true, false, true}) {
    plate->SetEnabled(isOn);
    for (float x : {5.0f, 0.0f, 5.0f}) {
      body->SetPosition({x, 0});
      game.Frames(2, 0.02);
    }
    touched += '.';
  }
  EXPECT_EQ(touched, "F..F.");
}

class Known : public Component {
 public:
  void OnEnable() override { OptScriptLookup::Register(this, Get<Collider>()); }
  void OnDisable() override { OptScriptLookup::Unregister(this, Get<Collider>()); }
};
// Registered by name so that the scene text below can create it.
REGISTER_TYPE(Known, "Test.Known", Component);

constexpr char kWithKnown[] = R"({"objects": [{"name": "Key", "components": [
    {"type": "BoxCollider"}, {"type": "Test.Known"}]}]})";

TEST(OptScriptLookupTest, KnowsTheCollidersOfThisScene) {
  TestGame game({.files = {{"a.scene.json", kWithKnown}, {"b.scene.json", kWithKnown}}});
  Ref<Collider> survivor = SceneObject::Create("Survivor")->Add<BoxCollider>();
  survivor->Owner().SurviveSceneChanges();
  Ref<Known> known = game.Get<Known>("Key");
  OptScriptLookup::Register(known, survivor);
  // The repeated registration is dropped, so the list keeps one entry.
  OptScriptLookup::Register(known, survivor);
  EXPECT_EQ(OptScriptLookup::TryGetAll<Known>(survivor).size(), 1u);
  EXPECT_EQ(OptScriptLookup::TryFindFirst<Known>(survivor), known);
  // The filter looks at the class of the registered behaviour, not of the collider used as the
  // key.
  EXPECT_FALSE(OptScriptLookup::TryFindFirst<Collider>(survivor));
  EXPECT_FALSE(OptScriptLookup::TryFindFirst<Known>(nullptr));
  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  // The survivor's collider is still alive, but its entry went with the unloaded scene.
  EXPECT_FALSE(OptScriptLookup::TryFindFirst<Known>(survivor));
  // Holds only if the map is cleared before the new scene's Known registers.
  EXPECT_TRUE(OptScriptLookup::TryFindFirst<Known>(game.Get<Collider>("Key")));
}

TEST(OptCanvasLayoutTest, RunsForItsFramesAndStaysOff) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "List", "active": false,
      "rect": {}, "components": [{"type": "LayoutGroup"},
        {"type": "Parlex.OptCanvasLayout", "_waitForFrameCount": 3}]}]})"}}});
  Ref<SceneObject> list = Scenes::Active()->Roots()[0];
  Ref<LayoutGroup> group = list->Get<LayoutGroup>();
  // The list starts inactive, so this is the first enable. The group stays on through frames 1 and
  // 2 and is off after frame 3.
  list->SetActive(true);
  game.Frames(2);
  EXPECT_TRUE(group->IsEnabled());
  game.Frame();
  EXPECT_FALSE(group->IsEnabled());
  list->SetActive(false);
  list->SetActive(true);
  EXPECT_TRUE(group->IsEnabled());
  // Off, on and off again without a frame between: the last disable wins at once, and no cancelled
  // run brings the group back later.
  list->SetActive(false);
  list->SetActive(true);
  list->SetActive(false);
  EXPECT_FALSE(group->IsEnabled());
  game.Frames(5);
  EXPECT_FALSE(group->IsEnabled());
}

}  // namespace
}  // namespace Parlex
