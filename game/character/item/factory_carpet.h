#pragma once

#include "base/core/components/config_asset.h"

namespace Game {

// The flying carpet's fuel.
class Factory_Carpet : public Parlex::ConfigAssetSingleton<Factory_Carpet> {
 public:
  static bool UseFuelSystem() { return Loaded()._useFuelSystem; }
  static float FuelDuration() { return Loaded()._fuelDuration; }              // of a full tank
  static float FuelRefuelDuration() { return Loaded()._fuelRefuelDuration; }  // of an empty one

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Carpet>;
  bool _useFuelSystem = false;
  float _fuelDuration = 5, _fuelRefuelDuration = 3;  // seconds
};

}  // namespace Game
