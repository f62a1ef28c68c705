#pragma once

namespace Game {

// Loads every save block of the game at the start, so that none is read in the middle of play. A
// block that fails is logged and does not affect the others.
class DataBlockPreloader {
 public:
  static void PreloadAll();
};

}  // namespace Game
