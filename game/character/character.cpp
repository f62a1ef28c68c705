/*
 * Keeps the life state of one character and carries each change over to its motor, controller,
 * figure, sounds and effects. OnCreate finds these parts, which may be missing and are therefore
 * checked before use. A hit runs from OnHit through WaitInRagdoll to EscapseFromRagdoll, a death
 * from Kill through Dead and later Revive; both ways lead back to a working motor. Orders from
 * SetPosition and TrySetPosition share _move, which MoveAtFrameEnds works off, and both shields
 * share one bubble. The player differs from the others in camera, haptics, collision while moving,
 * and getting up.
 */
#include "game/character/character.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/attack/fx_owner.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/camera/camera_shaker.h"
#include "game/character/character_static.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/tower_floor.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_activator.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_dead.h"
#include "game/character/parts/character_effect.h"
#include "game/character/parts/character_fall_detector.h"
#include "game/character/parts/character_fx.h"
#include "game/character/parts/character_item.h"
#include "game/character/parts/character_sfx.h"
#include "game/character/parts/character_ui.h"
#include "game/character/parts/character_visible_detector.h"
#include "game/character/player/game_static.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/fx/script_by_object.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(Character, "Game.Character", MonoCached);

namespace {

constexpr char kBoosterJump[] = "booster";

}  // namespace

void Character::Describe(Fields& fields) {
  fields("_motor", _motor);
  fields("_rigidbody", _rigidbody);
  fields("_controller", _controller);
  fields("_optLookupColliders", _optLookupColliders);
  fields("_type", _type);
  fields("_isImmortal", _isImmortal);
  fields("_useBatchVisibility", _useBatchVisibility);
  fields("_forceNoWeapon", _forceNoWeapon);
}

void Character::OnCreate() {
  // Parts that were set in the scene are kept; the search fills the gaps.
  if (!_motor) _motor = Get<::Motor>();
  if (!_rigidbody) _rigidbody = GetCached<RigidBody>();
  if (!_controller) _controller = GetCached<CharacterKC>();
  _renderer = GetCached<Character_Renderer>();
  _animator = GetCached<Character_Animator>();
  _checkpoint = GetCached<Character_Checkpoint>();
  _characterDead = GetCached<Character_Dead>();
  _sfx = GetCached<Character_Sfx>();
  _fx = GetCached<Character_Fx>();
  _ui = GetCached<Character_UI>();
  _effect = GetCached<Character_Effect>();
  _attack = GetCached<Character_Attack>();
  _otherDetector = GetCached<Character_OtherDetector>();
  _item = GetCached<Character_Item>();
  _fallDetector = GetCached<CharacterFallDetector>();

  // Each type gets its entry in advance, because GetBoosterState returns null for a type without
  // one and SetBoosterEnable then stores nothing.
  for (Booster_Type type : Booster_Type_Helper::Types) _boosterEnabled.try_emplace(type, false);
  if (_controller) {
    _controller->OwnerCharacter = this;
    _controller->FlyCarpetEnabled().OnValueChanged.Add(
        this, [this](const bool&) { UpdateCarpetVisual(); });
  }
  if (_renderer) _renderer->EventSkinLoaded.Add(this, &Character::OnSkinLoaded);
  if (_effect)
    _effect->Effect.OnValueChanged.Add(this, [this](const Effect_Type&) { UpdateCarpetVisual(); });
  Parlex::StaticBus<Event_Trampoline_Bounced>::Subscribe(this, &Character::OnTrampolineBounced);
}

void Character::OnEnable() {
  // The list is kept in the field so that OnDisable unregisters the same colliders that were
  // registered here.
  if (_optLookupColliders.empty()) _optLookupColliders = Owner().GetAllInChildren<::Collider>(true);
  Parlex::OptScriptLookup::Register(this, _optLookupColliders);
}

void Character::OnStart() {
  Character_Static::Register(this);
  if (!_controller) return;
  _controller->StateMachine().OnStateChanged.Add(this, &Character::OnStateChanged);
  _controller->EventScaleChanged.Add(this, &Character::OnScaleChanged);
}

