#include "game/character/motor/character_kc.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/steering.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_sfx.h"

// Turning, running, falling and jumping.
namespace Game {

// ---- Turning

void CharacterKC::UpdateRotation(Quat& rotation, float delta) {
  switch (CurrentState()) {
    case State::Default:
    case State::Jumping:
    case State::Jetpack: LookAhead(rotation, delta); break;
    case State::ClimbingLadder: {
      Vec3 forward = _motor->Forward();
      rotation = RotateTowards(LookRotation({forward.x, 0, forward.z}),
                               LookRotation(_climb.direction), 10 * delta * kRadiansToDegrees);
      break;
    }
    case State::FlyCarpet: SteerCarpet(rotation, delta); break;
    case State::Freeze:
    case State::Treadmill:
    case State::Stop: break;
  }
}

// Turns at a fixed rate: the tuned sharpness only says whether a character turns at all.
void CharacterKC::LookAhead(Quat& rotation, float delta) {
  const auto& tuning = Tuning();
  Vec3 up = _motor->Up();
  if (_lookInputVector != Vec3(0) && tuning.orientationSharpness > 0) {
    Quat target = LookRotation(_lookInputVector, up);
    rotation = Slerp(LookRotation(_motor->Forward(), up), target, Steering::Approach(100, delta));
  }
  Steering::TurnUp(*_motor, rotation, tuning.orientationBonusMethod, tuning.gravity,
                   Steering::Approach(tuning.orientationBonusSharpness, delta));
}

// ---- Moving

void CharacterKC::UpdateVelocity(Vec3& velocity, float delta) {
  if (_rest.Apply(velocity, IsAirborne())) {
    if (_flight != Flight::Own) _motor->ForceUnground();  // the ground would swallow the throw
    return;
  }
  switch (CurrentState()) {
    case State::Default:
    case State::Jumping:
    case State::Jetpack:
      if (_motor->Ground().stable)
        MoveOnGround(velocity, delta);
      else
        MoveInAir(velocity, delta);
      JumpIfWanted(velocity);
      break;
    case State::Freeze:
    case State::Stop: Drop(velocity, delta); break;
    case State::ClimbingLadder:
      if (!Climb(velocity, delta)) return;
      break;
    case State::FlyCarpet: Fly(velocity, delta); break;
    case State::Treadmill: break;
  }
  if (CurrentState() == State::Default) RefuelJetpack(delta);
  if (CurrentState() == State::Jetpack) ThrustJetpack(velocity, delta);
  RefuelCarpet(delta);
  LimitUpwardPop(velocity);
}

void CharacterKC::Drop(Vec3& velocity, float delta) const {
  if (_motor->Ground().any) {
    velocity = Vec3(0);
    return;
  }
  velocity = Vec3(0, velocity.y, 0);
  velocity += AppliedGravity(velocity) * delta;
  if (CurrentState() == State::Freeze) velocity /= 1 + Tuning().airDrag * delta;
}

void CharacterKC::MoveOnGround(Vec3& velocity, float delta) {
  Vec3 target;
  if (_projectOnGroundSurface) {
    const Vec3& normal = _motor->Ground().normal;
    velocity = _motor->TangentToSurface(velocity, normal) * glm::length(velocity);
    target = Steering::AlongGround(*_motor, _moveInputVector);
  } else {
    target = {_moveInputVector.x, 0, _moveInputVector.z};
    _isJumpInProgress = false;
    _airMomentumFactor = 1;
  }
  target *= StableMoveSpeedMax() * MoveSpeedMultiplier();
  velocity += (target - velocity) * Steering::Approach(Tuning().stableMoveSharpness, delta);
  EndThrow(true);
}

// A throw counts from its impulse until the character no longer rises.
void CharacterKC::EndThrow(bool isOver) {
  if (isOver && _flight == Flight::Launched && _internalVelocityAdd == Vec3(0))
    _flight = Flight::Own;
}

void CharacterKC::MoveInAir(Vec3& velocity, float delta) {
  const float before = velocity.y;
  if (_moveInputVector != Vec3(0)) {
    float most = AirMoveSpeedMax();
    // Input may steer a fast character, but not make it faster.
    if (!_projectOnGroundSurface)
      most = std::max(most, glm::length(ProjectOnPlane(velocity, _motor->Up())));
    Steering::PushInAir(*_motor, velocity, _moveInputVector * Tuning().airAccelerationSpeed * delta,
                        most);
  }
  velocity += (_projectOnGroundSurface ? AppliedGravity(velocity)
                                       : HorizontalMomentumGravity(velocity, delta)) *
              delta;
  velocity /= 1 + Tuning().airDrag * delta;

  float height = _motor->TransientPosition().y;
  if (_flight != Flight::Own) _isApexFound = false;  // a throw has a top of its own
  if (!_isApexFound && before >= 0 && velocity.y < 0) {
    _isApexFound = true;
    _apexY = height;
  } else if (_apexY == kNoHeight) {
    _apexY = height;
  }
  EndThrow(velocity.y <= 0);
}

Vec3 CharacterKC::AppliedGravity(const Vec3& velocity) const {
  const Vec3& gravity = Tuning().gravity;
  return glm::dot(velocity, gravity) > 0 ? gravity * _fallGravityMultiplier : gravity;
}

// A character that runs off an edge falls gently at first; one that jumps does not.
Vec3 CharacterKC::HorizontalMomentumGravity(const Vec3& velocity, float delta) {
  Vec3 gravity = AppliedGravity(velocity);
  if (_isJumpInProgress || velocity.x * velocity.x + velocity.z * velocity.z < 0.25f)
    return gravity;
  _airMomentumFactor = std::max(0.0f, _airMomentumFactor - _airMomentumDecayRate * delta);
  return velocity.y >= 0 ? gravity : gravity * (1 - _airMomentumFactor);
}

void CharacterKC::JumpIfWanted(Vec3& velocity) {
  _jumpedThisFrame = false;
  if (IsJumpWished() && _flight == Flight::Own) {
    const bool isFirst = _currentJumpCount == 0;
    const bool hasJustStood =
        IsOnJumpableGround() || _timeSinceLastAbleToJump <= Tuning().jumpPostGroundingGraceTime;
    if (isFirst ? hasJustStood : _currentJumpCount < _maxJumpCount) Jump(velocity, isFirst);
  }
  velocity += std::exchange(_internalVelocityAdd, Vec3(0));
}

void CharacterKC::Jump(Vec3& velocity, bool isFirst) {
  const auto& tuning = Tuning();
  Vec3 up = _motor->Up();
  const GroundReport& ground = _motor->Ground();
  const bool isSliding = ground.any && !ground.stable && !IsWedged();
  Vec3 direction = isSliding ? ground.normal : up;
  _motor->ForceUnground();
  // NPCs cannot time a second jump, so theirs is higher.
  float factor = isFirst || IsOwnedByPlayer() ? 1 : 1.5f;
  const Vec3 before = ProjectOnPlane(velocity, up);
  velocity = before + direction * tuning.jumpUpSpeed * JumpVerticalMultiplier() * factor;
  // Jumping off an edge pushes a character away from it, but makes nobody faster than running does.
  const Vec3 level = ProjectOnPlane(velocity, up);
  velocity += ClampLength(level, std::max(AirMoveSpeedMax(), glm::length(before))) - level +
              _moveInputVector * tuning.jumpScalableForwardSpeed;
  ForgetJump();
  _jumpedThisFrame = _isJumpInProgress = true;
  ++_currentJumpCount;
  if (_sfx) _sfx->PlayJump();
  if (_animator) {
    _animator->SetJumpingDouble(!isFirst);
    if (!isFirst) _animator->SetLayerWeight(1, 0);
  }
  SetCurrentState(State::Jumping);
}

void CharacterKC::LimitUpwardPop(Vec3& velocity) const {
  if (!_limitNoJumpUpwardPop || CurrentState() != State::Default || IsJumpWished() ||
      _jumpedThisFrame || _currentJumpCount > 0 || _jetPackEnable || _flight != Flight::Own)
    return;
  Vec3 up = Normalized(_motor->Up());
  float upward = glm::dot(velocity, up);
  if (upward > _maxNoJumpUpwardSpeed) velocity += up * (_maxNoJumpUpwardSpeed - upward);
}

// An edge that holds a character lets it slip along and sink slowly.
void CharacterKC::MeasureRest(float delta) {
  constexpr float kTremble = 0.01f, kSlowSinking = 0.05f;  // metres
  const Vec3& place = _motor->TransientPosition();
  const Vec3 way = place - _restPlace;
  const bool rests =
      _motor->Ground().any ? std::abs(way.y) < kSlowSinking : glm::length(way) < kTremble;
  _restTime = rests && !IsStableOnGround() ? _restTime + delta : 0;
  if (!rests) _restPlace = place;
}

// Returns whether the character is stuck between edges: it stands on none of them, but may jump. At
// the top of a jump it also rests, but for a shorter time.
bool CharacterKC::IsWedged() const {
  constexpr float kTopOfJump = 0.15f;  // seconds
  return _restTime > kTopOfJump && !IsStableOnGround();
}

void CharacterKC::AfterUpdate(float delta) {
  if (_rest.Holds()) return;
  if (CurrentState() != State::Default && CurrentState() != State::Jumping) return;
  MeasureRest(delta);
  if (!IsOnJumpableGround()) {
    _timeSinceLastAbleToJump += delta;
    return;
  }
  if (!_jumpedThisFrame) {
    _currentJumpCount = 0;
    if (_animator) _animator->SetJumpingDouble(false);
  }
  _timeSinceLastAbleToJump = 0;
}

}  // namespace Game
