#pragma once

#include <limits>
#include <optional>
#include <span>

#include "engine/physics/collider.h"
#include "engine/scene/layers.h"

struct RayHit {
  Ref<Collider> collider;
  Vec3 point{0, 0, 0};
  Vec3 normal{0, 0, 0};  // out of the surface
  float distance = 0;
};

enum class Triggers { LeaveOut, Include };

// Ray casts, sweeps and overlap tests against the colliders of the world. Nothing here allocates.
// What a ray or shape touches at its start is not reported; a cast of length zero hits nothing.
class Physics {
 public:
  static constexpr float kEndless = std::numeric_limits<float>::infinity();

  static const Vec3& Gravity();  // (0, -9.81, 0) unless set
  static void SetGravity(const Vec3& gravity);

  static std::optional<RayHit> Raycast(const Vec3& origin, const Vec3& direction,
                                       float distance = kEndless,
                                       LayerMask mask = LayerMask::Everything(),
                                       Triggers triggers = Triggers::LeaveOut);
  // All hits, the nearest first. A buffer that is too small gets the nearest ones. Returns the
  // filled part of the buffer.
  static std::span<RayHit> RaycastAll(const Vec3& origin, const Vec3& direction, float distance,
                                      std::span<RayHit> buffer,
                                      LayerMask mask = LayerMask::Everything(),
                                      Triggers triggers = Triggers::LeaveOut);

  static std::optional<RayHit> BoxCast(const Vec3& center, const Vec3& halfExtents,
                                       const Quat& rotation, const Vec3& direction,
                                       float distance = kEndless,
                                       LayerMask mask = LayerMask::Everything(),
                                       Triggers triggers = Triggers::LeaveOut);
  static std::optional<RayHit> SphereCast(const Vec3& center, float radius, const Vec3& direction,
                                          float distance = kEndless,
                                          LayerMask mask = LayerMask::Everything(),
                                          Triggers triggers = Triggers::LeaveOut);

  // In the order in which the colliders were created.
  static std::span<Ref<Collider>> OverlapSphere(const Vec3& center, float radius,
                                                std::span<Ref<Collider>> buffer,
                                                LayerMask mask = LayerMask::Everything(),
                                                Triggers triggers = Triggers::LeaveOut);
  // `first` and `second` are the centres of its round ends.
  static std::span<Ref<Collider>> OverlapCapsule(const Vec3& first, const Vec3& second,
                                                 float radius, std::span<Ref<Collider>> buffer,
                                                 LayerMask mask = LayerMask::Everything(),
                                                 Triggers triggers = Triggers::LeaveOut);
};
