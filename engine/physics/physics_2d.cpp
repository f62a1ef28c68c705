/*
 * Detects touches between flat boxes and circles, tells listeners when they begin and end, moves
 * flat bodies and finds the collider under a ray. Colliders enter a shared list when enabled and
 * leave it when disabled. In the Contacts slot of the frame loop, CompareContacts tests that list
 * pair by pair, compares the result with the pairs it remembers and sends the differences through
 * TellContact. Nothing here pushes colliders apart: a collision is just reported, and bodies move
 * by their velocity alone.
 */
#include "engine/physics/physics_2d.h"

#include <algorithm>
#include <array>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"

REGISTER_TYPE(Collider2D, "Collider2D", Component);
REGISTER_TYPE(BoxCollider2D, "BoxCollider2D", Collider2D);
REGISTER_TYPE(CircleCollider2D, "CircleCollider2D", Collider2D);
REGISTER_TYPE(RigidBody2D, "RigidBody2D", Component);

namespace {

struct Pair {
  // References that can turn out empty, since a listener may destroy a collider while pairs still
  // wait to be told.
  Ref<Collider2D> first, second;
  // Fixed when the touch begins, so its exit is reported in the same way as its enter even if
  // SetTrigger is called in between.
  bool isTrigger;
  // Cleared at the start of each comparison; a pair that is still unmarked at its end has come
  // apart.
  bool isSeen;
};

struct FlatWorld {
  // Plain pointers, valid because OnDisable takes them out. The order is that of enabling.
  std::vector<Collider2D*> colliders;
  std::vector<Pair> pairs;
};
RunStatic<FlatWorld> s_flat;

// Whether the corners of two boxes leave a gap along one of the first one's sides.
bool HasGap(const Vec2 (&first)[4], const Vec2 (&second)[4]) {
  // Opposite sides are parallel, so two neighbouring ones cover all directions of this box. The
  // other box may still have a separating side of its own, which is why AreTouching asks both ways
  // round.
  for (int side = 0; side < 2; ++side) {
    // Needs no unit length, as both boxes are projected onto the same axis and scale alike.
    Vec2 axis = first[side + 1] - first[side];
    float low = glm::dot(axis, first[side]), high = glm::dot(axis, first[side + 1]);
    float otherLow = std::numeric_limits<float>::infinity(), otherHigh = -otherLow;
    for (const Vec2& corner : second) {
      otherLow = std::min(otherLow, glm::dot(axis, corner));
      otherHigh = std::max(otherHigh, glm::dot(axis, corner));
    }
    // Boxes that just meet have no gap: extents 0 to 1 and 1 to 2 count as touching.
    if (otherLow > high || otherHigh < low) return true;
  }
  return false;
}

// Expresses the point as shares of the two sides that leave corner 0 and clamps them to 0 to 1.
// For a box from (0, 0) to (2, 1) the point (3, 0.5) has shares 1.5 and 0.5, which gives (2, 0.5).
// A point inside comes back as itself.
Vec2 NearestInBox(const BoxCollider2D& box, const Vec2& point) {
  Vec2 corners[4];
  box.Corners(corners);
  Vec2 x = corners[1] - corners[0], y = corners[3] - corners[0], way = point - corners[0];
  auto share = [&](const Vec2& axis) {
    float squared = glm::dot(axis, axis);
    // A side without length would divide by zero; its share is 0 instead.
    return squared > 0 ? Clamp01(glm::dot(way, axis) / squared) : 0.0f;
  };
  return corners[0] + x * share(x) + y * share(y);
}

bool AreTouching(const Collider2D& first, const Collider2D& second) {
  auto* box = dynamic_cast<const BoxCollider2D*>(&first);
  auto* otherBox = dynamic_cast<const BoxCollider2D*>(&second);
  if (box && otherBox) {
    Vec2 corners[4], otherCorners[4];
    box->Corners(corners);
    otherBox->Corners(otherCorners);
    return !HasGap(corners, otherCorners) && !HasGap(otherCorners, corners);
  }
  // Swaps a circle and a box so that the box comes first; the second call cannot swap again.
  if (otherBox) return AreTouching(second, first);
  // Whatever is not a box is taken for a circle, so a new kind of collider needs its own case
  // before this cast.
  auto& circle = static_cast<const CircleCollider2D&>(second);
  if (box) {
    Vec2 way = circle.WorldCenter() - NearestInBox(*box, circle.WorldCenter());
    return glm::dot(way, way) <= circle.WorldRadius() * circle.WorldRadius();
  }
  auto& other = static_cast<const CircleCollider2D&>(first);
  return glm::distance(circle.WorldCenter(), other.WorldCenter()) <=
         circle.WorldRadius() + other.WorldRadius();
}

void TellContact(const Pair& pair, bool isEnter) {
  for (bool isFirst : {true, false}) {
    // Built anew for each side, because a listener of the first side may have destroyed one of the
    // colliders.
    Contact2D contact{pair.first, pair.second};
    if (!isFirst) std::swap(contact.own, contact.other);
    if (!contact.own || !contact.other) return;
    auto receivers = contact.own->Owner().GetAll<IContactReceiver2D>();
    if (Ref<RigidBody2D> body = contact.own->Body();
        body && &body->Owner() != &contact.own->Owner())
      for (auto& more : body->Owner().GetAll<IContactReceiver2D>()) receivers.push_back(more);
    for (const Ref<IContactReceiver2D>& receiver : receivers) {
      if (!receiver) continue;
      Guarded(contact.own.Get(), [&] {
        if (pair.isTrigger)
          isEnter ? receiver->OnTriggerEnter2D(contact) : receiver->OnTriggerExit2D(contact);
        else
          isEnter ? receiver->OnCollisionEnter2D(contact) : receiver->OnCollisionExit2D(contact);
      });
    }
  }
}

void CompareContacts() {
  FlatWorld& flat = *s_flat;
  // Nothing can be left to report here, since OnDisable removes the pairs together with the
  // collider.
  if (flat.colliders.empty()) return;
  std::vector<Pair> exits, enters;
  for (Pair& pair : flat.pairs) pair.isSeen = false;
  for (size_t i = 0; i < flat.colliders.size(); ++i) {
    Ref<RigidBody2D> body = flat.colliders[i]->Body();
    // Starting after i visits each combination once and not a collider with itself.
    for (size_t k = i + 1; k < flat.colliders.size(); ++k) {
      Collider2D &first = *flat.colliders[i], &second = *flat.colliders[k];
      Ref<RigidBody2D> otherBody = second.Body();
      // Needs a body on at least one side, but not the same body on both. A known pair that fails
      // a condition here stays unmarked and ends below.
      if ((!body && !otherBody) || (body && body == otherBody) ||
          !Layers::Meet(first.Owner().Layer(), second.Owner().Layer()) ||
          !AreTouching(first, second))
        continue;
      // Comparing in one order is enough: the earlier collider in the list is stored first, and
      // one that is enabled again moves to the end but has lost its old pairs.
      auto known = std::ranges::find_if(flat.pairs, [&](const Pair& pair) {
        return pair.first == &first && pair.second == &second;
      });
      if (known != flat.pairs.end()) {
        known->isSeen = true;
        continue;
      }
      // Starts out as seen, or the sweep below would end it at once.
      flat.pairs.push_back({&first, &second, first.IsTrigger() || second.IsTrigger(), true});
      enters.push_back(flat.pairs.back());
    }
  }
  std::erase_if(flat.pairs, [&](const Pair& pair) {
    if (pair.isSeen) return false;
    exits.push_back(pair);
    return true;
  });
  // Listeners run last and on copies, since they may enable or disable colliders and so change
  // both shared lists.
  for (const Pair& pair : exits) TellContact(pair, false);
  for (const Pair& pair : enters)
    if (pair.first && pair.second && pair.first->IsActiveAndEnabled() &&
        pair.second->IsActiveAndEnabled())
      TellContact(pair, true);
}

bool StartFlat() {
  FrameLoop::Add(FrameSlot::Contacts, &CompareContacts, 10);
  return true;
}
const EngineModule s_physics2d(StartOrder::Physics2D, "physics 2d", &StartFlat, [] {});

}  // namespace

