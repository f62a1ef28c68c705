#pragma once

#include "game/character/checkpoint/get_mode.h"
#include "game/character/checkpoint/i_checkpoint.h"

namespace Game {

// Answers from the checkpoints of whatever is being played; without any there is none.
class Checkpoint_Static {
 public:
  static Ref<ICheckpoint> GetCheckpointPlayer(GetMode mode);  // the stored one of the player
  // stand-in: neighbours of the player's checkpoint
  static Ref<ICheckpoint> GetCheckpointNext(GetMode) { return {}; }
  static Ref<ICheckpoint> GetCheckpointPrevious(GetMode) { return {}; }
};

}  // namespace Game
