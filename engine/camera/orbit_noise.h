#pragma once

#include "engine/core/maths.h"
#include "engine/scene/component.h"

// Shakes the picture of one orbit of a FreeLookRig. With a gain of 0 it is perfectly still.
class OrbitNoise : public Component {
 public:
  int Orbit() const { return _orbit; }  // 0 top, 1 middle, 2 bottom
  void SetOrbit(int orbit) { _orbit = orbit; }
  float AmplitudeGain() const { return _amplitudeGain; }
  void SetAmplitudeGain(float gain) { _amplitudeGain = gain; }
  float FrequencyGain() const { return _frequencyGain; }
  void SetFrequencyGain(float gain) { _frequencyGain = gain; }

  void Describe(Fields& fields) override;

 private:
  int _orbit = 1;
  float _amplitudeGain = 0;
  float _frequencyGain = 1;
};
