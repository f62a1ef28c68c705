#pragma once

#include "base/core/data/data_block.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// What the hub remembers of the minigames.
class Data_Minigame : public Parlex::DataBlock<Data_Minigame> {
 public:
  static const std::vector<std::string>& ActivedSortOrder();  // names of Minigame_Type
  static void SetActivedSortOrder(
      const std::vector<std::string>& order);                   // blank ones are left out
  static Parlex::DataValue<int>& GetEnter(Minigame_Type type);  // how often it was entered
  static Parlex::DataValue<bool>& GetCompletedThisSession(Minigame_Type type);
  static void ResetComplete();

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<Minigame_Type, Parlex::DataCell<int>> _enter;
  std::map<Minigame_Type, Parlex::DataCell<bool>> _completedThisSession;  // empty in each run
  std::vector<std::string> _activedSortOrder;
};

}  // namespace Game
