#pragma once

#include "engine/scene/component.h"

namespace Game {

class Item_Asset;

// The things that bots may carry in this scene, instead of everything.
class CamoTower_WeaponTest : public Component {
 public:
  void Describe(Fields& fields) override { fields("_override", _override); }
  void OnStart() override;  // the item rules have been set up by then

 private:
  std::vector<Shared<Item_Asset>> _override;
};

}  // namespace Game
