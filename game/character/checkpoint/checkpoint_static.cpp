/*
 * Sends each checkpoint lookup to one of two managers, chosen by the current minigame:
 * Checkpoint_Manager for Zoomtile, Tower_Manager for the rest. Callers receive an ICheckpoint and
 * needn't know which one answered. Both managers write the same count when they are created.
 */
#include "game/character/checkpoint/checkpoint_static.h"

#include "engine/core/run_static.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_list.h"
#include "game/character/checkpoint/checkpoint_manager.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/character/player/game_static.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

// Starts at the highest int so that SkipToNextCheckpoint isn't held back before a manager has set
// the count.
static RunStatic<Parlex::DataValue<int>> s_count{
    [] { return Parlex::DataValue<int>(std::numeric_limits<int>::max()); }};

Parlex::DataValue<int>& Checkpoint_Static::CheckpointCount() { return *s_count; }
bool Checkpoint_Static::UseLocalCheckpointManager() {
  return Minigame_Static::Type().Value() == Minigame_Type::Zoomtile;
}

// With 7 saved and the player back at 3, this gives 3 on the course and 7 in a tower. Without a
// player or its checkpoint component the saved index stands in.
int Checkpoint_Static::PlayersIndex() {
  const Ref<Character> player = GameStatic::PlayersCharacter();
  return UseLocalCheckpointManager() && player && player->Checkpoint()
             ? player->Checkpoint()->Now().Value()
             : Data_Checkpoint::Get().Value();
}

// Takes an absolute index, so it builds the list itself. Clamping turns -1 into the first
// checkpoint and a too high index into the last.
Ref<ICheckpoint> Checkpoint_Static::Get(int index) {
  if (UseLocalCheckpointManager())
    return Checkpoint_List<Checkpoint>(Checkpoint_Manager::Checkpoints()).At(index, GetMode::Clamp);
  return Checkpoint_List<Tower_Checkpoint>(Tower_Manager::CHECKPOINTS()).At(index, GetMode::Clamp);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointPlayer(GetMode mode) {
  if (UseLocalCheckpointManager()) return Checkpoint_Manager::GetPlayerCheckpoint(mode);
  return Tower_Manager::GetPlayerCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointNext(GetMode mode) {
  if (UseLocalCheckpointManager()) return Checkpoint_Manager::GetNextCheckpoint(mode);
  return Tower_Manager::GetNextCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointPrevious(GetMode mode) {
  if (UseLocalCheckpointManager()) return Checkpoint_Manager::GetPreviousCheckpoint(mode);
  return Tower_Manager::GetPreviousCheckpoint(mode);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointAroundPlayer(int range) {
  if (UseLocalCheckpointManager()) return Checkpoint_Manager::GetCheckpointAroundPlayer(range);
  return Tower_Manager::GetCheckpointAroundPlayer(range);
}
Ref<ICheckpoint> Checkpoint_Static::GetCheckpointNearest(const Vec3& point) {
  if (UseLocalCheckpointManager()) return Checkpoint_Manager::CheckpointNearest(point);
  return Tower_Manager::CheckpointNearest(point);
}

void Checkpoint_Static::SkipToNextCheckpoint() {
  Parlex::DataValue<int>& stored = Data_Checkpoint::Get();
  // With a count of 10, 8 becomes 9 and 9 stays. The inner max keeps the upper bound at 0 for a
  // count of 0, as std::clamp needs bounds in order.
  stored.SetValue(std::clamp(stored.Value() + 1, 0, std::max(CheckpointCount().Value() - 1, 0)));
}

}  // namespace Game
