/*
 * Keeps the list of characters in the order of registration. Reading it first drops references
 * that have become empty, so a further call to Characters or Register can invalidate iterators
 * that a caller still holds.
 */
#include "game/character/character_static.h"

#include "engine/core/run_static.h"
#include "game/character/character.h"

namespace Game {

namespace {

RunStatic<std::vector<Ref<Character>>> s_characters;

}  // namespace

const std::vector<Ref<Character>>& Character_Static::Characters() {
  std::erase_if(*s_characters, [](const Ref<Character>& character) { return !character; });
  return *s_characters;
}

void Character_Static::Register(const Ref<Character>& character) {
  if (character && std::ranges::find(Characters(), character) == s_characters->end())
    s_characters->push_back(character);
}

void Character_Static::Unregister(const Ref<Character>& character) {
  std::erase(*s_characters, character);
}

}  // namespace Game
