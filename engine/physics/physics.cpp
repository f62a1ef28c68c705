/*
 * Answers ray casts, sweeps and overlap tests against the shapes of the collision world, and hooks
 * the physics steps into the frame loop. The three kinds of cast go through Cast, which flushes
 * the world, visits the shapes near the way and keeps the nearest hits in the caller's buffer;
 * they differ in the test that they hand over, and the two sweeps share Advance for it. Overlaps
 * go through Overlap in the same manner, sorted by the order of the shapes instead of by distance.
 * StartPhysics registers the frame callbacks and gives particle systems their two functions.
 */
#include "engine/physics/physics.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/physics/body_simulation.h"
#include "engine/physics/collision_world.h"
#include "engine/physics/contacts.h"
#include "engine/render/particle_system.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

// Casts are cut to this length. An endless one would otherwise compute its end with infinity, and
// infinity times a zero component of the direction is NaN.
constexpr float kFurthest = 1e6f;

RunStatic<Vec3> s_gravity{[] { return Vec3(0, -9.81f, 0); }};

bool Counts(const ColliderShape& shape, LayerMask mask, Triggers triggers) {
  return mask.Has(shape.Layer()) && (triggers == Triggers::Include || !shape.isTrigger);
}

// Hits in a buffer with the nearest first.
struct Hits {
  std::span<RayHit> buffer;
  // The entries before this index are filled and sorted by distance; it never exceeds the size of
  // the buffer.
  size_t count = 0;
  float furthest;  // hits further away don't count

  // Inserts from the back, so that of two equal distances the earlier hit stays in front. With 3
  // and 7 in a buffer of two, a hit at 5 gets place 1, the 7 drops out and the limit becomes 5.
  void Add(const RayHit& hit) {
    size_t place = count;
    while (place > 0 && buffer[place - 1].distance > hit.distance) --place;
    if (place >= buffer.size()) return;
    if (count < buffer.size()) ++count;
    // The ranges overlap, so they are moved from the back. In a full buffer this overwrites the
    // last entry, which is the furthest.
    std::move_backward(buffer.begin() + static_cast<long>(place),
                       buffer.begin() + static_cast<long>(count) - 1,
                       buffer.begin() + static_cast<long>(count));
    buffer[place] = hit;
    // While there is room every hit within reach counts; once full, a hit has to beat the last
    // entry, and the next test starts with that shorter reach.
    if (count == buffer.size()) furthest = buffer[count - 1].distance;
  }
};

// Tries every shape near the way; the test returns the hit of one of them.
template <class Test>
std::span<RayHit> Cast(const Vec3& origin, const Vec3& direction, float distance,
                       const Vec3& margin, std::span<RayHit> buffer, LayerMask mask,
                       Triggers triggers, Test&& test) {
  // Written as a negation so that a NaN distance is refused too. An infinite distance is fine
  // here, an infinite origin or direction is not.
  if (buffer.empty() || !(distance > 0) || !IsFinite(origin) || !IsFinite(direction)) return {};
  // The caller's direction may have any length; from here on distances count along the unit
  // vector.
  Vec3 way = Normalized(direction);
  if (way == Vec3(0)) return {};
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  Hits hits{buffer, 0, std::min(distance, kFurthest)};
  auto visit = [&](ColliderShape& shape) {
    if (!Counts(shape, mask, triggers)) return;
    RayHit hit;
    // The distance is input and output: the test gets the longest reach that still counts and
    // replaces it with the distance of its hit.
    hit.distance = hits.furthest;
    if (!test(shape, way, hit)) return;
    hit.collider = &shape.collider;
    hits.Add(hit);
  };
  world.VisitRay(origin, way, margin, hits.furthest, visit);
  return buffer.first(hits.count);
}

