/*
 * Works out ladder climbing, jetpack thrust and carpet flight, one step at a time. A ladder probe
 * fills `_climb` and enters the climbing state; Climb then leads the character through Enter,
 * Middle and Exit, while CheckClimbHeight decides when Middle ends. The jetpack and the carpet
 * each have a method that burns fuel and one that restores it. On the carpet, SteerCarpet turns
 * `_carpet.facing` and Fly moves along it.
 */
#include "engine/core/clock.h"
#include "game/character/character.h"
#include "game/character/item/factory_carpet.h"
#include "game/character/motor/character_kc.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/ladder.h"
#include "game/character/motor/steering.h"
#include "game/character/parts/character_animator.h"

// Ladders, the jetpack and the flying carpet.
namespace Game {

namespace {

constexpr float kLadderProbeInterval = 0.05f;  // seconds

}  // namespace

// ---- Ladders

void CharacterKC::ProbeLadder(float delta) {
  // The probe timer also stands still without input. It starts at infinity, so the first step with
  // input probes at once. After that, steps of 0.02 s give 0.02, 0.04, 0.06, and so a probe on
  // every third step.
  if (SquaredLength(_moveInputVector) < 1e-10f) return;
  _climb.sinceProbe += delta;
  if (_climb.sinceProbe < kLadderProbeInterval) return;
  _climb.sinceProbe = 0;

  Vec3 chest = _motor->TransientPosition() + kUp * 0.35f;
  std::optional<RayHit> hit =
      Physics::BoxCast(chest, Vec3(0.1f), _motor->TransientRotation(), _motor->Forward(),
                       _motor->CapsuleRadius() + 0.1f, Tuning().ladderMask);
  Ref<Ladder> ladder = hit ? LadderExtension::Find(hit->collider) : nullptr;
  if (!ladder) return;
  _climb.ladder = ladder;
  _climb.direction = {-hit->normal.x, 0, -hit->normal.z};
  _climb.localPoint =
      ladder->GetTransform().PointToLocal(hit->point + hit->normal * Tuning().ladderClimbPadding);
  // Input along the ladder's face or away from it doesn't grab the ladder.
  if (Angle(_moveInputVector, _climb.direction) >= 90) return;
  _climb.phase = StateClimb::Enter;
  SetCurrentState(State::ClimbingLadder);
}

void CharacterKC::CheckClimbHeight() {
  if (!_climb.ladder) return SetCurrentState(State::Default);
  // Enter and Exit end in Climb, by distance to their targets, so height matters only in between.
  if (_climb.phase != StateClimb::Middle) return;
  float height = _climb.ladder->GetTransform().PointToLocal(_motor->TransientPosition()).y;
  if (_animator) _animator->SetClimbY(height);
  if (height <= 0) {
    SetCurrentState(State::Default);
  } else if (height > _climb.ladder->Height()) {
    _climb.phase = StateClimb::Exit;
    if (!_animator) return;
    _animator->SetJumping(false);
    _animator->SetClimbing(false);
  }
}

bool CharacterKC::Climb(Vec3& velocity, float delta) {
  velocity = Vec3(0);
  if (!_climb.ladder) return true;
  const auto& tuning = Tuning();
  const Transform& ladder = _climb.ladder->GetTransform();
  const Vec3& place = _motor->TransientPosition();

  if (IsJumpWished()) {
    // Uses up the press, or the same wish could still count as a jump after the ladder.
    ForgetJump();
    velocity = -ladder.Forward() * StableMoveSpeedMax();
    if (_animator) _animator->SetJumping(true);
    SetCurrentState(State::Default);
    return false;
  }
  switch (_climb.phase) {
    case StateClimb::Enter: {
      Vec3 target = ladder.PointToWorld(_climb.localPoint);
      float foot = ladder.Position().y;
      // The character takes hold at its own height, kept within the ladder: with a foot at 2 and a
      // height of 5, a place at 1.5 becomes 2 and one at 4 stays 4.
      target.y = std::clamp(place.y, foot, foot + _climb.ladder->Height());
      _motor->MoveTo(Lerp(place, target, tuning.ladderEnterSpeed * Clock::Delta()));
      if (glm::distance(place, target) < 0.01f) _climb.phase = StateClimb::Middle;
      break;
    }
    case StateClimb::Middle: {
      float speed = tuning.ladderClimbSpeed + _ladderClimbSpeedAdd * _speedLimitFactor;
      // Input towards the ladder climbs, input away from it descends, and sideways input does
      // neither.
      float push = glm::dot(_moveInputVector, _motor->Forward());
      velocity.y = push * speed * Steering::Approach(tuning.stableMoveSharpness, delta);
      break;
    }
    case StateClimb::Exit: {
      _climb.localPoint.y = _climb.ladder->Height();
      // The local point lies the padding in front of the face, so going forward by the padding
      // plus 0.1 ends 0.1 behind an upright face, over the top.
      Vec3 target = ladder.PointToWorld(_climb.localPoint) +
                    _climb.direction * (tuning.ladderClimbPadding + 0.1f);
      _motor->MoveTo(Lerp(place, target, tuning.ladderExitSpeed * Clock::Delta()));
      if (glm::distance(place, target) < 0.1f) SetCurrentState(State::Default);
      break;
    }
  }
  return true;
}

// ---- The jetpack

void CharacterKC::ThrustJetpack(Vec3& velocity, float delta) {
  if (!_jetPackEnable || _jetpackFuel <= 0) return;
  const auto& tuning = Tuning();
  Vec3 up = _motor->Up();
  // Replaces the upward speed instead of adding to it, so thrust doesn't build up over the steps;
  // sideways speed stays. If the product is 4, the power 10 and delta 0.02, the next line makes it
  // 4 + 6 x 0.02 = 4.12.
  velocity += up * (tuning.jumpUpSpeed * tuning.jetpackJumpMagnitude - glm::dot(velocity, up));
  velocity += up * (tuning.jetpackPower - glm::dot(velocity, up)) * delta;
  _motor->ForceUnground();
  _jetpackRefuels = false;
  _jetpackFuel -= delta / tuning.jetpackDuration;
}

// Refuelling only begins on the ground.
void CharacterKC::RefuelJetpack(float delta) {
  // Once begun, refuelling goes on in the air too, until the next thrust clears the flag. The step
  // that first finds ground adds no fuel yet.
  if (_jetpackRefuels)
    _jetpackFuel = Clamp01(_jetpackFuel + delta / Tuning().jetpackRefuelDuration);
  else
    _jetpackRefuels = IsStableOnGround();
}

// ---- The flying carpet

void CharacterKC::Fly(Vec3& velocity, float delta) {
  const auto& tuning = Tuning();
  _motor->ForceUnground();
  // Without input the target is zero, so the carpet slows to a hover, vertically as well.
  Vec3 target{0, 0, 0};
  if (_carpet.hasInput)
    target = _carpet.facing * (tuning.carpetMoveSpeed + _stableMoveSpeedAdd * _speedLimitFactor) *
             MoveSpeedMultiplier() * tuning.carpetMoveExtraSpeed;
  velocity += (target - velocity) * Steering::Approach(tuning.carpetAcceleration, delta);
  if (!Factory_Carpet::UseFuelSystem() || !OwnerCharacter || !OwnerCharacter->IsPlayer()) return;
  // Can end slightly below 0; the clamp in RefuelCarpet brings it back into range.
  _carpetFuel -= delta / Factory_Carpet::FuelDuration();
}

void CharacterKC::RefuelCarpet(float delta) {
  if (_carpetFuel < 1 && !_flyCarpetEnable.Value() && Factory_Carpet::UseFuelSystem())
    _carpetFuel = Clamp01(_carpetFuel + delta / Factory_Carpet::FuelRefuelDuration());
}

void CharacterKC::SteerCarpet(Quat& rotation, float delta) {
  float share = Steering::Approach(Tuning().orientationSharpness, delta);
  if (_carpet.hasInput) {
    // Heading and climb change each by itself: the shortest way back would lead over the top.
    const Quat view = _carpet.followsCamera ? _carpet.camera : Quat(1, 0, 0, 0);
    const auto anglesOf = [&](const Vec3& way) {
      return ToEulerDegrees(LookRotation(glm::inverse(view) * way));
    };
    const Vec3 from = anglesOf(_carpet.facing), to = anglesOf(_carpet.target);
    rotation =
        view * EulerDegrees({LerpAngle(from.x, to.x, share), LerpAngle(from.y, to.y, share), 0});
    // The next step turns on from here, and Fly follows this heading, not the wished one, so the
    // carpet flies in a curve.
    _carpet.facing = rotation * kForward;
    return;
  }
  // Without input it levels out and keeps its heading.
  Vec3 heading = ProjectOnPlane(rotation * kForward, kUp);
  // A carpet pointing straight up or down has no level heading, so the last facing is tried; if
  // that is vertical too, the rotation stays.
  if (glm::length(heading) <= 1e-4f) heading = ProjectOnPlane(_carpet.facing, kUp);
  if (SquaredLength(heading) <= 1e-4f) return;
  rotation = Slerp(rotation, LookRotation(Normalized(heading)), share);
  _carpet.facing = rotation * kForward;
}

}  // namespace Game
