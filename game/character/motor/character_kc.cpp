/*
 * Turns the input of players and NPCs into wishes and keeps the movement state that decides on
 * collisions, layer and animation. SetInputs mostly records what is wanted; BeforeUpdate then
 * picks carpet, jetpack or ladder, and PostGrounding notices when the feet leave or reach stable
 * ground. State changes run through OnStateChanged, which can change the state again, so code
 * after a change has to ask CurrentState anew. Landing and leaving the ground share the flight's
 * heights and the _leaveGround timer, which both of them stop.
 */
#include "game/character/motor/character_kc.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/physics/rigid_body.h"
#include "game/character/character.h"
#include "game/character/item/factory_carpet.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/steering.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_sfx.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(CharacterKC, "Game.CharacterKC", Parlex::MonoBase);

void CharacterKC::Describe(Fields& fields) {
  fields("_motor", _motor);
  fields("_renderer", _renderer);
}

void CharacterKC::OnCreate() {
  if (!_motor) _motor = Get<::Motor>();
  _animator = GetInChildren<Character_Animator>(true);
  _sfx = GetInChildren<Character_Sfx>(true);
  if (_motor) {
    // Measured before any scaling, since all later sizes are worked out from this one.
    _defaultCapsule = CurrentCapsule();
    _motor->SetController(this);
  }
  _stateMachine = std::make_unique<Parlex::StateMachine<State>>(*this);
  for (State state : {State::Default, State::Freeze, State::ClimbingLadder, State::Jumping,
                      State::Jetpack, State::FlyCarpet, State::Treadmill, State::Stop})
    _stateMachine->AddState(state);
  // The states and the handler have to be in place before the first change of state below.
  _stateMachine->OnStateChanged.Add(this, &CharacterKC::OnStateChanged);
  _stateMachine->ChangeState(State::Default);
}

void CharacterKC::OnDestroy() { _leaveGround.Stop(); }

// A body without an owning character counts as the player's.
bool CharacterKC::IsOwnedByPlayer() const { return !OwnerCharacter || OwnerCharacter->IsPlayer(); }

// ---- State

void CharacterKC::SwitchState(State state) {
  // Does nothing if the state is already current or the machine doesn't exist yet, so it can be
  // called every frame.
  if (_stateMachine && CurrentState() != state) SetCurrentState(state);
}
void CharacterKC::Freeze() {
  // A stop outranks a freeze and ends only through another state change, such as Unstop.
  if (CurrentState() != State::Stop) SetCurrentState(State::Freeze);
}
// Acts on a frozen character only, so a late call can't break off a state that began meanwhile.
void CharacterKC::Unfreeze() {
  if (CurrentState() == State::Freeze) SetCurrentState(State::Default);
}
void CharacterKC::Stop() { SetCurrentState(State::Stop); }
void CharacterKC::Unstop() {
  if (CurrentState() != State::Stop) return;
  SetCurrentState(State::Default);
  // Releases the position that a stop on the ground has locked, while the body's rotation stays
  // frozen.
  if (Ref<RigidBody> body = Get<RigidBody>()) body->SetFrozen(FrozenAxes::Rotation());
}

// Decided here for all states, so that whatever ends a climb or a flight meets walls again. NPCs
// fly through walls, and nothing pushes a character that has stopped on the ground.
void CharacterKC::ChooseCollisions() {
  const bool climbs = CurrentState() == State::ClimbingLadder;
  const bool flies = CurrentState() == State::FlyCarpet;
  if (_animator) _animator->SetClimbing(climbs);
  if (!_motor) return;
  const bool passes = climbs || (flies && !IsOwnedByPlayer()) ||
                      (CurrentState() == State::Stop && _motor->Ground().any);
  // A player on the carpet still meets walls, though grounding is off there as it is on a ladder.
  _motor->SetSolvesMovement(!passes);
  _motor->SetUsesGrounding(!climbs && !flies);
}

