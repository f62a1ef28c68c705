/*
 * Gives access to the stored settings, loading their block at the first call.
 */
#pragma once

#include "base/core/data/data_block.h"

namespace Parlex::Settings {

// What the player has set.
class DataSettings : public DataBlock<DataSettings> {
 public:
  // Callers get the cell's value object itself, so they can assign to it or listen for changes.
  static DataValue<float>& SoundVolume() { return *Instance()._soundVolume; }
  static DataValue<float>& MusicVolume() { return *Instance()._musicVolume; }
  static DataValue<bool>& Vibration() { return *Instance()._vibration; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  DataCell<float> _soundVolume, _musicVolume;  // 0 to 1
  DataCell<bool> _vibration;
};

}  // namespace Parlex::Settings
