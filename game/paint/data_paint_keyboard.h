/*
 * Holds the saved values of the painting game and hands them out as references, through which
 * other code both reads and sets them. The inline accessors go through the one Instance(), so
 * callers need no object of their own. Single values have their own cells, while unlocks and
 * counts are found by key in maps. Setting a value and saving it are separate steps:
 * PKB_Field::Unlock, for example, calls SetValue and then Save.
 */
#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// The player's progress in the painting game. Its money is with the other currencies.
class Data_PaintKeyboard : public Parlex::DataBlock<Data_PaintKeyboard> {
 public:
  template <class T>
  using Value = Parlex::DataValue<T>;

  static Value<std::string>& InkEquipped() { return *Instance()._inkEquipped; }  // empty: default
  static Value<int>& CanLevel() { return *Instance()._canLevel; }
  static Value<int>& TankCapacityLevel() { return *Instance()._tankCapacityLevel; }
  static Value<int>& TankRegenLevel() { return *Instance()._tankRegenLevel; }
  static Value<int>& WalkSpeedLevel() { return *Instance()._walkSpeedLevel; }
  static Value<int>& WorkerSpeedLevel() { return *Instance()._workerSpeedLevel; }
  // The rules in Factory_PaintKeyboard take 0 as the unimproved roller and give 1 a larger one,
  // whereas for walk and worker speed 0 and 1 both mean the base speed.
  static Value<int>& RollSizeLevel() { return *Instance()._rollSizeLevel; }
  static Value<int>& WorkerPurchaseCount() { return *Instance()._workerPurchaseCount; }
  static Value<int>& RebirthLevel() { return *Instance()._rebirthLevel; }
  static Value<float>& RollLuck() { return *Instance()._rollLuck; }
  static Value<int>& RollSpeedLevel() { return *Instance()._rollSpeedLevel; }
  static Value<int64_t>& MoneyX2EndUnix() { return *Instance()._moneyX2EndUnix; }  // UTC seconds
  static Value<int>& TutorialPhase() { return *Instance()._tutorialPhase; }
  static Value<bool>& IsTutorialCompleted() { return *Instance()._isTutorialCompleted; }

  // Made when first asked for.
  static Value<bool>& GetFieldUnlocked(const std::string& uuid);
  // Does not cover the default ink, which Factory_PaintKeyboard::IsInkUnlocked accepts without
  // asking here.
  static Value<bool>& GetInkUnlocked(const std::string& key);
  static Value<bool>& GetItem(const std::string& key);  // whether that keycap was ever rolled
  static Value<int>& GetItemCount(const std::string& key);
  static void AddItemCount(const std::string& key, int delta);
  static void ResetInkUnlocked();

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  template <class T>
  using Cell = Parlex::DataCell<T>;

  std::map<std::string, Cell<bool>> _fieldUnlocked, _inkUnlocked;
  Cell<std::string> _inkEquipped;
  std::map<std::string, Cell<bool>> _itemUnlocked;
  std::map<std::string, Cell<int>> _itemCount;
  Cell<int> _canLevel, _tankCapacityLevel, _tankRegenLevel;
  Cell<int> _walkSpeedLevel, _workerSpeedLevel, _rollSizeLevel;
  Cell<int> _workerPurchaseCount, _rebirthLevel;
  Cell<float> _rollLuck;
  Cell<int> _rollSpeedLevel;
  Cell<int64_t> _moneyX2EndUnix;
  Cell<int> _tutorialPhase;
  Cell<bool> _isTutorialCompleted;
};

}  // namespace Game
