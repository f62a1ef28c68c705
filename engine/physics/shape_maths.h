#pragma once

#include <algorithm>

#include "engine/core/maths.h"

// Distances between the simple shapes that colliders are made of. A round shape is a segment with
// a radius: a capsule, or a sphere when both ends are one point.

using Mat3 = glm::mat3;

struct Gap {
  float distance = std::numeric_limits<float>::infinity();  // below 0: they overlap by this much
  Vec3 normal{0, 1, 0};  // the way out of the second shape
  Vec3 point{0, 0, 0};   // on the second shape's surface
  bool onFace = false;   // the point lies inside a face, whose normal this is
};

struct Triangle {
  Vec3 a, b, c;
  Vec3 normal;
};

struct BoxCore {
  Vec3 center{0, 0, 0};
  Mat3 axes{1.0f};
  Vec3 half{0, 0, 0};
  bool isAligned = true;  // with the world's axes

  Vec3 ToLocal(const Vec3& point) const {
    Vec3 way = point - center;
    return isAligned ? way
                     : Vec3(glm::dot(axes[0], way), glm::dot(axes[1], way), glm::dot(axes[2], way));
  }
  Vec3 DirectionToWorld(const Vec3& way) const { return isAligned ? way : axes * way; }
};

// The share of the way from a to b where a segment is nearest to a box around the origin.
float NearestShareToBox(const Vec3& a, const Vec3& b, const Vec3& half);

Gap RoundToBox(const Vec3& a, const Vec3& b, float radius, const BoxCore& box);
Gap RoundToRound(const Vec3& a, const Vec3& b, float radius, const Vec3& otherA,
                 const Vec3& otherB, float otherRadius);
// A triangle is felt from its front only.
Gap RoundToTriangle(const Vec3& a, const Vec3& b, float radius, const Triangle& triangle);

Vec3 NearestOnSegment(const Vec3& point, const Vec3& a, const Vec3& b);
Vec3 NearestOnTriangle(const Vec3& point, const Triangle& triangle);
void NearestOnSegments(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, Vec3& onFirst,
                       Vec3& onSecond);

// Where a ray enters; false for a miss and for a ray that starts inside. The direction has
// length 1, the distance is the furthest that counts on the way in and the hit's on the way out.
bool RayToBox(const Vec3& origin, const Vec3& direction, const BoxCore& box, float& distance,
              Vec3& normal);
bool RayToRound(const Vec3& origin, const Vec3& direction, const Vec3& a, const Vec3& b,
                float radius, float& distance, Vec3& normal);
bool RayToTriangle(const Vec3& origin, const Vec3& direction, const Triangle& triangle,
                   float& distance);