void Character::OnDisable() { Parlex::OptScriptLookup::Unregister(this, _optLookupColliders); }

void Character::OnDestroy() {
  _freezeTimer.Stop();
  _shieldTimer.Stop();
  Character_Static::Unregister(this);
}

void Character::OnFixedUpdate() {
  EventFixedTick.Raise();
  // In WaitInRagdoll the figure was taken off the character, so the character has to be brought
  // after it here. It is then close by when the figure is attached again. For the player the
  // camera follows the limbs instead.
  if (!IsPlayer() && _state == Character_State::Ragdoll && Skin())
    TrySetPosition(Skin()->RagdollCameraFollower().Position());
}

Ref<Character_Skin> Character::Skin() const { return _renderer ? _renderer->Skin() : nullptr; }

bool Character::IsFrozenByEffect() const {
  return _effect && _effect->IsEffectActive(Effect_Type::Freeze);
}

// Also called with the same figure, when only its looks have changed.
void Character::OnSkinLoaded(Ref<Character_Skin> skin) {
  if (!skin) return;
  // A new figure knows nothing of the carpet, the jetpack or a running effect, so all three are
  // set again from the character's own state.
  UpdateCarpetVisual();
  skin->SetJetpackActive(IsBoosterEnabled(Booster_Type::JetPack));
  if (_effect) skin->SetEffectEnable(_effect->Effect.Value(), true);
  Ref<Character_VisibleDetector> eyes = _useBatchVisibility ? nullptr : skin->VisibleDetector();
  if (!eyes) return;
  // Removing first keeps a second call with the same figure from subscribing twice.
  eyes->EventVisibleChanged.Remove(this, &Character::OnSeen);
  eyes->EventVisibleChanged.Add(this, &Character::OnSeen);
}

// Assigning _state directly would leave the carpet as it was, since its visibility depends on the
// state.
void Character::SetState(Character_State state) {
  _state = state;
  UpdateCarpetVisual();
}

// The carpet shows while the character flies, is alive and isn't frozen.
void Character::UpdateCarpetVisual() {
  if (const Ref<Item_Activator> items = Skin() ? Skin()->ItemActivator() : nullptr)
    items->SetCarpetActive(_state == Character_State::Alive && !IsFrozenByEffect() && _controller &&
                           _controller->IsFlyCarpetEnabled());
}

void Character::OnTrampolineBounced(const Event_Trampoline_Bounced* event) {
  // The bus brings the bounces of all characters, so each one picks out its own.
  if (event && event->character == this)
    Parlex::StaticBus<Event_Trampoline_Player_Bounced>::Post(
        {.character = this, .requiredVelocity = event->requiredVelocity});
}

// One change may cause the next, which is then reported first.
void Character::OnStateChanged(CharacterKC::State, CharacterKC::State) {
  // Reads the present state instead of the arguments, so after a nested change the outer report
  // repeats the newest value. Listeners must also expect the same value twice, as in a change from
  // Jumping to FlyCarpet, which reports false again.
  _eventGroundedChanged.Raise(IsGrounded());
}

bool Character::IsGrounded() const {
  return _controller && _controller->CurrentState() == CharacterKC::State::Default;
}

// ---- What it touches

void Character::OnCollisionEnterFunc(Ref<ICharacterCollidable> other) {
  // The thing touched decides what happens, here and in the three methods below. It must not be
  // null.
  other->OnCollisionEnterFunc(this);
}
void Character::OnCollisionExitFunc(Ref<ICharacterCollidable> other) {
  other->OnCollisionExitFunc(this);
}
void Character::OnTriggerEnterFunc(Ref<ICharacterCollidable> other) {
  other->OnTriggerEnterFunc(this);
}
void Character::OnTriggerExitFunc(Ref<ICharacterCollidable> other) {
  other->OnTriggerExitFunc(this);
}

// Fire particles of somebody else set it alight.
void Character::OnParticleCollision(const Ref<SceneObject>& particles) {
  Ref<Fx_Owner> fire = ScriptByObject::GetScript<Fx_Owner>(particles);
  if (fire && fire->Onwer() != this && _effect) _effect->AddEffect(Effect_Type::Burning);
}

