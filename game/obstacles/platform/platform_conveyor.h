#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A belt that pushes the characters on it.
class PlatformConveyor : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Generate();  // stretches the visible belt to its size

  void Describe(Fields& fields) override;
  void OnFixedUpdate() override;
  void OnCollisionEnterFunc(Ref<Character> character) override { _characters.push_back(character); }
  void OnCollisionExitFunc(Ref<Character> character) override { Remove(character); }
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override { Remove(character); }

 private:
  void Remove(const Ref<Character>& character);
  Vec3 PushFor(Character& character) const;

  Ref<Transform> _conveyor;
  int _size = 5;  // metres of belt
  bool _reverseDirection = false;
  float _velocity = 700;
  bool _addMoveDirectionBoost = false;  // pushes a walking character in its own direction
  float _moveDirectionBoostVelocity = 700;
  std::optional<Vec3> _conveyorBaseScale;
  std::vector<Ref<Character>> _characters;
};

}  // namespace Game
