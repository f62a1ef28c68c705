#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "game/character/i_character_collidable.h"
#include "game/presentation/fx/effect_type.h"

namespace Game {

// Catches characters that touch it, draws them up in a spiral around the place where they were
// caught, and throws them away. When it ends, all of them get up where they are.
class Tornado : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Ref<Game::Character>& Character() const { return _owner; }  // the one it never catches
  void SetOwner(const Ref<Game::Character>& owner) { _owner = owner; }

  void OnTriggerEnterFunc(Ref<Game::Character> character) override;

  void Describe(Fields& fields) override;
  void OnDisable() override;

 private:
  Task<> Pull(Ref<Game::Character> character);
  void Launch(const Ref<Game::Character>& character, const Vec3& center) const;

  Effect_Type _effect = Effect_Type::None;
  float _pullDuration = 2;
  float _spinSpeed = 720;  // degrees a second
  float _startRadius = 3, _endRadius = 0.5f;
  float _upwardHeight = 3;  // over the centre, at the end
  float _launchForce = 12;
  float _ragdollPostLaunchDuration = 1.2f;

  Ref<Game::Character> _owner;
  std::vector<std::pair<Ref<Game::Character>, Task<>>> _caught;  // since it was enabled
};

}  // namespace Game