// ---- Death and life

bool Character::Kill(Killer_Type killer) {
  if (_permanentShieldActive && killer != Killer_Type::Fall) return false;
  if (_isImmortal && killer != Killer_Type::ObstacleBypassImmortal) {
    EventPreventKilledBecauseImmortal.Raise();
    return false;
  }
  // A death without an enemy must not be credited to the last attacker. On a dead character the
  // record stays, as it belongs to the blow that killed it.
  if (killer != Killer_Type::Enemy && !IsDead()) {
    AttackerSkin = nullptr;
    AttackerWeapon = nullptr;
  }
  // A plain obstacle can't kill somebody on the flying carpet, while the other kinds still can.
  if (killer == Killer_Type::Obstacle && _controller &&
      _controller->CurrentState() == CharacterKC::State::FlyCarpet)
    return false;
  bool isDead = Dead();
  if (isDead && IsPlayer() && killer != Killer_Type::Other && killer != Killer_Type::Fall)
    Haptics::Play(HapticKind::Medium);
  return isDead;
}

bool Character::Dead() {
  // Makes sure that sound, effect and both death events come once for each death.
  if (IsDead()) return false;
  // Set before all the rest, so that whatever is called or raised below already finds the
  // character dead.
  SetState(Character_State::Dead);
  // A wait left running would end in EscapseFromRagdoll, which switches the motor back on.
  _ragdollWait.Stop();
  _freezeTimer.Stop();
  SetPermanentShieldEnabled(false);
  ClearShield();
  if (_sfx) _sfx->PlayDead();
  if (_fx) _fx->PlayFxDead();
  SetMotorEnabled(false);
  _eventDead.Raise();
  Parlex::StaticBus<Event_Character_Dead>::Post({.character = this});
  return true;
}

void Character::Revive(const Ref<Transform>& place) {
  if (place) Revive(place->Position(), place->Rotation());
}

void Character::Revive(const Vec3& position, const Quat& rotation) {
  _ragdollWait.Stop();
  if (IsPlayer()) {
    ForgetTowerFloor();
    if (_sfx) _sfx->PlayRespawn();
  }
  // After a death the state is still Dead here, so EscapseFromRagdoll puts figure, motor and
  // camera in order without setting Alive or raising EventAliveTeleport.
  if (IsPlayer() || (Skin() && Skin()->IsRagdollActive())) EscapseFromRagdoll();
  _freezeTimer.Stop();
  // Must come after EscapseFromRagdoll, which freezes the controller again while the freeze effect
  // is active.
  if (_controller) _controller->Unfreeze();
  SetMotorEnabled(true);
  // Otherwise the speed from before the death would carry the character away from its new place.
  if (_motor) _motor->SetBaseVelocity({0, 0, 0});
  // The move comes before the state and the events, so listeners find the character alive and at
  // its new place.
  Teleport(position, rotation);
  SetState(Character_State::Alive);
  _eventRevive.Raise();
  ProtectArrival();
  Parlex::StaticBus<Event_Character_Revive>::Post({.character = this});
}

void Character::ProtectArrival() {
  if (Factory_Character::IsShieldReviveAllowed())
    SetShield(Factory_Character::ReviveProtectDuration());
}

void Character::DisableDieByFalling() {
  if (_fallDetector) _fallDetector->SetEnabled(false);
}

// ---- Hits

void Character::FollowWithCamera(const Ref<Transform>& target) const {
  if (IsPlayer()) CameraManager::Follow(target);
}

void Character::OnHit() {
  if (_animator) _animator->SetVelocityZ(0);
  // The others lose their motor and are moved after their limbs in OnFixedUpdate; the player keeps
  // the motor and gets the camera on the limbs.
  if (!IsPlayer())
    SetMotorEnabled(false);
  else if (Skin())
    FollowWithCamera(&Skin()->RagdollCameraFollower());
  MarkRagdoll(GameStatic::RagdollDuration());
}

