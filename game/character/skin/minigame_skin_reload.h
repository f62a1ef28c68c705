#pragma once

#include "engine/scene/component.h"

namespace Game {

// Puts the player into a normal skin for the time of a minigame and after it.
class Minigame_Skin_Reload : public Component {
 public:
  void OnCreate() override { EquipNormal(); }
  void OnDestroy() override { EquipNormal(); }

 private:
  static void EquipNormal();
};

}  // namespace Game
