#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/checkpoint/i_checkpoint.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A checkpoint of the open world: the player who enters it doesn't fall back behind it.
class Checkpoint : public Parlex::OptCollisionRegister<ICharacterCollidable>, public ICheckpoint {
 public:
  int Index() const override { return _index; }
  Transform& Place() const override { return GetTransform(); }

  void OnTriggerEnterFunc(Ref<Character> character) override;
  void Describe(Fields& fields) override;

 private:
  int _index = 0;
};

}  // namespace Game