void Collider2D::Describe(Fields& fields) { fields("trigger", _isTrigger); }

void Collider2D::OnEnable() { s_flat->colliders.push_back(this); }

void Collider2D::OnDisable() {
  std::erase(s_flat->colliders, this);
  // The pairs go without an exit being told.
  std::erase_if(s_flat->pairs,
                [&](const Pair& pair) { return pair.first == this || pair.second == this; });
}

Ref<RigidBody2D> Collider2D::Body() const { return GetInParents<RigidBody2D>(true); }

void BoxCollider2D::Describe(Fields& fields) {
  Collider2D::Describe(fields);
  fields("offset", _offset);
  fields("size", _size);
}

void BoxCollider2D::Corners(Vec2 (&corners)[4]) const {
  // Corner 0 to 1 runs along the width and corner 0 to 3 along the height; NearestInBox and HasGap
  // rely on this order. A size of (2, 1) puts corner 0 at (-1, -0.5) before the transform.
  constexpr std::array<Vec2, 4> kSigns{Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)};
  for (size_t i = 0; i < 4; ++i)
    corners[i] = Vec2(GetTransform().PointToWorld(Vec3(_offset + _size * kSigns[i] * 0.5f, 0)));
}

bool BoxCollider2D::Contains(const Vec2& point) const {
  // The nearest point of a box to a point inside is that point; the tolerance absorbs rounding.
  return glm::distance(point, NearestInBox(*this, point)) < 1e-5f;
}

