#pragma once

#include "game/character/pets/pet_parts.h"

namespace Game {

// Keeps a pet at the player's heels, however fast the player is.
class Pet_Follower : public Pet_Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnTick(float seconds);

  Vec3 _place{0.9f, 0, -0.7f};  // where it walks, seen from the player
  float _rest = 1.5f;           // metres from there, within which it stands still
  float _lost = 30;             // metres; from further away it is put back at once
  float _left = 4;              // the same where no ground leads to the player
};

}  // namespace Game
