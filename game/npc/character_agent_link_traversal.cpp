/*
 * Moves a character over a navigation link by time, in place of its agent. OnStart checks that the
 * agent hands over its links; without that OnUpdate does nothing. When a link comes up, Begin
 * fixes the ends, duration, height and rotation, and Advance places the character along the arc on
 * each update. EndLeap then gives the link back to the agent and ends the jump animation.
 */
#include "game/npc/character_agent_link_traversal.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/navigation/crowd_agent.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/parts/character_animator.h"

namespace Game {

REGISTER_TYPE(Character_AgentLinkTraversal, "Game.Character_AgentLinkTraversal", MonoCached);

namespace {

constexpr float kShortest = 0.05f;  // seconds
constexpr float kLeast = 0.01f;     // the lower limit of every divisor

// For characters without a controller.
constexpr float kSpeed = 8, kJumpUpSpeed = 6, kGravity = 9.81f;

}  // namespace

void Character_AgentLinkTraversal::OnStart() {
  if (!AgentNavmesh()) return;
  _supportsLinkTraversal = AgentNavmesh()->HandsOverLinks();
  if (!_supportsLinkTraversal)
    Log::Warning("[Character_AgentLinkTraversal] The agent's link traversal mode must be custom",
                 this);
}

// A leap always ends on the far side, even if its agent is switched off meanwhile.
void Character_AgentLinkTraversal::OnUpdate() {
  if (!_supportsLinkTraversal || !AgentNavmesh()) return;
  if (Character() && Character()->State() != Character_State::Alive) return EndLeap();
  if (!_jumping && !AgentNavmesh()->TraversingLink()) return;
  if (!_jumping) Begin();
  Advance();
}

// Can be called on every update of a character that is not Alive; the exchange makes sure that the
// animator is told only once for each leap.
void Character_AgentLinkTraversal::EndLeap() {
  AgentNavmesh()->EndLink();
  if (std::exchange(_jumping, false)) ShowJump(false);
}

void Character_AgentLinkTraversal::Begin() {
  const bool hasController = Character() && Character()->Controller();
  const auto& tuning = Factory_CharacterKC::Get();
  const float speed = hasController ? Character()->Controller()->StableMoveSpeedMax() : kSpeed;
  const float jump = hasController ? tuning.jumpUpSpeed : kJumpUpSpeed;
  const float gravity = hasController ? glm::length(tuning.gravity) : kGravity;

  _timer = 0;
  _jumping = true;
  _start = AgentNavmesh()->LinkStart();
  _end = AgentNavmesh()->LinkEnd();
  const float distance = glm::distance(_start, _end);
  // With the fallback speed of 8 a link of 8 m takes 1 s. The lower limit keeps Advance from
  // dividing by zero when both ends coincide.
  _duration = std::max(distance / std::max(speed, kLeast), kShortest);
  // Jump speed squared over twice the gravity is the height of a free jump, and 1% of the distance
  // is added. With the fallback values 10 m give 0.1 + 36 / 19.62, about 1.93 m. Short links get a
  // straight line.
  _jumpHeight = distance <= WALK_THROUGH_DISTANCE
                    ? 0
                    : distance * 0.01f + std::max(jump, kLeast) * std::max(jump, kLeast) /
                                             (2 * std::max(gravity, kLeast));
  const Vec3 heading(_end.x - _start.x, 0, _end.z - _start.z);
  // A nearly vertical link has no direction to look in, so the present rotation is kept.
  if (SquaredLength(heading) > 0.001f)
    _jumpRotation = LookRotation(heading);
  else
    _jumpRotation = Character() ? Character()->GetTransform().Rotation() : Quat(1, 0, 0, 0);
  ShowJump(true);
  Place(_start);
}

void Character_AgentLinkTraversal::Advance() {
  _timer += Clock::Delta();
  const float share = Clamp01(_timer / _duration);
  const float eased = _jumpEase.keys.empty() ? share : Clamp01(_jumpEase.Evaluate(share));
  Place(ParabolicLerp(_start, _end, eased, _jumpHeight));
  if (share < 1) return;
  // The ease curve need not end at 1, so the exact end is set here. EndLeap follows, because Place
  // uses the leap's rotation only while _jumping is set.
  Place(_end);
  EndLeap();
}

Vec3 Character_AgentLinkTraversal::ParabolicLerp(const Vec3& start, const Vec3& end, float share,
                                                 float height) {
  // The factor 4 * share * (1 - share) is 0 at both ends and 1 in the middle; at a share of 0.25
  // it is 0.75.
  return Lerp(start, end, share) + 4 * share * (1 - share) * height * kUp;
}

void Character_AgentLinkTraversal::Place(const Vec3& position) {
  if (!Character()) return GetTransform().SetPosition(position);
  Character()->SetPositionAndRotation(
      position, _jumping ? _jumpRotation : Character()->GetTransform().Rotation());
}

void Character_AgentLinkTraversal::ShowJump(bool on) {
  if (Character() && Character()->Animator()) Character()->Animator()->SetJumping(on);
}

}  // namespace Game
