/*
 * Holds the mode and the press times that all key fields share, and names the settings of the grid
 * and surface layouts for Describe.
 */
#include "game/key_field/keyboard_layout.h"

#include "engine/core/run_static.h"

namespace Game {

static RunStatic<Parlex::DataValue<Keyboard_Mode>> s_mode;
static RunStatic<Keyboard_Static::PressDurations> s_durations;

Parlex::DataValue<Keyboard_Mode>& Keyboard_Static::MODE() { return *s_mode; }
// Returned by reference, so a change made by one caller holds for all that read it later.
Keyboard_Static::PressDurations& Keyboard_Static::PRESS_DURATION_OVERRIDE() { return *s_durations; }

void Keyboard_GridLayout::Describe(Fields& fields) {
  fields("_fieldSize", _fieldSize);
  fields("_spacing", _spacing);
  fields("_multiplySpacingByPrefabScale", _multiplySpacingByPrefabScale);
  fields("_reverseSpawn", _reverseSpawn);
}

// A setting left out here isn't passed to fields at all.
void Keyboard_SurfaceLayout::Describe(Fields& fields) {
  fields("_surface", _surface);
  fields("_area", _area);
  fields("_upThreshold", _upThreshold);
  fields("_keyCount", _keyCount);
  fields("_keyScale", _keyScale);
  fields("_spacingScale", _spacingScale);
  fields("_tiltStrength", _tiltStrength);
  fields("_embedScale", _embedScale);
  fields("_pressRadius", _pressRadius);
}

}  // namespace Game
