#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// The gate to the other worlds: the player who runs into it chooses one.
class ZTL_World_Teleport_Trigger : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  static Ref<Transform> Instance();  // where the guide to the gate leads; none without such a gate

  Ref<Transform> FocusPoint() const { return _entry ? _entry : &GetTransform(); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;
  void OnCollisionEnterFunc(Ref<Character> character) override;

 private:
  bool _isPointerTarget = false;
  Ref<Transform> _entry;
};

}  // namespace Game
