#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace Game {

class Shop_Stand;

// Advances the countdowns of all shop stands.
class Shop_Updater {
 public:
  static Event<>& Tick();  // raised before the stands are updated

  static void Register(const Ref<Shop_Stand>& stand);
  static void Unregister(const Ref<Shop_Stand>& stand);
  static void TickUpdate(float deltaSeconds);
};

}  // namespace Game
