/*
 * Feeds a Mover from an authored animation. OnCreate finds the two and makes this the mover's
 * controller; UpdateMovement then answers with the pose that the sequence reaches after the given
 * step.
 */
#include "game/side/platform/platform_move.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Platform_Move, "Game.Platform_Move", MonoCached);

void Platform_Move::Describe(Fields& fields) {
  fields("_physicsMover", _physicsMover);
  fields("_animationSequence", _animationSequence);
}

void Platform_Move::OnCreate() {
  if (!_physicsMover) _physicsMover = GetInChildren<Mover>(true);
  if (!_animationSequence) _animationSequence = GetInChildren<Parlex::AnimationSequence>(true);
  if (_physicsMover) _physicsMover->SetController(this);
}

void Platform_Move::UpdateMovement(Vec3& position, Quat& rotation, float delta) {
  if (!_animationSequence) return;
  Transform& place = GetTransform();
  // The sequence writes to the transform itself, so the pose is kept here, read after the step and
  // then put back.
  Vec3 positionNow = place.Position();
  Quat rotationNow = place.Rotation();
  _animationSequence->sequence().Advance(delta);
  position = place.Position();
  rotation = place.Rotation();
  place.SetPositionAndRotation(positionNow, rotationNow);  // only the mover moves it
}

}  // namespace Game
