/*
 * Keeps entry counts, completion flags and the hub's order of names; counts and flags are made on
 * first request with 0 or false.
 */
#include "game/shell/save/data_minigame.h"

#include "engine/core/utf8.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

void Data_Minigame::Describe(Fields& fields) {
  fields("_enter", _enter);
  fields("_completedThisSession", _completedThisSession);
  fields("_activedSortOrder", _activedSortOrder);
}
void Data_Minigame::Init() {
  DataBlock::Init();
  // The flags are saved with the other fields, so those of the previous run have to be dropped
  // after loading.
  _completedThisSession.clear();
}

const std::vector<std::string>& Data_Minigame::ActivedSortOrder() {
  return Instance()._activedSortOrder;
}
void Data_Minigame::SetActivedSortOrder(const std::vector<std::string>& order) {
  // Strips the stored copy, so the caller's vector stays as it was.
  std::vector<std::string>& kept = Instance()._activedSortOrder = order;
  std::erase_if(kept, [](const std::string& name) { return Utf8::Trimmed(name).empty(); });
}
DataValue<int>& Data_Minigame::GetEnter(Minigame_Type type) {
  return EnsureCell(Instance()._enter, type, 0);
}
DataValue<bool>& Data_Minigame::GetCompletedThisSession(Minigame_Type type) {
  return EnsureCell(Instance()._completedThisSession, type, false);
}
// Goes through the cells instead of clearing the map, so references handed out earlier stay valid.
void Data_Minigame::ResetComplete() {
  for (auto& [type, isCompleted] : Instance()._completedThisSession) isCompleted->SetValue(false);
}

}  // namespace Game
