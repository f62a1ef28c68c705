#pragma once

namespace Game {

// Cups that the course's events pay, with a message and a sound. Amounts of 0 or less give nothing.
class CupReward {
 public:
  static void Grant(double cups);
  static void GrantInEvent(double cups);  // counts for the timed event's result, too
};

}  // namespace Game
