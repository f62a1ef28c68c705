#include "game/shell/save/data_checkpoint.h"

#include "game/shell/minigame/minigame_static.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

void Data_Checkpoint::Describe(Fields& fields) {
  fields("_data", _data);
  fields("_maxCheckpointLogged", _maxCheckpointLogged);
  fields("_camoTowerHasLane", _camoTowerHasLane);
}

// The camouflage tower got an additional first checkpoint, so the numbers in older saves go up by
// one.
void Data_Checkpoint::Init() {
  DataBlock::Init();
  if (std::exchange(_camoTowerHasLane, true)) return;
  for (auto* reached : {&_data, &_maxCheckpointLogged}) {
    DataValue<int>& index = EnsureCell(*reached, Minigame_Type::CamoTower, 0);
    if (index.Value() > 0) index.SetValue(index.Value() + 1);
  }
}

DataValue<int>& Data_Checkpoint::Get() { return Get(Minigame_Static::Type().Value()); }
DataValue<int>& Data_Checkpoint::Get(Minigame_Type type) {
  return EnsureCell(Instance()._data, type, 0);
}
DataValue<int>& Data_Checkpoint::GetMaxCheckpointLogged(Minigame_Type type) {
  return EnsureCell(Instance()._maxCheckpointLogged, type, 0);
}

}  // namespace Game
