#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A ball around a character, as wide as its weapon reaches. It knows which characters are near
// enough to be hit.
class Character_OtherDetector : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  using Characters = std::vector<Ref<Character>>;

  // How likely an NPC is to attack the player, 0 to 1. Set by Factory_AI.
  static inline float (*ProbAttackPlayer)() = [] { return 1.0f; };

  bool IsContainsPlayer() const;
  // Whether this NPC may attack the player now. Decided by chance at every call, so that NPCs hold
  // back.
  bool IsPlayerAttackable() const;
  bool OverlooksPlayer() const;          // by chance, when the player wears a cape
  const Characters& GetSnapshotArray();  // those inside at this moment; some may have died

  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override { UpdateRadius(); }

 private:
  void UpdateSnapshotIfDirty();
  void UpdateRadius();
  void OnRangeChanged(const float&) { UpdateRadius(); }

  Ref<Character> _character;  // the nearest above it when none is authored
  Characters _characters, _snapshot;
  bool _snapshotDirty = true;
};

}  // namespace Game
