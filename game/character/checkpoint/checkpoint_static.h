#pragma once

#include "base/core/data/data_value.h"
#include "game/character/checkpoint/get_mode.h"
#include "game/character/checkpoint/i_checkpoint.h"

namespace Game {

// Finds checkpoints of the minigame that is being played. Returns none if it has none.
class Checkpoint_Static {
 public:
  static Parlex::DataValue<int>& CheckpointCount();  // the highest int until it is set
  static bool UseLocalCheckpointManager();           // true on the speed course, false in towers

  // Where the player is. On the course this may be before the checkpoint that was reached.
  static int PlayersIndex();
  static Ref<ICheckpoint> Get(int index);
  static Ref<ICheckpoint> GetCheckpointPlayer(GetMode mode);  // the one that the player has reached
  static Ref<ICheckpoint> GetCheckpointNext(GetMode mode);
  static Ref<ICheckpoint> GetCheckpointPrevious(GetMode mode);
  static Ref<ICheckpoint> GetCheckpointAroundPlayer(int range);
  static Ref<ICheckpoint> GetCheckpointNearest(const Vec3& point);
  static void SkipToNextCheckpoint();
};

}  // namespace Game
