/*
 * Keeps the names shared between code and animation controllers in one place, with the parameters
 * turned into ids once, so that callers pass an int instead of a string. A name changed here must
 * be changed in the controllers as well.
 */
#pragma once

#include "engine/animation/animation_controller.h"

namespace Game {

// The names that figures' animation controllers use.
struct HashDictionary {
  static constexpr char HasWeaponStr[] = "HasWeapon";  // a state
  static inline const int VelocityX = AnimationId("VelocityX");
  static inline const int VelocityZ = AnimationId("VelocityZ");
  static inline const int SpeedMultiplier = AnimationId("SpeedMultiplier");
  static inline const int ClimbY = AnimationId("ClimbY");
  static inline const int IsClimbing = AnimationId("IsClimbing");
  static inline const int IsJumping = AnimationId("IsJumping");
  static inline const int IsJumpingDouble = AnimationId("IsJumpingDouble");
  static inline const int IsHeroLanding = AnimationId("IsHeroLanding");
  static inline const int IsHolding = AnimationId("IsHolding");
  static inline const int IsRunning = AnimationId("IsRunning");
  // The one id whose text differs from its constant: in a controller, look for SlashEnd.
  static inline const int Block = AnimationId("SlashEnd");
  static inline const int TriggerAttack = AnimationId("TriggerAttack");
  static inline const int MotionType = AnimationId("MotionType");
  static inline const int AttackType = AnimationId("AttackType");
  static inline const int AttackMotion = AnimationId("AttackMotion");
  // The same text as HasWeaponStr, here as an id.
  static inline const int HasWeapon = AnimationId("HasWeapon");
  // Players and other characters are animated on different layers, so code for both must pick the
  // layer by character.
  static constexpr int NpcAnimatorLayer = 0;
  static constexpr int PlayerAnimatorLayer = 1;
  static constexpr char ItemShoesSpeedSource[] = "item_shoes";
  static constexpr char ItemWeaponSpeedSource[] = "item_weapon";
};

}  // namespace Game
