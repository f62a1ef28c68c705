/*
 * Checks how a device's tier is found and what then follows from it: NPC counts, render settings,
 * physics step and scene components. The helper On builds a small game whose graphics name leads
 * to the wanted tier, and each test runs its games on that. Later checks in a test often depend on
 * the state left by earlier ones, so their order matters.
 */
#include "game/presentation/device/device.h"

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/shader.h"
#include "game/shell/device/device_policy.h"
#include "game/shell/device/device_switches.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/testing/small_scene.h"

namespace Game {
namespace {

// A known name outweighs memory, and memory decides when the name says nothing. Many rows
// therefore pair a name with memory that points to another tier, so that the result shows which of
// the two was used.
TEST(DeviceTest, NameAndMemoryGiveTheTier) {
  struct Case {
    const char* name;
    int memory;
    DeviceTier tier;
  };
  using enum DeviceTier;
  // Neighbouring models mark the borders: Adreno 611 is low and 612 medium, 690 is medium and 691
  // high. An Adreno without a number, or with one too big for a 32-bit int, falls back on memory,
  // whose borders are 3000 and 8000 MB.
  for (const Case& c : {Case{"Adreno (TM) 640", 0, Medium},
                        {"Adreno 610", 9000, Low},
                        {"Adreno 611", 9000, Low},
                        {"Adreno 612", 0, Medium},
                        {"Adreno 650", 0, High},
                        {"Adreno 690", 0, Medium},
                        {"Adreno 691", 0, High},
                        {"Adreno", 8000, High},
                        {"Adreno 99999999999", 2999, Low},
                        {"Mali-G68 MC4", 0, Medium},
                        {"Mali-G72 MP3", 9000, Low},
                        {"Mali-G77", 0, Medium},
                        {"Mali-G310", 9000, Low},
                        {"Mali-G615", 0, Medium},
                        {"Mali-G710", 0, High},
                        {"Mali-T880", 9000, Low},
                        {"Mali-400 MP", 9000, Low},
                        {"Mali-G Xclipse", 3000, Medium},
                        {"Samsung Xclipse 920", 0, High},
                        {"Immortalis-G715", 0, High},
                        {"PowerVR Rogue GE8320", 0, Medium},
                        {"PowerVR Rogue G6200", 9000, Low},
                        {"IMG BXM-8-256", 0, Medium},
                        {"IMG something", 9000, Low},
                        {"NVIDIA Tegra X1", 0, Medium},
                        {"Intel® HD Graphics", 9000, Low},
                        {"Vivante GC7000", 9000, Low},
                        {"unknown", 2999, Low},
                        {"unknown", 3000, Medium},
                        {"unknown", 7999, Medium},
                        {"unknown", 8000, High},
                        {"", 3000, Medium}})
    EXPECT_EQ(Device::TierOf(c.name, c.memory), c.tier) << c.name << ", " << c.memory << " MB";
}

// The memory of 4096 MB alone would mean medium, so the low and high tiers can come only from the
// name. The medium name has stray spaces on purpose, for the test of the cleaned name below.
TestGame::Setup On(DeviceTier tier) {
  DeviceFacts facts;
  facts.graphicsName = tier == DeviceTier::Low      ? "Mali-G52 MC2"
                       : tier == DeviceTier::Medium ? "  Adreno (TM)   619 "
                                                    : "Adreno (TM) 740";
  facts.systemMemory = 4096;
  return SmallScene({.device = facts});
}

TEST(DeviceTest, LogsOnceWhatItHasFound) {
  TestGame game(On(DeviceTier::Medium));
  EXPECT_EQ(Device::Tier(), DeviceTier::Medium);
  // The cleaned name is in lower case, without the "(TM)" and the outer spaces, though two inner
  // spaces stay.
  EXPECT_EQ(Device::GPUName(), "adreno  619");
  EXPECT_EQ(Device::RAM_MB(), 4096);
  // The log keeps the raw name, spaces included. A count of 1 after three queries shows that
  // asking again does not log again.
  EXPECT_EQ(game.CountLines("[Device]\nGPU:   Adreno (TM)   619 \nRAM: 4096 MB\nCompute: False\n"
                            "Instancing: True\nDetected Tier: Medium\n"
                            "Effective Tier: Medium  | IsLowEnd=False"),
            1);
  // Starts from another level, so that the expected level 2 can only come from the call that
  // follows.
  Quality::SetLevel(0);
  Device::ApplyQualityLevel();
  EXPECT_EQ(Quality::Level(), 2);
  EXPECT_EQ(game.CountLines("[Device] Applied Quality: " + Quality::LevelName(2)), 1);
}

// Scales counts on a low-end device, then shows that a medium one leaves them alone. The inner
// block ends the first game before the second is made.
TEST(DevicePolicyTest, OnlyLowEndDevicesHaveFewerNPCs) {
  {
    TestGame game(On(DeviceTier::Low));
    struct Case {
      Minigame_Type type;
      int count, scaled;
    };
    // A share of 0.5 turns 5 into 2.5, rounded up to 3. PaintKeyboard has no case of its own in
    // DevicePolicy::Get, so its row covers the default share. The negative counts cover both the
    // rounding path and the shortcut for a full share.
    for (const Case& c : {Case{Minigame_Type::Zoomtile, 5, 0},
                          {Minigame_Type::SnakeTower, 5, 3},
                          {Minigame_Type::SnakeTower, 1, 1},
                          {Minigame_Type::SnakeTower, -4, 0},
                          {Minigame_Type::EasyObby, 5, 5},
                          {Minigame_Type::EasyObby, -1, 0},
                          {Minigame_Type::PaintKeyboard, 5, 3}}) {
      // The scaling reads the current minigame, so the type must be set before each check.
      Minigame_Static::Type().SetValue(c.type);
      EXPECT_EQ(DevicePolicy::ScaleAICount(c.count), c.scaled) << EnumText(c.type) << c.count;
      EXPECT_EQ(DevicePolicy::ScaleTreadmillCount(c.count), c.scaled);
    }
  }
  TestGame game(On(DeviceTier::Medium));
  EXPECT_EQ(DevicePolicy::ScaleAICount(5), 5);
  // On a low-end device this would be 0; here not even a negative count is changed.
  EXPECT_EQ(DevicePolicy::ScaleAICount(-1), -1);
}

// Follows one game per tier through the start, a repeated render policy, and the painting game's
// policy with its restoring.
TEST(DevicePolicyTest, EachTierHasItsQualityAndItsPhysicsStep) {
  struct Case {
    DeviceTier tier;
    float renderScale, shadowDistance, step;
    bool isRich;
    int samples;
  };
  // The flag isRich stands for both HDR and the depth texture, which only the high tier has. The
  // render policy sets the samples only on the low tier, so the 4 of the others is what the
  // settings already had.
  for (const Case& c : {Case{DeviceTier::Low, 0.8f, 0, 1.0f / 30, false, 1},
                        {DeviceTier::Medium, 1, 50, 0.02f, false, 4},
                        {DeviceTier::High, 1, 50, 0.02f, true, 4}}) {
    TestGame game(On(c.tier));  // the start applied both policies
    SCOPED_TRACE(EnumText(c.tier));
    Shared<PipelineSettings> settings = Quality::Current();
    EXPECT_EQ(settings->renderScale, c.renderScale);
    EXPECT_EQ(settings->shadowDistance, c.shadowDistance);
    EXPECT_EQ(settings->hdr, c.isRich);
    EXPECT_EQ(settings->depthTexture, c.isRich);
    EXPECT_EQ(settings->multisampling, c.samples);
    EXPECT_EQ(Clock::StepLength(), c.step);
    EXPECT_EQ(Clock::LongestFrame(), 0.1f);

    // No policy sets 0.5, so the value survives only if the second call does nothing.
    settings->renderScale = 0.5f;
    DevicePolicy::ApplyRenderPolicy();
    EXPECT_EQ(settings->renderScale, 0.5f);  // applied only once in a run

    // Restoring before anything was applied must do nothing; otherwise the saved default of 0
    // would replace the 50 of the medium and high tiers.
    DevicePolicy::RestorePaintKeyboardRenderPolicy();
    EXPECT_EQ(settings->shadowDistance, c.shadowDistance);
    DevicePolicy::ApplyPaintKeyboardRenderPolicy();
    // The second call is deliberate. If it saved again, it would save the lowered values, and
    // restoring on a medium device would give a shadow distance of 0 instead of 50.
    DevicePolicy::ApplyPaintKeyboardRenderPolicy();
    // High-end devices are left out of this policy and keep 50. The low tier is at 0 before and
    // after, so it is the medium tier that shows the change and its undoing.
    EXPECT_EQ(settings->shadowDistance, c.isRich ? 50 : 0);
    EXPECT_EQ(settings->hdr, c.isRich);
    DevicePolicy::RestorePaintKeyboardRenderPolicy();
    EXPECT_EQ(settings->shadowDistance, c.shadowDistance);
    EXPECT_EQ(settings->hdr, c.isRich);
  }
}

// Loads the same scene on a low and a medium device and expects savings only on the first, then
// works the bump toggle by hand.
TEST(DeviceSwitchesTest, ScenesSaveOnLowEndDevices) {
  for (DeviceTier tier : {DeviceTier::Low, DeviceTier::Medium}) {
    TestGame::Setup setup = On(tier);
    // The "." stands for the object itself, so Box turns off its own renderer, and the null entry
    // checks that gaps in the list are skipped.
    setup.files["a.scene.json"] = R"({"objects": [
        {"name": "Camera", "components": [{"type": "Camera"}, {"type": "Game.LowEndCameraPolicy"}]},
        {"name": "Extra", "components": [{"type": "Game.DestroyIfLowEnd"}]},
        {"name": "Box", "components": [{"type": "MeshRenderer"},
            {"type": "Game.DisableRenderersIfLowEnd", "_renderers": [".", null]}]},
        {"name": "Bumps", "components": [{"type": "Game.AutoTiling_BumpToggle"}]}]})";
    TestGame game(setup);
    // The checks wait for one frame, after which Extra must be gone on the low-end device.
    game.Frame();
    bool isRich = tier != DeviceTier::Low;
    EXPECT_EQ(game.Get<::Camera>("Camera")->PostProcessing(), isRich);
    EXPECT_EQ(static_cast<bool>(game.Find("Extra")), isRich);
    EXPECT_EQ(game.Get<Renderer>("Box")->IsEnabled(), isRich);

    Ref<AutoTiling_BumpToggle> bumps = game.Get<AutoTiling_BumpToggle>("Bumps");
    auto isFlat = [] { return Shader::IsGlobalKeywordOn(AutoTiling_BumpToggle::KEYWORD); };
    EXPECT_EQ(isFlat(), !isRich);
    // The low-end device was flat already and stays so, since its tier still disables bumps; on
    // the medium one the forced flag alone does it.
    bumps->ToggleForce();
    EXPECT_TRUE(isFlat());
    // The flag is still forced, so this shows that disabling clears the keyword whatever the flag
    // says.
    bumps->SetEnabled(false);
    EXPECT_FALSE(isFlat());
  }
}

}  // namespace
}  // namespace Game
