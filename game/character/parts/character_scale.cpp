/*
 * Hands a size on to the CharacterKC it belongs to, searched first among the parents and then
 * among the children, and remembered for later calls.
 */
#include "game/character/parts/character_scale.h"

#include "engine/core/type_registry.h"
#include "game/character/motor/character_kc.h"

namespace Game {

REGISTER_TYPE(Character_Scale, "Game.Character_Scale", Component);

void Character_Scale::Describe(Fields& fields) {
  fields("_scale", _scale);
  fields("_duration", _duration);
  fields("_controller", _controller);
}

void Character_Scale::Apply(float scale, float duration) {
  // Zero and negative sizes end up at 0.01.
  _scale = std::max(scale, 0.01f);
  if (!_controller) _controller = GetInParents<CharacterKC>(true);
  if (!_controller) _controller = GetInChildren<CharacterKC>(true);
  if (_controller) _controller->SetScale(_scale, duration);
}

}  // namespace Game
