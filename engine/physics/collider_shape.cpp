/*
 * Holds the shape and world pose of one collider and measures gaps, closest points and ray hits
 * against it. Refresh reads the collider and its transform and writes kind, pose and bounds; the
 * measuring methods rely on these, so it has to run first after a change. Pairs with a round shape
 * use direct maths, pairs with corners on both sides go through Bullet's GJK and EPA, and a
 * triangle mesh is tried triangle by triangle. A gap's normal points from the shape tested against
 * to the one brought up to it, so swapping the two flips it.
 */
#include "engine/physics/collider_shape.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <utility>

#include "engine/core/log.h"
#include "engine/physics/bullet_maths.h"
#include "engine/physics/collision_world.h"
#include "engine/physics/contacts.h"

namespace {

ColliderShape::Source SourceOf(const Collider& collider) {
  if (dynamic_cast<const BoxCollider*>(&collider)) return ColliderShape::Source::Box;
  if (dynamic_cast<const SphereCollider*>(&collider)) return ColliderShape::Source::Sphere;
  if (dynamic_cast<const CapsuleCollider*>(&collider)) return ColliderShape::Source::Capsule;
  return ColliderShape::Source::Mesh;
}

btTransform BoxPose(const BoxCore& box, const Vec3& shift) {
  const Mat3& m = box.axes;
  // Mat3 is indexed by column while btMatrix3x3 takes its numbers row by row, so the first row
  // gathers the x of all three axes.
  btMatrix3x3 turn(m[0].x, m[1].x, m[2].x, m[0].y, m[1].y, m[2].y, m[0].z, m[1].z, m[2].z);
  return btTransform(turn, ToBullet(box.center + shift));
}

// The gap between two convex shapes with corners.
Gap CornerGap(const btConvexShape& first, const btTransform& firstPose, const btConvexShape& second,
              const btTransform& secondPose) {
  Gap gap;
  btGjkEpaSolver2::sResults results;
  btVector3 between = firstPose.getOrigin() - secondPose.getOrigin();
  // The solver needs a direction to start from, and two shapes at the same place give none, so up
  // stands in.
  btVector3 guess = between.fuzzyZero() ? btVector3(0, 1, 0) : between;
  // Succeeds only while the shapes are apart. The witnesses are the nearest points on the first
  // and the second shape, so their difference points from the second to the first.
  if (btGjkEpaSolver2::Distance(&first, firstPose, &second, secondPose, guess, results)) {
    gap.distance = results.distance;
    gap.normal = Normalized(FromBullet(results.witnesses[0] - results.witnesses[1]));
    gap.point = FromBullet(results.witnesses[1]);
    if (gap.normal == Vec3(0)) gap.normal = Normalized(FromBullet(guess));
    return gap;
  }
  // What remains if the penetration test fails too: a touch of 0.1 mm, pushed along the line
  // between the two places.
  gap.distance = -1e-4f;
  gap.normal = Normalized(FromBullet(guess));
  gap.point = FromBullet((firstPose.getOrigin() + secondPose.getOrigin()) * 0.5f);
  if (btGjkEpaSolver2::Penetration(&first, firstPose, &second, secondPose, guess, results, false)) {
    gap.distance = -std::abs(results.distance);
    Vec3 normal = Normalized(FromBullet(results.normal));
    // Turned to point from the second shape to the first, as in the separated case, so that
    // callers need not know which solver answered.
    gap.normal = glm::dot(normal, FromBullet(between)) < 0 ? -normal : normal;
    gap.point = FromBullet(results.witnesses[1]);
  }
  return gap;
}

// Lends a hull or a box to the call as a Bullet shape. The box lives on the stack, so the call
// must not keep the reference. Without a margin its core has the full size.
template <class Call>
void WithConvex(const ColliderShape& shape, Call&& call) {
  if (shape.kind == ColliderShape::Kind::Hull) return call(*shape.mesh->hull);
  btBoxShape box(ToBullet(shape.box.half));
  box.setMargin(0);
  call(box);
}

}  // namespace

ColliderShape::ColliderShape(Collider& owner)
    : collider(owner),
      object(owner.Owner()),
      order(CollisionWorld::Get().nextOrder++),
      source(SourceOf(owner)) {}

ColliderShape::~ColliderShape() {
  if (isInWorld) CollisionWorld::Get().Remove(*this);
  Contacts::Get().Forget(*this);
}

void ColliderShape::OnMoved() { CollisionWorld::Get().MarkDirty(*this); }

