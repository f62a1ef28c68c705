#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/asset.h"
#include "engine/physics/shape_maths.h"

class Mesh;
class btBvhTriangleMeshShape;
class btConvexHullShape;
class btTriangleIndexVertexArray;

// A mesh at one scale, in its object's axes; colliders share it.
class MeshShape {
 public:
  static std::shared_ptr<const MeshShape> Find(const Shared<Mesh>& mesh, const Vec3& scale,
                                               bool isConvex);
  static void Drop(const Mesh& mesh);  // the mesh has changed: the next caller gets a new shape
  MeshShape(const Mesh& mesh, const Vec3& scale, bool isConvex);
  ~MeshShape();

  bool isConvex;
  std::vector<Triangle> triangles;
  Vec3 low{0, 0, 0}, high{0, 0, 0};              // infinite when a point is out of reach
  std::unique_ptr<btConvexHullShape> hull;       // a convex one's
  std::unique_ptr<btBvhTriangleMeshShape> soup;  // the others'

  template <class Call>
  void ForEach(const Vec3& from, const Vec3& to, Call&& call) const {
    if (triangles.size() > 24 && soup) return ForEachInTree(from, to, std::ref(call));
    for (const Triangle& triangle : triangles)
      if (Touches(triangle, from, to)) call(triangle);
  }

 private:
  static bool Touches(const Triangle& t, const Vec3& from, const Vec3& to) {
    for (int i = 0; i < 3; ++i)
      if (std::max({t.a[i], t.b[i], t.c[i]}) < from[i] ||
          std::min({t.a[i], t.b[i], t.c[i]}) > to[i])
        return false;
    return true;
  }
  void MakeHull();
  void MakeSoup(const Mesh& mesh, bool isMirrored);
  bool Add(const Vec3& a, const Vec3& b, const Vec3& c);  // false: too thin
  void ForEachInTree(const Vec3& from, const Vec3& to,
                     const std::function<void(const Triangle&)>& call) const;

  std::vector<Vec3> _points;
  std::vector<int> _indices;
  std::unique_ptr<btTriangleIndexVertexArray> _arrays;
};
