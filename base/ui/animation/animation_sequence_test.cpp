/*
 * Loads small scenes given as JSON, lets game time run and compares places and durations with
 * values worked out by hand. Most cases use AnimationSequence with its default rules, under which
 * enabling builds a paused sequence and leaves the target at its end. The last one wraps the same
 * plan in a component with every rule turned off and expects different results.
 */
#include "base/ui/animation/animation_sequence.h"

#include <gtest/gtest.h>

#include "engine/core/type_registry.h"
#include "engine/testing/test_game.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {
namespace {

// Steps are relative and last 1 second unless told otherwise, so this goes 0, 1, 2 in 2 seconds.
constexpr char kTwoMoves[] = R"({"objects": [{"name": "Box", "components": [
  {"type": "AnimationSequence", "_steps": [
    {"type": "AnimationSequenceStepTransformMove", "_value": [0, 1, 0]},
    {"type": "AnimationSequenceStepTransformMove", "_value": [0, 1, 0]}]}]}]})";

TEST(AnimationSequenceTest, EachBuildStartsFromTheTargetsCurrentPlace) {
  TestGame game({.files = {{"a.scene.json", kTwoMoves}}});
  game.Frame();
  Ref<AnimationSequence> box = game.Get<AnimationSequence>("Box");
  auto height = [&] { return box->GetTransform().LocalPosition().y; };
  EXPECT_FLOAT_EQ(height(), 2);
  game.Seconds(1);
  EXPECT_FLOAT_EQ(height(), 2) << "it comes paused";

  box->Restart();
  EXPECT_FLOAT_EQ(height(), 0);
  game.Frame(0.001);
  game.Seconds(0.5);
  EXPECT_NEAR(height(), 0.5f, 0.02f);
  // 2.1 seconds in all, past the end at 2, so the sequence completes and is killed.
  game.Seconds(1.6);
  EXPECT_FLOAT_EQ(height(), 2);

  box->Restart();  // gone since it has completed
  game.Seconds(0.5);
  EXPECT_FLOAT_EQ(height(), 2);
  // Builds from the present 2, so the end is 4; the restart shows the start, 2, again.
  box->sequence().Restart();
  EXPECT_FLOAT_EQ(height(), 2);
  game.Seconds(2.2);
  EXPECT_FLOAT_EQ(height(), 4);
}

TEST(AnimationSequenceTest, AManualSequenceMovesOnlyWhenAdvanced) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Lift", "components": [
    {"type": "AnimationSequence", "_updateType": "Manual", "_actionOnEnable": "Restart",
     "_isAutoKill": false, "_loopCount": -1, "_loopType": "Yoyo", "_steps": [
      {"type": "AnimationSequenceStepTransformMove", "_value": [0, 2, 0], "_duration": 2}]}]}]})"}}});
  game.Frame();
  Ref<AnimationSequence> lift = game.Get<AnimationSequence>("Lift");
  // Passing time doesn't move the Manual stage; the target stays at the start that the Restart
  // action showed.
  game.Seconds(5);
  EXPECT_FLOAT_EQ(lift->GetTransform().LocalPosition().y, 0);
  // 50 times 0.02 is 1 second, half of the 2 seconds and so 1 of the 2 units.
  for (int i = 0; i < 50; ++i) lift->sequence().Advance(0.02f);
  EXPECT_NEAR(lift->GetTransform().LocalPosition().y, 1, 1e-4f);
}

