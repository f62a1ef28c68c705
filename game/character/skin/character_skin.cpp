#include "game/character/skin/character_skin.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Character_Skin, "Game.Character_Skin", MonoCached);

void Character_Skin::Describe(Fields& fields) {
  fields("_animator", _animator);
  fields("_ragdollCameraFollower", _ragdollCameraFollower);
}

Ref<::Animator> Character_Skin::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  return _animator;
}

}  // namespace Game
