/*
 * Shows the gate only in worlds with teleports, supplies the popup that PopupGate opens on
 * contact, and closes it when the player steps away.
 */
#include "game/speed_course/teleports/teleport_gate.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/teleports/teleport_popup.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Teleport_Gate, "Game.ZTL_Teleport_Gate", MonoCached);

void ZTL_Teleport_Gate::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_root", _root);
}

void ZTL_Teleport_Gate::OnStart() {
  Shared<ZTL_World_Asset> world = ZTL_Static::World();
  _root->SetActive(world && !world->Teleports().empty());
}

void ZTL_Teleport_Gate::OpenPopup() { Factory_Zoomtile::ShowTeleportPopup(); }

void ZTL_Teleport_Gate::OnCollisionExitFunc(Ref<Character> character) {
  // The popup may already be gone, for instance after a stage was chosen, so the instance is
  // checked first.
  if (character->IsPlayer() && ZTL_Teleport_Popup::HasInstance())
    ZTL_Teleport_Popup::Instance()->CloseAds();
}

}  // namespace Game
