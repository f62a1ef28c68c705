#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/motor/motor.h"
#include "engine/physics/rigid_body.h"
#include "game/character/i_character_event_source.h"
#include "game/character/parts/character_sfx.h"
#include "game/key_field/press_source.h"
#include "game/obstacle_course/character_kc.h"
#include "game/obstacle_course/i_character_collidable.h"
#include "game/presentation/fx/shield_bubble.h"

namespace Game {
class Character_Fx;
class Character_Renderer;
}  // namespace Game

namespace Obby {

class CharacterAnimator;
class CharacterFallDetector;
class CharacterScale;

// A character on the obstacle course, the player's or a bot's. Handles life and death, and notifies
// the things that it touches.
class Character : public Parlex::OptCollisionSensorFast<ICharacterCollidable>,
                  public Game::ICharacterEventSource {
 public:
  Event<int> EventCheckpoint;  // it has reached the checkpoint with this index

  bool IsPlayer() const override { return _isPlayer; }
  bool IsDead() const { return _isDead; }

  // ---- Its parts; those that are not authored are found on its object and below
  const Ref<CharacterKC>& Controller() const { return _controller; }
  const Ref<::Motor>& Motor() const { return _motor; }
  const Ref<CharacterAnimator>& Animator() const { return _animator; }
  const Ref<Game::Character_Renderer>& Renderer() const { return _renderer; }
  const Ref<Game::Character_Fx>& Fx() const { return _fx; }    // may be missing
  const Ref<CharacterScale>& Scale() const { return _scale; }  // may be missing
  const Ref<CharacterFallDetector>& FallDetector() const { return _fallDetector; }

  // ---- Death and life
  void Kill();  // not a player behind a popup, nor for a moment after one or after an ad
  void Die();
  bool IsShielded() const { return _isShielded; }
  void SetShielded(bool on);
  void Revive(const Vec3& position, const Quat& rotation);
  void Win();
  void Checkpoint(int index) { EventCheckpoint.Raise(index); }
  void DisableDieByFalling();
  void SetEnabled(bool enabled);  // whether it can move
  Event<>& EventDead() override { return _eventDead; }
  Event<>& EventRevive() override { return _eventRevive; }

  // ---- Body
  bool IsGrounded() const override;
  float CurrentScale() const override;
  Event<>& EventMovedAway() override { return _eventMovedAway; }
  Event<bool>& EventGroundedChanged() override { return _eventGroundedChanged; }
  Event<float>& EventScaleChanged() override { return _eventScaleChanged; }

  void Describe(Fields& fields) override;
  // Starts early, so that its parts are known when other components start.
  int ExecutionOrder() const override { return UpdateOrder::Bodies; }
  void OnCreate() override;
  void OnStart() override;

 protected:
  void OnCollisionEnterFunc(Ref<ICharacterCollidable> other) override;
  void OnTriggerEnterFunc(Ref<ICharacterCollidable> other) override;
  void OnTriggerExitFunc(Ref<ICharacterCollidable> other) override;

 private:
  void OnJump();
  void OnStateChanged(CharacterKC::State previous, CharacterKC::State now);
  void OnScaleChanged(float scale) { _eventScaleChanged.Raise(scale); }

  Ref<::Motor> _motor;
  Ref<RigidBody> _rigidbody;
  Ref<CharacterKC> _controller;
  Ref<CharacterAnimator> _animator;
  Ref<Game::Character_Renderer> _renderer;
  Ref<Game::Character_Fx> _fx;
  Ref<CharacterScale> _scale;
  Ref<CharacterFallDetector> _fallDetector;
  Ref<Game::Character_Sfx> _sfx;
  bool _isPlayer = false;
  bool _isDead = false;
  bool _isShielded = false;
  Game::ShieldBubble _bubble;

  Event<> _eventDead, _eventRevive, _eventMovedAway;
  Event<bool> _eventGroundedChanged;
  Event<float> _eventScaleChanged;
};

// The sounds of such a character.
class Character_Sfx_Obby : public Game::Character_Sfx {};

// How fast it presses the keys that it runs over.
class KB_SpeedSource_Obby : public Parlex::MonoCachedHub<Character>, public Game::IKB_SpeedSource {
 public:
  float CurrentSpeedMax() override { return Hub()->Controller()->GroundMoveSpeedMax(); }
  float BaseSpeedMax() override { return CurrentSpeedMax(); }
  bool IsPlayer() override { return Hub()->IsPlayer(); }
};

}  // namespace Obby
