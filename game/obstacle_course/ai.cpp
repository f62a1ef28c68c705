/*
 * Steers a bot by filling in the inputs of its character controller. AIAvoidance casts rays ahead
 * of the bot and keeps the hits for the frame; the Idle and Chase states of AI turn those hits and
 * a goal into move, look and jump. OnUpdate runs the state first, then hands the input over. A
 * wait or a chase ends with an event, and a listener has to give the next command.
 */
#include "game/obstacle_course/ai.h"

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/character_renderer.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/obby_config.h"

namespace Obby {

REGISTER_TYPE(AIAvoidance, "Obby.AIAvoidance", Component);
REGISTER_TYPE(AI, "Obby.AI", Parlex::MonoCached);

// ---- What lies ahead

void AIAvoidance::Describe(Fields& fields) {
  fields("_layerMaskObstacle", _layerMaskObstacle);
  fields("_layerMaskCharacter", _layerMaskCharacter);
  fields("_checkBlockStart", _checkBlockStart);
  fields("_checkBlockEnd", _checkBlockEnd);
  fields("_checkFallStart", _checkFallStart);
  fields("_checkFallEnd", _checkFallEnd);
  fields("_checkCharacterStart", _checkCharacterStart);
  fields("_checkCharacterEnd", _checkCharacterEnd);
}

std::optional<RayHit> AIAvoidance::Cast(const Vec3& from, const Vec3& to, LayerMask mask) const {
  Vec3 start = GetTransform().PointToWorld(from), way = GetTransform().PointToWorld(to) - start;
  return Physics::Raycast(start, Normalized(way), glm::length(way), mask);
}

void AIAvoidance::Look() {
  // Stores this frame and compares it with the stored one, so the rays are cast once however many
  // questions follow. The start value of -1 lets the first look through.
  if (std::exchange(_lastCacheFrame, Clock::Frame()) == Clock::Frame()) return;
  _cachedBlockHit = Cast(_checkBlockStart, _checkBlockEnd, _layerMaskObstacle);
  _cachedFallHit = Cast(_checkFallStart, _checkFallEnd, _layerMaskObstacle);
  _cachedCharacterHit = Cast(_checkCharacterStart, _checkCharacterEnd, _layerMaskCharacter);
}

bool AIAvoidance::IsObstacleAhead() {
  constexpr float kSteepestSlope = 45;  // degrees
  Look();
  // The angle is 0 on a flat floor and 90 at an upright wall, so a 30 degree ramp is no obstacle.
  return _cachedBlockHit && Angle(_cachedBlockHit->normal, GetTransform().Up()) >= kSteepestSlope;
}

bool AIAvoidance::IsFallAhead() {
  Look();
  return !_cachedFallHit || _cachedFallHit->collider->Owner().Tag() == GameConstants::TagKill;
}

Ref<Collider> AIAvoidance::GetCharacterAhead() {
  Look();
  return _cachedCharacterHit ? _cachedCharacterHit->collider : nullptr;
}

// ---- Commands

void AI::Describe(Fields& fields) {
  fields("_character", _character);
  fields("_turnSpeed", _turnSpeed);
  fields("_idleDurationRange", _idleDurationRange);
}

void AI::OnStart() {
  if (!_character) _character = Get<Obby::Character>();
  _avoidance = Get<AIAvoidance>();
  _stateMachine.AddState(State::Stop);
  _stateMachine.AddState(
      State::Idle, [this] { _idle.time = 0; }, [this] { UpdateIdle(); });
  _stateMachine.AddState(
      State::Chase, [this] { _evadePosition.reset(); }, [this] { UpdateChase(); });
  _stateMachine.ChangeState(State::Stop);
  _character->EventDead().Add(this, &AI::Stop);
  _character->EventRevive().Add(this, &AI::OnRevive);
  _character->Renderer()->LoadParkourRandom();
}

void AI::OnUpdate() {
  _stateMachine.Update();
  _character->Controller()->SetInputs(_inputAI);
}

void AI::Idle() {
  // Filling the whole struct anew also drops the target of an earlier wait, which could otherwise
  // end this one too soon.
  _idle = {.timeOut = ExtensionsVector2::RandomWithin(_idleDurationRange)};
  _stateMachine.ChangeState(State::Idle);
}

void AI::IdleWaitForDistance(const Ref<Transform>& target, float distance) {
  constexpr float kLongestWait = 10;  // seconds
  _idle = {.timeOut = kLongestWait, .target = target, .targetDistance = distance};
  _stateMachine.ChangeState(State::Idle);
}

void AI::Chase(const Ref<Transform>& target) {
  _targetTransform = target;
  _stateMachine.ChangeState(State::Chase);
}

void AI::Chase(const Vec3& position) {
  _targetPosition = position;
  // The empty target makes PositionGoal use the fixed place; a target left from an earlier chase
  // would win over it.
  Chase(Ref<Transform>());
}

void AI::Win() {
  Stop();
  _character->Win();
}

// ---- Moving

Vec3 AI::PositionGoal() const {
  return _targetTransform ? _targetTransform->Position() : _targetPosition;
}

bool AI::MoveTo(const Vec3& point) {
  constexpr float kNear = 0.2f;
  Vec3 way = point - _character->GetTransform().Position();
  // Height is left out: a point 3 above the bot counts as reached. The area is a square, so an
  // offset of 0.15 on both axes passes.
  if (std::abs(way.x) < kNear && std::abs(way.z) < kNear) {
    _inputAI.moveVector = Vec3(0);
    return true;
  }
  Vec3 forward = _character->Motor()->Forward();
  // Caps the turn per frame: 120 radians a second at 60 frames a second allow 2 radians, about 115
  // degrees.
  Quat turn = RotateTowards(Quat(1, 0, 0, 0), FromToRotation(forward, way),
                            _turnSpeed * Clock::Delta() * kRadiansToDegrees);
  _inputAI.moveVector = Normalized(turn * forward);
  _inputAI.moveVector.y = 0;
  _inputAI.lookVector = _inputAI.moveVector;
  return false;
}

void AI::JumpIfNecessery() {
  // Set anew in each update, so the jump input drops once the ground is no longer stable.
  _inputAI.jump = _character->Motor()->Ground().stable &&
                  (_avoidance->IsObstacleAhead() || _avoidance->IsFallAhead());
}

void AI::UpdateIdle() {
  JumpIfNecessery();
  MoveTo(PositionGoal());
  _idle.time += Clock::Delta();
  bool isNear = _idle.target &&
                glm::distance(_idle.target->Position(), _character->GetTransform().Position()) <
                    _idle.targetDistance;
  // Holds the event back until the bot stands firmly. The time isn't reset here, so the event
  // comes in each update until a listener gives a new command.
  if ((_idle.time >= _idle.timeOut || isNear) && _character->Motor()->Ground().stable)
    EventIdleComplete.Raise();
}

void AI::UpdateChase() {
  JumpIfNecessery();
  Vec3 goal = PositionGoal();
  if (!_evadePosition) {
    if (Ref<Collider> other = _avoidance->GetCharacterAhead()) {
      // To the side of the other one, or behind it.
      constexpr float kDetour = 2;
      Vec3 place = other->GetTransform().Position();
      // Turns the direction to the goal sideways or away from it. With the other one at the origin
      // and the goal at z = 10, a turn of -180 gives z = -2.
      Quat aside = AngleAxis(Random::Global().Range(-270.0f, -90.0f), kUp);
      _evadePosition = place + aside * Normalized(goal - place) * kDetour;
    }
  }
  // Tested again because the block above may just have picked a detour. That place is kept until
  // reached, and only the real goal completes the chase.
  if (!_evadePosition) {
    if (MoveTo(goal)) EventChaseComplete.Raise();
  } else if (MoveTo(*_evadePosition)) {
    _evadePosition.reset();
  }
}

}  // namespace Obby
