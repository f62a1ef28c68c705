/*
 * Lets something that moves in steps be drawn between two of them. Begin puts the transform back
 * to the simulated pose, Write stores a step's result in it, and Show blends from the previous
 * pose to the current one. After its own changes the code reads the transform back, so a different
 * reading later means a move from outside.
 */
#include "engine/physics/step_pose.h"

// For a root object the local values are the world values, and cost nothing to read.
void StepPose::Remember(const Transform& transform) {
  bool isTop = !transform.Parent();
  _writtenPosition = isTop ? transform.LocalPosition() : transform.Position();
  _writtenRotation = isTop ? transform.LocalRotation() : transform.Rotation();
}

bool StepPose::IsAsRemembered(const Transform& transform) const {
  if (!transform.Parent())
    return transform.LocalPosition() == _writtenPosition &&
           transform.LocalRotation() == _writtenRotation;
  // World values below a parent are computed and can differ by rounding, so an exact comparison
  // could take that for a move.
  return NearlyEqual(transform.Position(), _writtenPosition) &&
         glm::length(transform.Rotation() - _writtenRotation) < 1e-4f;
}

void StepPose::Jump(const Transform& transform) {
  position = _previousPosition = transform.Position();
  rotation = _previousRotation = transform.Rotation();
  _isDrawnBetween = false;
  Remember(transform);
}

bool StepPose::Begin(Transform& transform) {
  if (!IsAsRemembered(transform)) {
    Jump(transform);
    return true;
  }
  _previousPosition = position;
  _previousRotation = rotation;
  if (_isDrawnBetween) Write(transform);
  return false;
}

void StepPose::Write(Transform& transform) {
  transform.SetPositionAndRotation(position, rotation);
  _isDrawnBetween = false;
  Remember(transform);
}

void StepPose::Show(Transform& transform, float share) {
  // At rest, with nothing blended on show, there is nothing to write.
  if (_previousPosition == position && _previousRotation == rotation && !_isDrawnBetween) return;
  if (!IsAsRemembered(transform)) return;  // moved by hand since the last step
  transform.SetPositionAndRotation(
      LerpUnclamped(_previousPosition, position, share),
      _previousRotation == rotation ? rotation : Slerp(_previousRotation, rotation, share));
  _isDrawnBetween = true;
  Remember(transform);
}
