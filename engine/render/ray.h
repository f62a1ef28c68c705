/*
 * A point and a direction; At gives the point at a distance along it, which is a true distance
 * only while the direction has length 1.
 */
#pragma once

#include "engine/core/maths.h"

struct Ray {
  Vec3 origin{0, 0, 0};
  Vec3 direction{0, 0, 1};  // length 1

  Vec3 At(float distance) const { return origin + direction * distance; }
};
