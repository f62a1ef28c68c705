/*
 * Drives the motor through three states: ground, air and climb. The inputs are only stored; the
 * motor's callbacks act on them. BeforeUpdate looks for a ladder, UpdateRotation and
 * UpdateVelocity turn and move the character according to its state, and AfterUpdate sets the
 * state from the ground the motor found. A jump press is kept as a time, so that it can wait until
 * a jump is allowed. Changes of state reach the animator and outside listeners through
 * OnStateChanged.
 */
#include "game/obstacle_course/character_kc.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/motor/ladder.h"
#include "game/character/motor/steering.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/character_animator.h"

namespace Obby {

REGISTER_TYPE(CharacterKC, "Obby.CharacterKC", Parlex::MonoCached);

using Game::Steering;

constexpr float kWedgedSpeed = 0.1f;  // metres a second

void CharacterKC::Describe(Fields& fields) {
  fields("_motor", _motor);
  fields("_groundMoveSpeedMax", _groundMoveSpeedMax);
  fields("_groundMoveSharpness", _groundMoveSharpness);
  fields("_orientationBonusMethod", _orientationBonusMethod);
  fields("_orientationSharpness", _orientationSharpness);
  fields("_orientationBonusSharpness", _orientationBonusSharpness);
  fields("_airMoveSpeedMax", _airMoveSpeedMax);
  fields("_airAccelerationSpeed", _airAccelerationSpeed);
  fields("_airDrag", _airDrag);
  fields("_jumpUpSpeed", _jumpUpSpeed);
  fields("_jumpRequestBufferTime", _jumpRequestBufferTime);
  fields("_jumpCoyoteTime", _jumpCoyoteTime);
  fields("_climbDetectDistance", _climbDetectDistance);
  fields("_climbDetectHeight", _climbDetectHeight);
  fields("_climbSpeed", _climbSpeed);
  fields("_climbLayerMask", _climbLayerMask);
  fields("_ignoredColliders", _ignoredColliders);
  fields("_gravity", _gravity);
}

void CharacterKC::OnCreate() {
  if (!_motor) _motor = Get<::Motor>();
  _character = Get<Character>();
  _animator = Get<CharacterAnimator>();
  for (State state : {State::Ground, State::Air, State::Climb}) _stateMachine.AddState(state);
  // The listener is added before the first change of state, so that no change can be missed, and
  // the motor gets its controller last, when a state is already set.
  _stateMachine.OnStateChanged.Add(this, &CharacterKC::OnStateChanged);
  _stateMachine.ChangeState(State::Air);
  if (_motor) _motor->SetController(this);
}

void CharacterKC::OnStateChanged(State previous, State now) {
  // A press on the way to a ladder is no wish to leave it.
  if (now == State::Climb) _jumpWishedAt = kNever;
  if (_animator) switch (now) {
      case State::Ground: _animator->SetGround(); break;
      case State::Air: _animator->SetJump(); break;
      case State::Climb: _animator->SetClimb(); break;
    }
  EventStateChanged.Raise(previous, now);
}

bool CharacterKC::ColliderValid(Collider& collider) {
  bool isFelt = std::ranges::find(_ignoredColliders, &collider) == _ignoredColliders.end();
  // One owner that strikes is enough to make a shielded character pass through the collider,
  // whatever its other owners answer.
  if (_character && _character->IsShielded())
    Parlex::OptCollisionLookup::ForEach<ICharacterCollidable>(
        &collider, [&isFelt](const auto& owner) { isFelt &= !owner->Strikes(); });
  return isFelt;
}

// ---- Input

void CharacterKC::SetInputs(const CharacterKCInputPlayer& input) {
  _moveInputVector = input.move;
  _lookInputVector = input.look;
  // A dead character ignores the press, or it would jump after its revival.
  if (input.jump && IsEnabled()) _jumpWishedAt = Clock::StepTime();
}

void CharacterKC::SetInputs(const CharacterKCInputAI& input) {
  _moveInputVector = input.moveVector;
  _lookInputVector = input.lookVector;
  // Unlike the player's input, a call without a jump erases an earlier press, so a bot has to keep
  // asking until the jump happens.
  _jumpWishedAt = input.jump ? Clock::Time() : kNever;
}

void CharacterKC::ForgetFlight() {
  _rest.Forget();
  if (StateCurrent() == State::Climb) _stateMachine.ChangeState(State::Air);
}

void CharacterKC::AddVelocity(const Vec3& velocity, bool applyOnAir, bool forceUnground) {
  if (_rest.IsOn() || !IsEnabled() || !_motor->IsEnabled()) return;  // or old input would act later
  if (StateCurrent() == State::Climb || (StateCurrent() == State::Air && !applyOnAir)) return;
  if (StateCurrent() == State::Ground && forceUnground) _motor->ForceUnground();
  _internalVelocityAdd += velocity;
}

// ---- Turning

void CharacterKC::UpdateRotation(Quat& rotation, float delta) {
  const Vec3& target = StateCurrent() == State::Climb ? _climbDirection : _lookInputVector;
  // A zero target has no direction to look in, so the heading then stays as it is. The upright
  // correction below still runs.
  if (target != Vec3(0) && _orientationSharpness > 0) {
    Vec3 up = _motor->Up();
    rotation = Slerp(LookRotation(_motor->Forward(), up), LookRotation(target, up),
                     Steering::Approach(_orientationSharpness, delta));
  }
  Steering::TurnUp(*_motor, rotation, _orientationBonusMethod, _gravity,
                   Steering::Approach(_orientationBonusSharpness, delta));
}

// ---- Moving

void CharacterKC::UpdateVelocity(Vec3& velocity, float delta) {
  // When the rest takes over the velocity, steering, jumps and collected pushes are skipped for
  // this step.
  if (_rest.Apply(velocity, StateCurrent() == State::Air)) return;
  switch (StateCurrent()) {
    case State::Ground:
      if (_motor->Ground().stable) MoveOnGround(velocity, delta);
      // The jump comes after the ground movement, which would otherwise bend its upward speed
      // along the surface.
      JumpIfAllowed(velocity);
      // Stored before the pushes are added, so that the stride shown in AfterUpdate doesn't count
      // them.
      _moveControlVelocity = velocity;
      break;
    case State::Air:
      MoveInAir(velocity, delta);
      JumpIfAllowed(velocity);
      break;
    case State::Climb: return Climb(velocity, delta);
  }
  // Pushes collected since the last such step act once and are then cleared.
  velocity += std::exchange(_internalVelocityAdd, Vec3(0));
}

void CharacterKC::MoveOnGround(Vec3& velocity, float delta) const {
  const Vec3& normal = _motor->Ground().normal;
  // Turns the velocity along the slope but keeps its length, so a change of slope alone costs no
  // speed.
  velocity = _motor->TangentToSurface(velocity, normal) * glm::length(velocity);
  Vec3 target = Steering::AlongGround(*_motor, _moveInputVector) * _groundMoveSpeedMax;
  velocity += (target - velocity) * Steering::Approach(_groundMoveSharpness, delta);
}

void CharacterKC::MoveInAir(Vec3& velocity, float delta) const {
  // Just after a leap off a ladder the input is ignored, or a key still held towards the ladder
  // would cancel the leap. Gravity and drag act all the same.
  if (_moveInputVector != Vec3(0) && _climbIgnoreTime <= 0)
    Steering::PushInAir(*_motor, velocity, _moveInputVector * _airAccelerationSpeed * delta,
                        _airMoveSpeedMax);
  velocity += _gravity * delta;
  // Dividing can't turn the velocity round, however long the step is. A drag of 0.1 and a step of
  // 0.02 s divide it by 1.002.
  velocity /= 1 + _airDrag * delta;
}

// ---- Jumps

bool CharacterKC::IsJumpAllowed() const {
  // _jumpable prevents a second jump within the coyote time. With 0.5 s, a press 0.3 s after
  // leaving an edge still jumps, but another at 0.4 s is refused, because the first one has used
  // the jump up.
  return _jumpable && Steering::IsPressFresh(_jumpWishedAt, _jumpRequestBufferTime) &&
         (_timeSinceLastStableOnGround <= _jumpCoyoteTime || StateCurrent() == State::Climb);
}

void CharacterKC::ConsumeJump() {
  _jumpWishedAt = kNever;
  _jumpable = false;
  // Keeps AfterUpdate from allowing the next jump in the same step, when the motor may still
  // report ground.
  _jumpedThisFrame = true;
}

void CharacterKC::JumpIfAllowed(Vec3& velocity) {
  if (!IsJumpAllowed()) return;
  Vec3 up = _motor->Up();
  const GroundReport& ground = _motor->Ground();
  bool isSliding = ground.any && !ground.stable && !_isHeld;
  // The old speed along up is removed first, so the jump has the same strength whether the
  // character was rising or falling: at 6 downwards and a jump speed of 11 it leaves at 11, not 5.
  // On a slope too steep to stand on it jumps off along the normal instead.
  velocity += (isSliding ? ground.normal : up) * _jumpUpSpeed - up * glm::dot(velocity, up);
  _motor->ForceUnground();
  ConsumeJump();
  EventJump.Raise();
}

// ---- Ladders

void CharacterKC::BeforeUpdate(float) {
  if (StateCurrent() != State::Climb) ProbeLadder();
}

void CharacterKC::ProbeLadder() {
  if (_climbIgnoreTime > 0) return;
  const Vec3& feet = _motor->TransientPosition();
  Vec3 chest = feet + _motor->Up() * _motor->CapsuleHeight() * _climbDetectHeight;
  float reach = _motor->CapsuleRadius() + _climbDetectDistance;
  std::optional<RayHit> hit = Physics::Raycast(feet, _motor->Forward(), reach, _climbLayerMask);
  // The chest is tried only when the ray from the feet finds nothing, for instance when the ladder
  // begins above them.
  if (!hit) hit = Physics::Raycast(chest, _motor->Forward(), reach, _climbLayerMask);
  if (!hit) return;
  _climbLadder = Game::LadderExtension::Find(hit->collider);
  if (!_climbLadder) return;
  // Points against the surface normal, without its vertical part. A normal of (0, 0, -1) gives (0,
  // 0, 1); input along (1, 0, 1) is then 45 degrees off and starts the climb, while sideways input
  // at 90 degrees doesn't.
  _climbDirection = {-hit->normal.x, 0, -hit->normal.z};
  if (_moveInputVector != Vec3(0) && Angle(_moveInputVector, _climbDirection) < 90)
    _stateMachine.ChangeState(State::Climb);
}

void CharacterKC::Climb(Vec3& velocity, float delta) {
  if (!_climbLadder) return LeaveLadder(velocity, {0, 0, 0});
  float height = _motor->TransientPosition().y - _climbLadder->GetTransform().Position().y;
  if (_animator) _animator->SetClimbY(height);
  // Input along the view climbs up, input against it climbs down, and sideways input does nothing.
  float push = glm::dot(_moveInputVector, _motor->Forward()), speed = push * _climbSpeed;
  ShowStride(std::abs(push), delta);
  velocity += (kUp * speed - velocity) * Steering::Approach(_groundMoveSharpness, delta);
  // Released only on the way up, to get off the ground at the foot of the ladder. On the way down,
  // stable ground ends the climb in AfterUpdate.
  if (speed > 0) _motor->ForceUnground();

  bool isAbove = height > _climbLadder->Height();
  // Measured at the chest: with a capsule of 2 m and a share of 0.8, the feet must be more than
  // 1.6 m below the ladder's origin.
  bool isBelow = height + _motor->CapsuleHeight() * _climbDetectHeight < 0;
  if (isAbove || isBelow) {
    LeaveLadder(velocity, {0, 0, 0});
  } else if (IsJumpAllowed()) {
    LeaveLadder(velocity, -_climbDirection * _climbSpeed);
    _climbIgnoreTime = 0.3f;
  }
}

void CharacterKC::LeaveLadder(Vec3& velocity, const Vec3& leap) {
  // Leaving uses up the jump even without a leap, so the character can't jump again in mid-air.
  ConsumeJump();
  _stateMachine.ChangeState(State::Air);
  velocity = leap;
}

// ---- After each step

void CharacterKC::AfterUpdate(float delta) {
  bool isStable = _motor->Ground().stable;
  State state = StateCurrent();
  // Must come before the changes of state below. On landing it still reports the air and sets
  // IsJumping, which SetGround then clears; the other way round IsJumping would stay set for
  // another step.
  if (_animator && state != State::Climb) _animator->SetOnGround(state == State::Ground);
  if (isStable && state != State::Ground) _stateMachine.ChangeState(State::Ground);
  if (!isStable && state == State::Ground) _stateMachine.ChangeState(State::Air);

  // While the rest holds, the ladder and coyote timers stand still.
  if (_rest.Holds()) return;
  _climbIgnoreTime -= delta;
  // A character wedged between edges stands on none of them, but may jump all the same.
  _isHeld = _motor->Ground().any && glm::length(_motor->BaseVelocity()) < kWedgedSpeed;
  _timeSinceLastStableOnGround = isStable || _isHeld ? 0 : _timeSinceLastStableOnGround + delta;
  bool hasJumped = std::exchange(_jumpedThisFrame, false);
  // Asks for the state again, because the lines above may have changed it.
  if (!hasJumped && (isStable || _isHeld || StateCurrent() == State::Climb)) _jumpable = true;
  if (isStable)
    ShowStride(_groundMoveSpeedMax > 0
                   ? Clamp01(glm::length(_moveControlVelocity) / _groundMoveSpeedMax)
                   : 0,
               delta);
}

void CharacterKC::ShowStride(float wanted, float delta) {
  _stride = Steering::Stride(_stride, wanted, delta);
  if (_animator) _animator->SetVelocityZ(_stride);
}

}  // namespace Obby
