/*
 * Tests animators on a small figure and on the game's own model. The fixture builds the figure and
 * its controllers in code, with clips that turn parts about x, so the expected angles can be
 * worked out by hand. Time passes either through whole frames of the test game or through direct
 * calls of Evaluate. The last two tests load controllers from files, one with misspelled names to
 * check the messages and one to see that model, clips and controller fit together.
 */
#include "engine/animation/animator.h"

#include <filesystem>

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/render/renderer.h"
#include "engine/testing/test_game.h"

namespace {

// A clip that turns parts about x, straight from one angle to the other.
Shared<AnimationClip> MakeTurn(const char* name, float seconds, float from, float to,
                               std::vector<std::string> parts = {"Arm"}) {
  std::vector<AnimationClip::Part> moved;
  for (const std::string& part : parts) {
    auto& added = moved.emplace_back();
    added.name = part;
    // Two keys give an even turn, so half the time means half the angle. With equal angles the
    // clip is a still pose that keeps its length.
    added.rotation.times = {0, seconds};
    added.rotation.values = {AngleAxis(from, kRight), AngleAxis(to, kRight)};
  }
  auto clip = Shared<AnimationClip>::Make();
  clip->SetName(name);
  clip->SetParts(std::move(moved));
  return clip;
}

class AnimatorTest : public testing::Test {
 protected:
  // The hand hangs below the arm and the leg beside it, which shows whether a layer limited to the
  // arm takes in what is below and nothing else.
  AnimatorTest() {
    figure = SceneObject::Create("Figure");
    arm = SceneObject::Create("Arm", &figure->GetTransform());
    hand = SceneObject::Create("Hand", &arm->GetTransform());
    leg = SceneObject::Create("Leg", &figure->GetTransform());
  }

  Ref<Animator> Animate(Shared<AnimationController> controller) {
    // This controller is not loaded from a file, so the step after loading is called by hand.
    // Callers must have filled in clips, parameters and layers before.
    controller->OnLoaded();
    return figure->Add<Animator>([&](Animator& made) { made.SetController(controller); });
  }
  // Measures the turn about x from the local rotation, so a turned arm does not count towards the
  // hand's angle.
  static float AngleOf(const Ref<SceneObject>& part) {
    return SignedAngle(kForward, part->GetTransform().LocalRotation() * kForward, kRight);
  }

