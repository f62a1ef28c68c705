#pragma once

#include <array>

#include "base/core/components/mono_singleton.h"
#include "engine/camera/free_look_rig.h"

namespace Game {

// Shakes the camera behind the player: for some time, with fading strength, or with a strength that
// is set in each frame. Only the last kind also replaces a stronger shake.
class CameraShaker : public Parlex::MonoSingleton<CameraShaker> {
 public:
  // Does nothing without a shaker in the scene.
  static void Shake(float amplitude, float frequency, float duration);
  static void ShakeDecay(float amplitude, float frequency, float decayPerSecond);
  static void SetLerpedShake(float amplitude, float frequency, float lerp);  // 0 ends it
  static void ClearLerpedShake();
  static void StopShake();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  bool IsStronger(float amplitude, float frequency) const {
    return amplitude > _amplitude || frequency > _frequency;
  }
  void Apply(float amplitude, float frequency);
  void SetNoise(float amplitude, float frequency);
  void Clear();

  Ref<FreeLookRig> _freeLook;
  std::array<Ref<OrbitNoise>, FreeLookRig::kOrbitCount> _noiseLayers;
  float _amplitude = 0, _frequency = 0;
  float _timeRemaining = 0;  // seconds, of a timed shake
  float _decayRate = 0;
  bool _useDecayMode = false;
  float _lerpTargetAmplitude = 0, _lerpTargetFrequency = 0;
  bool _useLerpMode = false;
  float _lerpSpeed = 12;  // a second
};

}  // namespace Game
