#pragma once

#include <map>

#include "base/core/data/data_value.h"
#include "base/core/optimize/collision_lookup.h"
#include "base/core/pool/object_pool.h"
#include "engine/motor/motor.h"
#include "engine/physics/rigid_body.h"
#include "engine/tween/tween_handle.h"
#include "game/character/character_events.h"
#include "game/character/i_character_collidable.h"
#include "game/character/i_character_event_source.h"
#include "game/character/item/booster_type.h"
#include "game/character/killer_type.h"
#include "game/character/motor/character_kc.h"
#include "game/presentation/fx/shield_bubble.h"

namespace Game {

class CharacterFallDetector;
class Character_Animator;
class Character_Attack;
class Character_Checkpoint;
class Character_Dead;
class Character_Effect;
class Character_Fx;
class Character_Item;
class Character_OtherDetector;
class Character_Renderer;
class Character_Sfx;
class Character_Skin;
class Character_Skin_Asset;
class Character_UI;
class Item_Info;
class Tower_Floor;

enum class Character_State { Alive = 0, Ragdoll = 1, Dead = 2 };
ENUM_NAMES(Character_State, Alive, Ragdoll, Dead)
enum class Character_Type { Npc = 0, Player = 1 };
ENUM_NAMES(Character_Type, Npc, Player)

// A character in the game, the player's or an NPC's; they differ by type, parts and who steers
// them. Handles life and death, shields, boosters and teleports, and notifies the things it
// touches.
class Character : public Parlex::OptCollisionSensorFast<ICharacterCollidable>,
                  public ICharacterEventSource,
                  public IParticleReceiver {
 public:
  using Type = Character_Type;
  static constexpr Vec3 kChest{0, 0.75f, 0};  // above its feet

  // ---- Identity
  bool IsPlayer() const override { return _type == Type::Player; }
  Character_State State() const { return _state; }
  bool IsDead() const { return _state == Character_State::Dead; }

  // ---- Its parts; any of them may be missing
  Ref<::Collider> Collider() const {
    return _optLookupColliders.empty() ? nullptr : _optLookupColliders.front();
  }
  const Ref<RigidBody>& Rigidbody() const { return _rigidbody; }
  const Ref<CharacterKC>& Controller() const { return _controller; }
  const Ref<::Motor>& Motor() const { return _motor; }
  const Ref<Character_Renderer>& Renderer() const { return _renderer; }
  const Ref<Character_Animator>& Animator() const { return _animator; }
  const Ref<Character_Checkpoint>& Checkpoint() const { return _checkpoint; }
  const Ref<Character_Dead>& CharacterDead() const { return _characterDead; }
  const Ref<Character_Sfx>& Sfx() const { return _sfx; }
  const Ref<Character_Fx>& Fx() const { return _fx; }
  const Ref<Character_UI>& UI() const { return _ui; }
  const Ref<Character_Effect>& Effect() const { return _effect; }
  const Ref<Character_Attack>& Attack() const { return _attack; }
  const Ref<Character_Item>& Item() const { return _item; }
  const Ref<CharacterFallDetector>& FallDetector() const { return _fallDetector; }
  const Ref<Character_OtherDetector>& OtherDetector() const { return _otherDetector; }

  // ---- Death and life
  // Behind a popup, and for a moment after one or after an ad, only a fall kills the player. The
  // caller checks all other shields: IsKillable.
  bool Kill(Killer_Type killer);
  bool Dead();  // false when it was dead already
  bool IsKillable() const { return !IsDead() && !IsShielded(); }
  void Revive(const Vec3& position, const Quat& rotation);
  void Revive(const Ref<Transform>& place);
  void ProtectArrival();  // with the shield that a revival gives
  void DisableDieByFalling();
  bool IsImmortal() const { return _isImmortal; }
  void SetImmortal(bool on) { _isImmortal = on; }
  Event<>& EventDead() override { return _eventDead; }
  Event<>& EventRevive() override { return _eventRevive; }
  Event<> EventPreventKilledBecauseImmortal;

  // ---- Hits
  void OnHit();
  void MarkRagdoll(float seconds);
  void EscapseFromRagdoll();
  void AttackByTornado();
  void Freeze(float seconds);
  void LockControl(bool lock);  // a locked one counts as dead
  bool IsAbleToAct() const;     // neither dead nor lying, frozen or in a tornado
  bool IsReadyForAttack() const;
  bool IsHitImmune = false;
  bool IsCarrying() const { return _isCarrying; }
  void SetCarrying(bool on) { _isCarrying = on; }
  bool IsAttackLocked() const { return _isAttackLocked; }
  void SetAttackLocked(bool on) { _isAttackLocked = on; }
  Event<> EventRagdollGetUpAllowed;
  Event<> EventAliveTeleport;                 // back on its feet without having died
  Shared<Character_Skin_Asset> AttackerSkin;  // those of the last attacker
  Shared<Item_Info> AttackerWeapon;
  Ref<Character> Attacker;

  // ---- Shields: the permanent one protects a player who can't steer because of a popup
  bool IsShielded() const { return _permanentShieldActive || _temporaryShieldActive; }
  bool IsPermanentShieldEnabled() const { return _permanentShieldActive; }
  void SetShield(float seconds);
  void ClearShield();
  void SetPermanentShieldEnabled(bool on);

  // ---- Position
  void Teleport(const Vec3& position, const Quat& rotation);
  Event<>& EventMovedAway() override { return _eventMovedAway; }  // by a teleport
  // Moves it one piece of its way, for callers that do so in each frame.
  void SetPositionAndRotation(const Vec3& position, const Quat& rotation);
  void SetPosition(const Vec3& position);     // takes effect at the frame's end
  void TrySetPosition(const Vec3& position);  // the player is stopped by walls on its way

  // ---- Modes
  void SetModeCarpetEnabled(bool on);
  void SetSessionCarpetEnabled(bool on);  // NPCs only
  Event<bool> EventCarpetModeChanged;
  Parlex::DataValue<bool>* GetBoosterState(Booster_Type type);
  bool IsBoosterEnabled(Booster_Type type) const;
  void SetBoosterEnable(Booster_Type type, bool on);
  Event<> EventBoosterUpdate;
  void SetTowerFloor(const Ref<Tower_Floor>& floor, bool force);
  void ForgetTowerFloor() { _currentFloor = _lastEnterFloor = nullptr; }
  void ForceUpdateLastEnterFloor() { SetTowerFloor(_lastEnterFloor, true); }
  Event<Ref<Tower_Floor>, Ref<Tower_Floor>> EventCurrentFloorChanged;  // previous, entered

  // ---- Body
  void SetMotorEnabled(bool on);
  void TriggerHeroLanding(float fallHeight);
  bool IsGrounded() const override;
  float CurrentScale() const override { return _controller ? _controller->GetScale() : 1; }
  Event<bool>& EventGroundedChanged() override { return _eventGroundedChanged; }
  Event<float>& EventScaleChanged() override { return _eventScaleChanged; }

  // ---- What other features store in it
  Parlex::DataValue<bool>& IsVisibleOnCamera() { return _isVisibleOnCamera; }
  Parlex::DataValue<bool>& IsInSafeZone() { return _isInSafeZone; }
  Parlex::DataValue<bool>& IsAllowRagdollGetUpByJoystick() { return _getsUpByJoystick; }
  Parlex::DataValue<bool>& ForceNoWeapon() { return *_forceNoWeapon; }
  Ref<Character> CharacterFocus;
  float RangedWeaponWeight = 1;

  Event<> EventTick;  // raised in each frame, for its parts
  Event<> EventFixedTick;

  void Describe(Fields& fields) override;
  // Starts early, so that its parts are known when other components start.
  int ExecutionOrder() const override { return UpdateOrder::Bodies; }
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnUpdate() override { EventTick.Raise(); }
  void OnFixedUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnParticleCollision(const Ref<SceneObject>& particles) override;

 protected:
  void OnCollisionEnterFunc(Ref<ICharacterCollidable> other) override;
  void OnCollisionExitFunc(Ref<ICharacterCollidable> other) override;
  void OnTriggerEnterFunc(Ref<ICharacterCollidable> other) override;
  void OnTriggerExitFunc(Ref<ICharacterCollidable> other) override;
  // Only with its own collider, not with those of the feet and detectors that it carries.
  bool FeelsWith(const Ref<::Collider>& own) const override { return &own->Owner() == &Owner(); }

 private:
  Ref<Character_Skin> Skin() const;
  bool IsFrozenByEffect() const;
  void SetState(Character_State state);
  void UpdateCarpetVisual();
  void FollowWithCamera(const Ref<Transform>& target) const;
  void OnSkinLoaded(Ref<Character_Skin> skin);
  void OnSeen(bool seen) { _isVisibleOnCamera.SetValue(seen); }
  void OnTrampolineBounced(const Event_Trampoline_Bounced* event);
  void OnStateChanged(CharacterKC::State previous, CharacterKC::State now);
  void OnScaleChanged(float scale) { _eventScaleChanged.Raise(scale); }
  Task<> WaitInRagdoll(float seconds);
  void TryMove();
  Task<> MoveAtFrameEnds();
  bool CanMove() const { return _motor && IsActiveAndEnabled(); }
  void ShowShields();

  Ref<::Motor> _motor;
  Ref<RigidBody> _rigidbody;
  Ref<CharacterKC> _controller;
  Ref<Character_Renderer> _renderer;
  Ref<Character_Animator> _animator;
  Ref<Character_Checkpoint> _checkpoint;
  Ref<Character_Dead> _characterDead;
  Ref<Character_Sfx> _sfx;
  Ref<Character_Fx> _fx;
  Ref<Character_UI> _ui;
  Ref<Character_Effect> _effect;
  Ref<Character_Attack> _attack;
  Ref<Character_Item> _item;
  Ref<Character_OtherDetector> _otherDetector;
  Ref<CharacterFallDetector> _fallDetector;
  std::vector<Ref<::Collider>> _optLookupColliders;

  Type _type = Type::Npc;
  bool _isImmortal = false;
  bool _useBatchVisibility = false;  // the skin's own reports don't count
  Character_State _state = Character_State::Alive;
  bool _isCarrying = false, _isAttackLocked = false;
  bool _permanentShieldActive = false, _temporaryShieldActive = false;
  std::map<Booster_Type, Parlex::DataValue<bool>> _boosterEnabled;

  Event<> _eventDead, _eventRevive, _eventMovedAway;
  Event<bool> _eventGroundedChanged;
  Event<float> _eventScaleChanged;
  Parlex::DataValue<bool> _isVisibleOnCamera{true}, _isInSafeZone{false}, _getsUpByJoystick{false};
  Parlex::DataCell<bool> _forceNoWeapon{false};
  Ref<Tower_Floor> _currentFloor, _lastEnterFloor;

  struct Move {
    Vec3 target{0, 0, 0};
    int attempts = 0;  // still to make if walls can stop it, else 0
    bool isPending = false;
  };
  Move _move;  // a newer one takes the place of the old
  Task<> _moving, _ragdollWait;
  TweenHandle _freezeTimer, _shieldTimer;
  ShieldBubble _bubble;
};

}  // namespace Game
