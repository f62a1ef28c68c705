/*
 * Sets its object's active state by whether one world is unlocked, at creation and again when the
 * stored flag changes.
 */
#include "game/speed_course/worlds/ui_active_by_world.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(UI_Active_By_World, "Game.UI_Active_By_World", Component);

void UI_Active_By_World::Describe(Fields& fields) { fields("_worldID", _worldID); }

void UI_Active_By_World::OnCreate() {
  Parlex::DataValue<bool>& isUnlocked = Data_Zoomtile::GetWorldUnlocked(_worldID);
  isUnlocked.OnValueChanged.Add(this, &UI_Active_By_World::Apply);
  // The first state is applied by hand; the subscription covers the changes after it.
  Apply(isUnlocked.Value());
}

// The first world is open even if nothing is saved about it.
void UI_Active_By_World::Apply(const bool&) {
  Owner().SetActive(Factory_Zoomtile::IsWorldUnlocked(_worldID));
}

}  // namespace Game
