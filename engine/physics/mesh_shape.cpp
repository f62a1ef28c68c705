/*
 * Turns a mesh at a given scale into collision triangles, with a Bullet hull for convex shapes or
 * a Bullet tree for the others, and shares the result between callers. Find looks for a living
 * shape first and otherwise runs the constructor, which scales the points before it builds
 * anything. The triangle list serves both kinds, and the tree refers to it by index, so the two
 * must stay in step.
 */
#include "engine/physics/mesh_shape.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <LinearMath/btConvexHullComputer.h>

#include <map>
#include <tuple>

#include "engine/core/run_static.h"
#include "engine/physics/bullet_maths.h"
#include "engine/render/mesh.h"

using MeshKey = std::tuple<uint32_t, float, float, float, bool>;
// Weak pointers keep no shape alive: once its last user is gone, Find builds it anew.
static RunStatic<std::map<MeshKey, std::weak_ptr<const MeshShape>>> s_meshes;

std::shared_ptr<const MeshShape> MeshShape::Find(const Shared<Mesh>& mesh, const Vec3& scale,
                                                 bool isConvex) {
  const MeshKey key{mesh->Id(), scale.x, scale.y, scale.z, isConvex};
  if (auto known = s_meshes->find(key); known != s_meshes->end())
    if (auto shape = known->second.lock()) return shape;
  auto shape = std::make_shared<MeshShape>(*mesh, scale, isConvex);
  // A shape without triangles is of no use, unless its box is infinite because a point was out of
  // reach; that one is kept and shared.
  if (shape->triangles.empty() && IsInReach(shape->high)) return nullptr;
  std::erase_if(*s_meshes, [](const auto& entry) { return entry.second.expired(); });
  (*s_meshes)[key] = shape;
  return shape;
}

// Removes the mesh at each scale, convex or not. Whoever holds an old shape keeps it until letting
// go.
void MeshShape::Drop(const Mesh& mesh) {
  std::erase_if(*s_meshes,
                [&](const auto& entry) { return std::get<0>(entry.first) == mesh.Id(); });
}

MeshShape::MeshShape(const Mesh& source, const Vec3& scale, bool convex) : isConvex(convex) {
  for (const Vec3& point : source.Positions()) _points.push_back(point * scale);
  if (_points.size() < 3) return;
  if (!std::ranges::all_of(_points, &IsInReach)) {
    low = Vec3(-std::numeric_limits<float>::infinity());
    high = -low;
    return;
  }
  // An odd number of negative factors mirrors the mesh: (-1, 1, 1) does, (-1, -1, 1) is a mere
  // half turn. The hull needs no such hint, as it orients its faces itself.
  if (convex)
    MakeHull();
  else
    MakeSoup(source, scale.x * scale.y * scale.z < 0);
  if (triangles.empty()) return;
  low = high = triangles[0].a;
  for (const Triangle& triangle : triangles)
    for (const Vec3& corner : {triangle.a, triangle.b, triangle.c}) {
      low = glm::min(low, corner);
      high = glm::max(high, corner);
    }
}

void MeshShape::MakeHull() {
  btConvexHullComputer computer;
  computer.compute(&_points[0].x, sizeof(Vec3), static_cast<int>(_points.size()), 0, 0);
  hull = std::make_unique<btConvexHullShape>();
  Vec3 middle(0);
  std::vector<Vec3> corners;
  for (int i = 0; i < computer.vertices.size(); ++i) {
    corners.push_back(FromBullet(computer.vertices[i]));
    middle += corners.back() / static_cast<float>(computer.vertices.size());
    hull->addPoint(computer.vertices[i], false);
  }
  hull->recalcLocalAabb();
  // Bullet would otherwise pad the hull with its default margin.
  hull->setMargin(0);
  // Each face becomes a fan of triangles that look outwards.
  for (int i = 0; i < computer.faces.size(); ++i) {
    // The edges at `start` itself span no triangle. A face 0, 1, 2, 3 begins with the edge 0 to 1,
    // so the loop takes 1 to 2 and 2 to 3 and stops at 3 to 0, which gives 0, 1, 2 and 0, 2, 3.
    const auto* first = &computer.edges[computer.faces[i]];
    const Vec3& start = corners[static_cast<size_t>(first->getSourceVertex())];
    const auto* edge = first->getNextEdgeOfFace();
    for (; edge->getTargetVertex() != first->getSourceVertex(); edge = edge->getNextEdgeOfFace()) {
      Vec3 b = corners[static_cast<size_t>(edge->getSourceVertex())];
      Vec3 c = corners[static_cast<size_t>(edge->getTargetVertex())];
      // The mean of the corners lies inside the hull, so a normal that points towards it is turned
      // by swapping two corners.
      if (glm::dot(glm::cross(b - start, c - start), start - middle) < 0) std::swap(b, c);
      Add(start, b, c);
    }
  }
}

void MeshShape::MakeSoup(const Mesh& source, bool isMirrored) {
  for (int part = 0; part < source.SubMeshCount(); ++part) {
    const auto& indices = source.Triangles(part);
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
      uint32_t first = indices[i], second = indices[i + 1], third = indices[i + 2];
      if (isMirrored) std::swap(second, third);
      // A triangle that is too thin must be left out of both lists, or Bullet's indices would no
      // longer match `triangles`.
      if (!Add(_points[first], _points[second], _points[third])) continue;
      for (uint32_t index : {first, second, third}) _indices.push_back(static_cast<int>(index));
    }
  }
  if (triangles.empty()) return;
  // Bullet reads the indices and points in place without copying them, so neither vector may
  // change from here on.
  _arrays = std::make_unique<btTriangleIndexVertexArray>(
      static_cast<int>(triangles.size()), _indices.data(), 3 * static_cast<int>(sizeof(int)),
      static_cast<int>(_points.size()), &_points[0].x, static_cast<int>(sizeof(Vec3)));
  soup = std::make_unique<btBvhTriangleMeshShape>(_arrays.get(), true);
}

bool MeshShape::Add(const Vec3& a, const Vec3& b, const Vec3& c) {
  Vec3 normal = glm::cross(b - a, c - a);
  float area = glm::length(normal);
  // The length of the cross product is twice the triangle's area; this limit also keeps the
  // division below away from zero.
  if (area < 1e-10f) return false;
  triangles.push_back({a, b, c, normal / area});
  return true;
}

MeshShape::~MeshShape() = default;

void MeshShape::ForEachInTree(const Vec3& from, const Vec3& to,
                              const std::function<void(const Triangle&)>& call) const {
  struct Callback : btTriangleCallback {
    const MeshShape* shape;
    const std::function<void(const Triangle&)>* call;
    // Bullet's own corners are ignored, because the stored triangle with the same index also has
    // the normal.
    void processTriangle(btVector3*, int, int index) override {
      (*call)(shape->triangles[static_cast<size_t>(index)]);
    }
  } callback;
  callback.shape = this;
  callback.call = &call;
  soup->processAllTriangles(&callback, ToBullet(from), ToBullet(to));
}
