#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// Whether an item is owned: for good, or lent for a while.
struct Item_Data {
  bool isUnlocked = false;
  bool isUnlockThisSession = false;

  void Describe(Fields& fields) {
    fields("_isUnlocked", isUnlocked);
    fields("_isUnlockThisSession", isUnlockThisSession);
  }
};

// The player's items, and which of them are equipped.
class Data_Item : public Parlex::DataBlock<Data_Item> {
 public:
  static Parlex::DataValue<std::string>& Equipped() { return *Instance()._equipped; }
  static Parlex::DataValue<std::string>& EquippedBuff() { return *Instance()._equippedBuff; }
  static Item_Data& Get(const std::string& id) { return Instance()._data[id]; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<std::string, Item_Data> _data;
  Parlex::DataCell<std::string> _equipped;      // an ID, empty for none
  Parlex::DataCell<std::string> _equippedBuff;  // taken off at every start of the game
};

}  // namespace Game
