#pragma once

#include <vector>

#include "engine/core/ref.h"

namespace Game {

class Character;

// All characters in the scene, in the order of their start.
class Character_Static {
 public:
  static const std::vector<Ref<Character>>& Characters();
  static void Register(const Ref<Character>& character);
  static void Unregister(const Ref<Character>& character);
};

}  // namespace Game
