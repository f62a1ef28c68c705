#pragma once

#include "engine/scene/component.h"

namespace Game {

class Item_Asset;

// The only things that bots may carry in this scene.
class CamoTower_WeaponTest : public Component {
 public:
  void Describe(Fields& fields) override { fields("_override", _override); }
  void OnStart() override;  // after the minigame's item rules have been set

 private:
  std::vector<Shared<Item_Asset>> _override;
};

}  // namespace Game
