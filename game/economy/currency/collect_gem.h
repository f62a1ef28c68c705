#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// Things in the world that characters pick up by touching them.
class Collect : public Parlex::OptCollisionRegister<ICharacterCollidable> {};

// Gems that lie in a world and come back after a while. The first time that the player takes one of
// them, it is worth a different amount.
class Collect_Gem : public Collect {
 public:
  const std::string& GUID() const { return _GUID; }
  void GenerateGUID(bool forceMode);  // for authors; keeps an existing one unless forced
  void OnRespawn();

  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  std::string _GUID;  // of this gem in the saves
  Vec2 _valueRange{200, 800};
  int _value = 500;
  float _respawnTimeInSeconds = 20;
  TweenHandle _pTweenRespawn;
};

}  // namespace Game
