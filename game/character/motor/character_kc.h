#pragma once

#include <map>
#include <optional>
#include <unordered_set>

#include "base/core/components/mono_base.h"
#include "base/core/data/data_value.h"
#include "base/core/state/state_machine.h"
#include "engine/motor/motor.h"
#include "engine/tween/tween_handle.h"
#include "game/character/motor/character_kc_input.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/mid_air_rest.h"

namespace Game {

class Character;
class Character_Animator;
class Character_Sfx;
class Ladder;
class Platform_Trampoline;

// Steers a character's motor: in each physics step it sets speed and rotation from the input of the
// player or an NPC and from the state the character is in.
//
// Its speed on the ground is at most
//   (the shared base + its own addition x the speed slider) x MoveSpeedMultiplier()
// where levels of the speed course or upgrades of the painting game set the addition, and items the
// multiplier. StableMoveSpeedMax() is the speed without the multiplier.
//
// character_kc.cpp has its states and settings, character_kc_moving.cpp turning, running and
// jumping, character_kc_modes.cpp ladder, jetpack and carpet, character_kc_trampoline.cpp throws.
class CharacterKC : public Parlex::MonoBase, public IMotorController {
 public:
  enum class State {
    Default = 0,
    Freeze = 1,
    ClimbingLadder = 2,
    Jumping = 3,
    Jetpack = 4,
    FlyCarpet = 5,
    Treadmill = 6,
    Stop = 7
  };
  enum class StateClimb { Enter = 0, Middle = 1, Exit = 2 };

  Ref<Character> OwnerCharacter;
  Event<float> EventScaleChanged;

  // ---- State
  State CurrentState() const { return _stateMachine->CurrentState(); }
  void SetCurrentState(State state) { _stateMachine->ChangeState(state); }  // also the present one
  void SwitchState(State state);  // ignores the present one
  Parlex::StateMachine<State>& StateMachine() { return *_stateMachine; }
  void Freeze();
  void Unfreeze();
  void Stop();
  void Unstop();

  // ---- Input
  void SetInputs(const CharacterKCInputPlayer& input);
  void SetInputs(CharacterKCInputAI& input);
  void SetMoveInputLocked(bool locked);
  bool IsMoveInputLocked() const { return _isMoveInputLocked; }
  void SetUseWorldMoveInputVector(bool on) { _useWorldMoveInputVector = on; }
  const Vec3& MoveInput() const { return _moveInputVector; }
  const Vec3& LookInput() const { return _lookInputVector; }
  void StandStill();  // or fall straight down, until the next input
  void SetHangs(bool on) { _rest.Set(on); }
  void AddVelocity(const Vec3& velocity);  // an impulse, while walking or jumping

  // ---- Speeds: the shared base plus additions of this character
  float StableMoveSpeedMax() const;
  float AirMoveSpeedMax() const;
  float SpeedMin() const;
  float SpeedMax() const;
  void SetSpeedLimitFactor(float factor) { _speedLimitFactor = Clamp01(factor); }
  float SpeedLimitFactor() const { return _speedLimitFactor; }
  void SetStableMoveSpeedAdd(float add) { _stableMoveSpeedAdd = add; }
  void SetAirMoveSpeedAdd(float add) { _airMoveSpeedAdd = add; }
  void SetLadderClimbSpeedAdd(float add) { _ladderClimbSpeedAdd = add; }
  // The additions of all sources are added to 1; an addition of 0 removes a source.
  void SetMoveSpeedAddition(const std::string& source, float add);
  float MoveSpeedMultiplier() const;
  void SetFallGravityMultiplier(float multiplier) {
    _fallGravityMultiplier = std::max(0.0f, multiplier);
  }
  // The gains from items, wings and boosters are added up; a multiplier of 1 removes a source.
  void SetJumpVerticalMultiplier(const std::string& source, float multiplier);
  float JumpVerticalMultiplier() const;

  void SetProjectOnGroundSurface(bool on) { _projectOnGroundSurface = on; }
  void SetAirMomentumDecayRate(float rate) { _airMomentumDecayRate = std::max(0.0f, rate); }
  bool LimitsNoJumpUpwardPop() const { return _limitNoJumpUpwardPop; }
  void SetLimitNoJumpUpwardPop(bool on) { _limitNoJumpUpwardPop = on; }
  void SetMaxNoJumpUpwardSpeed(float speed) { _maxNoJumpUpwardSpeed = std::max(0.0f, speed); }