// Only flying on the carpet changes a character's layer; afterwards it gets its own back.
void CharacterKC::ChooseLayer() {
  const bool flies = CurrentState() == State::FlyCarpet;
  // _ownLayer holds a value just while the carpet's layer is in use. If both agree there is
  // nothing to do, and a second call can't save the carpet's layer as the character's own.
  if (flies == _ownLayer.has_value()) return;
  if (!flies) return Owner().SetLayer(*std::exchange(_ownLayer, std::nullopt));
  const int layer =
      IsOwnedByPlayer() ? GameConstants::LayerCharacterInvisible() : GameConstants::IgnoreWall();
  // Without a valid layer it keeps its own, and _ownLayer stays empty so that nothing is restored
  // later.
  if (layer < 0) return;
  _ownLayer = Owner().Layer();
  Owner().SetLayer(layer);
}

// If the state changes again inside this function, the rest applies to the newest state.
void CharacterKC::OnStateChanged(State previous, State) {
  ChooseLayer();
  ChooseCollisions();
  switch (CurrentState()) {
    case State::Default:
      // A flight that ends in the air counts as leaving the ground at that place, where the
      // falling height and the jumping pose then start.
      if ((previous == State::Jetpack || previous == State::FlyCarpet) && !IsStableOnGround())
        OnLeftGround();
      // Who gets up after a blow in flight is still on the carpet.
      if (previous == State::FlyCarpet && !_flyCarpetEnable.Value()) {
        // With ground underfoot an ordinary jump is requested; in the air the jump is made
        // directly, whatever the jump count is.
        if (IsStableOnGround())
          RequestJump();
        else
          LeaveCarpetInTheAir();
      }
      break;
    case State::Freeze:
      if (_animator) _animator->SetVelocityZ(0);
      ClearWishes();
      break;
    case State::ClimbingLadder:
      ForgetJump();  // a press on the way to the ladder is no wish to leave it
      ForgetFlight();
      // Grounding is switched off on a ladder, so the footing is set to stable by hand.
      if (_motor) _motor->Ground().stable = true;
      break;
    case State::Jumping:
    case State::Jetpack: OnLeftGround(); break;
    case State::FlyCarpet: EnterFlyCarpet(); break;
    case State::Treadmill:  // may come out of a jump, which ends here
      if (_motor) _motor->SetBaseVelocity({0, 0, 0});
      // OnLanded returns early in this state, so it ends the jump without switching back to
      // Default.
      OnLanded();
      break;
    case State::Stop:
      if (!_motor) break;
      // Stopped again and again in the air, it would hardly fall.
      if (previous != State::Stop) _motor->SetBaseVelocity({0, 0, 0});
      // In the air the body stays free, so that a stopped character still comes down.
      if (Ref<RigidBody> body = Get<RigidBody>(); body && _motor->Ground().any)
        body->SetFrozen(FrozenAxes::All());
      break;
  }
}

void CharacterKC::EnterFlyCarpet() {
  ClearWishes();
  // Boarding counts as a landing: it ends the jumping pose, and a fall from high enough still
  // turns into a hard landing.
  OnLanded();
  if (CurrentState() != State::FlyCarpet) return;  // a hard landing changes the state again
  _carpet.followsCamera = false;
  if (!_motor) return;
  _motor->ForceUnground();
  // Starts with the current direction, so the carpet doesn't turn until there is input.
  _carpet.facing = _carpet.target = _motor->Forward();
}

// Does by hand what a jump does. It counts as the first one, so with a limit of 2 one more is left
// in the air, and the waiting press is dropped or it would use that one up at once.
void CharacterKC::LeaveCarpetInTheAir() {
  if (!_motor) return;
  _motor->ForceUnground();
  AddVelocity(_motor->Up() * Tuning().jumpUpSpeed * JumpVerticalMultiplier());
  ForgetJump();
  _jumpedThisFrame = true;
  _currentJumpCount = 1;
  if (_sfx) _sfx->PlayJump();
  SetCurrentState(State::Jumping);
}

// ---- Input

