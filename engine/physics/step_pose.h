#pragma once

#include "engine/scene/transform.h"

// The pose of something that moves in physics steps and is drawn in between.
class StepPose {
 public:
  Vec3 position{0, 0, 0};
  Quat rotation{1, 0, 0, 0};

  // Takes over the transform's pose, without drawing a movement from the old one.
  void Jump(const Transform& transform);
  // At a step's start the transform goes back to the simulated pose. True when somebody has moved
  // it since: then that is the new pose.
  bool Begin(Transform& transform);
  void Write(Transform& transform);              // the simulated pose
  void Show(Transform& transform, float share);  // 0: the step before, 1: the simulated pose

 private:
  void Remember(const Transform& transform);
  bool IsAsRemembered(const Transform& transform) const;

  Vec3 _previousPosition{0, 0, 0};
  Quat _previousRotation{1, 0, 0, 0};
  Vec3 _writtenPosition{0, 0, 0};  // what the transform said after our last change
  Quat _writtenRotation{1, 0, 0, 0};
  bool _isDrawnBetween = false;
};
