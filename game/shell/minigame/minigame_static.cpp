/*
 * Keeps the current minigame and the trail switch for the run, and derives from the type what the
 * game allows.
 */
#include "game/shell/minigame/minigame_static.h"

#include "engine/core/run_static.h"

namespace Game {

static RunStatic<Parlex::DataValue<Minigame_Type>> s_type;
// Trails are available until something switches them off, hence the explicit starting value.
static RunStatic<Parlex::DataValue<bool>> s_isTrailAvailable{
    [] { return Parlex::DataValue<bool>(true); }};

Parlex::DataValue<Minigame_Type>& Minigame_Static::Type() { return *s_type; }
Parlex::DataValue<bool>& Minigame_Static::IsTrailAvailable() { return *s_isTrailAvailable; }

bool Minigame_Static::IsWeaponAllowedForType(Minigame_Type type) {
  // Lists the exceptions, so a newly added type allows weapons. It judges its argument, not the
  // current minigame.
  return type != Minigame_Type::EasyObby && type != Minigame_Type::MonsterTower &&
         type != Minigame_Type::PaintKeyboard;
}
bool Minigame_Static::IsShieldReviveAllowed() { return Type().Value() != Minigame_Type::Zoomtile; }
bool Minigame_Static::IsAnyoneStruck() { return Type().Value() != Minigame_Type::PaintKeyboard; }
bool Minigame_Static::ShouldAbandonHighWaypoint() {
  return Type().Value() == Minigame_Type::Zoomtile;
}

}  // namespace Game
