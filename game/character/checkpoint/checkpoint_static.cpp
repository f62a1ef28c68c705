#include "game/character/checkpoint/checkpoint_static.h"

#include "engine/core/run_static.h"
#include "game/character/checkpoint/checkpoint_list.h"
#include "game/character/checkpoint/checkpoint_manager.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

static RunStatic<Parlex::DataValue<int>> s_count{
    [] { return Parlex::DataValue<int>(std::numeric_limits<int>::max()); }};

Parlex::DataValue<int>& Checkpoint_Static::CheckpointCount() { return *s_count; }
bool Checkpoint_Static::UseLocalCheckpointManager() {
  return Minigame_Static::Type().Value() == Minigame_Type::Zoomtile;
}

// stand-in: the checkpoints of towers answer in their minigames
Ref<ICheckpoint> Checkpoint_Static::Get(int index) {
  return Checkpoint_List<Checkpoint>(Checkpoint_Manager::Checkpoints()).At(index, GetMode::Clamp);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointPlayer(GetMode mode) {
  return Checkpoint_Manager::GetPlayerCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointNext(GetMode mode) {
  return Checkpoint_Manager::GetNextCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointPrevious(GetMode mode) {
  return Checkpoint_Manager::GetPreviousCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointAroundPlayer(int range) {
  return Checkpoint_Manager::GetCheckpointAroundPlayer(range);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointNearest(const Vec3& point) {
  return Checkpoint_Manager::CheckpointNearest(point);
}

void Checkpoint_Static::SkipToNextCheckpoint() {
  Parlex::DataValue<int>& stored = Data_Checkpoint::Get();
  stored.SetValue(std::min(stored.Value() + 1, CheckpointCount().Value() - 1));
}

}  // namespace Game
