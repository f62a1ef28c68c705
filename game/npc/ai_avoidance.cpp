/*
 * Casts three rays from the character and tells from them whether a wall, a low wall or a fall
 * lies ahead. The first question in a frame casts them all; later ones in that frame reuse the
 * hits, even if the character has moved since.
 */
#include "game/npc/ai_avoidance.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/motor/ladder.h"
#include "game/npc/ai.h"
#include "game/npc/factory_ai.h"
#include "game/obstacles/tag.h"

namespace Game {

REGISTER_TYPE(AI_Avoidance, "Game.AI_Avoidance", MonoCached);

constexpr Vec3 kLowRayEnd{0, 0.1f, 1};
// A surface counts as a wall from this angle between its normal and the character's up: a 30
// degree ramp gives 30 and passes, an upright wall gives 90.
constexpr float kSteepestSlope = 45 - 0.01f;  // degrees, with room for rounding

void AI_Avoidance::Describe(Fields& fields) {
  AI_Component::Describe(fields);
  fields("_checkBlockStart", _checkBlockStart);
  fields("_checkBlockEnd", _checkBlockEnd);
  fields("_checkFallStart", _checkFallStart);
  fields("_checkFallEnd", _checkFallEnd);
}

void AI_Avoidance::Look() {
  if (std::exchange(_lastCacheFrame, Clock::Frame()) == Clock::Frame()) return;
  _cachedBlockHit = Cast(_checkBlockStart, _checkBlockEnd);
  _cachedFallHit = Cast(_checkFallStart, _checkFallEnd);
  _cachedBlockKillHit = Cast(_checkBlockStart, kLowRayEnd);
}

std::optional<RayHit> AI_Avoidance::Cast(const Vec3& from, const Vec3& to) {
  const Transform& place = AI()->Character()->GetTransform();
  const Vec3 start = place.PointToWorld(from), way = place.PointToWorld(to) - start;
  return Physics::Raycast(start, Normalized(way), glm::length(way),
                          Factory_AI::AvoidanceLayerObstacle());
}

bool AI_Avoidance::IsWall(const std::optional<RayHit>& hit) {
  return hit && !LadderExtension::IsLadder(hit->collider) &&
         Angle(hit->normal, AI()->Character()->GetTransform().Up()) >= kSteepestSlope;
}

bool AI_Avoidance::IsObstacleAhead() {
  Look();
  return IsWall(_cachedBlockHit);
}
bool AI_Avoidance::IsObstacleKill() {
  Look();
  return IsWall(_cachedBlockKillHit);
}
bool AI_Avoidance::IsFallAhead() {
  Look();
  // By default the ray ends 0.5 below the character's origin, so ground 0.3 lower is found, while
  // a drop of 0.8 counts as a fall.
  return !_cachedFallHit || Tag_Extensions::HasTag(_cachedFallHit->collider, Tag_Type::Kill);
}

}  // namespace Game
