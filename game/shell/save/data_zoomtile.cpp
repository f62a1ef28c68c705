/*
 * Names the saved fields of the speed course and sets up a new player's values. Init makes the
 * single cells that the header's accessors dereference, whereas keys, treadmills, teleports and
 * worlds get an entry when first asked for.
 */
#include "game/shell/save/data_zoomtile.h"

#include "game/shell/save/data_currency.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

// The names are the keys in the save; renaming one leaves the progress stored under it unread.
void Data_Zoomtile::Describe(Fields& fields) {
  fields("_level", _level);
  fields("_levelPoint", _levelPoint);
  fields("_speedLogic", _speedLogic);
  fields("_rebirthLevel", _rebirthLevel);
  fields("_rebirthPoorCount", _rebirthPoorCount);
  fields("_trail", _trail);
  fields("_trailEquipped", _trailEquipped);
  fields("_key", _key);
  fields("_keyEquipped", _keyEquipped);
  fields("_treadmillUnlocked", _treadmillUnlocked);
  fields("_teleport", _teleport);
  fields("_world", _world);
  fields("_maxCheckpointLogged", _maxCheckpointLogged);
  fields("_lastWorldID", _lastWorldID);
  fields("_tutorialPhase", _tutorialPhase);
  fields("_isTutorialCompleted", _isTutorialCompleted);
  fields("_isWorldGateGuideCompleted", _isWorldGateGuideCompleted);
}

void Data_Zoomtile::Init() {
  DataBlock::Init();
  // For a new player the level, world and tutorial phase begin at 1, points and rebirths at 0.
  EnsureCell(_level, 1);
  EnsureCell(_levelPoint, 0);
  EnsureCell(_speedLogic, 0);
  EnsureCell(_rebirthLevel, 0);
  EnsureCell(_rebirthPoorCount, 0);
  EnsureCell(_trailEquipped, "");
  EnsureCell(_keyEquipped, ZTL_Key_Type::Creamy);
  EnsureCell(_lastWorldID, 1);
  EnsureCell(_tutorialPhase, 1);
  EnsureCell(_isTutorialCompleted, false);
  EnsureCell(_isWorldGateGuideCompleted, false);
  // Runs at every start, but the saved flag in the currency block lets the 2 cups through once. It
  // uses that block during this Init, so Data_Currency must not need this block in its own.
  Data_Currency::TryGrantDefaultEntrophy(Minigame_Type::Zoomtile, 2);
}

DataValue<bool>& Data_Zoomtile::GetKey(ZTL_Key_Type type) {
  return EnsureCell(Instance()._key, type, false);
}
DataValue<bool>& Data_Zoomtile::GetTreadmillUnlocked(ZTL_Treadmill_Type type) {
  return EnsureCell(Instance()._treadmillUnlocked, type, false);
}
DataValue<int>& Data_Zoomtile::GetTeleport(int worldID) {
  // The stored number is one above the checkpoint, so 0 means none yet and checkpoint 4 is kept as
  // 5.
  return EnsureCell(Instance()._teleport, worldID, 0);
}
DataValue<bool>& Data_Zoomtile::GetWorldUnlocked(int worldID) {
  return EnsureCell(Instance()._world, worldID, false);
}
DataValue<int>& Data_Zoomtile::GetMaxCheckpointLogged(int worldID) {
  return EnsureCell(Instance()._maxCheckpointLogged, worldID, 0);
}

}  // namespace Game
