#pragma once

#include <vector>

#include "base/core/components/mono_cached.h"
#include "engine/camera/free_look_rig.h"
#include "engine/core/task.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/tween/tween_handle.h"

namespace Game {

// Drives the camera rig behind the player. Everything is computed from the authored orbits, so that
// character scale, user zoom and carpet mode can change as often as they like.
class CameraThirdPerson : public MonoCached {
 public:
  using Orbits = std::vector<CameraOrbit>;

  const Ref<FreeLookRig>& FreeLook() const { return _freeLook; }
  const Ref<Transform>& FollowTrans() const { return _followTransform; }

  // ---- What it follows
  void SetTarget(const Ref<Transform>& target) { _followTarget = target; }
  // Only the target's place and heading count, not how it is tilted.
  void SetFollowPositionAndWorldYaw(bool on) { _followPositionAndWorldYaw = on; }
  void SetFollowOffset(const Vec3& offset) { _followOffset = offset; }
  void SetDefaultModeFollowOffset(const Vec3& offset) { _default.followOffset = offset; }
  void SetCarpetFollowOffsetMultiplier(float factor) { _carpetFollowOffsetMultiplier = factor; }

  // ---- Lens
  float FOV() const { return _freeLook ? _freeLook->FieldOfView() : 40; }
  void SetFOV(float degrees);
  void ResetFOV() { SetFOV(_inCarpetMode ? _carpetModeFOV : _default.fieldOfView); }
  void SetDefaultModeFOV(float degrees) { _default.fieldOfView = degrees; }
  void SetCarpetModeFOV(float degrees) { _carpetModeFOV = degrees; }
  void SetFarClip(float distance);
  void ApplyFarClipMultiplier(float factor);

  // ---- Changes of the current orbits, which last until the mode's own are applied again
  void Zoom(float factor);
  void SetRigMultiplier(float factor) { Zoom(factor); }
  void SetRigPartMultiplier(int index, float factor);
  void SetRigTopMultiplier(float factor) { SetRigPartMultiplier(0, factor); }
  void SetRigMiddleMultiplier(float factor) { SetRigPartMultiplier(1, factor); }
  void SetRigBottomMultiplier(float factor) { SetRigPartMultiplier(2, factor); }
  void SetRigPart(int index, float height, float radius);
  void SetBottomRig(const Vec2& heightAndRadius) {
    SetRigPart(2, heightAndRadius.x, heightAndRadius.y);
  }
  Orbits GetCurrentOrbits() const;

  // ---- Changes of the authored orbits
  void SetDefaultRigPart(int index, float height, float radius);
  void SetDefaultBottomRig(float height, float radius) { SetDefaultRigPart(2, height, radius); }
  void SetDefaultRigFromCurrent();
  void SetCarpetRigPartMultiplier(int index, float factor);

  // ---- Modes
  void PlayModeCarpet(float duration) { EnterMode(true, duration); }
  void StopModeCarpet(float duration) { EnterMode(false, duration); }
  void ResetCamera() { EnterMode(false, 0); }
  bool IsInCarpetMode() const { return _inCarpetMode; }
  float UserZoom() const { return _userZoom; }
  float MetresZoomedOut(const Vec3& camera) const;  // by the user's zoom
  void SetUserZoom(float zoom);
  void ResetUserZoom() { SetUserZoom(1); }
  void SetCharacterScale(float scale, float duration);
  void SwitchBindingMode(CameraBinding mode);
  void SetBindingModeOverride(CameraBinding mode);
  void ClearBindingModeOverride() { _bindingModeOverride.reset(); }

  void SetFxSpeedLinesActive(bool active);
  void UpdateInput(float x, float y, float z);
  void SetPositionAndRotation(const Vec3& position, const Quat& rotation);  // in the next frame
  bool IsPlacing() const { return _placing.IsRunning(); }

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  // Everything that differs between the modes.
  struct View {
    Orbits orbits;
    Vec3 followOffset{0, 0, 0};
    float fieldOfView = 40;
  };
  View CurrentView() const;
  View ViewOf(bool carpet) const;
  void Apply(const View& view);
  void ApplyOrbits();  // of the current mode
  void EnterMode(bool carpet, float duration);
  void CaptureDefaults();
  void OnMovedAway();
  Task<> Place(Vec3 position, Quat rotation);

  Ref<FreeLookRig> _freeLook;
  Ref<Camera> _noPPCamera;  // a second camera with the same lens
  Ref<Transform> _followTransform, _followTarget;
  Vec3 _followOffset{0, 10, -20};
  Ref<ParticleSystem> _vfxSpeedLines;
  bool _areSpeedLinesOn = false;
  bool _followPositionAndWorldYaw = false;

  View _default;
  bool _isCaptured = false;
  float _carpetModeFOV = 60;
  float _carpetFollowOffsetMultiplier = 1.25f;
  std::vector<float> _carpetRigPartMultipliers{1.25f, 1.25f, 1.25f};
  float _scaleMultiplier = 1;
  bool _inCarpetMode = false;
  std::optional<CameraBinding> _bindingModeOverride;
  float _maxUserZoom = 3, _userZoom = 1;

  TweenHandle _modeBlend, _scaling;
  Task<> _placing;
};

}  // namespace Game