void CharacterKC::ClearWishes() {
  _moveInputVector = _lookInputVector = Vec3(0);
  _jetPackEnable = _carpet.hasInput = false;
  ForgetJump();
}

void CharacterKC::StandStill() {
  ClearWishes();
  _rest.Set(false);
  if (!_motor) return;
  // Keeps only the part along the up axis: with Y up, a velocity of (3, -5, 2) becomes (0, -5, 0),
  // so a falling character goes on falling.
  _motor->SetBaseVelocity(_motor->Up() * glm::dot(_motor->BaseVelocity(), _motor->Up()));
}

// While no jump is possible a press is ignored, or the jump would come later.
void CharacterKC::RequestJump() {
  const bool canJump =
      CurrentState() != State::Treadmill && (!OwnerCharacter || OwnerCharacter->IsAbleToAct());
  // Stores the time and no flag, so the wish runs out by itself if no jump follows.
  if (canJump) _jumpWishedAt = Clock::StepTime();
}

// A press counts for a moment, so that one just before a landing still jumps.
bool CharacterKC::IsJumpWished() const {
  return Steering::IsPressFresh(_jumpWishedAt, Tuning().jumpPreGroundingGraceTime);
}

void CharacterKC::SetMoveInputLocked(bool locked) {
  _isMoveInputLocked = locked;
  // Otherwise the last direction would stay in force and the character would walk on while locked.
  if (locked) ClearWishes();
}

bool CharacterKC::TakesInput() const {
  return IsEnabled() && !_isMoveInputLocked && CurrentState() != State::Freeze;
}

void CharacterKC::SetInputs(const CharacterKCInputPlayer& input) {
  if (!_motor) return;
  // Clears on each call, so nothing pressed before a freeze or lock is carried out after it.
  if (!TakesInput()) return ClearWishes();
  if (CurrentState() == State::Stop) return;
  Vec3 up = _motor->Up();
  Vec3 planar = Normalized(ProjectOnPlane(input.cameraRotation * kForward, up));
  // A camera looking straight down or up has no forward along the ground, but its up axis then
  // points along it.
  if (planar == Vec3(0)) planar = Normalized(ProjectOnPlane(input.cameraRotation * kUp, up));
  Vec3 wish(input.moveAxisRight, 0, input.moveAxisForward);
  if (CurrentState() == State::FlyCarpet) {
    // It climbs and dives with the camera.
    _carpet.followsCamera = true;
    _carpet.camera = input.cameraRotation;
    _carpet.hasInput = SquaredLength(wish) > 0.01f;
    if (_carpet.hasInput) _carpet.target = Normalized(input.cameraRotation * wish);
    return;
  }
  // Limits the length to 1, so a diagonal of (1, 1) isn't faster than straight ahead, while a
  // half-pressed stick keeps its 0.5. A world vector is taken as it is.
  _moveInputVector =
      _useWorldMoveInputVector ? wish : LookRotation(planar, up) * ClampLength(wish, 1);
  _jetPackEnable = input.jetpackDown;
  // When it looks where it goes, standing still gives a zero vector, which means no wish to turn.
  _lookInputVector = Tuning().orientationMethod == OrientationMethod::TowardsCamera
                         ? planar
                         : Normalized(_moveInputVector);
  if (input.jumpDown) RequestJump();
}

void CharacterKC::SetInputs(CharacterKCInputAI& input) {
  if (!TakesInput()) return ClearWishes();
  // Takes the request out of the caller's struct, so one request makes one jump even if the struct
  // is passed again.
  bool wantsJump = std::exchange(input.Jump, false);
  if (CurrentState() == State::FlyCarpet) {
    _carpet.followsCamera = false;
    _carpet.hasInput = SquaredLength(input.MoveVector) > 1e-4f;
    if (_carpet.hasInput) _carpet.target = _lookInputVector = Normalized(input.MoveVector);
  } else {
    _moveInputVector = input.MoveVector;
    _lookInputVector = input.LookVector;
  }
  // An NPC's wish lasts until its next input only, and on a ladder it is dropped at once.
  if (wantsJump && CurrentState() != State::ClimbingLadder)
    RequestJump();
  else
    ForgetJump();
}

