#pragma once

#include <vector>

#include "engine/core/ref.h"

namespace Game {

class Character;

// All characters of the game, in the order in which they came.
class Character_Static {
 public:
  static const std::vector<Ref<Character>>& Characters();
  static void Register(const Ref<Character>& character);
  static void Unregister(const Ref<Character>& character);
};

}  // namespace Game
