#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// The gate back to the stages that the player has reached. The choice is open while the player
// stands in it.
class ZTL_Teleport_Gate : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnCollisionEnterFunc(Ref<Character> character) override;
  void OnCollisionExitFunc(Ref<Character> character) override;

 private:
  Ref<SceneObject> _root;  // shown in worlds that have stages
};

}  // namespace Game
