#pragma once

#include "game/shell/minigame/minigame_type.h"

namespace Game {

// What the game reports. Names and keys are read by others: they never change.
class LogHelper {
 public:
  static void EnterMiniGame(Minigame_Type type);
  static void FirstEnterMiniGame(Minigame_Type type);
  static void ExitMiniGame(Minigame_Type type);
  static void LogCheckpoint(int) {}  // stand-in: each new checkpoint, reported once
  static void LogTutorialStep(int step);
  static void LogTutorialCompleted();
};

}  // namespace Game