// How far a shape gets before it touches another; false when it misses or touches at its start.
template <class Measure>
bool Advance(const ColliderShape& other, const Vec3& center, const Vec3& half, const Vec3& way,
             RayHit& hit, Measure&& measure) {
  // A gap below 0.0001 before any movement counts as touching at the start, and such a shape is
  // left out of the sweep altogether.
  if (measure(Vec3(0), nullptr).distance < 1e-4f) return false;
  Gap gap;
  // The search box spans the start and the end of the sweep, widened by the half size: from x = 0
  // over 10 units with half size 1 it reaches from -1 to 11.
  Vec3 end = center + way * hit.distance;
  if (!other.FindTouch(glm::min(center, end) - half, glm::max(center, end) + half, way, 0, measure,
                       hit.distance, gap))
    return false;
  hit.point = gap.point;
  hit.normal = gap.normal;
  // The normal points out of the other surface, so it has to oppose the movement. A shape that
  // slides along a surface or leaves it does not hit it.
  return glm::dot(gap.normal, way) < 0;
}

// Collects the shapes whose measured gap is zero or less, so bare contact counts. The buffer stays
// sorted by insertion; when it is full, the shape with the highest order gives way.
template <class Measure>
std::span<Ref<Collider>> Overlap(const Vec3& from, const Vec3& to, std::span<Ref<Collider>> buffer,
                                 LayerMask mask, Triggers triggers, Measure&& measure) {
  if (buffer.empty() || !IsFinite(from) || !IsFinite(to)) return {};
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  size_t count = 0;
  auto orderOf = [](const Ref<Collider>& collider) { return collider->Shape()->order; };
  world.VisitAll(from, to, [&](ColliderShape& shape) {
    if (!Counts(shape, mask, triggers) || !shape.Overlaps(from, to)) return;
    // In a full buffer a shape with a higher order than the last entry cannot get in, which saves
    // the costlier measurement.
    if (count == buffer.size() && shape.order > orderOf(buffer[count - 1])) return;
    if (measure(shape).distance > 0) return;
    if (count < buffer.size()) ++count;
    // With orders 4, 7 and 9 in a full buffer of three, a shape of order 5 starts at the place of
    // the 9, shifts the 7 there and leaves 4, 5, 7.
    size_t place = count - 1;
    while (place > 0 && orderOf(buffer[place - 1]) > shape.order) {
      buffer[place] = buffer[place - 1];
      --place;
    }
    buffer[place] = &shape.collider;
  });
  return buffer.first(count);
}

// For particle systems: finds what a particle's flight hits first. TellParticleHit then notifies
// the object.
bool FindParticleHit(const Vec3& from, const Vec3& to, LayerMask layers, ParticleSystem::Hit& hit) {
  Vec3 way = to - from;
  // A particle that has not moved gives length zero and so hits nothing. Triggers are left out by
  // default.
  auto found = Physics::Raycast(from, way, glm::length(way), layers);
  if (!found) return false;
  hit = {&found->collider->Owner(), found->point, found->normal};
  return true;
}

// Tells the receivers on the object that was hit and those on its carrier. They are gathered
// before the first call and checked again before each one, because a callback may destroy others.
void TellParticleHit(const Ref<SceneObject>& object, const Ref<SceneObject>& particles) {
  if (!object) return;
  auto receivers = object->GetAll<IParticleReceiver>();
  Ref<ColliderCarrier> carrier = object->GetInParents<ColliderCarrier>(true);
  // Without this check, receivers on an object that is its own carrier would be told twice.
  if (carrier && &carrier->Owner() != object.Get())
    for (auto& receiver : carrier->Owner().GetAll<IParticleReceiver>())
      receivers.push_back(receiver);
  for (const Ref<IParticleReceiver>& receiver : receivers)
    if (receiver) Guarded(object.Get(), [&] { receiver->OnParticleCollision(particles); });
}

bool StartPhysics() {
  ParticleSystem::SetPhysics(&FindParticleHit, &TellParticleHit);
  FrameLoop::Add(FrameSlot::StepBegin, [] { BodySimulation::Get().BeginStep(); });
  FrameLoop::Add(
      FrameSlot::StepBegin, [] { Contacts::Get().BeginStep(); }, 100);
  FrameLoop::Add(FrameSlot::Bodies, [] { BodySimulation::Get().Step(); });
  FrameLoop::Add(FrameSlot::Contacts, [] { Contacts::Get().EndStep(); });
  FrameLoop::Add(FrameSlot::Poses, [] { BodySimulation::Get().ShowPoses(); });
  return true;
}

