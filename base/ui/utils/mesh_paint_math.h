#pragma once

#include <vector>

#include "engine/core/maths.h"

// Finds the texture coordinate of a point on a mesh: look for the first triangle whose plane holds
// the point and that contains it, edges included, then ask that triangle for the coordinate.
namespace Parlex::Utilities::Paint::MeshPaintMath {

bool IsPointOnPlane(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3);
bool IsPointInTriangle(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3);
bool IsPointOnEdge(const Vec3& p, const Vec3& a, const Vec3& b);
bool IsPointOnTriangleEdge(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3);

Vec2 CalculateUV(const Vec3& p, const Vec3& t1, const Vec2& uv1, const Vec3& t2, const Vec2& uv2,
                 const Vec3& t3, const Vec2& uv3);

// Moves a point 15 % of its way to the triangle's center, wherever it is.
Vec3 ClampPointToTriangle(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3);

// Finds the triangle whose center is nearest. Triangles without three existing vertices are
// skipped.
void GetNearestTriangle(const Vec3& p, const std::vector<Vec3>& vertices,
                        const std::vector<int>& triangles, Vec3& t1, Vec3& t2, Vec3& t3);

}  // namespace Parlex::Utilities::Paint::MeshPaintMath
