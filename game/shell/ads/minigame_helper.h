/*
 * Builds the names under which a minigame's moments are reported, by joining the text of its
 * Minigame_Type to a suffix fixed for each moment. LogHelper, for one, uses the checkpoint name as
 * an event name.
 */
#pragma once

#include <string>

#include "game/shell/minigame/minigame_type.h"

namespace Game {

// The names of a minigame's moments, for ads and reports.
class Minigame_Helper {
 public:
  static std::string ToCheckpoint(Minigame_Type type) { return Name(type, "_Checkpoint"); }
  static std::string ToCheckpointSkip(Minigame_Type type) { return Name(type, "_Checkpoint_Skip"); }
  static std::string ToDeath(Minigame_Type type) { return Name(type, "_Death"); }
  static std::string ToRevive(Minigame_Type type) { return Name(type, "_Revive_Rewarded"); }
  static std::string ToReviveCancel(Minigame_Type type) { return Name(type, "_Revive_Cancel"); }
  static std::string ToWinContinue(Minigame_Type type) {
    return Name(type, "_Result_Win_Continue");
  }
  static std::string ToWinHome(Minigame_Type type) { return Name(type, "_Result_Win_Home"); }
  static std::string ToLoseRetry(Minigame_Type type) { return Name(type, "_Result_Lose_Retry"); }
  static std::string ToLoseHome(Minigame_Type type) { return Name(type, "_Result_Lose_Home"); }

 private:
  // The suffix must bring its own leading underscore, since nothing is put between the parts. A
  // change to what EnumText gives for a type changes each of its names.
  static std::string Name(Minigame_Type type, const char* moment) {
    return std::string(EnumText(type)) + moment;
  }
};

}  // namespace Game
