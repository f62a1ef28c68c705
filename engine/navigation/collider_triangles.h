#pragma once

#include <vector>

#include "engine/core/maths.h"

class Collider;

// Adds a collider's surface as triangles in the world, three corners each, which turn so that
// cross(b - a, c - a) points outward.
void AddTriangles(const Collider& collider, std::vector<Vec3>& corners);
