#pragma once

namespace Game {

// stand-in: pets that walk along
class Pet_Updater {
 public:
  static void TickUpdate(float /*seconds*/) {}
};

}  // namespace Game
