#pragma once

#include "base/core/data/data_block.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// The checkpoint that the player has reached in each minigame.
class Data_Checkpoint : public Parlex::DataBlock<Data_Checkpoint> {
 public:
  static Parlex::DataValue<int>& Get();  // of the current minigame
  static Parlex::DataValue<int>& Get(Minigame_Type type);
  static Parlex::DataValue<int>& GetMaxCheckpointLogged(Minigame_Type type);

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<Minigame_Type, Parlex::DataCell<int>> _data, _maxCheckpointLogged;
  bool _camoTowerHasLane = false;  // false in saves from before its first checkpoint
};

}  // namespace Game
