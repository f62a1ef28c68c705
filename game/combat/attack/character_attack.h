/*
 * Answers attack queries with a refusal or zero and ignores commands, so nothing here ever starts
 * an attack.
 */
#pragma once

#include "game/character/character_component.h"

namespace Game {

// stand-in: swings, throws and shots
class Character_Attack : public Character_Component {
 public:
  void Attack() {}
  bool IsAttackAllowed() { return false; }
  float AtkRange() { return 0; }
  void SetAttackRangeMultiplier(float) {}
  bool IsAnimatingAttack() const { return false; }
  void SetForceKillWhenHit(bool) {}
};

}  // namespace Game
