/*
 * Turns an explosion into one push on a 2D body that fades linearly from full force at the centre
 * to none at the radius.
 */
#include "legacy/extensions.h"

namespace Yarnkit {

void ExtensionsRigidbody2D::AddExplosionForce(RigidBody2D& body, float explosionForce,
                                              const Vec2& explosionPosition, float explosionRadius,
                                              float upwardsModifier, ForceMode mode) {
  Vec2 away = body.Position() - explosionPosition;
  float distance = glm::length(away);
  // This also keeps a radius of zero away from the division below.
  if (distance >= explosionRadius) return;
  away.y += upwardsModifier;
  if (distance == 0 && upwardsModifier == 0) away = {0, 1};
  body.AddForce(Normalized(away) * (explosionForce * (1 - distance / explosionRadius)), mode);
}

}  // namespace Yarnkit
