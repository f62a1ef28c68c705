/*
 * Sets how much a device draws and simulates, from its tier, and how many NPCs a minigame gets.
 * The render and physics policies act once per run and change settings shared by the whole game.
 * The painting game's policy sits on top: it saves three of those settings, turns them off and
 * later restores them, so it makes sure that the render policy has come first.
 */
#include "game/shell/device/device_policy.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/render/camera.h"
#include "engine/render/pipeline_settings.h"
#include "game/presentation/device/device.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

namespace {

constexpr float kLowRenderScale = 0.8f, kDefaultRenderScale = 1;
constexpr float kLowShadowDistance = 0, kDefaultShadowDistance = 50;
// The longest frame spans three low-end steps.
constexpr float kLowEndStep = 1.0f / 30, kLongestFrame = 0.1f;  // seconds

struct State {
  bool renderPolicyApplied = false, physicsPolicyApplied = false;
  bool paintKeyboardPolicyApplied = false;
  // As they were before the painting game.
  bool savedDepthTexture = false, savedHDR = false;
  float savedShadowDistance = 0;
};
RunStatic<State> s_state;

// May return null after logging a warning; each caller then leaves the settings alone.
Shared<PipelineSettings> ActiveSettings() {
  Shared<PipelineSettings> settings = Quality::Current();
  if (!settings)
    Log::Warning(
        "[DevicePolicy] Pipeline asset đang dùng là null, bỏ qua render policy. "
        "(No pipeline settings are in use, so none are changed.)");
  return settings;
}

}  // namespace

DevicePolicy::Policy DevicePolicy::Current() { return Get(Minigame_Static::Type().Value()); }

// On low-end devices Zoomtile has no NPCs and EasyObby keeps them all. A type without a case gets
// the defaults of Policy, a half.
DevicePolicy::Policy DevicePolicy::Get(Minigame_Type type) {
  switch (type) {
    case Minigame_Type::Zoomtile: return {0, 0};
    case Minigame_Type::SnakeTower: return {0.5f, 0.5f};
    case Minigame_Type::CamoTower: return {0.5f, 0.5f};
    case Minigame_Type::EasyObby: return {1, 1};
    default: return {};
  }
}

int DevicePolicy::Scale(int count, float scale) {
  // Other devices get the count back untouched, even a negative one.
  if (!EnableSpawnScaling() || !Device::IsLowEnd()) return count;
  if (scale >= 1) return std::max(0, count);
  if (scale <= 0) return 0;
  // Rounding up keeps at least one of a positive count: at a share of 0.5, 5 gives 3 and 1 gives
  // 1. A count of -4 gives -2, which becomes 0.
  return std::max(0, static_cast<int>(std::ceil(static_cast<float>(count) * scale)));
}

void DevicePolicy::ApplyRenderPolicy() {
  // The flag is set before anything is checked, so a call that finds no settings also counts as
  // the run's one.
  if (std::exchange(s_state->renderPolicyApplied, true) || !EnableRenderPolicy()) return;
  Shared<PipelineSettings> settings = ActiveSettings();
  if (!settings) return;
  bool isLow = Device::IsLowEnd(), isHigh = Device::IsHighEnd();
  // These two are all that sets high-end devices apart from medium ones here.
  settings->depthTexture = isHigh;
  settings->hdr = isHigh;
  settings->renderScale = isLow ? kLowRenderScale : kDefaultRenderScale;
  settings->shadowDistance = isLow ? kLowShadowDistance : kDefaultShadowDistance;
  // Other tiers keep the multisampling and the detail bias they already have.
  if (!isLow) return;
  settings->multisampling = 1;
  if (EnableLodBias()) Quality::SetDetailBias(LowEndLodBias());
}

void DevicePolicy::ApplyPhysicsPolicy() {
  if (std::exchange(s_state->physicsPolicyApplied, true)) return;
  // The longest frame is for all tiers; only the step length depends on the device.
  Clock::SetLongestFrame(kLongestFrame);
  if (EnablePhysicsPolicy() && Device::IsLowEnd()) Clock::SetStepLength(kLowEndStep);
}

void DevicePolicy::ApplyCameraPolicy(const Ref<::Camera>& camera) {
  if (!EnableCameraPolicy() || !camera || !Device::IsLowEnd()) return;
  camera->SetPostProcessing(false);
  camera->SetDepthTexture(false);
}

void DevicePolicy::ApplyPaintKeyboardRenderPolicy() {
  ApplyRenderPolicy();  // not yet done if the painting game is the first scene
  State& state = *s_state;
  // A second call must stop here, or it would save the lowered values as the ones to restore.
  if (state.paintKeyboardPolicyApplied || !EnableRenderPolicy() || Device::IsHighEnd()) return;
  Shared<PipelineSettings> settings = ActiveSettings();
  if (!settings) return;
  // Set only once there are settings to change, so that a call without them can be repeated later.
  state.paintKeyboardPolicyApplied = true;
  state.savedDepthTexture = std::exchange(settings->depthTexture, false);
  state.savedHDR = std::exchange(settings->hdr, false);
  state.savedShadowDistance = std::exchange(settings->shadowDistance, 0.0f);
}

void DevicePolicy::RestorePaintKeyboardRenderPolicy() {
  State& state = *s_state;
  // Without a policy in force nothing has been saved, and writing the defaults of State would turn
  // shadows off.
  if (!std::exchange(state.paintKeyboardPolicyApplied, false)) return;
  Shared<PipelineSettings> settings = ActiveSettings();
  if (!settings) return;
  settings->depthTexture = state.savedDepthTexture;
  settings->hdr = state.savedHDR;
  settings->shadowDistance = state.savedShadowDistance;
}

// A lower threshold keeps smaller key fields in the picture, so high-end devices draw more of
// them.
float DevicePolicy::KeyboardLodCullThreshold() {
  if (Device::IsLowEnd()) return LowKeyboardLodCullThreshold();
  return Device::IsHighEnd() ? HighKeyboardLodCullThreshold() : MediumKeyboardLodCullThreshold();
}

}  // namespace Game
