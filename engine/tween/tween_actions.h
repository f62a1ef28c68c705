#pragma once

#include "engine/tween/tween.h"

// The movements of transforms that are more than one value from start to end.

using ReadRotation = std::function<Quat()>;
using WriteRotation = std::function<void(const Quat&)>;
using ReadPoint = std::function<Vec3()>;
using WritePoint = std::function<void(const Vec3&)>;

std::unique_ptr<TweenAction> MakeTurn(ReadRotation read, WriteRotation write, const Vec3& angles,
                                      RotateMode mode);
std::unique_ptr<TweenAction> MakePath(Transform& target, PathType type, std::vector<Vec3> points,
                                      const PathOptions& options);
std::unique_ptr<TweenAction> MakeJump(ReadPoint read, WritePoint write, const Vec3& end,
                                      float height, int jumps);
std::unique_ptr<TweenAction> MakeSpiral(Transform& target, const Vec3& axis, float duration,
                                        float speed, float frequency, float depth);

// Offsets that swing back and forth and end at zero.
struct Swing {
  Vec3 strength{0, 0, 0};
  int count = 1;
  float elasticity = 1;
};
std::unique_ptr<TweenAction> MakeSwing(ReadPoint read, WritePoint write, const Swing& swing);
std::unique_ptr<TweenAction> MakeRotationSwing(ReadRotation read, WriteRotation write,
                                               const Swing& swing);
