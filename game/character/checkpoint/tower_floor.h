#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/character_events.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// One floor of a tower.
class Tower_Floor : public MonoCached {};

// Sets the current floor of characters that come in.
class Tower_Fall_Detector : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  void OnRevive(const Event_Character_Revive* event);

  Ref<Tower_Floor> _towerFloor;  // the one below it unless authored
};

// The goal: a player who arrives here has won.
class Tower_WinDetector : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void OnTriggerEnterFunc(Ref<Character> character) override;
};

}  // namespace Game