void Character::MarkRagdoll(float seconds) {
  if (IsDead() || !Owner().ActiveInHierarchy()) return;
  // A new hit starts the wait afresh: with 2 seconds each and a second hit after 1.5, the
  // character gets up after 3.5.
  _ragdollWait.Stop();
  _ragdollWait = WaitInRagdoll(seconds);
}

Task<> Character::WaitInRagdoll(float seconds) {
  SetState(Character_State::Ragdoll);
  // Without a parent the figure can fall freely; TryAttachSkin brings it back when the character
  // gets up.
  if (Skin()) Skin()->GetTransform().SetParent(nullptr);
  co_await WaitSeconds(static_cast<double>(seconds));
  EventRagdollGetUpAllowed.Raise();
  // A player who gets up by joystick stays down until EscapseFromRagdoll is called from elsewhere.
  // On the carpet this doesn't apply, and the end of the wait is enough.
  bool getsUpItself = IsPlayer() && _getsUpByJoystick.Value() &&
                      !(_controller && _controller->IsFlyCarpetEnabled());
  // Keep this the last step, because EscapseFromRagdoll stops the very task that runs here.
  if (!getsUpItself) EscapseFromRagdoll();
}

void Character::EscapseFromRagdoll() {
  _ragdollWait.Stop();
  if (Skin()) Skin()->ActiveRagdoll(false);
  SetMotorEnabled(true);
  if (_controller) {
    // The freeze effect may outlast the ragdoll, and then the character must get up frozen and not
    // ready to walk.
    if (IsFrozenByEffect())
      _controller->Freeze();
    else
      _controller->SetCurrentState(CharacterKC::State::Default);
  }
  if (_renderer) _renderer->TryAttachSkin();
  FollowWithCamera(&GetTransform());
  // Revive comes through here with a dead character and sets Alive itself once the place is right.
  if (!IsDead()) SetState(Character_State::Alive);
  if (!GameStatic::AnyResultPopupActive() && !IsDead()) EventAliveTeleport.Raise();
}

void Character::AttackByTornado() {
  if (_animator) _animator->SetVelocityZ(0);
  SetMotorEnabled(false);
  if (_rigidbody) _rigidbody->SetGravity(false);
  if (Skin()) FollowWithCamera(&Skin()->RagdollCameraFollower());
  Haptics::Play(HapticKind::Medium);
  if (Skin()) Skin()->ActiveRagdoll(true);
}

void Character::Freeze(float seconds) {
  // Any shield keeps the cold off, the temporary one too.
  if (IsDead() || IsShielded()) return;
  if (_controller) _controller->Freeze();
  if (_animator) _animator->SetVelocityZ(0);
  // A second freeze replaces the rest of the first: 3 seconds given after 1 of 2 end at 4, not at
  // 5.
  _freezeTimer.Stop();
  _freezeTimer = TweenHandle::Delay(this, seconds, [this] {
    // In a ragdoll nothing needs to be thawed here, since EscapseFromRagdoll sets the controller's
    // state, and Revive thaws by itself.
    if (_state == Character_State::Alive && _controller) _controller->Unfreeze();
  });
}

void Character::LockControl(bool lock) {
  if (_animator) _animator->SetEnabled(!lock);
  SetMotorEnabled(!lock);
  if (_controller) _controller->SetEnabled(!lock);
  if (_rigidbody) {
    _rigidbody->SetFrozen(lock ? FrozenAxes::All() : FrozenAxes::None());
    _rigidbody->SetKinematic(lock);
  }
  // Dead serves as the locked state, without events and without loss of shields. While locked,
  // IsDead therefore holds and Kill has no effect. Unlocking sets Alive whatever the state was
  // before.
  SetState(lock ? Character_State::Dead : Character_State::Alive);
}

bool Character::IsAbleToAct() const {
  return _state == Character_State::Alive && _motor && _motor->IsEnabled() && !IsFrozenByEffect();
}

bool Character::IsReadyForAttack() const {
  if (!IsAbleToAct() || _isCarrying || _isAttackLocked || !_controller ||
      _controller->IsMoreJumpStep())
    return false;
  // Attacks start from the ground, from a jump or from the carpet; in other states, such as on a
  // ladder, the answer is no.
  CharacterKC::State state = _controller->CurrentState();
  return state == CharacterKC::State::Default || state == CharacterKC::State::Jumping ||
         state == CharacterKC::State::FlyCarpet;
}

