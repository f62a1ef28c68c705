#include "game/character/skin/character_skin.h"

#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"

namespace Game {

REGISTER_TYPE(Character_Skin, "Game.Character_Skin", MonoCached);

void Character_Skin::Describe(Fields& fields) {
  fields("_animator", _animator);
  fields("_ragdollCameraFollower", _ragdollCameraFollower);
}

// Its model's parts become objects, so that they can be moved and can hold things.
void Character_Skin::OnCreate() {
  for (const Ref<BodyRenderer>& body : Owner().GetAllInChildren<BodyRenderer>(true))
    body->MakeParts();
}

Ref<::Animator> Character_Skin::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  return _animator;
}

}  // namespace Game
