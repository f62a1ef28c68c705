#pragma once

namespace Game {

// Starts the game's features once the first scene's objects exist.
class GameMasterInit {
 public:
  static void RuntimeInit();

 private:
  static void InitSettings();
  static void InitDebugPanel();
  static void EnsureInitialBoostReward();
};

}  // namespace Game