struct SpeedCase {
  // Fields of the step, put into its JSON object after the shared speed of 2.
  const char* step;
  float duration;
};
void PrintTo(const SpeedCase& given, std::ostream* out) { *out << given.duration; }
class SpeedBasedTest : public testing::TestWithParam<SpeedCase> {};
TEST_P(SpeedBasedTest, TheDurationFollowsFromDistanceAndSpeed) {
  std::string scene =
      std::string(R"({"objects": [{"name": "Box", "position": [0, 5, 0], "components": [
    {"type": "CanvasGroup", "alpha": 0.2},
    {"type": "AnimationSequence", "_steps": [{"_isSpeedBased": true, "_duration": 2, )") +
      GetParam().step + "}]}]}]}";
  TestGame game({.files = {{"a.scene.json", scene}}});
  game.Frame();
  EXPECT_NEAR(game.Get<AnimationSequence>("Box")->sequence().Duration(), GetParam().duration,
              1e-4f);
}
// With a speed of 2: alpha from 0.2 to 1 is 0.8, so 0.4 seconds; moving by 2 takes 1; moving from
// 5 to the place 2 is 3, so 1.5; turning by 90 takes 45.
INSTANTIATE_TEST_SUITE_P(
    Steps, SpeedBasedTest,
    testing::Values(
        SpeedCase{R"("type": "AnimationSequenceStepCanvasGroup", "_relative": false)", 0.4f},
        SpeedCase{R"("type": "AnimationSequenceStepTransformMove", "_value": [0, 2, 0])", 1},
        SpeedCase{R"("type": "AnimationSequenceStepTransformMove", "_value": [0, 2, 0],
                     "_relative": false)",
                  1.5f},
        SpeedCase{R"("type": "AnimationSequenceStepTransformRotate", "_value": [0, 90, 0])", 45}));

TEST(AnimationSequenceTest, EnableActionsCombine) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Box", "components": [
    {"type": "AnimationSequence", "_actionOnEnable": "Complete|Restart", "_actionOnDisable": "Pause|Kill",
     "_steps": [{"type": "AnimationSequenceStepTransformMove", "_value": [0, 1, 0]}]}]}]})"}}});
  game.Frame(0.001);
  Ref<AnimationSequence> box = game.Get<AnimationSequence>("Box");
  // Complete has left the sequence alive for Restart, so it is halfway from 0 to 1 here.
  game.Seconds(0.5);
  EXPECT_NEAR(box->GetTransform().LocalPosition().y, 0.5f, 0.02f);
  // Pause and Kill both run, so the target stays at 0.5 while inactive.
  box->Owner().SetActive(false);
  game.Seconds(1);
  EXPECT_NEAR(box->GetTransform().LocalPosition().y, 0.5f, 0.02f);
  box->Owner().SetActive(true);  // a new one, from there on
  game.Seconds(1.2);
  // The new sequence adds 1 to the 0.5 it found, and 1.2 seconds is past its end.
  EXPECT_NEAR(box->GetTransform().LocalPosition().y, 1.5f, 0.02f);
}

// As in a library that leaves the targets alone until the sequence plays.
class OtherSequence : public Component {
 public:
  AnimationSequencePlan plan{*this,
                             {.pausesWhenBuilt = false,
                              .buildsOnEnable = false,
                              .leavesTargetsAtEnd = false,
                              .transformsAlwaysStart = false,
                              .measuresTheWay = false}};
  void Describe(Fields& fields) override { plan.Describe(fields); }
  void OnEnable() override { plan.OnEnable(); }
};
REGISTER_TYPE(OtherSequence, "Test.OtherSequence");

TEST(AnimationSequenceTest, AnotherLibraryHasItsOwnRules) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Box", "position": [0, 5, 0],
    "components": [{"type": "Test.OtherSequence", "_steps": [
      {"type": "AnimationSequenceStepTransformMove", "_value": [0, 2, 0], "_isSpeedBased": true,
       "_duration": 2}]}]}]})"}}});
  game.Frame();
  Ref<OtherSequence> box = game.Get<OtherSequence>("Box");
  // Without an enable action and with buildsOnEnable off, nothing is built until Get.
  EXPECT_FALSE(box->plan.Current().IsAlive());
  // Measured from 5 to the bare value 2, so 3 at a speed of 2, though the step itself goes from 5
  // to 7.
  EXPECT_NEAR(box->plan.Get().Duration(), 1.5f, 1e-4f);
  EXPECT_FLOAT_EQ(box->GetTransform().LocalPosition().y, 5);
  // Not paused when built, so it has been playing since Get and ends at 5 + 2.
  game.Seconds(1.6);
  EXPECT_FLOAT_EQ(box->GetTransform().LocalPosition().y, 7);
}

}  // namespace
}  // namespace Parlex