Rect BoxCollider2D::WorldBounds() const {
  Vec2 corners[4];
  Corners(corners);
  return Rect::FromMinMax(
      glm::min(glm::min(corners[0], corners[1]), glm::min(corners[2], corners[3])),
      glm::max(glm::max(corners[0], corners[1]), glm::max(corners[2], corners[3])));
}

void CircleCollider2D::Describe(Fields& fields) {
  Collider2D::Describe(fields);
  fields("offset", _offset);
  fields("radius", _radius);
}

Vec2 CircleCollider2D::WorldCenter() const {
  return Vec2(GetTransform().PointToWorld(Vec3(_offset, 0)));
}

float CircleCollider2D::WorldRadius() const {
  // A circle stays a circle under uneven scale and takes the larger one: radius 0.5 at scale (2,
  // -3) becomes 1.5.
  Vec3 scale = glm::abs(GetTransform().WorldScale());
  return _radius * std::max(scale.x, scale.y);
}

bool CircleCollider2D::Contains(const Vec2& point) const {
  return glm::distance(point, WorldCenter()) <= WorldRadius();
}

Rect CircleCollider2D::WorldBounds() const {
  return Rect::FromMinMax(WorldCenter() - WorldRadius(), WorldCenter() + WorldRadius());
}

void RigidBody2D::Describe(Fields& fields) { fields("mass", _mass); }

void RigidBody2D::SetMass(float mass) {
  // Also refuses NaN. AddForce divides by the mass, so it must stay above 0.
  if (!(mass > 0)) return Log::Error("a body needs a mass above 0", this);
  _mass = mass;
}

Vec2 RigidBody2D::Position() const { return Vec2(GetTransform().Position()); }

void RigidBody2D::SetPosition(const Vec2& position) {
  // Keeps the depth, which RayIntersection uses to order colliders.
  GetTransform().SetPosition(Vec3(position, GetTransform().Position().z));
}

void RigidBody2D::SetVelocity(const Vec2& velocity) {
  if (!IsFinite(velocity)) return Log::Error("a velocity that is not finite is refused", this);
  _velocity = velocity;
}

void RigidBody2D::SetAngularVelocity(float velocity) {
  if (std::isfinite(velocity)) _angularVelocity = velocity;
}

void RigidBody2D::AddForce(const Vec2& force, ForceMode mode) {
  if (!IsFinite(force)) return Log::Error("a force that is not finite is refused", this);
  // Changes the velocity at once. A lasting mode counts for one step: force 100 on mass 2 with a
  // step of 0.02 s adds 100 * 0.02 / 2 = 1.
  _velocity += force * (IsLasting(mode) ? Clock::StepLength() : 1) / (CountsMass(mode) ? _mass : 1);
}

void RigidBody2D::OnFixedUpdate() {
  float delta = Clock::Delta();
  if (_velocity != Vec2(0)) SetPosition(Position() + _velocity * delta);
  // Multiplied from the left, so the turn is about the world's axis. 90 degrees a second over 0.02
  // s turn it by 1.8 degrees.
  if (_angularVelocity != 0)
    GetTransform().SetRotation(AngleAxis(_angularVelocity * delta, kForward) *
                               GetTransform().Rotation());
}

Ref<Collider2D> Physics2D::RayIntersection(const Vec3& origin, const Vec3& direction,
                                           LayerMask mask) {
  Ref<Collider2D> found;
  float nearest = std::numeric_limits<float>::infinity();
  // A ray that runs along the planes of the colliders would divide by almost zero.
  if (std::abs(direction.z) < 1e-6f) return found;
  for (Collider2D* collider : s_flat->colliders) {
    // Counted in lengths of the direction, which need not be a unit vector. From z = -5 with
    // direction z = 2, a collider at z = 0 is at 2.5.
    float distance = (collider->GetTransform().Position().z - origin.z) / direction.z;
    // Skips what lies behind the origin; at equal depth the collider that comes first in the list
    // wins.
    if (distance < 0 || distance >= nearest || !mask.Has(collider->Owner().Layer()) ||
        !collider->Contains(Vec2(origin + direction * distance)))
      continue;
    nearest = distance;
    found = collider;
  }
  return found;
}
