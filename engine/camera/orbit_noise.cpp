/*
 * Registers the noise component under its type name and describes its three settings after those
 * of Component.
 */
#include "engine/camera/orbit_noise.h"

#include "engine/core/type_registry.h"

REGISTER_TYPE(OrbitNoise, "OrbitNoise", Component);

void OrbitNoise::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("orbit", _orbit);
  fields("amplitudeGain", _amplitudeGain);
  fields("frequencyGain", _frequencyGain);
}
