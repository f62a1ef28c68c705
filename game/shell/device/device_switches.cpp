/*
 * Lets scenes drop costly things by device tier, through components that act when they are created
 * or enabled. Three of them act only on low-end devices and never undo it; the bump toggle instead
 * drives a shader keyword that is global, and clears it when disabled.
 */
#include "game/shell/device/device_switches.h"

#include "engine/core/type_registry.h"
#include "engine/render/shader.h"
#include "game/presentation/device/device.h"
#include "game/shell/device/device_policy.h"

namespace Game {

REGISTER_TYPE(LowEndCameraPolicy, "Game.LowEndCameraPolicy", Component);
REGISTER_TYPE(DestroyIfLowEnd, "Game.DestroyIfLowEnd", Component);
REGISTER_TYPE(DisableRenderersIfLowEnd, "Game.DisableRenderersIfLowEnd", Component);
REGISTER_TYPE(AutoTiling_BumpToggle, "Game.AutoTiling_BumpToggle", Component);

void LowEndCameraPolicy::OnEnable() {
  // Looks again in case OnCreate found no camera.
  if (!_camera) _camera = Get<::Camera>();
  DevicePolicy::ApplyCameraPolicy(_camera);
}

void DestroyIfLowEnd::OnCreate() {
  // Destroys the whole object, not just this component.
  if (Device::IsLowEnd()) Destroy(Ref<SceneObject>(&Owner()));
}

void DisableRenderersIfLowEnd::OnCreate() {
  if (!Device::IsLowEnd()) return;
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer) renderer->SetEnabled(false);
}

void AutoTiling_BumpToggle::Describe(Fields& fields) {
  fields("_forceDisableBump", _forceDisableBump);
  fields("_autoDisableOnLowEnd", _autoDisableOnLowEnd);
}

bool AutoTiling_BumpToggle::BumpDisabled() const {
  // Forcing wins on every tier; the tier counts only while the automatic setting is on.
  return _forceDisableBump || (_autoDisableOnLowEnd && Device::IsLowEnd());
}

// Where the tier already disables bumps, toggling changes the flag but not the picture.
void AutoTiling_BumpToggle::ToggleForce() {
  _forceDisableBump = !_forceDisableBump;
  Apply();
}

// The keyword outlives the component, so leaving it on would keep surfaces flat after this is
// disabled.
void AutoTiling_BumpToggle::OnDisable() { Shader::SetGlobalKeyword(KEYWORD, false); }
void AutoTiling_BumpToggle::Apply() const { Shader::SetGlobalKeyword(KEYWORD, BumpDisabled()); }

}  // namespace Game