// ---- Shields: one bubble for both

void Character::SetShield(float seconds) {
  // Times aren't added up: a shield of 2 seconds set 1 second into one of 5 ends at 3. Zero or
  // less just takes the old one away.
  ClearShield();
  if (seconds <= 0) return;
  _temporaryShieldActive = true;
  ShowShields();
  _shieldTimer = TweenHandle::Delay(this, seconds, [this] { ClearShield(); });
}

void Character::ClearShield() {
  _shieldTimer.Stop();
  _temporaryShieldActive = false;
  // Asks for both shields instead of hiding the bubble, as the permanent one may still need it.
  ShowShields();
}

void Character::SetPermanentShieldEnabled(bool on) {
  _permanentShieldActive = on;
  ShowShields();
}

// Shields hang on the character, not on its figure, which may change.
void Character::ShowShields() {
  // A shield alone doesn't show the bubble; IsAnyoneStruck must hold too. Kill doesn't look at the
  // bubble, so the permanent shield also works unseen.
  _bubble.Show(GetTransform(), IsShielded() && Minigame_Static::IsAnyoneStruck());
}

// ---- Position

void Character::Teleport(const Vec3& position, const Quat& rotation) {
  if (_controller && _controller->CurrentState() == CharacterKC::State::ClimbingLadder)
    _controller->SetCurrentState(CharacterKC::State::Default);  // the ladder isn't at the new place
  _move = {};  // one that was ordered before would undo this
  SetPositionAndRotation(position, rotation);
  // Raised after the move, so that listeners which jump along, like the camera, read the new
  // place.
  _eventMovedAway.Raise();
}

void Character::SetPositionAndRotation(const Vec3& position, const Quat& rotation) {
  if (_controller) _controller->ForgetFlight();
  if (_motor) _motor->SetPositionAndRotation(position, rotation);
  // Moving a fallen figure only follows its limbs, which is no new fall.
  if (_fallDetector && _state != Character_State::Ragdoll) _fallDetector->BeginFall();
}

void Character::SetPosition(const Vec3& position) {
  if (!CanMove()) return;
  // No attempts means no trying: the task puts the character there at the frame's end. Of several
  // orders in one frame the last one wins, and a running task picks it up.
  _move = {.target = position, .attempts = 0, .isPending = true};
  if (!_moving.IsRunning()) _moving = MoveAtFrameEnds();
}

void Character::TrySetPosition(const Vec3& position) {
  if (!CanMove()) return;
  // The first of the five attempts is made at once, and up to four follow at the ends of frames.
  // After the fifth the character stays where it got to.
  _move = {.target = position, .attempts = 5, .isPending = true};
  TryMove();
  if (_move.isPending && !_moving.IsRunning()) _moving = MoveAtFrameEnds();
}

// One attempt, in which walls stop only the player; the task at the frame's end makes the others.
void Character::TryMove() {
  if (_controller) _controller->ForgetFlight();
  if (IsPlayer())
    _motor->MoveTo(_move.target);
  else
    _motor->SetPosition(_move.target);
  Vec3 rest = _motor->TransientPosition() - _move.target;
  // The limit is a squared distance, about 0.7 units: 0.6 away gives 0.36 and is near enough, 0.8
  // away gives 0.64 and is tried again.
  _move.isPending = --_move.attempts > 0 && glm::dot(rest, rest) > 0.5f;
}

Task<> Character::MoveAtFrameEnds() {
  while (_move.isPending) {
    // During the wait Teleport may drop the order, a new one may replace it, or moving may become
    // impossible, so everything is checked afresh below.
    co_await WaitFrameEnd();
    if (!CanMove()) {
      _move.isPending = false;
    } else if (_move.attempts > 0) {
      TryMove();
    } else if (_move.isPending) {
      // Reached with an order from SetPosition, which names no rotation, so the present one is
      // kept.
      SetPositionAndRotation(_move.target, _motor->TransientRotation());
      _move.isPending = false;
    }
  }
}