void CharacterKC::AddVelocity(const Vec3& velocity) {
  // Ignored while switched off, or the velocity would act much later.
  if (!IsEnabled() || !_motor || !_motor->IsEnabled()) return;
  // Other states, such as a climb or the carpet, drop the push and don't save it for later.
  if (CurrentState() == State::Default || CurrentState() == State::Jumping)
    _internalVelocityAdd += velocity;
}

// ---- Speeds

float CharacterKC::StableMoveSpeedMax() const {
  // The factor moves the limit between SpeedMin at 0 and SpeedMax at 1.
  return Tuning().stableMoveSpeedMax + _stableMoveSpeedAdd * _speedLimitFactor;
}
float CharacterKC::AirMoveSpeedMax() const {
  return Tuning().airMoveSpeedMax + _airMoveSpeedAdd * _speedLimitFactor;
}
float CharacterKC::SpeedMin() const { return Tuning().stableMoveSpeedMax; }
float CharacterKC::SpeedMax() const { return Tuning().stableMoveSpeedMax + _stableMoveSpeedAdd; }

// Each source has one entry, so setting it again replaces the old value and 0 removes it.
static void SetAddition(std::map<std::string, float>& all, const std::string& source, float add) {
  if (add == 0)
    all.erase(source);
  else
    all[source] = add;
}
// Additions are summed and not multiplied: 0.5 and 0.2 give a factor of 1.7.
static float Sum(const std::map<std::string, float>& additions) {
  float sum = 1;
  for (const auto& [source, add] : additions) sum += add;
  return sum;
}
void CharacterKC::SetMoveSpeedAddition(const std::string& source, float add) {
  SetAddition(_moveSpeedAdditions, source, add);
}
void CharacterKC::SetJumpVerticalMultiplier(const std::string& source, float multiplier) {
  // Stored as the distance from 1, so that multipliers of 1.5 and 1.2 from two sources make 1.7
  // and not 1.8.
  SetAddition(_jumpAdditions, source, multiplier - 1);
}
float CharacterKC::MoveSpeedMultiplier() const { return Sum(_moveSpeedAdditions); }
float CharacterKC::JumpVerticalMultiplier() const { return Sum(_jumpAdditions); }

bool CharacterKC::IsOnJumpableGround() const {
  return IsStableOnGround() || IsWedged() ||
         (Tuning().jumpAllowedWhenSliding && _motor && _motor->Ground().any);
}
// Off the ground, jumps remain as long as the count is below the maximum.
bool CharacterKC::IsJumpable() const {
  return IsOnJumpableGround() || _currentJumpCount < _maxJumpCount;
}

// ---- Ground

bool CharacterKC::IsAirborne() const {
  switch (CurrentState()) {
    case State::FlyCarpet: return true;
    case State::Default:
    case State::Jumping:
    case State::Jetpack: return !IsStableOnGround();
    default: return false;  // also on treadmills, which the feet don't touch
  }
}

void CharacterKC::ForgetFlight() {
  _isApexFound = false;
  _apexY = _leftGroundY = kNoHeight;
  if (_rest.Holds()) _internalVelocityAdd = Vec3(0);  // a throw that waits for a popup's end
  _rest.Forget();
}

// The order sets the priority: a freeze comes before everything, then the carpet, then the
// jetpack, and a ladder is only looked for while walking or jumping.
void CharacterKC::BeforeUpdate(float delta) {
  if (CurrentState() == State::Freeze) {
    if (_animator) _animator->SetFlyJetpack(false);
    return;
  }
  // An empty tank ends the flight for players only, and only while the fuel system is in use. The
  // lines below then leave the carpet in the same call.
  if (_flyCarpetEnable.Value() && _carpetFuel <= 0 && OwnerCharacter &&
      OwnerCharacter->IsPlayer() && Factory_Carpet::UseFuelSystem())
    _flyCarpetEnable.SetValue(false);
  if (_flyCarpetEnable.Value()) {
    SwitchState(State::FlyCarpet);
    return;
  }
  // This change can lead straight on to a jump, so the checks below read the state again.
  if (CurrentState() == State::FlyCarpet) SetCurrentState(State::Default);
  if (_jetPackEnable)
    SwitchState(State::Jetpack);
  else if (CurrentState() == State::Jetpack)
    SetCurrentState(State::Default);
  if (CurrentState() == State::ClimbingLadder)
    CheckClimbHeight();
  else if (CurrentState() == State::Default || CurrentState() == State::Jumping)
    ProbeLadder(delta);
  if (CurrentState() == State::Default && _animator) _animator->SetFlyJetpack(false);
}