  TestGame game;
  Ref<SceneObject> figure, arm, hand, leg;
};

TEST_F(AnimatorTest, SpeedTimeScaleAndPosingAtOnce) {
  auto controller = Shared<AnimationController>::Make();
  controller->AddClip(MakeTurn("Turn", 2, 0, 90));
  controller->AddClip(MakeTurn("Point", 1, 45, 45));
  controller->layers = {{.name = "Base",
                         .states = {{.name = "Turn", .clip = "Turn", .loop = false},
                                    {.name = "Point", .clip = "Point"}}}};
  Ref<Animator> animator = Animate(controller);
  animator->SetSpeed(0.5f);
  game.Frames(60);
  // 60 frames are one second, half of that at speed 0.5, which is a quarter of the 2 second clip:
  // 22.5 of 90 degrees.
  EXPECT_NEAR(AngleOf(arm), 22.5, 0.01);
  // Frames now bring no time, so the pose has to stand still.
  Clock::SetTimeScale(0);
  game.Frames(60);
  EXPECT_NEAR(AngleOf(arm), 22.5, 0.01);

  animator->Play("Point");
  // Poses without waiting for a frame, and the time scale of 0 does not matter.
  animator->Evaluate(0);
  EXPECT_NEAR(AngleOf(arm), 45, 0.01);
  EXPECT_EQ(animator->CurrentState(), "Point");
  animator->Rebind();
  animator->Evaluate(0);
  // Back in the start state at phase 0, so neither 45 from the other state nor the earlier 22.5
  // may show.
  EXPECT_NEAR(AngleOf(arm), 0, 0.01);

  // 100 seconds at half speed are 25 rounds of this clip, which does not loop.
  animator->Evaluate(100);  // stays at its end
  EXPECT_NEAR(AngleOf(arm), 90, 0.01);
  animator->SetEnabled(false);
  Clock::SetTimeScale(1);
  // A disabled animator has to leave a rotation set by others alone, even with time running again.
  arm->GetTransform().SetLocalRotation(AngleAxis(10, kRight));
  game.Frames(3);
  EXPECT_NEAR(AngleOf(arm), 10, 0.01);
  EXPECT_EQ(animator->ClipLength("Turn"), 2);
  EXPECT_EQ(animator->ClipLength("Tur"), 0);
}

TEST_F(AnimatorTest, ALoopGoesOnForDays) {
  auto controller = Shared<AnimationController>::Make();
  controller->AddClip(MakeTurn("Turn", 1, 0, 90));
  controller->layers = {{.name = "Base", .states = {{.name = "Turn", .clip = "Turn"}}}};
  Ref<Animator> animator = Animate(controller);
  // Each call adds 86400 rounds. Left to grow, the phase would be 604800 after a week, where a
  // float moves in steps of 1/16 and a frame's 1/60 would be lost.
  for (int day = 0; day < 7; ++day) animator->Evaluate(24 * 60 * 60);
  game.Frames(30);
  // Half a second after whole rounds is half of 90 degrees.
  EXPECT_NEAR(AngleOf(arm), 45, 0.1);
}

TEST_F(AnimatorTest, TransitionsBlendAndUseTriggersUp) {
  auto controller = Shared<AnimationController>::Make();
  controller->AddClip(MakeTurn("Rest", 1, 0, 0));
  controller->AddClip(MakeTurn("Up", 1, 80, 80));
  controller->parameters = {{"IsUp", AnimationParameterKind::Bool},
                            {"Hit", AnimationParameterKind::Trigger}};
  controller->layers = {
      {.name = "Base",
       .states = {{.name = "Rest", .clip = "Rest"},
                  {.name = "Up", .clip = "Up"},
                  {.name = "Hit", .clip = "Up"}},
       .transitions = {{.from = "Rest", .to = "Up", .when = {"IsUp"}, .blend = 0.2f},
                       {.from = "Up", .to = "Rest", .when = {"!IsUp"}, .blend = 0},
                       {.to = "Hit", .when = {"Hit"}, .blend = 0},
                       {.from = "Hit", .to = "Rest", .blend = 0, .exitTime = 1}}}};
  Ref<Animator> animator = Animate(controller);
  int isUp = AnimationId("IsUp"), hit = AnimationId("Hit");
  animator->SetBool(isUp, true);
  game.Frame();
  EXPECT_EQ(animator->CurrentState(), "Up");
  // The transition is taken at the end of the first frame's move, so the target is already
  // reported while the blend still shows its start.
  EXPECT_NEAR(AngleOf(arm), 0, 0.01);
  game.Frames(6);
  // Six frames are 0.1 of the 0.2 seconds, half the way to 80.
  EXPECT_NEAR(AngleOf(arm), 40, 0.1);
  game.Frames(6);
  EXPECT_NEAR(AngleOf(arm), 80, 0.01);
  animator->SetBool(isUp, false);
  game.Frame();
  // A blend of 0 changes over within the frame.
  EXPECT_EQ(animator->CurrentState(), "Rest");

  animator->SetTrigger(hit);
  game.Frame();
  EXPECT_EQ(animator->CurrentState(), "Hit");
  // The state is entered at phase 0 and its clip lasts 60 frames, so after 59 it is just short of
  // its exit time. The two frames that follow leave room for rounding.
  game.Frames(59);
  EXPECT_EQ(animator->CurrentState(), "Hit");
  game.Frames(2);
  EXPECT_EQ(animator->CurrentState(), "Rest");
  game.Frames(5);
  EXPECT_EQ(animator->CurrentState(), "Rest");  // the trigger was used up
}

TEST_F(AnimatorTest, BlendsByParametersAndKeepsLayersToTheirParts) {
  auto controller = Shared<AnimationController>::Make();
  controller->AddClip(MakeTurn("Stand", 1, 0, 0, {"Arm", "Hand", "Leg"}));
  controller->AddClip(MakeTurn("Walk", 1, 20, 20, {"Arm", "Hand", "Leg"}));
  controller->AddClip(MakeTurn("Run", 1, 60, 60, {"Arm", "Hand", "Leg"}));
  controller->parameters = {{"Speed"}};
  controller->layers = {
      {.name = "Base",
       .states = {{.name = "Move",
                   .motions = {{"Stand", {0, 0}}, {"Walk", {1, 0}}, {"Run", {3, 0}}},
                   .blendX = "Speed"}}},
      {.name = "Upper",
       .weight = 0,
       .parts = {"Arm"},
       .states = {{.name = "Nothing"}, {.name = "Stand", .clip = "Stand"}}}};
  Ref<Animator> animator = Animate(controller);
  int speed = AnimationId("Speed");
  // Checks both sides and the gaps between: 0.5 lies midway between 0 and 20 degrees, 2 midway
  // between 20 and 60. Beyond the outer motions, at -1 and 9, the nearest one plays alone. The
  // last value stays set, so the base layer shows 60 from here on.
  for (auto [value, angle] :
       {std::pair{-1.f, 0.f}, {0.5f, 10.f}, {1.f, 20.f}, {2.f, 40.f}, {9.f, 60.f}}) {
    animator->SetFloat(speed, value);
    animator->Evaluate(0);
    EXPECT_NEAR(AngleOf(leg), angle, 0.05) << value;
  }
  EXPECT_EQ(animator->LayerCount(), 2);
  // The upper layer now has full weight but is still in its first state, which has no motions.
  animator->SetLayerWeight(1, 1);
  animator->Evaluate(0);
  EXPECT_NEAR(AngleOf(arm), 60, 0.05);  // a state without a clip changes nothing
  animator->Play("Stand", 1);
  animator->Evaluate(0);
  EXPECT_NEAR(AngleOf(arm), 0, 0.05);
  // The hand follows because it is below the arm, although the layer does not name it.
  EXPECT_NEAR(AngleOf(hand), 0, 0.05);
  // The clip turns the leg as well, but the layer's parts leave it out.
  EXPECT_NEAR(AngleOf(leg), 60, 0.05);
  animator->SetLayerWeight(1, 0.5f);
  animator->Evaluate(0);
  // Half of the base layer's 60 and half of the upper layer's 0.
  EXPECT_NEAR(AngleOf(arm), 30, 0.05);
}

TEST_F(AnimatorTest, UnknownStatesAndParametersAreNoError) {
  // Without a controller there is no run, so the calls below have nothing to act on.
  Ref<Animator> bare = figure->Add<Animator>();
  auto controller = Shared<AnimationController>::Make();
  controller->parameters = {{"Speed"}};
  // The figure has no part named Tail; the arm must move all the same.
  controller->AddClip(MakeTurn("Turn", 1, 0, 90, {"Tail", "Arm"}));
  controller->layers = {{.name = "Base", .states = {{.name = "Turn", .clip = "Turn"}}}};
  Ref<Animator> animator = Animate(controller);
  for (Ref<Animator> each : {bare, animator}) {
    // Speed exists, but as a Float, so setting it as a Bool must leave it at 0.
    each->SetBool(AnimationId("Speed"), true);
    each->SetTrigger(AnimationId("Jump"));
    each->Play("Jump");
    each->Play("Turn", 7);
    each->SetLayerWeight(3, 1);
    EXPECT_EQ(each->CurrentState(5), "");
    EXPECT_EQ(each->GetFloat(AnimationId("Speed")), 0);
    EXPECT_FALSE(each->HasParameter(AnimationId("Speed"), AnimationParameterKind::Bool));
  }
  game.Frames(3);
  EXPECT_GT(AngleOf(arm), 0);
}

// Gives a test the game's own models.
void CopyModels(const TestGame& game) {
  std::filesystem::copy(TestGame::ProjectFolder() + "/content/models",
                        game.ContentFolder() + "/models", std::filesystem::copy_options::recursive);
}

TEST(AnimationFiles, ControllerAndClipsOfAModel) {
  TestGame game({.files = {{"player.controller.json", R"({
    "models": ["models/figure.glb"],
    "parameters": [{"name": "Speed"}, {"name": "IsJumping", "kind": "Bool"}],
    "layers": [{"name": "Base",
      "states": [{"name": "Run", "clip": "Run"}, {"name": "Jump", "clip": "Jmp"}],
      "transitions": [{"to": "Jump", "when": ["IsJumpin"]}]}]})"}}});
  CopyModels(game);
  // Expected before loading, because the messages come while the controller is loaded, with no
  // animator involved.
  game.ExpectError("no clip 'Jmp'; the nearest is 'Jump'");
  game.ExpectError("no parameter 'IsJumpin'; the nearest is 'IsJumping'");
  auto controller = Resources::Load<AnimationController>("player.controller.json");
  ASSERT_TRUE(controller);
  // Each misspelled name is to be reported once.
  EXPECT_EQ(game.CountLines("the nearest is"), 2);
  for (const char* name : {"Idle", "Run", "Jump", "Fall", "HeroLanding", "Death", "Climb", "Fly",
                           "Attack", "Shoot", "Push", "Sit", "Wave", "Dance"}) {
    Shared<AnimationClip> clip = controller->FindClip(name);
    ASSERT_TRUE(clip) << name;
    EXPECT_FALSE(clip->Parts().empty()) << name;
  }
}

// The game's own figure: part names of model, clips and controller fit together.
TEST(AnimationFiles, TheFigureRunsJumpsAndLands) {
  TestGame game;
  CopyModels(game);
  Ref<SceneObject> figure = SceneObject::Create("Figure");
  figure->Add<BodyRenderer>(
      [](BodyRenderer& body) { body.SetMesh(Resources::Load<Mesh>("models/figure.glb")); });
  Ref<Animator> animator = figure->Add<Animator>([](Animator& made) {
    made.SetController(Resources::Load<AnimationController>("models/figure.controller.json"));
  });
  Ref<Transform> leg = figure->Get<BodyRenderer>()->FindPart("LegL");
  ASSERT_TRUE(leg);
  EXPECT_LT(leg->Position().x, 0);  // x is to the right of what looks along z

  // Gives the range of the leg's angle over one second of frames, which tells standing from
  // running without fixing exact poses.
  auto swing = [&] {
    float least = 180, most = -180;
    for (int i = 0; i < 60; ++i) {
      game.Frame();
      float angle = SignedAngle(kForward, leg->LocalRotation() * kForward, kRight);
      least = std::min(least, angle), most = std::max(most, angle);
    }
    return most - least;
  };
  // With the parameters at their defaults the leg hardly moves.
  EXPECT_LT(swing(), 15);
  animator->SetFloat(AnimationId("VelocityZ"), 1);
  EXPECT_GT(swing(), 40);
  animator->SetBool(AnimationId("IsJumping"), true);
  // One frame is enough, because the target of a transition is reported as soon as it begins.
  game.Frame();
  EXPECT_EQ(animator->CurrentState(), "Jump");
}

}  // namespace
