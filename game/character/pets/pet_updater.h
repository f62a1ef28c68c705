#pragma once

#include "engine/core/ref.h"

namespace Game {

class Pet;

// Updates all pets. One that fails doesn't stop the others.
class Pet_Updater {
 public:
  static void TickUpdate(float seconds);

  static void Register(const Ref<Pet>& pet);
  static void Unregister(const Ref<Pet>& pet);
  static int Count();
  static void Clear();
};

}  // namespace Game