const EngineModule s_physics(StartOrder::Physics, "physics", &StartPhysics, [] {});

}  // namespace

const Vec3& Physics::Gravity() { return *s_gravity; }

void Physics::SetGravity(const Vec3& gravity) {
  // The old gravity stays in force when the new one is refused.
  if (!IsFinite(gravity)) return Log::Error("a gravity that is not finite is refused");
  *s_gravity = gravity;
}

std::span<RayHit> Physics::RaycastAll(const Vec3& origin, const Vec3& direction, float distance,
                                      std::span<RayHit> buffer, LayerMask mask, Triggers triggers) {
  return Cast(origin, direction, distance, Vec3(0), buffer, mask, triggers,
              [&](const ColliderShape& shape, const Vec3& way, RayHit& hit) {
                if (!shape.Raycast(origin, way, hit.distance, hit.normal)) return false;
                hit.point = origin + way * hit.distance;
                return true;
              });
}

// With a buffer of one, each hit found shortens the reach for the shapes after it, so the nearest
// remains.
std::optional<RayHit> Physics::Raycast(const Vec3& origin, const Vec3& direction, float distance,
                                       LayerMask mask, Triggers triggers) {
  RayHit hit;
  if (RaycastAll(origin, direction, distance, {&hit, 1}, mask, triggers).empty())
    return std::nullopt;
  return hit;
}

std::optional<RayHit> Physics::BoxCast(const Vec3& center, const Vec3& halfExtents,
                                       const Quat& rotation, const Vec3& direction, float distance,
                                       LayerMask mask, Triggers triggers) {
  // Refuses zero, negative and NaN extents alike.
  if (!(halfExtents.x > 0 && halfExtents.y > 0 && halfExtents.z > 0)) return std::nullopt;
  BoxCore box{center, glm::mat3_cast(rotation), halfExtents, false};
  RayHit found;
  // Serves as the half size of an upright box around the turned one, both for visiting shapes and
  // for the search box in Advance.
  Vec3 margin = box.ExtentsOf(halfExtents);
  auto hits = Cast(center, direction, distance, margin, {&found, 1}, mask, triggers,
                   [&](const ColliderShape& shape, const Vec3& way, RayHit& hit) {
                     // Copied because Advance hands hit.distance on to be replaced by the distance
                     // found, while the measure needs a fixed reach.
                     float reach = hit.distance;
                     return Advance(shape, center, margin, way, hit,
                                    [&](const Vec3& shift, const Triangle* part) {
                                      return shape.GapToBox(box, shift, reach, part);
                                    });
                   });
  return hits.empty() ? std::nullopt : std::optional(found);
}

std::optional<RayHit> Physics::SphereCast(const Vec3& center, float radius, const Vec3& direction,
                                          float distance, LayerMask mask, Triggers triggers) {
  RayHit found;
  auto hits = Cast(center, direction, distance, Vec3(radius), {&found, 1}, mask, triggers,
                   [&](const ColliderShape& shape, const Vec3& way, RayHit& hit) {
                     float reach = hit.distance;
                     return Advance(shape, center, Vec3(radius), way, hit,
                                    [&](const Vec3& shift, const Triangle* part) {
                                      Vec3 at = center + shift;
                                      // A sphere is a round shape whose two ends coincide, moved
                                      // along by the shift.
                                      return shape.GapToRound(at, at, radius, reach, part);
                                    });
                   });
  return hits.empty() ? std::nullopt : std::optional(found);
}

std::span<Ref<Collider>> Physics::OverlapSphere(const Vec3& center, float radius,
                                                std::span<Ref<Collider>> buffer, LayerMask mask,
                                                Triggers triggers) {
  return OverlapCapsule(center, center, radius, buffer, mask, triggers);
}

std::span<Ref<Collider>> Physics::OverlapCapsule(const Vec3& first, const Vec3& second,
                                                 float radius, std::span<Ref<Collider>> buffer,
                                                 LayerMask mask, Triggers triggers) {
  return Overlap(
      glm::min(first, second) - radius, glm::max(first, second) + radius, buffer, mask, triggers,
      [&](const ColliderShape& shape) { return shape.GapToRound(first, second, radius, 0); });
}
