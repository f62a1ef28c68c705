/*
 * Answers static lookups by wrapping the manager's vector in a short-lived Checkpoint_List on each
 * call. The player's, next and previous checkpoint are one lookup with the offsets 0, 1 and -1
 * from the saved index.
 */
#include "game/character/checkpoint/checkpoint_manager.h"

#include "engine/core/type_registry.h"
#include "game/character/checkpoint/checkpoint_list.h"
#include "game/character/checkpoint/checkpoint_static.h"

namespace Game {

REGISTER_TYPE(Checkpoint_Manager, "Game.Checkpoint_Manager", Parlex::MonoBase);

static Checkpoint_List<Checkpoint> AllCheckpoints() {
  return Checkpoint_List<Checkpoint>(Checkpoint_Manager::Checkpoints());
}

void Checkpoint_Manager::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate manager must not overwrite the count with the size of its own list.
  if (IsTheInstance())
    Checkpoint_Static::CheckpointCount().SetValue(static_cast<int>(_checkpoints.size()));
}

const std::vector<Ref<Checkpoint>>& Checkpoint_Manager::Checkpoints() {
  // Static because callers get a reference, and Checkpoint_List keeps it. Lookups in the empty
  // list return an empty Ref.
  static const std::vector<Ref<Checkpoint>> none;
  return HasInstance() ? Instance()->_checkpoints : none;
}

Ref<Checkpoint> Checkpoint_Manager::GetPlayerCheckpoint(GetMode mode) {
  return AllCheckpoints().FromPlayer(0, mode);
}
Ref<Checkpoint> Checkpoint_Manager::GetNextCheckpoint(GetMode mode) {
  return AllCheckpoints().FromPlayer(1, mode);
}
Ref<Checkpoint> Checkpoint_Manager::GetPreviousCheckpoint(GetMode mode) {
  return AllCheckpoints().FromPlayer(-1, mode);
}
Ref<Checkpoint> Checkpoint_Manager::GetCheckpointAroundPlayer(int range) {
  return AllCheckpoints().AroundPlayer(range);
}
Ref<Checkpoint> Checkpoint_Manager::CheckpointNearest(const Vec3& point) {
  return AllCheckpoints().Nearest(point);
}

}  // namespace Game
