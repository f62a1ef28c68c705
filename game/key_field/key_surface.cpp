/*
 * Spreads keys over the upward triangles of another mesh and finds them again when something steps
 * there. BuildSurfacePoses brings the triangles into field space, lays a centred grid over them
 * and drops each grid point onto the highest triangle. RequestPressSurface asks Keyboard_Key_Hash
 * for the keys around a touch and measures the distance to each. The hash hands out positions in
 * the list it was built from, which must therefore match _keyCenterLocal.
 */
#include "game/key_field/key_surface.h"

#include "game/key_field/keyboard.h"

namespace Game {

namespace Keyboard_Mesh_Math {

// The normal is taken after the move into field space, so upThreshold is measured against the
// field's up and not the mesh's. A threshold of 0.5 keeps slopes of up to 60 degrees. When nothing
// passes, the list is empty and min stays above max.
UpwardTriangles CollectUpwardTriangles(const Mesh& mesh, const Mat4& toField, float upThreshold) {
  UpwardTriangles found;
  const std::vector<uint32_t> corners = AllTriangles(mesh);
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    auto corner = [&](size_t k) {
      return Vec3(toField * Vec4(mesh.Positions()[corners[i + k]], 1));
    };
    SurfTri triangle{corner(0), corner(1), corner(2), {}};
    Vec3 normal = glm::cross(triangle.p1 - triangle.p0, triangle.p2 - triangle.p0);
    float length = glm::length(normal);
    // The length is tested first, so a triangle without area is dropped before anything is divided
    // by it.
    if (length <= 1e-8f || normal.y / length < upThreshold) continue;
    triangle.normal = normal / length;
    for (const Vec3& point : {triangle.p0, triangle.p1, triangle.p2}) {
      found.min = glm::min(found.min, Vec2(point.x, point.z));
      found.max = glm::max(found.max, Vec2(point.x, point.z));
    }
    found.list.push_back(triangle);
  }
  return found;
}

// How much each corner counts at a place inside the triangle, seen from above.
static std::optional<Vec3> PointInTriangleXZ(const Vec2& place, const SurfTri& triangle) {
  auto flat = [](const Vec3& point) { return Vec2(point.x, point.z); };
  auto cross = [](const Vec2& a, const Vec2& b) { return a.x * b.y - a.y * b.x; };
  Vec2 a = flat(triangle.p0), ab = flat(triangle.p1) - a, ac = flat(triangle.p2) - a;
  float area = cross(ab, ac);
  // A triangle standing upright has no area from above and can't carry a key.
  if (std::abs(area) < 1e-10f) return std::nullopt;
  // Dividing by the signed area makes the test work for either winding. In a triangle (0, 0), (1,
  // 0), (0, 1), the place (0.25, 0.25) gives v = w = 0.25 and leaves 0.5 for the first corner.
  float v = cross(place - a, ac) / area, w = cross(ab, place - a) / area;
  if (v < 0 || w < 0 || v + w > 1) return std::nullopt;
  return Vec3(1 - v - w, v, w);
}

std::optional<SurfacePoint> RaycastDownTopmost(const std::vector<SurfTri>& triangles,
                                               const Vec2& place) {
  std::optional<SurfacePoint> top;
  for (const SurfTri& triangle : triangles) {
    std::optional<Vec3> weights = PointInTriangleXZ(place, triangle);
    if (!weights) continue;
    float y = glm::dot(*weights, Vec3(triangle.p0.y, triangle.p1.y, triangle.p2.y));
    // At equal heights, as on an edge shared by two triangles, the first one in the list keeps its
    // normal.
    if (!top || y > top->y) top = {y, triangle.normal};
  }
  return top;
}

}  // namespace Keyboard_Mesh_Math

void Keyboard_Key_Hash::Build(const std::vector<Vec3>& centers, float cellSize) {
  // Has to be set before the loop, since CellOf divides by it. The lower limit keeps that division
  // away from zero.
  _cellSize = std::max(0.01f, cellSize);
  _slots.clear();
  for (size_t i = 0; i < centers.size(); ++i)
    _slots[HashCell(CellOf(centers[i].x), CellOf(centers[i].z))].push_back(static_cast<int>(i));
}

// ---- Fields on a surface

// Keys keep their size in the world when the field is scaled.
Vec3 Keyboard::SurfaceCompensatedKeyScale(const Vec3& keyScale) const {
  // Dividing by the field's scale cancels what the transform multiplies in later: in a field
  // scaled by 2, keys get half the local scale. The absolute value keeps a mirrored field from
  // turning its keys inside out.
  return keyScale * std::max(0.05f, _layoutSurface.KeyScale()) /
         glm::max(glm::abs(GetTransform().WorldScale()), Vec3(0.0001f));
}

