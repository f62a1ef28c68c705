#pragma once

namespace Game {

// Cups that the course pays, with a message and a sound: at its end and in its events. Amounts of 0
// or less give nothing.
class CupReward {
 public:
  static double Multiplied(double cups);  // doubled if the player has watched an ad for that
  static void Grant(double cups);         // multiplies them
  static void GrantInEvent(double cups);  // counts for the timed event's result, too
};

}  // namespace Game
