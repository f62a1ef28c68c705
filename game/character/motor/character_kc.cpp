#include "game/character/motor/character_kc.h"

#include "engine/core/type_registry.h"
#include "engine/physics/rigid_body.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_sfx.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(CharacterKC, "Game.CharacterKC", Parlex::MonoBase);

namespace {

constexpr float kNoHeight = -std::numeric_limits<float>::infinity();

const Factory_CharacterKC::Values& Tuning() { return Factory_CharacterKC::Get(); }
float Approach(float rate, float delta) { return Clamp01(1 - std::exp(-rate * delta)); }

}  // namespace

void CharacterKC::Describe(Fields& fields) {
  fields("_motor", _motor);
  fields("_renderer", _renderer);
}

void CharacterKC::OnCreate() {
  if (!_motor) _motor = Get<::Motor>();
  _animator = GetInChildren<Character_Animator>(true);
  _sfx = GetInChildren<Character_Sfx>(true);
  if (_motor) {
    _defaultRadius = _motor->CapsuleRadius();
    _defaultHeight = _motor->CapsuleHeight();
    _defaultCenterHeight = _motor->CapsuleCenterHeight();
    _motor->SetController(this);
  }
  _stateMachine = std::make_unique<Parlex::StateMachine<State>>(*this);
  for (State state : {State::Default, State::Freeze, State::ClimbingLadder, State::Jumping,
                      State::Jetpack, State::FlyCarpet, State::Treadmill, State::Stop})
    _stateMachine->AddState(state);
  _stateMachine->OnStateChanged.Add(this, &CharacterKC::OnStateChanged);
  _stateMachine->ChangeState(State::Default);
}

void CharacterKC::OnDestroy() { _leaveGround.Stop(); }

bool CharacterKC::IsOwnedByPlayer() const { return !OwnerCharacter || OwnerCharacter->IsPlayer(); }

// ---- State

void CharacterKC::SwitchState(State state) {
  if (_stateMachine && CurrentState() != state) SetCurrentState(state);
}
void CharacterKC::Freeze() {
  if (CurrentState() != State::Stop) SetCurrentState(State::Freeze);
}
void CharacterKC::Unfreeze() {
  if (CurrentState() == State::Freeze) SetCurrentState(State::Default);
}
void CharacterKC::Stop() { SetCurrentState(State::Stop); }
void CharacterKC::Unstop() {
  if (CurrentState() != State::Stop) return;
  SetCurrentState(State::Default);
  if (Ref<RigidBody> body = Get<RigidBody>()) body->SetFrozen(FrozenAxes::Rotation());
}

void CharacterKC::SetSolving(bool movement, bool grounding) {
  if (!_motor) return;
  _motor->SetSolvesMovement(movement);
  _motor->SetUsesGrounding(grounding);
}

// A state set in here enters at once; what is left goes on with the state that is current then.
void CharacterKC::OnStateChanged(State previous, State) {
  int layer = GameConstants::LayerCharacter();
  if (CurrentState() == State::FlyCarpet)
    layer = IsOwnedByPlayer() ? GameConstants::LayerCharacterInvisible()
                              : GameConstants::IgnoreWall();
  if (OwnerCharacter && layer >= 0 && Owner().Layer() != layer)
    OwnerCharacter->SetLayerRecursive(layer);

  switch (CurrentState()) {
    case State::Default:
      if (_animator) _animator->SetClimbing(false);
      SetSolving(true, true);
      if ((previous == State::Jetpack || previous == State::FlyCarpet) && !IsStableOnGround())
        OnLeftGround();
      if (previous == State::FlyCarpet) {
        if (IsStableOnGround())
          RequestJump();
        else
          LeaveCarpetInTheAir();
      }
      break;
    case State::Freeze:
      if (_animator) {
        _animator->SetClimbing(false);
        _animator->SetVelocityZ(0);
      }
      ClearWishes();
      SetSolving(true, true);
      break;
    case State::ClimbingLadder:
      if (_motor) _motor->Ground().stable = true;
      if (_animator) _animator->SetClimbing(true);
      SetSolving(false, false);
      break;
    case State::Jumping:
      SetSolving(true, true);
      OnLeftGround();
      break;
    case State::Jetpack: OnLeftGround(); break;
    case State::FlyCarpet: EnterFlyCarpet(); break;
    case State::Treadmill: break;
    case State::Stop:
      if (!_motor) break;
      _motor->SetBaseVelocity({0, 0, 0});
      _motor->SetSolvesMovement(false);
      if (Ref<RigidBody> body = Get<RigidBody>(); body && _motor->Ground().any)
        body->SetFrozen(FrozenAxes::All());
      break;
  }
}

