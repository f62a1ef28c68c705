/*
 * Keeps the progress on the obstacle course and finds the record for the minigame being played.
 * Without such a record Data() throws.
 */
#include "game/obstacle_course/obby_data.h"

#include "game/obstacle_course/obby_config.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

void ObbyData::Describe(Fields& fields) {
  fields("_checkpointIndex", _checkpointIndex);
  fields("_isCompleted", _isCompleted);
}

void ObbyData::Complete() {
  // Set before the index changes, so code that reacts to the index would already see the run as
  // completed.
  _isCompleted = true;
  CheckpointIndex().SetValue(kNotStarted);
}

void ObbyData::ResetProgress(int index) {
  _isCompleted = false;
  CheckpointIndex().SetValue(index);
}

ObbyData* ObbyDataBlock::Get(Minigame_Type type) {
  return type == Minigame_Type::EasyObby ? &Instance()._obbyEasy : nullptr;
}

}  // namespace Game

namespace Obby {

Game::ObbyData& EasyObby_Static::Data() {
  // Null for every type but EasyObby.
  Game::ObbyData* data = Game::ObbyDataBlock::Get(Game::Minigame_Static::Type().Value());
  if (!data) throw MissingObject("Game::ObbyData");
  return *data;
}

int EasyObby_Static::CheckpointCount() {
  return ObbySos::GetCheckpointCount(Game::Minigame_Static::Type().Value());
}

}  // namespace Obby