void CharacterKC::PostGrounding(float) {
  if (CurrentState() == State::FlyCarpet) return;
  bool isStable = _motor->Ground().stable, wasStable = _motor->PreviousGround().stable;
  if (isStable && !wasStable) OnLanded();
  if (!isStable && wasStable) {
    // Waits a moment, since stepping off a kerb is no jump yet.
    _leaveGround.Stop();
    // A landing within the half second stops the timer. A real jump doesn't wait for it, since
    // entering Jumping calls OnLeftGround directly.
    _leaveGround = TweenHandle::Delay(this, 0.5f, [this] { OnLeftGround(); });
  }
}

void CharacterKC::OnLeftGround() {
  _leaveGround.Stop();
  _isApexFound = false;
  // A jetpack flight leaves the height unset, since it isn't a jump whose height is measured from
  // the ground.
  if (!_jetPackEnable && _motor) _leftGroundY = _motor->TransientPosition().y;
  if (!_animator) return;
  _animator->SetJumping(!_jetPackEnable);
  if (!_jetPackEnable) return;
  _animator->SetFlyJetpack(true);
  _animator->SetVelocityZ(0);
}

void CharacterKC::OnLanded() {
  _leaveGround.Stop();
  if (_animator) {
    _animator->SetJumping(false);
    _animator->SetFlyJetpack(false);
  }
  // Taken before ForgetFlight resets the apex: from an apex of 9 down to a ground at 1 the fall is
  // 8. The check for a throw below has to come before the reset as well.
  float fallHeight = _apexY - (_motor ? _motor->TransientPosition().y : 0);
  bool isThrown = _flight == Flight::Launching || LaunchFromBelow();
  ForgetFlight();
  // Somebody thrown, or on a treadmill, keeps the current state and never lands hard.
  if (isThrown || CurrentState() == State::Treadmill) return;
  bool isHard = fallHeight >= Tuning().heroLandingHeight && _flight == Flight::Own;
  if (isHard) {
    // The timer of an earlier hard landing would otherwise end the new lock too soon.
    _heroLanding.Stop();
    if (_animator) _animator->SetHeroLanding(true);
    if (OwnerCharacter) OwnerCharacter->TriggerHeroLanding(fallHeight);
    SetCurrentState(State::Freeze);
    _heroLanding =
        TweenHandle::Delay(this, Tuning().heroLandingLockDuration, [this] { EndHeroLanding(); });
  } else if (CurrentState() != State::Stop && CurrentState() != State::Freeze) {
    if (_flyCarpetEnable.Value())
      SwitchState(State::FlyCarpet);
    else
      SetCurrentState(State::Default);
  }
}

void CharacterKC::EndHeroLanding() {
  if (_animator) _animator->SetHeroLanding(false);
  // If something else has ended the freeze meanwhile, its state is kept and only the pose is
  // cleared.
  if (CurrentState() != State::Freeze) return;
  SetCurrentState(_flyCarpetEnable.Value() ? State::FlyCarpet : State::Default);
}