void ColliderShape::RefreshCarrier() {
  // A hash over the parents' addresses notices a new parent anywhere above without a search for
  // carriers. It starts at 1, so that even an object without parents differs from the initial 0.
  size_t chain = 1;
  for (const Transform* at = object.GetTransform().Parent(); at; at = at->Parent())
    chain = chain * 31 + reinterpret_cast<size_t>(at);
  if (chain == parentChain && !carrierIsStale) return;
  parentChain = chain;
  carrierIsStale = false;
  Ref<ColliderCarrier> found;
  // The nearest object with a carrier ends the climb, but its other carriers are still looked at,
  // so that a motor replaces a body found before it.
  for (const Transform* at = &object.GetTransform(); at && !found; at = at->Parent())
    for (const Ref<ColliderCarrier>& candidate : at->Owner().GetAll<ColliderCarrier>())
      if (!found || candidate->IsMotor()) found = candidate;
  carrier = found;
  carrierId = found ? found.Id() : 0;
}

void ColliderShape::TakePose(const Mat4& matrix) {
  const Vec3 columns[3] = {Vec3(matrix[0]), Vec3(matrix[1]), Vec3(matrix[2])};
  Vec3 scale(glm::length(columns[0]), glm::length(columns[1]), glm::length(columns[2]));
  // The tolerance is relative: at a scale of 2, a change of up to 0.00002 counts as rounding.
  // Otherwise merely turning the object would raise the version and ask for another scaled mesh.
  if (glm::any(glm::greaterThan(glm::abs(scale - _steadyScale), _steadyScale * 1e-5f))) {
    _steadyScale = scale;
    ++version;
  }
  kind = Kind::None;
  // Round shapes leave before the check for zero, since a flat axis need not take away their
  // radius.
  if (source == Source::Sphere || source == Source::Capsule) return TakeRound(matrix, scale);
  if (scale.x <= 0 || scale.y <= 0 || scale.z <= 0) return;  // shown at no size for now

  Vec3 x = columns[0] / scale.x;
  // Parents with uneven scales can shear the matrix. Taking the part along x out of y, and z from
  // the cross product, gives axes at right angles whatever the matrix holds.
  Vec3 y = Normalized(columns[1] / scale.y - x * glm::dot(x, columns[1] / scale.y));
  Vec3 z = glm::cross(x, y);
  box.isAligned = std::abs(x.x - 1) < 1e-6f && std::abs(y.y - 1) < 1e-6f;
  box.axes = box.isAligned ? Mat3(1) : Mat3(x, y, z);
  if (source == Source::Mesh) {
    // The cross product always makes a right-handed set, so a mirrored matrix shows as a z that
    // points against its column. The mirroring then goes into the mesh's scale instead of the
    // axes.
    bool isMirrored = glm::dot(z, columns[2]) < 0;
    return TakeMesh(matrix, isMirrored ? _steadyScale * Vec3(1, 1, -1) : _steadyScale);
  }
  const auto& cube = static_cast<const BoxCollider&>(collider);
  const Vec3& size = cube.Size();
  if (size.x > 0 && size.y > 0 && size.z > 0) kind = Kind::Box;
  box.center = Vec3(matrix * Vec4(cube.Center(), 1));
  // A size of 2 under a scale of 3 gives a half of 3.
  box.half = size * scale * 0.5f;
  const Vec3 extents = box.ExtentsOf(box.half);
  low = box.center - extents;
  high = box.center + extents;
}

void ColliderShape::TakeRound(const Mat4& matrix, const Vec3& scale) {
  if (source == Source::Sphere) {
    const auto& sphere = static_cast<const SphereCollider&>(collider);
    radius = sphere.RadiusUnder(scale);
    a = b = Vec3(matrix * Vec4(sphere.Center(), 1));
  } else {
    const auto& capsule = static_cast<const CapsuleCollider&>(collider);
    int along = static_cast<int>(capsule.Direction());
    radius = capsule.RadiusUnder(scale);
    Vec3 middle = Vec3(matrix * Vec4(capsule.Center(), 1));
    // The matrix column is as long as the scale on that axis, so it is divided out: with a scale
    // of 2 and a reach of 1.5 the column is taken 0.75 times and comes out 1.5 long.
    Vec3 way = scale[along] > 0 ? Vec3(matrix[along]) * (capsule.ReachUnder(scale) / scale[along])
                                : Vec3(0);
    a = middle - way;
    b = middle + way;
  }
  if (radius > 0) kind = Kind::Round;
  low = glm::min(a, b) - radius;
  high = glm::max(a, b) + radius;
}

