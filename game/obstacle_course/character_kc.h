#pragma once

#include <limits>

#include "base/core/components/mono_cached.h"
#include "base/core/state/state_machine.h"
#include "engine/motor/motor.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/mid_air_rest.h"

namespace Game {
class Ladder;
}

namespace Obby {

class Character;
class CharacterAnimator;

// What the player wants in this frame, in the world.
struct CharacterKCInputPlayer {
  Vec3 move{0, 0, 0};  // its length scales the speed
  Vec3 look{0, 0, 0};
  bool jump = false;  // one frame for each press

  void Reset() { *this = {}; }
};

// What a bot wants.
struct CharacterKCInputAI {
  Vec3 moveVector{0, 0, 0}, lookVector{0, 0, 0};
  bool jump = false;
};

// Steers the motor of a character on the obstacle course: it runs, jumps and climbs ladders.
class CharacterKC : public Parlex::MonoCached, public IMotorController {
 public:
  enum class State { Ground = 0, Air = 1, Climb = 2 };

  Event<> EventJump;
  Event<State, State> EventStateChanged;  // previous, new

  State StateCurrent() const { return _stateMachine.CurrentState(); }
  const Ref<::Motor>& Motor() const { return _motor; }

  // ---- Input
  void SetInputs(const CharacterKCInputPlayer& input);  // a jump is remembered for a moment
  void SetInputs(const CharacterKCInputAI& input);
  void AddVelocity(const Vec3& velocity, bool applyOnAir, bool forceUnground);  // not on ladders
  void SetHangs(bool on) { _rest.Set(on); }
  void ForgetFlight();  // a revival ends a flight, and also a climb

  // ---- Speeds and gravity
  float GroundMoveSpeedMax() const { return _groundMoveSpeedMax; }
  void SetGroundMoveSpeedMax(float speed) { _groundMoveSpeedMax = speed; }
  float AirMoveSpeedMax() const { return _airMoveSpeedMax; }
  void SetAirMoveSpeedMax(float speed) { _airMoveSpeedMax = speed; }
  float JumpUpSpeed() const { return _jumpUpSpeed; }
  void SetJumpUpSpeed(float speed) { _jumpUpSpeed = speed; }
  const Vec3& Gravity() const { return _gravity; }
  void SetGravity(const Vec3& gravity) { _gravity = gravity; }
  const Vec3& MoveControlVelocity() const { return _moveControlVelocity; }  // on the ground

  void Describe(Fields& fields) override;
  void OnCreate() override;

  void BeforeUpdate(float delta) override;
  void UpdateRotation(Quat& rotation, float delta) override;
  void UpdateVelocity(Vec3& velocity, float delta) override;
  void AfterUpdate(float delta) override;
  bool ColliderValid(Collider& collider) override;

 private:
  static constexpr double kNever = -std::numeric_limits<double>::infinity();

  void OnStateChanged(State previous, State now);
  void ProbeLadder();
  void MoveOnGround(Vec3& velocity, float delta) const;
  void MoveInAir(Vec3& velocity, float delta) const;
  void Climb(Vec3& velocity, float delta);
  void LeaveLadder(Vec3& velocity, const Vec3& leap);
  bool IsJumpAllowed() const;
  void JumpIfAllowed(Vec3& velocity);
  void ConsumeJump();
  void ShowStride(float wanted, float delta);

  Ref<::Motor> _motor;
  Ref<Character> _character;
  Ref<CharacterAnimator> _animator;

  // ---- Speeds in metres a second, sharpness as rates a second
  float _groundMoveSpeedMax = 4.5f, _groundMoveSharpness = 1000;
  Game::OrientationBonusMethod _orientationBonusMethod =
      Game::OrientationBonusMethod::TowardsGravity;
  float _orientationSharpness = 10, _orientationBonusSharpness = 10;
  float _airMoveSpeedMax = 4.5f, _airAccelerationSpeed = 1000, _airDrag = 0.1f;
  float _jumpUpSpeed = 11;
  float _jumpRequestBufferTime = 0.5f;  // a press before landing still counts
  float _jumpCoyoteTime = 0.5f;         // a press just after leaving an edge still counts
  float _climbDetectDistance = 0.1f;    // beyond the capsule
  float _climbDetectHeight = 0.8f;      // share of the capsule's height
  float _climbSpeed = 5;
  LayerMask _climbLayerMask;
  std::vector<Ref<Collider>> _ignoredColliders;  // it passes through them
  Vec3 _gravity{0, -30, 0};

  Vec3 _moveInputVector{0, 0, 0}, _lookInputVector{0, 0, 0};
  double _jumpWishedAt = kNever;  // game time of a press that has made no jump yet
  bool _jumpable = false, _jumpedThisFrame = false;
  bool _isHeld = false;  // wedged between edges
  float _timeSinceLastStableOnGround = 0;
  Vec3 _internalVelocityAdd{0, 0, 0};
  Vec3 _moveControlVelocity{0, 0, 0};
  float _stride = 0;  // what the animation shows, 0 to 1
  Game::MidAirRest _rest;

  Ref<Game::Ladder> _climbLadder;
  Vec3 _climbDirection{0, 0, 0};  // level, into the ladder
  float _climbIgnoreTime = 0;     // after a leap off one

  Parlex::StateMachine<State> _stateMachine{*this};
};
ENUM_NAMES_IN_CLASS(CharacterKC::State, Ground, Air, Climb)

}  // namespace Obby
