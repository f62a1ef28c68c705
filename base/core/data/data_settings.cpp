/*
 * Names the player's settings in the save file and fills missing ones with full volume and
 * vibration on.
 */
#include "base/core/data/data_settings.h"

namespace Parlex::Settings {

void DataSettings::Describe(Fields& fields) {
  fields("_soundVolume", _soundVolume);
  fields("_musicVolume", _musicVolume);
  fields("_vibration", _vibration);
}

void DataSettings::Init() {
  DataBlock::Init();
  EnsureCell(_soundVolume, 1);
  EnsureCell(_musicVolume, 1);
  EnsureCell(_vibration, true);
}

}  // namespace Parlex::Settings
