#pragma once

#include <optional>

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "game/character/i_character_collidable.h"

namespace Game {

struct Event_AI_ConstructAllowed;

// What lone warriors guard while it gives something away.
class IGuarded {
 public:
  virtual ~IGuarded() = default;
  virtual bool IsFreeAvailable() const = 0;
};

// A box in a level with its own warriors, which fight everybody inside. Only one of them at a time
// attacks the player.
class Area_Battle : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  Event<Ref<Character>> OnWarriorSpawned;

  const Ref<Transform>& RespawnPoint() const { return _respawnPoint; }
  const Ref<Component>& ShopStand() const { return _shopStand; }  // an IGuarded
  bool IsContains(const Ref<Character>& character) const;
  Vec3 GetRandomPoint() const;
  Vec3 NearestInside(const Vec3& point) const;
  // Whether a character can be fought now. Warriors that nobody sees rest, and players behind a
  // popup are left alone.
  static bool CanFight(const Ref<Character>& character);
  // A random opponent; none when nobody else inside can fight.
  Ref<Character> GetRandomCharacter(const Ref<Character>& exclude) const;
  // The player, while one of the warriors attacks it; else none.
  const Ref<Character>& CharacterFocusingOnPlayer() const { return _characterFocusingOnPlayer; }
  void SetCharacterFocusingOnPlayer(const Ref<Character>& player) {
    _characterFocusingOnPlayer = player;
  }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  struct Box {
    Vec3 center, size;
    Quat rotation;
  };
  Box Measure() const;
  void OnConstructAllowed(const Event_AI_ConstructAllowed*) { _spawning = SpawnWarriors(); }
  Task<> SpawnWarriors();
  float ChanceOfPlayer() const;

  Ref<SceneObject> _overrideAI;  // instead of the common warrior
  Ref<Transform> _respawnPoint;
  int _npcCount = 5;
  Ref<Component> _shopStand;
  bool _forceSpawnWarrior = false;  // spawns the warriors without waits between them
  bool _overrideRateAttackPlayer = false;
  float _overrideRateAttackPlayerValue = 0;

  Task<> _spawning;
  std::optional<Box> _box;  // set when its warriors come
  std::vector<Ref<Character>> _charactersInArea;
  Ref<Character> _characterPlayer, _characterFocusingOnPlayer;
};

}  // namespace Game