float Keyboard::EstimateKeyFootprint() const {
  constexpr float kUsual = 0.5f;
  const Keyboard_Key_Source* source = Keyboard_Key_Source::Get(UsePaintHighQualityMesh());
  if (!source || source->positions.empty()) return kUsual;
  Mat4 matrix =
      ToMatrix({0, 0, 0}, {1, 0, 0, 0}, SurfaceCompensatedKeyScale(source->keyLocalScale)) *
      source->baseLocalFromKey;
  Vec3 lowest(std::numeric_limits<float>::max()), highest(std::numeric_limits<float>::lowest());
  for (const Vec3& position : source->positions) {
    Vec3 place(matrix * Vec4(position, 1));
    lowest = glm::min(lowest, place);
    highest = glm::max(highest, place);
  }
  // The wider of the two sides, so that square spacing also suits an oblong key.
  float footprint = std::max(highest.x - lowest.x, highest.z - lowest.z);
  return footprint > 0.0001f ? footprint : kUsual;
}

// Places keys in rows over the surface, as long as there are triangles below and keys left.
void Keyboard::BuildSurfacePoses() {
  // Cleared before the early returns, so a field without a usable surface ends up with no keys
  // instead of old ones.
  _surfacePoses.clear();
  Ref<MeshRenderer> surface = _layoutSurface.Surface();
  if (!surface || !surface->GetMesh()) return;
  Mat4 toField = GetTransform().InverseWorldMatrix() * surface->GetTransform().WorldMatrix();
  const auto triangles = Keyboard_Mesh_Math::CollectUpwardTriangles(*surface->GetMesh(), toField,
                                                                    _layoutSurface.UpThreshold());
  if (triangles.list.empty()) return;
  // The overlap of the surface's bounds with an area centred on the field's origin.
  const Vec2 low = glm::max(triangles.min, -_layoutSurface.Area() / 2.0f),
             high = glm::min(triangles.max, _layoutSurface.Area() / 2.0f);

  const float footprint = EstimateKeyFootprint();
  const float step = std::max(0.01f, footprint * std::max(0.05f, _layoutSurface.SpacingScale()));
  const auto most = static_cast<size_t>(std::max(1, _layoutSurface.KeyCount()));
  // An extent of 2.2 with a step of 0.5 gives 4 + 1 = 5 places, which span 2 and leave 0.1 free at
  // either end. Where the overlap is empty, one place in the middle is still tried.
  const IVec2 count = glm::max(IVec2(glm::floor((high - low) / step)) + 1, 1);
  const Vec2 first = (low + high) / 2.0f - step * Vec2(count - 1) / 2.0f;
  for (int row = 0; row < count.y; ++row)
    for (int column = 0; column < count.x && _surfacePoses.size() < most; ++column) {
      Vec2 place = first + step * Vec2(column, row);
      auto point = Keyboard_Mesh_Math::RaycastDownTopmost(triangles.list, place);
      // Places over a hole are skipped and don't count towards the limit of keys.
      if (!point) continue;
      Quat tilt = Slerp(Quat(1, 0, 0, 0), FromToRotation(kUp, point->normal),
                        Clamp01(_layoutSurface.TiltStrength()));
      Vec3 normal = Normalized(tilt * kUp);
      Vec3 top(place.x, point->y, place.y);
      // Moves the key's centre down along its tilted normal, by a share of its footprint.
      _surfacePoses.push_back({top - footprint * _layoutSurface.EmbedScale() * normal, normal});
    }
}

// A foot always moves at least the nearest key around it.
void Keyboard::RequestPressSurface(const KeyTouch& touch) {
  Vec3 local = GetTransform().PointToLocal(touch.place);
  Vec2 place(local.x, local.z);
  float radius = std::max(0.01f, _layoutSurface.PressRadius()) *
                 static_cast<float>(std::max(1, touch.radiusCells));
  int nearest = -1;
  float nearestDistance = std::numeric_limits<float>::max();
  // The cells reach further than the circle, so keys outside the radius turn up too. They are not
  // pressed here but can still become the nearest.
  _keyHash.ForEachAround(place, radius, [&](int key) {
    const Vec3& center = _keyCenterLocal[static_cast<size_t>(key)];
    float distance = glm::distance(Vec2(center.x, center.z), place);
    if (distance < nearestDistance) {
      nearestDistance = distance;
      nearest = key;
    }
    if (distance <= radius) RequestKeyPress(key, touch);
  });
  // Within the radius the nearest key has already been requested in the loop. With no key in the
  // cells visited, nearest stays -1 and nothing moves.
  if (nearest >= 0 && nearestDistance > radius) RequestKeyPress(nearest, touch);
}

}  // namespace Game
