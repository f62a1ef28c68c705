#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// What a developer has unlocked all at once. Only the buttons for that read it.
class Data_Debug : public Parlex::DataBlock<Data_Debug> {
 public:
  static Parlex::DataValue<bool>& UnlockAllSkin() { return *Instance()._unlockAllSkin; }
  static Parlex::DataValue<bool>& UnlockAllWeapon() { return *Instance()._unlockAllWeapon; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  Parlex::DataCell<bool> _unlockAllSkin, _unlockAllWeapon;
};

}  // namespace Game