void CharacterKC::EnterFlyCarpet() {
  OnLanded();
  if (CurrentState() != State::FlyCarpet) return;  // it may have landed hard
  SetSolving(true, false);
  if (_motor) _motor->ForceUnground(0.1f);
}

void CharacterKC::LeaveCarpetInTheAir() {
  if (!_motor) return;
  _motor->ForceUnground(0.1f);
  AddVelocity(_motor->Up() * Tuning().jumpUpSpeed * JumpVerticalMultiplier() +
              _moveInputVector * Tuning().jumpScalableForwardSpeed);
  _jumpRequested = false;
  _jumpConsumed = _jumpedThisFrame = true;
  _currentJumpCount = 1;
  if (_sfx) _sfx->PlayJump();
  SetCurrentState(State::Jumping);
}

// ---- Wishes

void CharacterKC::ClearWishes() {
  _moveInputVector = _lookInputVector = Vec3(0);
  _jumpRequested = false;
}

void CharacterKC::RequestJump() {
  _jumpTimeSinceRequested = 0;
  _jumpRequested = true;
}

void CharacterKC::SetMoveInputLocked(bool locked) {
  _isMoveInputLocked = locked;
  if (locked) ClearWishes();
}

void CharacterKC::SetInputs(const CharacterKCInputPlayer& input) {
  if (!_motor) return;
  if (_isMoveInputLocked || CurrentState() == State::Freeze) return ClearWishes();
  if (CurrentState() == State::Stop) return;
  Vec3 up = _motor->Up();
  Vec3 planar = Normalized(ProjectOnPlane(input.cameraRotation * kForward, up));
  if (planar == Vec3(0)) planar = Normalized(ProjectOnPlane(input.cameraRotation * kUp, up));
  Vec3 wish(input.moveAxisRight, 0, input.moveAxisForward);
  if (CurrentState() == State::FlyCarpet) return;
  _moveInputVector =
      _useWorldMoveInputVector ? wish : LookRotation(planar, up) * ClampLength(wish, 1);
  _jetPackEnable = input.jetpackDown;
  _lookInputVector = Tuning().orientationMethod == OrientationMethod::TowardsCamera
                         ? planar
                         : Normalized(_moveInputVector);
  if (input.jumpDown) RequestJump();
}

void CharacterKC::SetInputs(CharacterKCInputAI& input) {
  if (_isMoveInputLocked || CurrentState() == State::Freeze) return ClearWishes();
  bool wantsJump = std::exchange(input.Jump, false);
  if (CurrentState() != State::FlyCarpet) {
    _moveInputVector = input.MoveVector;
    _lookInputVector = input.LookVector;
  }
  if (wantsJump && CurrentState() != State::ClimbingLadder)
    RequestJump();
  else
    _jumpRequested = false;
}

void CharacterKC::AddVelocity(const Vec3& velocity) {
  if (CurrentState() == State::Default || CurrentState() == State::Jumping)
    _internalVelocityAdd += velocity;
}

// ---- Speeds

float CharacterKC::StableMoveSpeedMax() const {
  return Tuning().stableMoveSpeedMax + _stableMoveSpeedAdd * _speedLimitFactor;
}
float CharacterKC::AirMoveSpeedMax() const {
  return Tuning().airMoveSpeedMax + _airMoveSpeedAdd * _speedLimitFactor;
}
float CharacterKC::SpeedMin() const { return Tuning().stableMoveSpeedMax; }
float CharacterKC::SpeedMax() const { return Tuning().stableMoveSpeedMax + _stableMoveSpeedAdd; }

void CharacterKC::SetJumpVerticalMultiplier(const std::string& source, float multiplier) {
  if (multiplier == 1)
    _jumpMultipliers.erase(source);
  else
    _jumpMultipliers[source] = multiplier;
}
float CharacterKC::JumpVerticalMultiplier() const {
  float product = 1;
  for (const auto& [source, multiplier] : _jumpMultipliers) product *= multiplier;
  return product;
}

