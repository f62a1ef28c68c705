#pragma once

#include <unordered_set>

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// Sends whoever touches it to another teleporter, or to a place. To go back, one has to leave the
// other teleporter first.
class Teleporter : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  Event<Ref<Character>> eventCharacterTeleport;  // right after the move

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override { Teleport(character); }
  void OnCollisionEnterFunc(Ref<Character> character) override { Teleport(character); }

 private:
  Task<> Teleport(Ref<Character> character);
  Ref<Transform> Exit() const;
  bool IsInside(const Ref<Character>& character) const;

  Ref<Teleporter> _otherTeleporter;
  Ref<Transform> _destination;  // used when there is no other teleporter
  float _fadeOutDuration = 0.2f, _fadeInDuration = 0.2f;

  Ref<Collider> _teleporterCollider;
  std::vector<Ref<Character>> _waitingForExitCharacters;
};

}  // namespace Game