void ColliderShape::TakeMesh(const Mat4& matrix, const Vec3& scale) {
  const auto& meshed = static_cast<const MeshCollider&>(collider);
  mesh = meshed.GetMesh() ? MeshShape::Find(meshed.GetMesh(), scale, meshed.IsConvex()) : nullptr;
  if (!mesh) return;
  kind = mesh->isConvex ? Kind::Hull : Kind::Triangles;
  box.center = Vec3(matrix[3]);
  // A mesh need not be centred on its origin, so the middle of its bounds is turned into the world
  // apart from their extents.
  const Vec3 middle = box.center + box.axes * ((mesh->low + mesh->high) * 0.5f);
  const Vec3 extents = box.ExtentsOf((mesh->high - mesh->low) * 0.5f);
  low = middle - extents;
  high = middle + extents;
}

bool ColliderShape::Refresh() {
  RefreshCarrier();
  const Mat4& matrix = object.GetTransform().WorldMatrix();
  if (!isChanged && matrix == _matrix) return false;
  _matrix = matrix;
  // Counts a changed collider, but not a mere move, as a new version.
  if (std::exchange(isChanged, false)) ++version;
  isTrigger = collider.IsTrigger();
  // One shape without an end would make the search tree lose others.
  bool hasEnd = true;
  for (int column = 0; column < 4; ++column) hasEnd &= IsInReach(Vec3(matrix[column]));
  // The matrix is checked before it is used, and the bounds after, since a modest matrix can still
  // carry a huge size or centre out of reach.
  if (hasEnd) {
    TakePose(matrix);
    hasEnd = kind == Kind::None || (IsInReach(low) && IsInReach(high));
  }
  if (!hasEnd) kind = Kind::None;
  // Logged when the shape goes out of reach, not again at each refresh while it stays there.
  if (!hasEnd && _hasEnd)
    Log::Error("a collider that reaches beyond 1e12 m touches nothing", &collider);
  _hasEnd = hasEnd;
  return true;
}

Gap ColliderShape::GapToOtherRound(const Vec3& first, const Vec3& second, float roundRadius,
                                   float reach, const Triangle* part) const {
  if (part) return RoundToTriangle(first, second, roundRadius, box.ToWorld(*part));
  if (kind == Kind::Round) return RoundToRound(first, second, roundRadius, a, b, radius);
  if (kind == Kind::None) return {};
  if (kind == Kind::Hull) {
    // The point is behind every face: the way out leads through the nearest one.
    Gap out;
    out.distance = -std::numeric_limits<float>::infinity();
    Vec3 localFirst = box.ToLocal(first), localSecond = box.ToLocal(second);
    for (const Triangle& triangle : mesh->triangles) {
      // The deeper end counts for each face, and the face with the largest height wins: between
      // -0.3 and -1 the way out is 0.3 long. A positive result means that one face has the whole
      // line in front of it, and the triangles decide below.
      float height = std::min(glm::dot(localFirst - triangle.a, triangle.normal),
                              glm::dot(localSecond - triangle.a, triangle.normal));
      if (height <= out.distance) continue;
      out.distance = height;
      out.normal = box.axes * triangle.normal;
    }
    if (out.distance <= 0) {
      // Taken before the radius is subtracted, so that the point lies on the face: at a height of
      // -0.3 the middle moves out by 0.3. With a radius of 0.5 the distance then becomes -0.8.
      out.point = (first + second) * 0.5f - out.normal * out.distance;
      out.distance -= roundRadius;
      out.onFace = true;
      return out;
    }
  }
  Vec3 from = glm::min(first, second) - (roundRadius + reach);
  Vec3 to = glm::max(first, second) + (roundRadius + reach);
  Gap nearest;
  ForEachTriangle(from, to, [&](const Triangle& triangle) {
    Gap gap = RoundToTriangle(first, second, roundRadius, box.ToWorld(triangle));
    if (gap.distance < nearest.distance) nearest = gap;
  });
  return nearest;
}

Gap ColliderShape::GapTo(const ColliderShape& other, const Vec3& shift, float reach,
                         const Triangle* part) const {
  if (kind == Kind::None || other.kind == Kind::None || kind == Kind::Triangles) return {};
  if (kind == Kind::Round) return other.GapToRound(a + shift, b + shift, radius, reach, part);
  if (other.kind == Kind::Round) {
    // The roles are swapped: instead of shifting this shape forward, the round one is shifted
    // back. The result is then moved by the shift, its point carried along the normal to the round
    // one's surface, and its normal flipped.
    Gap gap = GapToRound(other.a - shift, other.b - shift, other.radius, reach);
    gap.point += shift + gap.normal * gap.distance;
    gap.normal = -gap.normal;
    return gap;
  }
  Gap nearest;
  WithConvex(*this, [&](const btConvexShape& own) {
    nearest = other.GapToConvex(own, BoxPose(box, shift), low + shift, high + shift, reach, part);
  });
  return nearest;
}