// Obstacles that strike pass through a player behind a popup and through anybody in a shelter, or
// they would push them over an edge or out into the open.
bool CharacterKC::ColliderValid(Collider& collider) {
  if (_ignored.contains(collider.Id())) return false;
  // A collider may belong to several owners; one that strikes is enough to let it pass through.
  bool isFelt = true;
  if (OwnerCharacter &&
      (OwnerCharacter->IsPermanentShieldEnabled() || OwnerCharacter->IsInSafeZone().Value()))
    Parlex::OptCollisionLookup::ForEach<ICharacterCollidable>(
        &collider, [&isFelt](const auto& owner) { isFelt &= !owner->Strikes(); });
  return isFelt;
}

// ---- Each frame

void CharacterKC::OnUpdate() {
  if (!_animator || !_motor) return;
  const float shown = _animator->VelocityZ();
  float wanted = shown;  // kept in the air
  switch (CurrentState()) {
    case State::Freeze:
    case State::FlyCarpet:
    case State::Stop: wanted = 0; break;
    case State::Treadmill: wanted = 1; break;
    case State::ClimbingLadder:  // the same motion serves upwards and downwards
      wanted = std::abs(glm::dot(_moveInputVector, _motor->Forward()));
      break;
    default: {
      if (!IsStableOnGround()) break;
      float forward = glm::dot(_motor->BaseVelocity(), _motor->Forward()) / StableMoveSpeedMax();
      // Speed as a share of the maximum, negative when moving backwards: 3 of 6 gives 0.5. Without
      // a wish to move it is 0, even while the body still slides.
      wanted = _moveInputVector == Vec3(0) ? 0 : std::clamp(forward, -1.0f, 1.0f);
    }
  }
  _animator->SetVelocityZ(Steering::Stride(shown, wanted, Clock::Delta()));
}

// ---- Body

void CharacterKC::ApplyScale(float scale) {
  _currentVisualScale = scale;
  // Sizes are derived from the default capsule and not from the present one, so repeated scaling
  // doesn't add up: 2 and then 1 leads back to the original size.
  ResetCapsuleToDefault();
  EventScaleChanged.Raise(scale);
}

void CharacterKC::SetScale(float scale, float duration) {
  // A scale of zero or less would leave a capsule without any extent.
  scale = std::max(scale, 0.01f);
  _scaling.Stop();
  if (duration <= 0) return ApplyScale(scale);
  // Starts from the scale reached so far, so a change during a running one doesn't jump.
  _scaling = TweenHandle::Value(this, _currentVisualScale, scale, duration,
                                [this](float value) { ApplyScale(value); });
}

// Holds until the next reset or change of scale, which sets the capsule from the default again.
void CharacterKC::SetCapsule(float radius, float height, float centerHeight) {
  if (_motor) _motor->SetCapsule(radius, height, centerHeight);
}

// The default here is the original capsule times the current scale, and the visible figure is
// scaled along with it.
void CharacterKC::ResetCapsuleToDefault() {
  float scale = _currentVisualScale;
  SetCapsule(_defaultCapsule.radius * scale, _defaultCapsule.height * scale,
             _defaultCapsule.centerHeight * scale);
  if (_renderer) _renderer->SetLocalScale(Vec3(scale));
}

CharacterKC::Capsule CharacterKC::CurrentCapsule() const {
  if (!_motor) return _defaultCapsule;
  return {_motor->CapsuleRadius(), _motor->CapsuleHeight(), _motor->CapsuleCenterHeight()};
}

// The larger growth of the two counts: a radius from 0.5 to 0.6 gives 1.2 and a height from 2 to
// 2.2 gives 1.1, so the result is 1.2. A default size near zero counts as unchanged and isn't
// divided by.
float CharacterKC::CapsuleExpandRatio() const {
  auto ratio = [](float now, float usual) { return usual > 1e-4f ? now / usual : 1; };
  Capsule now = CurrentCapsule();
  return std::max(ratio(now.radius, _defaultCapsule.radius),
                  ratio(now.height, _defaultCapsule.height));
}

// The same comparison as a length; it is negative if both radius and height have shrunk.
float CharacterKC::CapsuleExpandValue() const {
  Capsule now = CurrentCapsule();
  return std::max(now.radius - _defaultCapsule.radius, now.height - _defaultCapsule.height);
}

}  // namespace Game
