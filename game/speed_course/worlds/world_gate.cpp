/*
 * Opens the world popup, and publishes the focus point of a gate marked as pointer target, which
 * the arrow guide gets through Instance.
 */
#include "game/speed_course/worlds/world_gate.h"

#include "engine/core/type_registry.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(ZTL_World_Teleport_Trigger, "Game.ZTL_World_Teleport_Trigger", MonoCached);

static RunStatic<Ref<Transform>> s_guided;

Ref<Transform> ZTL_World_Teleport_Trigger::Instance() { return *s_guided; }

void ZTL_World_Teleport_Trigger::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_isPointerTarget", _isPointerTarget);
  fields("_entry", _entry);
}

void ZTL_World_Teleport_Trigger::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (_isPointerTarget) *s_guided = FocusPoint();
}

void ZTL_World_Teleport_Trigger::OnDestroy() {
  // Cleared only while it is still this gate's point, so a gate that registered later stays the
  // target.
  if (_isPointerTarget && *s_guided == FocusPoint()) *s_guided = nullptr;
}

void ZTL_World_Teleport_Trigger::OpenPopup() { Factory_Zoomtile::ShowWorldPopup(); }

}  // namespace Game
