#pragma once

#include <vector>

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace Game {

// Components that let a scene save on weak devices.

// On a camera: no post-processing on low-end devices.
class LowEndCameraPolicy : public Component {
 public:
  void OnCreate() override { _camera = Get<::Camera>(); }
  void OnEnable() override;

 private:
  Ref<::Camera> _camera;
};

// Decoration that low-end devices do without, with all below it.
class DestroyIfLowEnd : public Component {
 public:
  void OnCreate() override;
};

class DisableRenderersIfLowEnd : public Component {
 public:
  void Describe(Fields& fields) override { fields("_renderers", _renderers); }
  void OnCreate() override;

 private:
  std::vector<Ref<Renderer>> _renderers;
};

// While it is enabled, surfaces that are tiled by their place in the world have no bumps.
class AutoTiling_BumpToggle : public Component {
 public:
  static constexpr const char* KEYWORD = "_AUTOTILING_NO_BUMP";

  bool BumpDisabled() const;
  void ToggleForce();

  void Describe(Fields& fields) override;
  void OnEnable() override { Apply(); }
  void OnDisable() override;

 private:
  void Apply() const;

  bool _forceDisableBump = false;
  bool _autoDisableOnLowEnd = true;
};

}  // namespace Game
