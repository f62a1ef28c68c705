/*
 * Drives a computer-controlled character: a state machine decides what it does, and each update
 * gathers moving, looking and jumping into one input for the character's controller. MoveTo,
 * LookAt and JumpIfNecessary write into that input, an external move replaces what the states
 * wrote, and poison turns the result round. Death stops the machine and leads to a revival at a
 * checkpoint around the player. Some kinds also go to sleep while they are off camera. The states
 * are built in OnStart, and updates rely on that.
 */
#include "game/npc/ai.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/navigation/path_follower.h"
#include "engine/physics/physics.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/checkpoint/free_place.h"
#include "game/character/item/item_events.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/ladder.h"
#include "game/character/parts/character_effect.h"
#include "game/npc/ai_attack.h"
#include "game/npc/ai_avoidance.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/ai_pathfinding.h"
#include "game/npc/ai_state_carpet.h"
#include "game/npc/ai_states.h"
#include "game/npc/battle/ai_battle.h"
#include "game/npc/factory_ai.h"
#include "game/presentation/device/device.h"

namespace Game {

REGISTER_TYPE(AI, "Game.AI", MonoCached);

namespace {

constexpr float kNewDestination = 0.5f;  // a goal that has moved less is not sent again
constexpr float kPeaceAfterRevival = 4;  // seconds without attacks
constexpr double kLookAtGround = 0.1;    // seconds between two looks at the ground
constexpr float kShortestFall = 0.05f;   // seconds
constexpr float kFallSpeed = 4;          // metres a second

// The box in which it looks for a ladder.
const Vec3 kLadderProbe{0.1f, 0.1f, 0.1f};
constexpr float kLadderProbeHeight = 0.35f, kLadderProbeLength = 0.8f;

}  // namespace

void AI::Describe(Fields& fields) {
  fields("_avoidance", _avoidance);
  fields("_followWaypoint", _followWaypoint);
  fields("_attack", _attack);
  fields("_battle", _battle);
  fields("_character", _character);
  fields("_turnSpeed", _turnSpeed);
  fields("_type", _type);
  fields("_checkpointAroundPlayerRange", _checkpointAroundPlayerRange);
}

void AI::OnCreate() {
  // Parts that were set beforehand are kept; only empty ones are looked up.
  if (!_character) _character = GetCached<Game::Character>();
  if (!_avoidance) _avoidance = GetCached<AI_Avoidance>();
  if (!_followWaypoint) _followWaypoint = GetCached<AI_Follow_Waypoint>();
  if (!_attack) _attack = GetCached<AI_Attack>();
  if (!_battle) _battle = GetCached<AI_Battle>();
  if (_character) _character->IsVisibleOnCamera().OnValueChanged.Add(this, &AI::OnVisibleChanged);
  Parlex::StaticBus<Event_AI_RollingWeapon_Start>::Subscribe(this, &AI::OnRollingWeapon);
}

void AI::OnStart() {
  if (_character) {
    _character->EventDead().Add(this, &AI::OnDead);
    _character->EventRevive().Add(this, &AI::OnRevive);
    _character->EventCarpetModeChanged.Add(this, &AI::OnCarpetModeChanged);
  }
  // Respects a DisablePathfinding that came before the start, for instance through SetType.
  if (!_pathfindingDisabled) _pathfinding = GetInChildren<AI_Pathfinding>();

  _stateIdle = std::make_shared<AI_State_Idle>(this);
  _stateChase = std::make_shared<AI_State_Chase>(this);
  _stateIdle->OnComplete.Add(this, [this] { EventIdleComplete.Raise(); });
  _stateChase->OnComplete.Add(this, [this] { EventChaseComplete.Raise(); });
  _stateMachine = std::make_unique<Parlex::StateMachine<AI_State>>(*this);
  _stateMachine->AddState(AI_State::Idle, _stateIdle);
  _stateMachine->AddState(AI_State::Chase, _stateChase);
  _stateMachine->AddState(AI_State::Carpet, std::make_shared<AI_State_Carpet>(this));
  _stateMachine->AddState(AI_State::Stop);
  _stateMachine->ChangeState(AI_State::Stop);
  bool flies = _type == AI_Type::PatrolCarpet && IsModeCarpet();
  _stateMachine->ChangeState(flies ? AI_State::Carpet : AI_State::Idle);
  ClearMove();
}

void AI::ClearExternalMove() {
  // Without an external move the present input is left alone.
  if (_externalMove) Halt();
  _externalMove.reset();
}

// Stops at once: otherwise the next input would only come after the next physics steps.
void AI::Halt() {
  ClearMove();
  if (_character->Controller()) _character->Controller()->SetInputs(_input);
}

void AI::OnUpdate() {
  if (!_character || !_character->Controller() || _character->Owner().IsDestroyPending()) return;
  _stateMachine->Update();
  // Comes after the state machine, so it wins over the move that a state has just written.
  if (_externalMove) _input.MoveVector = _input.LookVector = *_externalMove;
  if (_followWaypoint) _followWaypoint->Tick();
  if (_attack) _attack->Tick();
  ReviveIfFarFromPlayer();
  if (_pathfinding) {
    _pathfinding->SyncSpeed(_character->Controller()->StableMoveSpeedMax());
    // Comes after all that may have set a move, or the character would steer against the crossing
    // of the link.
    if (_pathfinding->IsTraversingLink()) ClearMove();
  }
  GiveInput();
}

// A poisoned character walks the wrong way.
void AI::GiveInput() {
  // Works on a copy: turning _input itself round would flip the direction back in the next update
  // if nobody wrote a new move.
  CharacterKCInputAI given = _input;
  if (_character->Effect() && _character->Effect()->IsEffectActive(Effect_Type::Poison)) {
    given.MoveVector = -given.MoveVector;
    given.LookVector = -given.LookVector;
  }
  _character->Controller()->SetInputs(given);
  // Takes Jump back from the copy, so its value after the call is what the next update starts
  // with.
  _input.Jump = given.Jump;
}

// ---- What it does

AI_State AI::State() const {
  // Before OnStart there is no machine: the state reads as Stop, and SetState does nothing.
  return _stateMachine ? _stateMachine->CurrentState() : AI_State::Stop;
}
void AI::SetState(AI_State state) {
  if (_stateMachine) _stateMachine->ChangeState(state);
}

void AI::Idle() {
  if (_stateIdle) _stateIdle->SetTimeOut(0);
  SetState(AI_State::Idle);
}
void AI::IdleWaitForDistance(const Ref<Transform>& target, float distance) {
  if (_stateIdle) _stateIdle->SetTargetDistance(target, distance);
  SetState(AI_State::Idle);
}

void AI::Chase(const Ref<Transform>& target) {
  _targetTrans = target;
  // The place is kept as well, so PositionDestination still has an answer when the target is gone.
  if (target) _targetPos = target->Position();
  SetState(AI_State::Chase);
}
void AI::Chase(const Vec3& destination) {
  // A target left from an earlier chase would otherwise take precedence over the point.
  _targetTrans = nullptr;
  _targetPos = destination;
  SetState(AI_State::Chase);
}
Vec3 AI::PositionDestination() const {
  return _targetTrans ? _targetTrans->Position() : _targetPos;
}

bool AI::IsModeCarpet() const {
  return _character && _character->Controller() && _character->Controller()->IsFlyCarpetEnabled();
}

// ---- Steering

bool AI::MoveToGoal(bool usePathfinding) {
  // Reads _targetPos, not the target's live place, so following a moving target depends on that
  // field being kept up to date.
  return MoveTo(_targetPos, usePathfinding, UseVelocityReached);
}

bool AI::MoveTo(const Vec3& destination, bool usePathfinding, bool useVelocityReached) {
  const bool withPath = usePathfinding && _pathfinding;
  const bool isClimbing =
      _character->Controller()->CurrentState() == CharacterKC::State::ClimbingLadder;
  const Vec3 way = destination - _character->GetTransform().Position();
  const bool isAbove = way.y > LADDER_REACHED_Y;
  if (withPath) SendGoal(destination);

  // Neither climbing nor standing right below a high goal counts as arrival, even with no sideways
  // distance left.
  if (!isClimbing && !isAbove && IsClose(way, withPath, useVelocityReached)) {
    _input.MoveVector = {0, 0, 0};
    return true;
  }
  // In the air neither ladder nor path is asked; the push aims at the landing place while the face
  // stays turned to the goal.
  if (SteersFalls && !_character->Controller()->IsStableOnGround()) {
    _input.MoveVector = PushTowardsLanding(way);
    _input.LookVector = {way.x, 0, way.z};
    return false;
  }
  // On or before a ladder it keeps going straight ahead. Otherwise FollowPath writes the move
  // itself if it can, and steering straight at the goal is the fallback.
  if (isClimbing || (isAbove && IsLadderAhead()))
    _input.MoveVector = _character->GetTransform().Forward();
  else if (!withPath || !FollowPath())
    _input.MoveVector = SteerTowards(way);
  _input.MoveVector.y = 0;
  _input.LookVector = _input.MoveVector;
  return false;
}

bool AI::IsClose(const Vec3& way, bool withPath, bool useVelocityReached) const {
  float reach = REACHED_THRESHOLD;
  // Agent navigation measures along the path, so a goal behind a wall is not reached just because
  // it is near in a straight line.
  if (withPath && _pathfinding.As<AI_Pathfinding_AgentNavigation>())
    return _pathfinding->GetRemainingDistance() <= reach;
  // Widens the reach to the way covered in one second, if that is more than the threshold. Each
  // axis is checked alone: with a reach of 6, a goal 5 away on both x and z counts as reached.
  if (!withPath && useVelocityReached)
    reach = std::max(reach, _character->Controller()->StableMoveSpeedMax());
  return std::abs(way.x) < reach && std::abs(way.z) < reach;
}

// Called before anything is asked about the path, which would still be the old one.
void AI::SendGoal(const Vec3& destination) {
  // Compares with the goal last sent, not last asked for, so small moves add up: in steps of 0.2
  // along a line the third, at 0.6, is sent.
  if (_lastPathfindingDestination &&
      glm::distance(*_lastPathfindingDestination, destination) <= kNewDestination)
    return;
  _lastPathfindingDestination = destination;
  _pathfinding->SetDestination(destination);
}

// Returns false when the path gives no direction.
bool AI::FollowPath() {
  Vec3 velocity = _pathfinding->GetDesiredVelocity();
  velocity.y = 0;
  // Below 0.1 metres a second there is no usable direction, and normalising a zero vector would
  // fail.
  if (SquaredLength(velocity) <= 0.01f) return false;
  _input.MoveVector = glm::normalize(velocity);
  return true;
}

Vec3 AI::SteerTowards(const Vec3& way) const {
  const Vec3 forward = _character->Motor()->Forward();
  const Vec3 direction = Normalized(way);
  // Standing exactly on the goal gives no direction, so it keeps facing forward.
  if (direction == Vec3(0)) return forward;
  // The turn is limited per frame and converted from radians: a _turnSpeed of 3 and a frame of
  // 0.02 s allow 0.06, about 3.4 degrees.
  const Quat turn = RotateTowards(Quat(1, 0, 0, 0), FromToRotation(forward, direction),
                                  _turnSpeed * Clock::Delta() * kRadiansToDegrees);
  return Normalized(turn * forward);
}

// Steers a jump to come down at its goal: at full speed a racer would fly over whole islands.
Vec3 AI::PushTowardsLanding(const Vec3& way) const {
  const auto& tuning = Factory_CharacterKC::Get();
  const float gravity = glm::length(tuning.gravity);
  const Vec3 velocity = _character->Motor()->BaseVelocity();
  // Speed on passing the goal's height on the way down. If the jump cannot get that high, the root
  // is held at 0 and the time below becomes that to the top of the jump.
  const float impact = std::sqrt(std::max(0.0f, velocity.y * velocity.y - 2 * gravity * way.y));
  // With gravity 20, an upward speed of 10 and a goal at the same height, impact is 10 and the
  // time 1 s. The lower limit keeps the division below from blowing up just before landing.
  const float time = std::max(kShortestFall, (velocity.y + impact) / gravity);
  const Vec3 wanted =
      ClampLength(Vec3(way.x, 0, way.z) / time, _character->Controller()->StableMoveSpeedMax());
  // The missing speed is divided by what a full push adds in 0.05 s: with an acceleration of 40
  // that is 2, so 1 too little gives half a push.
  return ClampLength(
      (wanted - Vec3(velocity.x, 0, velocity.z)) / (tuning.airAccelerationSpeed * kShortestFall),
      1);
}

void AI::LookAt(const Vec3& point) {
  const Vec3 way = point - _character->GetTransform().Position();
  _input.LookVector = {way.x, 0, way.z};
}

// Until it has turned, whatever is before its face may be beside its way.
bool AI::FacesItsWay() const {
  constexpr float kAhead = 15;  // degrees
  const CharacterKC& body = *_character->Controller();
  // Looks at the input the controller already has, not at the one being built. Without a move
  // there is no way to face.
  return body.MoveInput() != Vec3(0) &&
         Angle(_character->GetTransform().Forward(), body.LookInput()) < kAhead;
}

// A jump that is asked for before landing comes right afterwards, so none is during a fall.
void AI::JumpIfNecessary() {
  // Rising, or sinking at less than kFallSpeed, still allows a jump.
  const bool falls = !_character->Controller()->IsStableOnGround() &&
                     _character->Motor()->BaseVelocity().y < -kFallSpeed;
  // Written on each call, so a wish to jump that no longer applies is withdrawn.
  _input.Jump =
      _avoidance && !falls && FacesItsWay() &&
      _character->Controller()->CurrentState() != CharacterKC::State::ClimbingLadder &&
      (_avoidance->IsObstacleAhead() || _avoidance->IsFallAhead() || _avoidance->IsObstacleKill());
}

bool AI::IsLadderAhead() const {
  const Transform& place = _character->GetTransform();
  auto hit =
      Physics::BoxCast(place.Position() + kLadderProbeHeight * kUp, kLadderProbe, place.Rotation(),
                       place.Forward(), kLadderProbeLength, Factory_CharacterKC::Get().ladderMask);
  // The mask alone is not enough: what the box hits must also be a ladder.
  return hit && LadderExtension::IsLadder(hit->collider);
}

// Makes the next SendGoal go through even if the goal has not moved.
void AI::InvalidatePathfindingDestination() { _lastPathfindingDestination.reset(); }

void AI::DisablePathfinding() {
  // Clearing the pointer would not do, because an OnStart that comes later would find the
  // component again.
  _pathfindingDisabled = true;
  _pathfinding = nullptr;
  if (Ref<PathFollower> follower = GetInChildren<PathFollower>(true)) follower->SetEnabled(false);
  // The qualified call reaches the SetEnabled of Component itself, not one that AI_Pathfinding may
  // declare.
  if (Ref<AI_Pathfinding> adapter = GetInChildren<AI_Pathfinding>(true))
    adapter->Component::SetEnabled(false);
}

// ---- Its kind

void AI::SetType(AI_Type type) {
  // Most settings here are only switched on, so a later change of kind does not take back
  // immortality, carpet mode or disabled pathfinding. The weapon weight is set either way.
  _type = type;
  if (type == AI_Type::Parkour || type == AI_Type::PatrolCarpet || type == AI_Type::BattleRoyal)
    DisablePathfinding();
  if ((type == AI_Type::Parkour || type == AI_Type::Zoomtile_Npc) && !_followWaypoint)
    _followWaypoint = Owner().Add<AI_Follow_Waypoint>();
  if (!_character) return;

  _character->RangedWeaponWeight =
      type == AI_Type::Parkour ? Factory_AI::ParkourRangedWeaponChance() : 1;
  if (type == AI_Type::Battle && _character->Motor()) _character->Motor()->SetClimbsSteps(false);
  if (type == AI_Type::PatrolCarpet) _character->SetModeCarpetEnabled(true);
  if (type == AI_Type::Boss) {
    _character->SetImmortal(true);
    if (_character->Attack()) _character->Attack()->SetForceKillWhenHit(true);
  }
}

// ---- Death and life

void AI::OnDead() {
  SetState(AI_State::Stop);
  // Ends a revival that is still waiting, so two never run side by side.
  _revival.Stop();
  _revival = ReviveNextFrame();
}

Task<> AI::ReviveNextFrame() {
  co_await WaitNextFrame();
  if (_character && _character->IsDead()) Revive();  // else it has been revived elsewhere
}

void AI::Revive() {
  Ref<ICheckpoint> checkpoint =
      Checkpoint_Static::GetCheckpointAroundPlayer(_checkpointAroundPlayerRange);
  // Without a checkpoint around the player nothing happens, and a dead character stays dead.
  if (!checkpoint || !_character) return;
  // The new index also brings the distance to the player's checkpoint up to date, which
  // ReviveIfFarFromPlayer measures in each update.
  if (_character->Checkpoint()) _character->Checkpoint()->Now().SetValue(checkpoint->Index());
  const Transform& place = checkpoint->Place();
  _character->Revive(FreePlace::Beside(place.Position()), place.Rotation());
}

void AI::OnRevive() {
  _character->CharacterFocus = nullptr;
  if (_attack) _attack->Rest(kPeaceAfterRevival);
  // A boss is left in Stop after its death until something else sets its state.
  if (_type != AI_Type::Boss) SetState(IsModeCarpet() ? AI_State::Carpet : AI_State::Idle);
}

void AI::ReleaseReviveEvent() {
  if (!_character) return;
  // From here on this class neither revives the character nor resets its state after a revival;
  // whoever calls this takes over both.
  _character->EventDead().Remove(this, &AI::OnDead);
  _character->EventRevive().Remove(this, &AI::OnRevive);
}

void AI::ReviveIfFarFromPlayer() {
  if (_type != AI_Type::Parkour && _type != AI_Type::Zoomtile_Npc) return;
  Ref<ICheckpoint> players = Checkpoint_Static::Get(Checkpoint_Static::PlayersIndex());
  if (!players || !_character->Checkpoint()) return;
  // Counts in checkpoints, ahead as well as behind: 8 against the player's 12 is 4 apart, which a
  // limit of 3 turns into a revival.
  int apart = std::abs(_character->Checkpoint()->Now().Value() - players->Index());
  if (apart > _teleportIfFartherThan.value_or(Factory_AI::TeleportIfFartherThan())) Revive();
}

// ---- What happens to its character

void AI::OnCarpetModeChanged(bool on) { SetState(on ? AI_State::Carpet : AI_State::Idle); }

// Fighters that nobody sees are switched off to save time.
void AI::OnVisibleChanged(const bool& visible) {
  // Battle kinds react on all devices, a boss only on weak ones and only if it does not hunt
  // unseen. For other kinds visibility changes nothing.
  if (_type != AI_Type::Battle && (_type != AI_Type::Boss || HuntsUnseen || !Device::IsLowEnd()))
    return;
  // Without this, a Rest begun earlier would put a character to sleep that has come back into
  // view.
  _rest.Stop();
  if (visible)
    SetAwake(true);
  else
    _rest = Rest();
}

void AI::WakeUp() {
  // Wakes it in any case, then lets visibility decide: an unseen one goes back to rest after at
  // least one wait.
  SetAwake(true);
  OnVisibleChanged(_character->IsVisibleOnCamera().Value());
}

void AI::SetAwake(bool on) {
  SetEnabled(on);
  // The motor is switched on here but not off: Rest does that later, so that a body in the air can
  // still land.
  if (on && _character->State() == Character_State::Alive) _character->SetMotorEnabled(true);
  if (_pathfinding) _pathfinding->SetEnabled(on);
  // While disabled it gives no more input, so without this the controller would keep the last
  // move.
  Halt();
}

// Warriors first return to their arena. The body rests only once it is alive and on the ground.
Task<> AI::Rest() {
  do {
    co_await WaitSeconds(kLookAtGround);
  } while (_battle && _battle->IsAway());
  // The target is dropped only once the warrior is home, and before its updates stop.
  if (_battle) _battle->GiveUpTarget();
  SetAwake(false);
  const auto isUp = [this] { return _character->State() == Character_State::Alive; };
  bool wasUp;  // at first its motor still reports the ground where it was knocked over
  // Needs two looks in a row at a living body, 0.1 s apart: one revived between the first and
  // second look can rest after the third at the earliest.
  do {
    wasUp = isUp();
    co_await WaitSeconds(kLookAtGround);
  } while (!wasUp || !isUp() || !_character->Controller()->IsStableOnGround());
  _character->SetMotorEnabled(false);
}

void AI::OnRollingWeapon(const Event_AI_RollingWeapon_Start*) {
  Character_Extensions::DoEquipItem(_character);
}

}  // namespace Game