Gap ColliderShape::GapToBox(const BoxCore& other, const Vec3& shift, float reach,
                            const Triangle* part) const {
  if (kind == Kind::None) return {};
  if (kind == Kind::Round) {
    BoxCore moved = other;
    moved.center += shift;
    Gap gap = RoundToBox(a, b, radius, moved);
    gap.point += gap.normal * gap.distance;
    gap.normal = -gap.normal;
    return gap;
  }
  // The box is tested without a thin skin: once two shapes touch, the touching face is unknown.
  float skin = std::min({0.01f, other.half.x / 2, other.half.y / 2, other.half.z / 2});
  btBoxShape convex(ToBullet(other.half - skin));
  convex.setMargin(0);
  Vec3 center = other.center + shift, extents = other.ExtentsOf(other.half);
  Gap gap =
      GapToConvex(convex, BoxPose(other, shift), center - extents, center + extents, reach, part);
  gap.distance -= skin;
  return gap;
}

Gap ColliderShape::GapToConvex(const btConvexShape& other, const btTransform& otherPose,
                               const Vec3& from, const Vec3& to, float reach,
                               const Triangle* part) const {
  Gap nearest;
  btTransform pose = BoxPose(box, Vec3(0));
  if (kind != Kind::Triangles) {
    WithConvex(*this,
               [&](const btConvexShape& own) { nearest = CornerGap(other, otherPose, own, pose); });
    return nearest;
  }
  auto test = [&](const Triangle& triangle) {
    // Placed at its middle, since CornerGap takes the direction between two places as its guess.
    Vec3 middle = (triangle.a + triangle.b + triangle.c) / 3.0f;
    btTriangleShape corners(ToBullet(triangle.a - middle), ToBullet(triangle.b - middle),
                            ToBullet(triangle.c - middle));
    corners.setMargin(0);
    btTransform middlePose(pose.getBasis(), pose * ToBullet(middle));
    Gap gap = CornerGap(other, otherPose, corners, middlePose);
    if (gap.distance < nearest.distance) nearest = gap;
  };
  if (part) {
    test(*part);
    return nearest;
  }
  ForEachTriangle(from - reach, to + reach, test);
  return nearest;
}

Vec3 ColliderShape::ClosestPoint(const Vec3& point) const {
  if (kind == Kind::None) return point;
  if (kind == Kind::Triangles) {
    // A triangle mesh has no inside, so the nearest place on its surface is the answer for any
    // point. The search runs in the mesh's axes, which keep lengths, and only the result is turned
    // back.
    Vec3 local = box.ToLocal(point), best = local;
    float least = std::numeric_limits<float>::infinity();
    for (const Triangle& triangle : mesh->triangles) {
      Vec3 nearest = NearestOnTriangle(local, triangle);
      if (SquaredLength(nearest - local) >= least) continue;
      least = SquaredLength(nearest - local);
      best = nearest;
    }
    return box.center + box.axes * best;
  }
  // The point is a round shape of radius 0, with a reach wide enough to take in the triangles of a
  // distant hull.
  Gap gap = GapToRound(point, point, 0, 1e9f);
  return gap.distance <= 0 ? point : gap.point;
}

bool ColliderShape::Raycast(const Vec3& origin, const Vec3& direction, float& distance,
                            Vec3& normal) const {
  switch (kind) {
    case Kind::None: return false;
    case Kind::Box: return RayToBox(origin, direction, box, distance, normal);
    case Kind::Round: return RayToRound(origin, direction, a, b, radius, distance, normal);
    default: break;
  }
  Vec3 from = box.ToLocal(origin);
  // The axes are at right angles and of length one, so these dot products undo the turn. A
  // direction has no place, so the centre stays out of it.
  Vec3 way(glm::dot(box.axes[0], direction), glm::dot(box.axes[1], direction),
           glm::dot(box.axes[2], direction));
  bool found = false;
  auto test = [&](const Triangle& triangle) {
    if (!RayToTriangle(from, way, triangle, distance)) return;
    found = true;
    normal = box.axes * triangle.normal;
  };
  // Only the part of the ray that can meet the mesh.
  float reach = std::min(distance, glm::length(from - (mesh->low + mesh->high) * 0.5f) +
                                       glm::length(mesh->high - mesh->low));
  Vec3 end = from + way * reach;
  mesh->ForEach(glm::min(from, end), glm::max(from, end), test);
  return found;
}
