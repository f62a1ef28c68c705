#pragma once

#include <algorithm>

#include "engine/core/maths.h"

// Distances between the simple shapes that colliders are made of. A round shape is a segment with
// a radius: a capsule, or a sphere when both ends are one point.

using Mat3 = glm::mat3;

// Has no branches: boxes mostly miss each other, and wrong guesses would cost more.
inline bool BoxesTouch(const Vec3& low, const Vec3& high, const Vec3& otherLow,
                       const Vec3& otherHigh) {
  return (low.x <= otherHigh.x) & (high.x >= otherLow.x) & (low.y <= otherHigh.y) &
         (high.y >= otherLow.y) & (low.z <= otherHigh.z) & (high.z >= otherLow.z);
}

// The search trees multiply three lengths, which must still fit into a float. False for NaN, too.
inline bool IsInReach(const Vec3& point) {
  constexpr float kFarthest = 1e12f;
  return std::abs(point.x) <= kFarthest && std::abs(point.y) <= kFarthest &&
         std::abs(point.z) <= kFarthest;
}

// Like Normalized, for code that runs thousands of times per step.
inline Vec3 Unit(const Vec3& vector) {
  float squared = glm::dot(vector, vector);
  return squared > 1e-10f ? vector * (1 / std::sqrt(squared)) : Vec3(0);
}

struct Gap {
  float distance = std::numeric_limits<float>::infinity();  // below 0: they overlap by this much
  Vec3 normal{0, 1, 0};                                     // the way out of the second shape
  Vec3 point{0, 0, 0};                                      // on the second shape's surface
  bool onFace = false;  // the point lies inside a face, whose normal this is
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
  Triangle ToWorld(const Triangle& local) const {
    return {center + axes * local.a, center + axes * local.b, center + axes * local.c,
            axes * local.normal};
  }
  // Converts half a size along this box's axes to half the size along the world's.
  Vec3 ExtentsOf(const Vec3& halfSize) const {
    return glm::abs(axes[0]) * halfSize.x + glm::abs(axes[1]) * halfSize.y +
           glm::abs(axes[2]) * halfSize.z;
  }
};

// The share of the way from a to b where a segment is nearest to a box around the origin.
float NearestShareToBox(const Vec3& a, const Vec3& b, const Vec3& half);

// Nearer than this two middle lines count as crossing.
constexpr float kTouchingLines = 1e-6f;

inline Gap RoundToBox(const Vec3& a, const Vec3& b, float radius, const BoxCore& box) {
  Vec3 first = box.ToLocal(a), last = box.ToLocal(b);
  Vec3 nearest = first;
  if (first.x == last.x && first.z == last.z && first.y <= last.y)  // an upright one, or a point
    nearest.y = std::clamp(-box.half.y, first.y, last.y);
  else
    nearest = first + (last - first) * NearestShareToBox(first, last, box.half);
  Vec3 onBox = glm::clamp(nearest, -box.half, box.half);
  Vec3 way = nearest - onBox;
  float squared = glm::dot(way, way);
  Gap gap;
  if (squared > kTouchingLines * kTouchingLines) {
    float length = std::sqrt(squared);
    gap.distance = length - radius;
    gap.normal = box.DirectionToWorld(way / length);
    gap.onFace = (way.x != 0) + (way.y != 0) + (way.z != 0) == 1;
  } else {
    // The middle line itself is inside: the way out leads through the nearest face that clears all
    // of it.
    float least = std::numeric_limits<float>::infinity();
    Vec3 normal{0, 1, 0};
    for (int i = 0; i < 3; ++i) {
      float up = box.half[i] - std::min(first[i], last[i]);
      float down = box.half[i] + std::max(first[i], last[i]);
      float shorter = std::min(up, down);
      if (shorter >= least) continue;
      least = shorter;
      normal = Vec3(0);
      normal[i] = up <= down ? 1.0f : -1.0f;
    }
    gap.distance = -least - radius;
    gap.normal = box.DirectionToWorld(normal);
    gap.onFace = true;
  }
  gap.point = box.center + box.DirectionToWorld(onBox);
  return gap;
}

Gap RoundToRound(const Vec3& a, const Vec3& b, float radius, const Vec3& otherA, const Vec3& otherB,
                 float otherRadius);
// A triangle can only be touched from its front.
Gap RoundToTriangle(const Vec3& a, const Vec3& b, float radius, const Triangle& triangle);

Vec3 NearestOnSegment(const Vec3& point, const Vec3& a, const Vec3& b);
Vec3 NearestOnTriangle(const Vec3& point, const Triangle& triangle);
void NearestOnSegments(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, Vec3& onFirst,
                       Vec3& onSecond);

// Finds where a ray enters a box; false for a miss and for a ray that starts inside. The direction
// has length 1. The distance is at first the furthest that counts, and afterwards the hit's.
bool RayToBox(const Vec3& origin, const Vec3& direction, const BoxCore& box, float& distance,
              Vec3& normal);
bool RayToRound(const Vec3& origin, const Vec3& direction, const Vec3& a, const Vec3& b,
                float radius, float& distance, Vec3& normal);
bool RayToTriangle(const Vec3& origin, const Vec3& direction, const Triangle& triangle,
                   float& distance);
