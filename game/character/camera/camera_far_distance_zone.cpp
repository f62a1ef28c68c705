/*
 * Sets the far clip of the third-person camera from the zones that the player is in. Entering and
 * leaving edit the shared list s_active and then let ApplyDeepest choose again, so the choice
 * changes at those moments and not while the player walks about inside.
 */
#include "game/character/camera/camera_far_distance_zone.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(CameraFarDistanceZone, "Game.CameraFarDistanceZone", MonoCached);

static RunStatic<std::vector<Ref<CameraFarDistanceZone>>> s_active;  // in order of entry

void CameraFarDistanceZone::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_farDistance", _farDistance);
}

void CameraFarDistanceZone::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  if (std::ranges::find(*s_active, Ref(this)) == s_active->end()) s_active->push_back(this);
  ApplyDeepest(character->GetTransform().Position());
}

void CameraFarDistanceZone::OnTriggerExitFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  std::erase(*s_active, Ref(this));
  ApplyDeepest(character->GetTransform().Position());
}

void CameraFarDistanceZone::ApplyDeepest(const Vec3& position) {
  // Destroyed zones go first, since DepthOf is called on those left. A tie goes to the zone
  // entered later.
  std::erase_if(*s_active, [](const Ref<CameraFarDistanceZone>& zone) { return !zone; });
  Ref<CameraFarDistanceZone> deepest;
  for (const Ref<CameraFarDistanceZone>& zone : *s_active)
    if (!deepest || zone->DepthOf(position) >= deepest->DepthOf(position)) deepest = zone;
  Ref<CameraThirdPerson> rig = CameraManager::CameraThirdPerson();
  if (deepest && rig) rig->SetFarClip(static_cast<float>(deepest->_farDistance));
}

// The distance to the nearest face of the axis-aligned box. In a box from 0 to 10 on each axis the
// point (3, 5, 9) is 1 deep; with x = 12 it would be -2. A zone without a collider loses to one
// that has it.
float CameraFarDistanceZone::DepthOf(const Vec3& position) const {
  if (_colliders.empty() || !_colliders.front()) return -std::numeric_limits<float>::infinity();
  Bounds bounds = _colliders.front()->WorldBounds();
  Vec3 depth = glm::min(position - bounds.Min(), bounds.Max() - position);
  return std::min({depth.x, depth.y, depth.z});
}

}  // namespace Game
