#pragma once

#include <string>
#include <vector>

namespace Game {

// stand-in: owned boosts
class Data_Shop {
 public:
  static std::vector<std::string> PurchasedBoosts() { return {}; }
  static double EquippedBoostMultiplier() { return 0; }
  static void EnsureBoostRestocked(bool /*grantInitialItem*/) {}
};

}  // namespace Game