bool CharacterKC::IsOnJumpableGround() const {
  return _motor && (Tuning().jumpAllowedWhenSliding ? _motor->Ground().any : _motor->Ground().stable);
}
bool CharacterKC::IsJumpable() const {
  return IsOnJumpableGround() || _currentJumpCount < _maxJumpCount;
}

// ---- Ground

void CharacterKC::ForgetFlight() {
  _isApexFound = false;
  _apexY = kNoHeight;
}

void CharacterKC::GroundHit(const MotorHit&) {
  // stand-in: trampolines throw the character from here
}

void CharacterKC::BeforeUpdate(float) {
  if (CurrentState() == State::Freeze) {
    if (_animator) _animator->SetFlyJetpack(false);
    _jumpRequested = false;
    return;
  }
  if (_flyCarpetEnable.Value()) {
    SwitchState(State::FlyCarpet);
    return;
  }
  if (CurrentState() == State::FlyCarpet) SetCurrentState(State::Default);
  if (_jetPackEnable)
    SwitchState(State::Jetpack);
  else if (CurrentState() == State::Jetpack)
    SetCurrentState(State::Default);
  // stand-in: ladders are looked for here
  if (CurrentState() == State::Default && _animator) _animator->SetFlyJetpack(false);
}

void CharacterKC::PostGrounding(float) {
  if (CurrentState() == State::FlyCarpet) return;
  bool isStable = _motor->Ground().stable, wasStable = _motor->PreviousGround().stable;
  if (isStable && !wasStable) OnLanded();
  if (!isStable && wasStable) {
    // A step off a kerb is no jump yet.
    _leaveGround.Stop();
    _leaveGround = TweenHandle::Delay(this, 0.5f, [this] { OnLeftGround(); });
  }
}

void CharacterKC::OnLeftGround() {
  _leaveGround.Stop();
  _isApexFound = false;
  if (!_animator) return;
  if (_jetPackEnable) {
    _animator->SetJumping(false);
    _animator->SetFlyJetpack(true);
    _animator->SetVelocityZ(0);
  } else {
    _animator->SetJumping(true);
  }
}

void CharacterKC::OnLanded() {
  _leaveGround.Stop();
  if (_animator) {
    _animator->SetJumping(false);
    _animator->SetFlyJetpack(false);
  }
  float fallHeight = _apexY - (_motor ? _motor->TransientPosition().y : 0);
  bool isHard = fallHeight >= Tuning().heroLandingHeight && !_isLaunched;
  ForgetFlight();
  if (isHard) {
    _heroLanding.Stop();
    if (_animator) _animator->SetHeroLanding(true);
    if (OwnerCharacter) OwnerCharacter->TriggerHeroLanding(fallHeight);
    SetCurrentState(State::Freeze);
    _heroLanding = TweenHandle::Delay(this, Tuning().heroLandingLockDuration,
                                      [this] { EndHeroLanding(); });
  } else if (CurrentState() != State::Stop && CurrentState() != State::Freeze) {
    if (_flyCarpetEnable.Value())
      SwitchState(State::FlyCarpet);
    else
      SetCurrentState(State::Default);
  }
}

void CharacterKC::EndHeroLanding() {
  if (_animator) _animator->SetHeroLanding(false);
  if (CurrentState() != State::Freeze) return;
  SetCurrentState(_flyCarpetEnable.Value() ? State::FlyCarpet : State::Default);
}

// ---- Each frame

void CharacterKC::OnUpdate() {
  if (!_animator || !_motor) return;
  switch (CurrentState()) {
    case State::Freeze:
    case State::FlyCarpet:
    case State::Stop: _animator->SetVelocityZ(0); break;
    case State::Treadmill: _animator->SetVelocityZ(1); break;
    default: {
      if (!IsStableOnGround()) break;
      float forward = glm::dot(_motor->BaseVelocity(), _motor->Forward()) / StableMoveSpeedMax();
      _animator->SetVelocityZ(_moveInputVector == Vec3(0) ? 0 : std::clamp(forward, -1.0f, 1.0f));
    }
  }
}

// ---- Turning

