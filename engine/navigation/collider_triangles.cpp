/*
 * Turns box, mesh, sphere and capsule colliders into world triangles and appends them to the
 * caller's list. AddTriangles picks the shape and hands its helper a Surface, which applies a
 * matrix and keeps the triangles facing outward. Boxes and meshes take the whole world matrix;
 * round shapes take one without scale, because their radius is scaled beforehand. A collider of
 * another kind adds nothing.
 */
#include "engine/navigation/collider_triangles.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh.h"
#include "engine/scene/transform.h"

namespace {

constexpr int kSides = 12, kRings = 4;  // of a round end

class Surface {
 public:
  Surface(const Mat4& toWorld, std::vector<Vec3>& corners)
      : _toWorld(toWorld), _isMirrored(glm::determinant(toWorld) < 0), _corners(corners) {}

  void Add(const Vec3& a, const Vec3& b, const Vec3& c) {
    // A mirroring matrix reverses the turn of a triangle, so b and c change places to make up for
    // it.
    for (const Vec3& corner : {a, _isMirrored ? c : b, _isMirrored ? b : c})
      _corners.push_back(Vec3(_toWorld * Vec4(corner, 1)));
  }
  void AddQuad(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d) {
    Add(a, b, c);
    Add(a, c, d);
  }

 private:
  Mat4 _toWorld;
  bool _isMirrored;
  // Copies of a Surface append to the same list, so passing one by value is fine as long as the
  // list lives.
  std::vector<Vec3>& _corners;
};

void AddBox(const BoxCollider& box, Surface surface) {
  Vec3 half = box.Size() / 2.0f;
  for (int axis = 0; axis < 3; ++axis) {
    // Seen along the axis, the two others span the side.
    Vec3 out(0), first(0), second(0);
    out[axis] = half[axis];
    // Taking the axes in cyclic order makes cross(first, second) point along out, for example z
    // and x for y.
    first[(axis + 1) % 3] = half[(axis + 1) % 3];
    second[(axis + 2) % 3] = half[(axis + 2) % 3];
    Vec3 far = box.Center() + out, near = box.Center() - out;
    surface.AddQuad(far - first - second, far + first - second, far + first + second,
                    far - first + second);
    // The opposite side lists its corners the other way round to face along -out.
    surface.AddQuad(near - first - second, near - first + second, near + first + second,
                    near + first - second);
  }
}

// Round ends around (0, +-half, 0), turned so that y becomes the wanted axis.
void AddCapsule(float radius, float half, int axis, Surface surface) {
  // Rings 0 to 4 climb from the lower pole to the equator, 5 to 9 from the equator to the upper
  // pole. The equator comes twice, at -half and +half, and the band between rings 4 and 5 is the
  // straight wall.
  auto point = [&](int ring, int side) {
    bool isUpper = ring > kRings;
    float up = kPi / 2 * static_cast<float>(isUpper ? ring - 1 : ring) / kRings - kPi / 2;
    float around = 2 * kPi * static_cast<float>(side) / kSides;
    Vec3 upright(radius * std::cos(up) * std::sin(around),
                 radius * std::sin(up) + (isUpper ? half : -half),
                 radius * std::cos(up) * std::cos(around));
    // Cyclic swaps are rotations, not mirrorings, so the triangles still face outward.
    return axis == 0   ? Vec3(upright.y, upright.z, upright.x)
           : axis == 2 ? Vec3(upright.z, upright.x, upright.y)
                       : upright;
  };
  for (int ring = 0; ring < 2 * kRings + 1; ++ring)
    for (int side = 0; side < kSides; ++side)
      surface.AddQuad(point(ring, side), point(ring, side + 1), point(ring + 1, side + 1),
                      point(ring + 1, side));
}

}  // namespace

void AddTriangles(const Collider& collider, std::vector<Vec3>& corners) {
  const Transform& transform = collider.GetTransform();
  if (auto* box = dynamic_cast<const BoxCollider*>(&collider))
    return AddBox(*box, Surface(transform.WorldMatrix(), corners));

  if (auto* mesh = dynamic_cast<const MeshCollider*>(&collider)) {
    if (!mesh->GetMesh()) return;
    const Mesh& shape = *mesh->GetMesh();
    const std::vector<Vec3>& positions = shape.Positions();
    Surface surface(transform.WorldMatrix(), corners);
    for (int part = 0; part < shape.SubMeshCount(); ++part) {
      const std::vector<uint32_t>& indices = shape.Triangles(part);
      for (size_t i = 0; i + 2 < indices.size(); i += 3)
        surface.Add(positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
    }
    return;
  }

  // Round shapes stay round under any scale.
  Vec3 scale = glm::abs(transform.WorldScale());
  auto placed = [&](const Vec3& center) {
    return Surface(ToMatrix(transform.PointToWorld(center), transform.Rotation(), Vec3(1)),
                   corners);
  };
  if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
    // A sphere is a capsule without a wall: the middle band shrinks to nothing, and the axis
    // hardly matters.
    AddCapsule(sphere->RadiusUnder(scale), 0, 1, placed(sphere->Center()));
  } else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
    AddCapsule(capsule->RadiusUnder(scale), capsule->ReachUnder(scale),
               static_cast<int>(capsule->Direction()), placed(capsule->Center()));
  }
}
