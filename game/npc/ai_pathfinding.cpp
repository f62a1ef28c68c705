/*
 * Lets the AI use either of two agents through the same calls: goal and speed go in, the wanted
 * velocity and the remaining distance come out. Both classes look up their agent in OnCreate, so
 * calls before that behave as if there were none. The crowd agent is also told in every late
 * update where its character really is.
 */
#include "game/npc/ai_pathfinding.h"

#include <limits>

#include "engine/core/type_registry.h"
#include "engine/navigation/crowd_agent.h"
#include "engine/navigation/path_follower.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(AI_Pathfinding_Astar, "Game.AI_Pathfinding_Astar", MonoCached);
REGISTER_TYPE(AI_Pathfinding_AgentNavigation, "Game.AI_Pathfinding_AgentNavigation", MonoCached);

// Without an agent the remaining distance is as large as can be, so a comparison with a threshold
// doesn't take the NPC for arrived.
constexpr float kNoWay = std::numeric_limits<float>::max();

void AI_Pathfinding_Astar::OnCreate() { _aiPath = GetCached<PathFollower>(); }
bool AI_Pathfinding_Astar::IsEnabled() const { return _aiPath && _aiPath->IsEnabled(); }
void AI_Pathfinding_Astar::SetEnabled(bool enabled) {
  if (_aiPath) _aiPath->SetEnabled(enabled);
}
void AI_Pathfinding_Astar::SetDestination(const Vec3& destination) {
  if (_aiPath) _aiPath->SetDestination(destination);
}
Vec3 AI_Pathfinding_Astar::GetDesiredVelocity() {
  return _aiPath ? _aiPath->DesiredVelocity() : Vec3(0);
}
float AI_Pathfinding_Astar::GetRemainingDistance() {
  return _aiPath ? _aiPath->RemainingDistance() : kNoWay;
}
void AI_Pathfinding_Astar::SyncSpeed(float speed) {
  if (_aiPath) _aiPath->SetMaxSpeed(speed);
}
bool AI_Pathfinding_Astar::HasReachedDestination() const { return _aiPath && _aiPath->Reached(); }

void AI_Pathfinding_AgentNavigation::OnCreate() {
  _agent = GetCached<CrowdAgent>();
  _character = GetInParents<Game::Character>(true);
  if (!_character) _character = GetCached<Game::Character>();
}
bool AI_Pathfinding_AgentNavigation::IsEnabled() const { return _agent && _agent->IsEnabled(); }
void AI_Pathfinding_AgentNavigation::SetEnabled(bool enabled) {
  if (_agent) _agent->SetEnabled(enabled);
}
void AI_Pathfinding_AgentNavigation::SetDestination(const Vec3& destination) {
  if (_agent) _agent->SetDestination(destination);
}
Vec3 AI_Pathfinding_AgentNavigation::GetDesiredVelocity() {
  return _agent ? _agent->DesiredVelocity() : Vec3(0);
}
float AI_Pathfinding_AgentNavigation::GetRemainingDistance() {
  return _agent ? _agent->RemainingDistance() : kNoWay;
}
bool AI_Pathfinding_AgentNavigation::IsTraversingLink() {
  // An agent that is switched off counts as not crossing, whatever it reports itself.
  return _agent && _agent->IsActiveAndEnabled() && _agent->TraversingLink();
}
void AI_Pathfinding_AgentNavigation::SyncSpeed(float speed) {
  if (_agent) _agent->SetMaxSpeed(speed);
}

// The agent goes where its character goes.
void AI_Pathfinding_AgentNavigation::OnLateUpdate() {
  if (!_agent) return;
  const bool hasMotor = _character && _character->Motor();
  // The place comes from the motor, so the agent goes on from where the character got to, not from
  // where it was meant to go. Without a motor the agent's place is left alone and its velocity
  // becomes zero.
  if (hasMotor) _agent->SetPosition(_character->Motor()->TransientPosition());
  _agent->SetVelocity(hasMotor ? _character->Motor()->BaseVelocity() : Vec3(0));
}

}  // namespace Game
