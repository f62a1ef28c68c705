/*
 * Tests bloom by device, the focus glide with its timing, and the end of a blur when its scene
 * goes. VolumeOn supplies a scene with the volume, an empty scene and one that blurs by a trigger.
 * The helpers Profile and Blur read the current volume's live state, so they need a running
 * TestGame.
 */
#include "game/presentation/render/pp_global_volume.h"

#include <gtest/gtest.h>

#include "game/testing/small_scene.h"

namespace Game {
namespace {

TestGame::Setup VolumeOn(const char* graphicsName) {
  DeviceFacts facts;
  facts.graphicsName = graphicsName;
  TestGame::Setup setup = SmallScene({.device = facts});
  setup.files["profile.json"] = R"({"type": "PostProfile", "bloom": {}, "depthOfField": {}})";
  // The near distance is 4 instead of the default 0, so the authored value can be told from the
  // default and from the 0 of the immediate blur.
  setup.files["a.scene.json"] = R"({"objects": [{"name": "Volume", "components": [
      {"type": "PostVolume", "sharedProfile": "profile.json"},
      {"type": "Game.PPGlobalVolume", "_focusDistanceNear": 4}]}]})";
  setup.files["b.scene.json"] = R"({"objects": []})";
  setup.files["blurred.scene.json"] = R"({"objects": [
      {"name": "Blur", "components": [{"type": "Game.PPDepthOfField_TriggerEnable"}]}]})";
  return setup;
}

const PostProfile& Profile() { return *PostVolume::Current()->Profile(); }
const DepthOfField& Blur() { return *Profile().depthOfField; }

TEST(PPGlobalVolumeTest, OnlyHighEndDevicesHaveBloom) {
  for (bool isHigh : {true, false}) {
    TestGame game(VolumeOn(isHigh ? "Adreno 740" : "Adreno 619"));
    EXPECT_EQ(Profile().bloom->active, isHigh);
    EXPECT_FALSE(Blur().active);
  }
}

TEST(PPGlobalVolumeTest, TheFocusGlidesToTheBoxAndBack) {
  TestGame game(VolumeOn("Adreno 740"));
  Ref<PPGlobalVolume> volume = PPGlobalVolume::Instance();
  // Ending before any beginning must leave everything off.
  volume->EndGachaFocus();
  EXPECT_FALSE(Blur().active);

  volume->BeginGachaFocus();
  EXPECT_TRUE(Blur().active);
  EXPECT_EQ(Blur().focusDistance.value, 25);
  // Half of the 0.35 seconds. OutSine is then at sin(45°) = 0.7071 of the 21 metres from 25 to 4,
  // about 10.15; the tolerance allows for whole frames.
  game.Seconds(0.175);
  EXPECT_NEAR(Blur().focusDistance.value, 25 - 21 * 0.7071f, 1.5f);
  game.Seconds(0.2);
  EXPECT_EQ(Blur().focusDistance.value, 4);
  EXPECT_TRUE(Blur().active);

  volume->EndGachaFocus();
  // Still short of 0.35 seconds, so the effect must be on; the next 0.1 takes it past the end.
  game.Seconds(0.3);
  EXPECT_TRUE(Blur().active);
  game.Seconds(0.1);
  EXPECT_FALSE(Blur().active);
  EXPECT_EQ(Blur().focusDistance.value, 25);

  // With duration 0 the focus reaches its end within a frame or two. The next call shows that a
  // new glide starts again from the authored 25.
  volume->BeginGachaFocus(10, 8, 0);
  game.Frames(2);
  EXPECT_EQ(Blur().focusDistance.value, 8);
  volume->BeginGachaFocus();
  EXPECT_EQ(Blur().focusDistance.value, 25);
}

TEST(PPGlobalVolumeTest, ABlurEndsWithItsScene) {
  TestGame game(VolumeOn("Adreno 740"));
  PPGlobalVolume::Instance()->BeginGachaFocus();
  auto goTo = [&](const char* scene) {
    Scenes::Load(scene);
    return game.UntilReal([&] { return !Scenes::IsLoading(); });
  };
  // The volume outlives the scene change, so only the unloading can end this blur; nobody calls
  // EndGachaFocus.
  ASSERT_TRUE(goTo("b.scene.json"));
  game.Seconds(0.5);
  EXPECT_FALSE(Blur().active);
  ASSERT_TRUE(goTo("blurred.scene.json"));
  EXPECT_TRUE(Blur().active);
  EXPECT_EQ(Blur().focusDistance.value, 0);
  ASSERT_TRUE(goTo("b.scene.json"));
  EXPECT_FALSE(Blur().active);
}

}  // namespace
}  // namespace Game