void Character::SetTowerFloor(const Ref<Tower_Floor>& floor, bool force) {
  if (!floor || (!force && floor == _currentFloor && floor == _lastEnterFloor)) return;
  // Both are overwritten below but still needed to tell where the character came from.
  Ref<Tower_Floor> current = _currentFloor, last = _lastEnterFloor;
  _lastEnterFloor = floor;
  // _currentFloor climbs but doesn't sink unless forced, whereas _lastEnterFloor follows every
  // entry. With A at height 0 and B at 10, going from A to B and back leaves B current and A last
  // entered.
  if (force || !current ||
      floor->GetTransform().Position().y > current->GetTransform().Position().y)
    _currentFloor = floor;
  // A forced floor is a correction and not a step, so nobody is told.
  if (force) return;
  // Back on the current floor, the one entered last is where the character came from: B again
  // after A reports A to B. On the very first floor both are null and nothing is raised.
  Ref<Tower_Floor> previous = current && current != floor ? current : last;
  if (previous && previous != floor) EventCurrentFloorChanged.Raise(previous, floor);
}

// ---- Modes

void Character::SetModeCarpetEnabled(bool on) {
  if (IsPlayer()) {
    Shared<Item_Asset> buff = Factory_Item::GetEquippedBuff();
    // The player can fly only with a carpet as the equipped buff; otherwise the request turns into
    // switching off, and the event below reports false.
    on = on && buff && buff->Type() == Item_Type::Carpet;
  }
  if (_controller) _controller->SetFlyCarpetEnabled(on);
  if (IsPlayer() && _controller) {
    if (on)
      _controller->SetCapsule(1.75f, 2, 1);
    else
      _controller->ResetCapsuleToDefault();
  }
  if (on && _controller) _controller->SwitchState(CharacterKC::State::FlyCarpet);
  EventCarpetModeChanged.Raise(on);
}

void Character::SetSessionCarpetEnabled(bool on) {
  if (!IsPlayer()) SetModeCarpetEnabled(on);
}

Parlex::DataValue<bool>* Character::GetBoosterState(Booster_Type type) {
  // No entry is made for an unknown type; the caller gets null.
  auto found = _boosterEnabled.find(type);
  return found == _boosterEnabled.end() ? nullptr : &found->second;
}

bool Character::IsBoosterEnabled(Booster_Type type) const {
  auto found = _boosterEnabled.find(type);
  return found != _boosterEnabled.end() && found->second.Value();
}

void Character::SetBoosterEnable(Booster_Type type, bool on) {
  if (type == Booster_Type::All) {
    // Types must not contain All, or this would call itself without end. EventBoosterUpdate is
    // raised for each type and once more for the whole.
    for (Booster_Type each : Booster_Type_Helper::Types) SetBoosterEnable(each, on);
  } else if (Parlex::DataValue<bool>* state = GetBoosterState(type)) {
    state->SetValue(on);
    // Switching off writes the factor 1 under the same key, which takes the higher jump back.
    if (type == Booster_Type::Shoes && _controller)
      _controller->SetJumpVerticalMultiplier(kBoosterJump,
                                             on ? Factory_Character::BoosterJumpMultiple() : 1);
    // Without a figure nothing is lost, since OnSkinLoaded reads the stored value.
    if (type == Booster_Type::JetPack && Skin()) Skin()->SetJetpackActive(on);
  }
  EventBoosterUpdate.Raise();
}

// ---- Body

void Character::SetMotorEnabled(bool on) {
  if (_motor) _motor->SetEnabled(on);
}

void Character::TriggerHeroLanding(float) {
  if (_sfx) _sfx->PlayHeroLanding();
  if (_fx) _fx->PlayFxHeroLanding();
  // Everybody's landing is heard and seen, but camera and device shake for the player alone.
  if (!IsPlayer()) return;
  CameraShaker::Shake(8, 3.5f, 0.4f);
  Haptics::Play(HapticKind::Medium);
}

}  // namespace Game