void CharacterKC::UpdateRotation(Quat& rotation, float delta) {
  if (CurrentState() != State::Default && CurrentState() != State::Jumping &&
      CurrentState() != State::Jetpack)
    return;
  const auto& tuning = Tuning();
  Vec3 up = _motor->Up();
  if (_lookInputVector != Vec3(0) && tuning.orientationSharpness > 0) {
    Quat target = LookRotation(_lookInputVector, up);
    rotation = Slerp(LookRotation(_motor->Forward(), up), target, Approach(100, delta));
  }
  Vec3 currentUp = rotation * kUp, targetUp = kUp;
  float share = Approach(tuning.orientationBonusSharpness, delta);
  if (tuning.orientationBonusMethod == OrientationBonusMethod::TowardsGroundSlopeAndGravity &&
      _motor->Ground().stable) {
    Vec3 wanted = Normalized(glm::mix(up, _motor->Ground().normal, share));
    rotation = FromToRotation(currentUp, wanted) * rotation;
    // The capsule turns about its lower round end.
    float radius = _motor->CapsuleRadius();
    _motor->SetTransientPosition(_motor->TransientPosition() + currentUp * radius -
                                 (rotation * kUp) * radius);
    return;
  }
  if (tuning.orientationBonusMethod != OrientationBonusMethod::None)
    targetUp = -Normalized(tuning.gravity);
  Vec3 wanted = Normalized(glm::mix(currentUp, targetUp, share));
  rotation = FromToRotation(currentUp, wanted) * rotation;
}

// ---- Moving

void CharacterKC::UpdateVelocity(Vec3& velocity, float delta) {
  switch (CurrentState()) {
    case State::Default:
    case State::Jumping:
    case State::Jetpack:
      if (_motor->Ground().stable)
        MoveOnGround(velocity, delta);
      else
        MoveInAir(velocity, delta);
      JumpIfWanted(velocity, delta);
      break;
    case State::Freeze:
    case State::Stop:
      if (_motor->Ground().any) {
        velocity = Vec3(0);
      } else {
        velocity = Vec3(0, velocity.y, 0);
        velocity += AppliedGravity(velocity) * delta;
        if (CurrentState() == State::Freeze) velocity /= 1 + Tuning().airDrag * delta;
      }
      break;
    // stand-in: ladders and the flying carpet move the character from here
    case State::ClimbingLadder:
    case State::FlyCarpet:
    case State::Treadmill: break;
  }
  LimitUpwardPop(velocity);
}

void CharacterKC::MoveOnGround(Vec3& velocity, float delta) {
  Vec3 target;
  if (_projectOnGroundSurface) {
    const Vec3& normal = _motor->Ground().normal;
    velocity = _motor->TangentToSurface(velocity, normal) * glm::length(velocity);
    Vec3 inputRight = glm::cross(_moveInputVector, _motor->Up());
    target = Normalized(glm::cross(normal, inputRight)) * glm::length(_moveInputVector);
  } else {
    target = {_moveInputVector.x, 0, _moveInputVector.z};
    _isJumpInProgress = false;
    _airMomentumFactor = 1;
  }
  target *= StableMoveSpeedMax() * _moveSpeedMultiplier;
  velocity += (target - velocity) * Approach(Tuning().stableMoveSharpness, delta);
  _isLaunched = false;
}

void CharacterKC::MoveInAir(Vec3& velocity, float delta) {
  const float before = velocity.y;
  if (_moveInputVector != Vec3(0)) {
    Vec3 up = _motor->Up();
    Vec3 added = _moveInputVector * Tuning().airAccelerationSpeed * delta;
    Vec3 planar = ProjectOnPlane(velocity, up);
    float most = AirMoveSpeedMax();
    if (!_projectOnGroundSurface && SquaredLength(planar) > most * most) {
      // Wishes may steer a fast character, not speed it up.
      if (glm::dot(added, planar) > 0) added = ProjectOnPlane(added, Normalized(planar));
    } else {
      added = ClampLength(planar + added, most) - planar;
    }
    if (_motor->Ground().any && glm::dot(velocity + added, added) > 0) {
      Vec3 wall = Normalized(glm::cross(glm::cross(up, _motor->Ground().normal), up));
      added = ProjectOnPlane(added, wall);
    }
    velocity += added;
  }
  velocity += (_projectOnGroundSurface ? AppliedGravity(velocity)
                                       : HorizontalMomentumGravity(velocity, delta)) *
              delta;
  velocity /= 1 + Tuning().airDrag * delta;

  float height = _motor->TransientPosition().y;
  if (!_isApexFound && before >= 0 && velocity.y < 0) {
    _isApexFound = true;
    _apexY = height;
  } else if (_apexY == kNoHeight) {
    _apexY = height;
  }
  if (velocity.y <= 0) _isLaunched = false;
}

