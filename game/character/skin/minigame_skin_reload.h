#pragma once

#include "engine/scene/component.h"

namespace Game {

// Puts the last normal skin on a player who wears neither a normal nor a VIP one, at the start of a
// minigame and after it.
class Minigame_Skin_Reload : public Component {
 public:
  void OnCreate() override { EquipNormal(); }
  void OnDestroy() override { EquipNormal(); }

 private:
  static void EquipNormal();
};

}  // namespace Game
