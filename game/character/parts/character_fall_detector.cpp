/*
 * Measures at each tick how far a character is below its last support and kills it beyond a
 * threshold. While it is supported, the reference height moves along with it. Optionally a ray
 * looks for ground first, and a hit starts the measurement afresh instead of killing.
 */
#include "game/character/parts/character_fall_detector.h"

#include <algorithm>
#include <array>

#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_config.h"

namespace Game {

REGISTER_TYPE(CharacterFallDetector, "Game.CharacterFallDetector", MonoCached);

void CharacterFallDetector::Describe(Fields& fields) {
  fields("_threshold", _threshold);
  fields("_raycastCheckGround", _raycastCheckGround);
  fields("_raycastCheckGroundDistance", _raycastCheckGroundDistance);
}

void CharacterFallDetector::OnCreate() {
  if (!Character()) return;
  BeginFall();
  Character()->EventRevive().Add(this, &CharacterFallDetector::BeginFall);
  Character()->EventTick.Add(this, &CharacterFallDetector::Watch);
  // Characters other than the player always start with 5, whatever was set before.
  if (!IsPlayer()) _threshold = 5;
}

void CharacterFallDetector::BeginFall() { _groundY = Character()->GetTransform().Position().y; }

bool CharacterFallDetector::IsSupported() {
  const Ref<CharacterKC>& controller = Character()->Controller();
  // Ladders and flying carpets count as support too, so a long way down on them is no fall.
  return controller && (controller->IsStableOnGround() ||
                        controller->CurrentState() == CharacterKC::State::ClimbingLadder ||
                        controller->CurrentState() == CharacterKC::State::FlyCarpet);
}

void CharacterFallDetector::Watch() {
  if (!IsEnabled() || Character()->IsDead()) return;
  if (IsSupported()) return BeginFall();
  // With support at height 12 and a threshold of 10, nothing happens down to 2, and 2 itself is
  // still allowed.
  if (Character()->GetTransform().Position().y >= _groundY - _threshold) return;
  if (_raycastCheckGround && IsGroundBelow(GetTransform().Position(), _raycastCheckGroundDistance,
                                           Factory_Config::LayerDefault()))
    return BeginFall();
  Character()->Kill(Killer_Type::Fall);
  EventFallDead.Raise();
}

bool CharacterFallDetector::IsGroundBelow(const Vec3& place, float distance, LayerMask layers) {
  std::array<RayHit, 32> hits;
  // All hits are searched, not just the nearest, as a loose limb may lie between the character and
  // the floor. Colliders without a body and kinematic bodies count as ground.
  return std::ranges::any_of(Physics::RaycastAll(place, -kUp, distance, hits, layers),
                             [](const RayHit& hit) {
                               Ref<RigidBody> body = hit.collider->Body();
                               return !body || body->IsKinematic();
                             });
}

}  // namespace Game
