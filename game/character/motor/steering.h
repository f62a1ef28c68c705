#pragma once

#include "game/character/motor/factory_character_kc.h"

class Motor;

namespace Game {

// What all controllers of characters have in common.
class Steering {
 public:
  // The share of the way to a goal that one step makes at this rate.
  static float Approach(float rate, float delta);

  // Corrects the up axis by a share of the way.
  static void TurnUp(Motor& motor, Quat& rotation, OrientationBonusMethod method,
                     const Vec3& gravity, float share);

  static Vec3 AlongGround(const Motor& motor, const Vec3& wish);  // up and down its slopes

  // Pushes a character in the air up to this level speed, and along slopes that are too steep to
  // climb.
  static void PushInAir(const Motor& motor, Vec3& velocity, const Vec3& push, float most);

  // The next "VelocityZ" of a figure. Characters stop at once, but their legs take a moment.
  static float Stride(float shown, float wanted, float delta);

  // Whether a press at this game time may still make its jump. It counts for so many seconds, but
  // for one physics step at least.
  static bool IsPressFresh(double pressedAt, float graceTime);
};

}  // namespace Game