  // ---- Jumps and ground
  void SetMaxJumpCount(int count) { _maxJumpCount = std::max(1, count); }
  int CurrentJumpCount() const { return _currentJumpCount; }
  bool IsMoreJumpStep() const { return _currentJumpCount > 1; }
  bool IsJumpable() const;
  bool IsStableOnGround() const { return _motor && _motor->Ground().stable; }
  bool IsAirborne() const;  // it jumps, falls or flies
  void ForgetFlight();      // a teleport is no fall, and a ladder ends one

  // ---- Flying
  bool IsFlyCarpetEnabled() const { return _flyCarpetEnable.Value(); }
  void SetFlyCarpetEnabled(bool on) { _flyCarpetEnable.SetValue(on); }
  Parlex::DataValue<bool>& FlyCarpetEnabled() { return _flyCarpetEnable; }
  float CarpetFuel() const { return _carpetFuel; }    // 0 to 1
  float JetpackFuel() const { return _jetpackFuel; }  // 0 to 1
  bool IsJetpackEnabled() const { return _jetPackEnable; }

  // ---- Body: the figure and its capsule grow and shrink together
  void SetScale(float scale, float duration = 0);
  float GetScale() const { return _currentVisualScale; }
  bool IsTinyPerson() const { return _currentVisualScale < 1; }
  bool IsNormalPerson() const { return std::abs(1 - _currentVisualScale) < 1e-6f; }
  bool IsGiantPerson() const { return _currentVisualScale > 1; }
  void SetCapsule(float radius, float height, float centerHeight);
  void ResetCapsuleToDefault();
  float DefaultCapsuleRadius() const { return _defaultCapsule.radius; }
  float DefaultCapsuleHeight() const { return _defaultCapsule.height; }
  float DefaultCapsuleYOffset() const { return _defaultCapsule.centerHeight; }
  float CurrentCapsuleRadius() const { return CurrentCapsule().radius; }
  float CurrentCapsuleHeight() const { return CurrentCapsule().height; }
  float CurrentCapsuleYOffset() const { return CurrentCapsule().centerHeight; }
  float CapsuleExpandRatio() const;  // times its usual radius or height, whichever grew more
  float CapsuleExpandValue() const;  // the difference in metres
  void AddIgnoreCollider(const Ref<Collider>& collider) { _ignored.insert(collider.Id()); }
  void RemoveIgnoreCollider(const Ref<Collider>& collider) { _ignored.erase(collider.Id()); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void BeforeUpdate(float delta) override;
  void PostGrounding(float delta) override;
  void UpdateRotation(Quat& rotation, float delta) override;
  void UpdateVelocity(Vec3& velocity, float delta) override;
  void AfterUpdate(float delta) override;
  bool ColliderValid(Collider& collider) override;
  void GroundHit(const MotorHit& hit) override;

 private:
  static constexpr float kNoHeight = -std::numeric_limits<float>::infinity();
  static constexpr double kNever = -std::numeric_limits<double>::infinity();
  struct Capsule {
    float radius = 0.3f, height = 1.7f, centerHeight = 0.85f;
  };

  static const Factory_CharacterKC::Values& Tuning() { return Factory_CharacterKC::Get(); }
  void OnStateChanged(State previous, State now);
  void ChooseLayer();
  void EnterFlyCarpet();
  void LeaveCarpetInTheAir();
  void ChooseCollisions();
  void OnLeftGround();
  void OnLanded();
  void EndHeroLanding();
  bool IsOwnedByPlayer() const;

  void ProbeLadder(float delta);
  void CheckClimbHeight();
  bool Climb(Vec3& velocity, float delta);  // false: it has jumped off
  void ThrustJetpack(Vec3& velocity, float delta);
  void RefuelJetpack(float delta);
  void Fly(Vec3& velocity, float delta);
  void SteerCarpet(Quat& rotation, float delta);
  void RefuelCarpet(float delta);
  void Drop(Vec3& velocity, float delta) const;  // frozen or stopped: straight down

  bool TryLaunch(const Ref<Collider>& collider, float height);
  bool LaunchFromBelow();
  std::optional<float> LaunchHeight(const Platform_Trampoline& trampoline, float height) const;
  void Launch(Platform_Trampoline& trampoline, float height);
  void EndThrow(bool isOver);

  void LookAhead(Quat& rotation, float delta);
  void MoveOnGround(Vec3& velocity, float delta);
  void MoveInAir(Vec3& velocity, float delta);
  void JumpIfWanted(Vec3& velocity);
  void Jump(Vec3& velocity, bool isFirst);
  void LimitUpwardPop(Vec3& velocity) const;
  void MeasureRest(float delta);
  bool IsWedged() const;
  bool IsOnJumpableGround() const;
  Vec3 AppliedGravity(const Vec3& velocity) const;
  Vec3 HorizontalMomentumGravity(const Vec3& velocity, float delta);
  Capsule CurrentCapsule() const;
  void ApplyScale(float scale);
  bool TakesInput() const;
  void ClearWishes();
  void RequestJump();
  void ForgetJump() { _jumpWishedAt = kNever; }
  bool IsJumpWished() const;

  Ref<::Motor> _motor;
  Ref<Transform> _renderer;  // scaled with the character
  Ref<Character_Sfx> _sfx;
  Ref<Character_Animator> _animator;
  std::unique_ptr<Parlex::StateMachine<State>> _stateMachine;
  std::unordered_set<uint32_t> _ignored;  // colliders that it passes through

  Vec3 _moveInputVector{0, 0, 0}, _lookInputVector{0, 0, 0};
  bool _useWorldMoveInputVector = false, _isMoveInputLocked = false;

  float _stableMoveSpeedAdd = 0, _airMoveSpeedAdd = 0, _ladderClimbSpeedAdd = 0;
  float _speedLimitFactor = 1, _fallGravityMultiplier = 1;
  std::map<std::string, float> _moveSpeedAdditions, _jumpAdditions;

  double _jumpWishedAt = kNever;  // game time of a press that has made no jump yet
  bool _jumpedThisFrame = false;
  float _timeSinceLastAbleToJump = 0;
  Vec3 _restPlace{0, 0, 0};
  float _restTime = 0;  // seconds at `_restPlace`
  int _maxJumpCount = 1;
  int _currentJumpCount = 0;  // since the character last stood
  Vec3 _internalVelocityAdd{0, 0, 0};

  // One flight, from the ground to the ground:
  // 1. It begins with a jump, or half a second after stable ground was lost, since stepping off a
  //    kerb is no flight. OnLeftGround notes the height in `_leftGroundY`, but not for the jetpack.
  // 2. In `_apexY` MoveInAir keeps the height from which the character falls: that of the first
  //    step in the air, then that of the first top after each jump or throw (`_isApexFound`).
  // 3. Behind a popup the character hangs in the air. `_rest` keeps its velocity; a throw waits.
  // 4. A trampoline throws the character higher after a longer fall, measured from `_apexY`, or
  //    from `_leftGroundY` if there is none. But the last throw is repeated (`_last...`) near the
  //    place where it began, and after a fall from its own top, or bounces would add up.
  // 5. During a throw `_flight` is Launching until the impulse comes, then Launched until the
  //    character stops rising. Meanwhile there is no jump, no other throw and no hard landing.
  // 6. OnLanded measures the fall from `_apexY`. A deep one freezes the character for a moment.
  // 7. ForgetFlight forgets the heights and the kept velocity, but not the last throw. Teleports
  //    and ladders end a flight in the same way.
  enum class Flight { Own, Launching, Launched };
  TweenHandle _leaveGround;
  float _leftGroundY = kNoHeight;
  float _apexY = kNoHeight;
  bool _isApexFound = false;
  MidAirRest _rest;
  Flight _flight = Flight::Own;
  TweenHandle _launch;
  Ref<Platform_Trampoline> _lastTrampoline;
  float _lastLaunchHeight = 0;
  Vec3 _lastLaunchPlace{0, 0, 0};
  TweenHandle _heroLanding;

  struct {
    Ref<Ladder> ladder;
    Vec3 direction{0, 0, 0};   // towards the ladder's face
    Vec3 localPoint{0, 0, 0};  // where it climbs, in the ladder's space
    StateClimb phase = StateClimb::Enter;
    float sinceProbe = std::numeric_limits<float>::infinity();
  } _climb;

  bool _projectOnGroundSurface = true;
  float _airMomentumFactor = 1, _airMomentumDecayRate = 3;
  bool _isJumpInProgress = false;
  bool _limitNoJumpUpwardPop = false;
  float _maxNoJumpUpwardSpeed = 1.5f;

  Parlex::DataValue<bool> _flyCarpetEnable{false};
  std::optional<int> _ownLayer;  // remembered while it flies
  float _carpetFuel = 1;
  struct {
    Vec3 facing{0, 0, 1}, target{0, 0, 1};
    bool hasInput = false;
    bool followsCamera = false;  // its up is the camera's
    Quat camera{1, 0, 0, 0};
  } _carpet;

  bool _jetPackEnable = false;
  float _jetpackFuel = 0;
  bool _jetpackRefuels = false;

  float _currentVisualScale = 1;
  TweenHandle _scaling;
  Capsule _defaultCapsule;
};

}  // namespace Game
