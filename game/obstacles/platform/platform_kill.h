/*
 * Declares a component that answers collisions and triggers alike by one private Kill, which
 * decides by the authored type whether an immortal character dies too.
 */
#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"
#include "game/character/killer_type.h"

namespace Game {

// Kills the characters that touch it.
class PlatformKill : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  bool Strikes() const override { return true; }
  void OnCollisionEnterFunc(Ref<Character> character) override { Kill(character); }
  void OnTriggerEnterFunc(Ref<Character> character) override { Kill(character); }

 private:
  void Kill(const Ref<Character>& character) const;

  // The default spares immortal characters.
  Killer_Type _type = Killer_Type::Obstacle;
};

}  // namespace Game
