#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/render/mesh.h"

namespace Game {

namespace Keyboard_Mesh_Math {

struct SurfTri {
  Vec3 p0, p1, p2, normal;
};
// The triangles of a mesh that face upwards, in the space of a field, and their bounds in x and z.
struct UpwardTriangles {
  std::vector<SurfTri> list;
  Vec2 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};
};
UpwardTriangles CollectUpwardTriangles(const Mesh& mesh, const Mat4& toField, float upThreshold);

// The highest triangle over or under a place. On an edge counts as inside.
struct SurfacePoint {
  float y;
  Vec3 normal;
};
std::optional<SurfacePoint> RaycastDownTopmost(const std::vector<SurfTri>& triangles,
                                               const Vec2& place);

}  // namespace Keyboard_Mesh_Math

// Finds keys by where they lie, seen from above.
class Keyboard_Key_Hash {
 public:
  void Build(const std::vector<Vec3>& centers, float cellSize);
  // All keys of the cells that a circle can touch.
  template <class Call>
  void ForEachAround(const Vec2& place, float radius, Call&& call) const {
    int reach = std::max(1, ToInt(std::ceil(radius / _cellSize)));
    int x = CellOf(place.x), z = CellOf(place.y);
    for (int dz = -reach; dz <= reach; ++dz)
      for (int dx = -reach; dx <= reach; ++dx) {
        auto cell = _slots.find(HashCell(x + dx, z + dz));
        if (cell == _slots.end()) continue;
        for (int slot : cell->second) call(slot);
      }
  }

 private:
  static int64_t HashCell(int x, int z) {
    return (static_cast<int64_t>(x) << 32) | static_cast<uint32_t>(z);
  }
  int CellOf(float place) const { return ToInt(std::floor(place / _cellSize)); }

  std::unordered_map<int64_t, std::vector<int>> _slots;
  float _cellSize = 1;
};

}  // namespace Game
