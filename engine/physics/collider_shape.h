#pragma once

#include <memory>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/mesh_shape.h"
#include "engine/physics/shape_maths.h"
#include "engine/scene/scene_object.h"

class btConvexShape;
class btTransform;
struct btDbvtNode;

class IContactReceiver;

// The components on an object that receive contacts; looked up again only when its components
// change.
class ContactReceivers {
 public:
  struct Entry {
    Ref<Component> component;
    IContactReceiver* receiver;
  };
  const std::vector<Entry>& Of(SceneObject& object);

 private:
  std::vector<Entry> _entries;
  uint32_t _object = 0, _lastComponent = 0;
  size_t _count = 0;
};

// The shapes around a moving shape. Valid until it leaves the area or something there changes.
struct Neighbourhood {
  struct Entry {
    Vec3 low, high;
    ColliderShape* shape;
  };
  std::vector<Entry> statics;
  Vec3 middle{0, 0, 0};  // of the first search that used this
  Vec3 low{0, 0, 0}, high{0, 0, 0};
  uint32_t version = 0;
};

// A collider's shape and pose in the world.
class ColliderShape final : public TransformWatch {
 public:
  enum class Kind : uint8_t { None, Box, Round, Hull, Triangles };
  enum class Source : uint8_t { Box, Sphere, Capsule, Mesh };

  explicit ColliderShape(Collider& collider);
  ~ColliderShape() override;
  void OnMoved() override;

  bool Refresh();  // looks at the collider and its transform; false: nothing has changed

  int Layer() const { return object.Layer(); }
  bool IsCarriedBy(const Component& wanted) const { return carrierId == wanted.Id(); }
  Vec3 Center() const { return kind == Kind::Round ? (a + b) * 0.5f : box.center; }
  bool Overlaps(const Vec3& from, const Vec3& to) const { return BoxesTouch(low, high, from, to); }

  // The gap between a round shape and this one; infinite when it is further than the reach. With a
  // part, only this triangle of a mesh counts.
  Gap GapToRound(const Vec3& first, const Vec3& second, float roundRadius, float reach,
                 const Triangle* part = nullptr) const {
    return kind == Kind::Box ? RoundToBox(first, second, roundRadius, box)
                             : GapToOtherRound(first, second, roundRadius, reach, part);
  }
  // The same for a box that is shifted.
  Gap GapToBox(const BoxCore& other, const Vec3& shift, float reach,
               const Triangle* part = nullptr) const;
  // The gap between this shape, shifted, and another one. A triangle mesh is only ever the other.
  Gap GapTo(const ColliderShape& other, const Vec3& shift, float reach,
            const Triangle* part = nullptr) const;
  // Finds how far something gets along a way until it is as near to this shape as `keep` allows;
  // false when it passes. `from` and `to` are the corners of a box around the whole way, `distance`
  // is at first the way's length. `measure(shift, part)` returns the gap there.
  template <class Measure>
  bool FindTouch(const Vec3& from, const Vec3& to, const Vec3& direction, float keep,
                 const Measure& measure, float& distance, Gap& gap) const;
  // Calls with each triangle of the mesh that is near this box of the world, in the mesh's axes.
  template <class Call>
  void ForEachTriangle(const Vec3& from, const Vec3& to, Call&& call) const {
    Vec3 center = box.ToLocal((from + to) * 0.5f), half = (to - from) * 0.5f, extents(0);
    for (int i = 0; i < 3; ++i) extents[i] = glm::dot(glm::abs(box.axes[i]), half);
    mesh->ForEach(center - extents, center + extents, call);
  }
  Vec3 ClosestPoint(const Vec3& point) const;
  bool Raycast(const Vec3& origin, const Vec3& direction, float& distance, Vec3& normal) const;

  Collider& collider;
  SceneObject& object;
  const uint32_t order;  // of creation
  const Source source;

  // ---- Written by Refresh
  Kind kind = Kind::None;
  bool isTrigger = false;
  uint32_t version = 0;         // grows when more than its pose has changed
  BoxCore box;                  // a mesh uses its centre and axes as its pose
  Vec3 a{0, 0, 0}, b{0, 0, 0};  // the ends of a round one
  float radius = 0;
  std::shared_ptr<const MeshShape> mesh;
  Vec3 low{0, 0, 0}, high{0, 0, 0};  // the box around it
  Ref<ColliderCarrier> carrier;
  uint32_t carrierId = 0;
  size_t parentChain = 0;

  // ---- Written by its collider and by OnMoved: what Refresh has to look at
  bool isChanged = true;  // more than its pose
  bool carrierIsStale = true;

  // ---- Written by the contacts of each step
  Vec3 stepStart{0, 0, 0};  // its centre when this physics step began
  bool hasTouched = false;  // something; Contacts may still list it
  ContactReceivers receivers, carrierReceivers;

  // ---- Written by the collision world: where it keeps this shape
  enum class Place : uint8_t { Nowhere, Static, Carried };
  Place place = Place::Nowhere;
  bool isInWorld = false;
  bool isDirty = false;
  btDbvtNode* leaf = nullptr;  // of a static one
  size_t placeInCarried = 0, placeInDirty = 0;
  Neighbourhood near;

 private:
  friend class CollisionWorld;
  Gap GapToOtherRound(const Vec3& first, const Vec3& second, float roundRadius, float reach,
                      const Triangle* part) const;
  Gap GapToConvex(const btConvexShape& other, const btTransform& otherPose, const Vec3& from,
                  const Vec3& to, float reach, const Triangle* part) const;
  void RefreshCarrier();
  void TakePose(const Mat4& matrix);
  void TakeRound(const Mat4& matrix, const Vec3& scale);
  void TakeMesh(const Mat4& matrix, const Vec3& scale);

  Mat4 _matrix{0.0f};
  Vec3 _steadyScale{0, 0, 0};  // without the last digits, which change when the object turns
  bool _hasEnd = true;
};

// The distance to something convex is convex along a straight way, so that the tangent never leads
// past the first touch. A mesh is tried triangle by triangle.
template <class Measure>
bool ColliderShape::FindTouch(const Vec3& from, const Vec3& to, const Vec3& direction, float keep,
                              const Measure& measure, float& distance, Gap& gap) const {
  bool found = false;
  auto approach = [&](const Triangle* part) {
    float at = 0;
    for (int round = 0; round < 64; ++round) {
      Gap now = measure(direction * at, part);
      float left = now.distance - keep;
      if (!std::isfinite(left)) return;
      if (left < 1e-4f) {
        found = true;
        distance = at;
        gap = now;
        return;
      }
      float speed = -glm::dot(now.normal, direction);
      if (speed < 1e-5f) return;
      at += left / speed;
      if (at > distance) return;
    }
  };
  if (kind != Kind::Triangles) {
    approach(nullptr);
    return found;
  }
  ForEachTriangle(from - keep, to + keep, [&](const Triangle& triangle) { approach(&triangle); });
  return found;
}
