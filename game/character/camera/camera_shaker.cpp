/*
 * Turns shake requests into amplitude and frequency gains on the noise of the rig's orbits. The
 * static calls write their request into the scene's one shaker; OnUpdate then advances the timed,
 * the fading and the lerped shake in this order. Changes of strength go through Apply, which keeps
 * the stored values and the gains of the orbits equal, so that the next request can be compared
 * with what is running.
 */
#include "game/character/camera/camera_shaker.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(CameraShaker, "Game.CameraShaker", Parlex::MonoBase);

void CameraShaker::Describe(Fields& fields) {
  fields("_freeLook", _freeLook);
  fields("_lerpSpeed", _lerpSpeed);
}

void CameraShaker::OnCreate() {
  MonoSingleton::OnCreate();
  if (_freeLook)
    for (int orbit = 0; orbit < FreeLookRig::kOrbitCount; ++orbit)
      _noiseLayers[static_cast<size_t>(orbit)] = _freeLook->Noise(orbit);
}

void CameraShaker::SetNoise(float amplitude, float frequency) {
  for (const Ref<OrbitNoise>& noise : _noiseLayers) {
    if (!noise) continue;
    noise->SetAmplitudeGain(amplitude);
    noise->SetFrequencyGain(frequency);
  }
}

void CameraShaker::Apply(float amplitude, float frequency) {
  _amplitude = amplitude;
  _frequency = frequency;
  SetNoise(amplitude, frequency);
}

void CameraShaker::Shake(float amplitude, float frequency, float duration) {
  Ref<CameraShaker> shaker = Instance();
  if (!shaker) return;
  // With 8 and 3.5 running, a request for 5 and 3.5 is dropped, 8 and 3.5 again just restarts the
  // time, and 5 and 4 replaces both values because its frequency is higher.
  if (shaker->IsStronger(amplitude, frequency))
    shaker->Apply(amplitude, frequency);
  else if (amplitude < shaker->_amplitude || frequency < shaker->_frequency)
    return;
  shaker->_timeRemaining = duration;
}

void CameraShaker::ShakeDecay(float amplitude, float frequency, float decayPerSecond) {
  Ref<CameraShaker> shaker = Instance();
  if (!shaker) return;
  if (shaker->IsStronger(amplitude, frequency)) {
    shaker->Apply(amplitude, frequency);
    shaker->_timeRemaining = 0;
    // A rate of 0 would keep the amplitude above zero and so leave decay mode on for good.
    shaker->_decayRate = std::max(decayPerSecond, 1e-4f);
  } else {
    // A request that isn't stronger can hasten the fading but not slow it down.
    shaker->_decayRate = std::max(shaker->_decayRate, decayPerSecond);
  }
  shaker->_useDecayMode = true;
}

void CameraShaker::SetLerpedShake(float amplitude, float frequency, float lerp) {
  Ref<CameraShaker> shaker = Instance();
  if (!shaker) return;
  lerp = Clamp01(lerp);
  shaker->_useLerpMode = lerp > 0;
  shaker->_lerpTargetAmplitude = Clamp01(amplitude) * lerp;
  shaker->_lerpTargetFrequency = frequency;
}

void CameraShaker::ClearLerpedShake() {
  Ref<CameraShaker> shaker = Instance();
  if (!shaker) return;
  shaker->_useLerpMode = false;
  shaker->_lerpTargetAmplitude = shaker->_lerpTargetFrequency = 0;
}

void CameraShaker::StopShake() {
  if (Ref<CameraShaker> shaker = Instance()) shaker->Clear();
}

void CameraShaker::Clear() {
  _timeRemaining = _decayRate = _lerpTargetAmplitude = _lerpTargetFrequency = 0;
  _useDecayMode = _useLerpMode = false;
  Apply(0, 0);
}

void CameraShaker::OnUpdate() {
  float delta = Clock::Delta();
  if (_timeRemaining > 0 && !_useDecayMode) {
    _timeRemaining -= delta;
    if (_timeRemaining <= 0) Apply(0, 0);
  }
  if (_useDecayMode) {
    Apply(std::max(_amplitude - _decayRate * delta, 0.0f), _frequency);
    if (_amplitude <= 0) {
      _useDecayMode = false;
      Apply(0, 0);
    }
  }
  if (_useLerpMode) {
    // The exponential makes the approach independent of the frame rate: at speed 12 a frame of
    // 1/60 s covers 1 - e^-0.2, about 18% of the rest.
    float share = Clamp01(1 - std::exp(-_lerpSpeed * delta));
    Apply(_amplitude + (_lerpTargetAmplitude - _amplitude) * share,
          _frequency + (_lerpTargetFrequency - _frequency) * share);
  }
}

}  // namespace Game
