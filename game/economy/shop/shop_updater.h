#pragma once

namespace Game {

// stand-in: shop stands in the worlds, with offers that end
class Shop_Updater {
 public:
  static void TickUpdate(float /*seconds*/) {}
};

}  // namespace Game
