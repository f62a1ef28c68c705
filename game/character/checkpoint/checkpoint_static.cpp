#include "game/character/checkpoint/checkpoint_static.h"

#include "game/character/checkpoint/checkpoint_manager.h"

namespace Game {

Ref<ICheckpoint> Checkpoint_Static::GetCheckpointPlayer(GetMode mode) {
  return Checkpoint_Manager::GetPlayerCheckpoint(mode);
}

}  // namespace Game
