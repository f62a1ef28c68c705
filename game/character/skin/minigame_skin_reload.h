#pragma once

#include "engine/scene/component.h"

namespace Game {

// Gives a player who wears neither a normal nor a VIP skin its last normal one, for the time of a
// minigame and after it.
class Minigame_Skin_Reload : public Component {
 public:
  void OnCreate() override { EquipNormal(); }
  void OnDestroy() override { EquipNormal(); }

 private:
  static void EquipNormal();
};

}  // namespace Game
