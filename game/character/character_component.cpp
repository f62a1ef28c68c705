/*
 * Finds the character that a part belongs to, looking among its children before its parents. What
 * was found is kept, so later calls search again only while the kept reference is empty.
 */
#include "game/character/character_component.h"

#include "game/character/character.h"

namespace Game {

Ref<Game::Character> Character_Component::Character() {
  if (!IsAlive()) return {};
  if (!_character) _character = GetInChildren<Game::Character>(true);
  if (!_character) _character = GetInParents<Game::Character>(true);
  return _character;
}

bool Character_Component::IsPlayer() {
  if (!IsAlive()) return false;
  if (!_characterEventSource) _characterEventSource = GetInChildren<ICharacterEventSource>(true);
  if (!_characterEventSource) _characterEventSource = GetInParents<ICharacterEventSource>(true);
  return _characterEventSource && _characterEventSource->IsPlayer();
}

}  // namespace Game
