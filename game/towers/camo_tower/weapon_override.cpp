/*
 * Hands the scene's own list of items to Item_Static as the available ones when it starts.
 */
#include "game/towers/camo_tower/weapon_override.h"

#include "engine/core/type_registry.h"
#include "game/character/item/item_static.h"

namespace Game {

REGISTER_TYPE(CamoTower_WeaponTest, "Game.CamoTower_WeaponTest", Component);

void CamoTower_WeaponTest::OnStart() { Item_Static::OverrideAvailableItems(_override); }

}  // namespace Game