Vec3 CharacterKC::AppliedGravity(const Vec3& velocity) const {
  const Vec3& gravity = Tuning().gravity;
  return glm::dot(velocity, gravity) > 0 ? gravity * _fallGravityMultiplier : gravity;
}

// Who runs off an edge falls gently at first; a jump does not.
Vec3 CharacterKC::HorizontalMomentumGravity(const Vec3& velocity, float delta) {
  Vec3 gravity = AppliedGravity(velocity);
  if (_isJumpInProgress || velocity.x * velocity.x + velocity.z * velocity.z < 0.25f)
    return gravity;
  _airMomentumFactor = std::max(0.0f, _airMomentumFactor - _airMomentumDecayRate * delta);
  return velocity.y >= 0 ? gravity : gravity * (1 - _airMomentumFactor);
}

void CharacterKC::JumpIfWanted(Vec3& velocity, float delta) {
  _jumpedThisFrame = false;
  _jumpTimeSinceRequested += delta;
  if (_jumpRequested) {
    bool isFirst = !_jumpConsumed &&
                   (IsOnJumpableGround() ||
                    _timeSinceLastAbleToJump <= Tuning().jumpPostGroundingGraceTime);
    bool isExtra = _jumpConsumed && _currentJumpCount < _maxJumpCount;
    if (isFirst || isExtra) Jump(velocity, isFirst);
  }
  velocity += std::exchange(_internalVelocityAdd, Vec3(0));
}

void CharacterKC::Jump(Vec3& velocity, bool isFirst) {
  const auto& tuning = Tuning();
  Vec3 up = _motor->Up();
  const GroundReport& ground = _motor->Ground();
  Vec3 direction = ground.any && !ground.stable ? ground.normal : up;
  _motor->ForceUnground(0.1f);
  float factor = isFirst || IsOwnedByPlayer() ? 1 : 1.5f;
  velocity += direction * tuning.jumpUpSpeed * JumpVerticalMultiplier() * factor -
              up * glm::dot(velocity, up) + _moveInputVector * tuning.jumpScalableForwardSpeed;
  _jumpRequested = false;
  _jumpConsumed = _jumpedThisFrame = _isJumpInProgress = true;
  _currentJumpCount = isFirst ? 1 : _currentJumpCount + 1;
  if (_sfx) _sfx->PlayJump();
  if (_animator) _animator->SetJumpingDouble(!isFirst);
  SetCurrentState(State::Jumping);
}

void CharacterKC::LimitUpwardPop(Vec3& velocity) const {
  if (!_limitNoJumpUpwardPop || CurrentState() != State::Default || _jumpRequested ||
      _jumpedThisFrame || _jumpConsumed || _currentJumpCount > 0 || _jetPackEnable || _isLaunched)
    return;
  Vec3 up = Normalized(_motor->Up());
  float upward = glm::dot(velocity, up);
  if (upward > _maxNoJumpUpwardSpeed) velocity += up * (_maxNoJumpUpwardSpeed - upward);
}

void CharacterKC::AfterUpdate(float delta) {
  if (CurrentState() != State::Default && CurrentState() != State::Jumping) return;
  if (_jumpRequested && _jumpTimeSinceRequested > Tuning().jumpPreGroundingGraceTime)
    _jumpRequested = false;
  if (!IsOnJumpableGround()) {
    _timeSinceLastAbleToJump += delta;
    return;
  }
  if (!_jumpedThisFrame) {
    _jumpConsumed = false;
    _currentJumpCount = 0;
    if (_animator) _animator->SetJumpingDouble(false);
  }
  _timeSinceLastAbleToJump = 0;
}

// ---- Body

void CharacterKC::SetScale(float scale) {
  if (scale <= 0) return;
  _currentVisualScale = scale;
  if (_renderer) _renderer->SetLocalScale(Vec3(scale));
  ResetCapsuleToDefault();
  EventScaleChanged.Raise(scale);
}

void CharacterKC::SetCapsule(float radius, float height, float centerHeight) {
  if (_motor) _motor->SetCapsule(radius, height, centerHeight);
}
void CharacterKC::ResetCapsuleToDefault() {
  SetCapsule(_defaultRadius * _currentVisualScale, _defaultHeight * _currentVisualScale,
             _defaultCenterHeight * _currentVisualScale);
}

}  // namespace Game
