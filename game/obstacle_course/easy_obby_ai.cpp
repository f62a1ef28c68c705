/*
 * Creates bots and keeps them running near the player. Each bot alternates between chasing and
 * idling: HeadForNextCheckpoint takes the first waypoint of a stage, OnChaseComplete chooses the
 * following one and idles, and the end of the idling calls ChaseWaypoint. When the chain of
 * waypoints ends, the bot runs to the next checkpoint and starts on the next stage. Death, a
 * restart or being stuck gives it a new checkpoint near the player, and the revival event starts
 * the run again.
 */
#include "game/obstacle_course/easy_obby_ai.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/obstacle_course/ai.h"
#include "game/obstacle_course/ai_follow_waypoint.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/easy_obby_character.h"
#include "game/obstacle_course/obby_checkpoint.h"
#include "game/obstacle_course/obby_data.h"
#include "game/obstacle_course/player_obby.h"

namespace Obby {

REGISTER_TYPE(EasyObby_Stage, "Obby.EasyObby_Stage", Parlex::MonoCached);
REGISTER_TYPE(EasyObby_AI, "Obby.EasyObby_AI", Component);
REGISTER_TYPE(EasyObby_Character_AI, "Obby.EasyObby_Character_AI", Component);

// ---- Spawning bots

void EasyObby_AI::Describe(Fields& fields) {
  fields("_aiPrefab", _aiPrefab);
  fields("_count", _count);
  fields("_checkpointRangeAroundPlayer", _checkpointRangeAroundPlayer);
}

void EasyObby_AI::OnStart() {
  for (int i = 0; i < _count; ++i) {
    Ref<SceneObject> bot = ExtensionsGameObject::Create(_aiPrefab);
    if (AIWaypointManager::Instance()) bot->GetInChildren<AI>()->Owner().Add<AIFollowWaypoint>();
    SceneObject& character = bot->GetInChildren<Character>()->Owner();
    // Has to be added first, because EasyObby_Character_AI fetches it in OnCreate.
    character.Add<EasyObby_Character>();
    character.Add<EasyObby_Character_AI>()->SetCheckpointRange(_checkpointRangeAroundPlayer);
  }
}

// ---- Near the player

void EasyObby_Character_AI::OnCreate() {
  _AI = GetInParents<AI>();
  _character = Get<EasyObby_Character>();
  Parlex::StaticBus<Event_Obby_Restart>::Subscribe(this, &EasyObby_Character_AI::OnRestart);
}

void EasyObby_Character_AI::OnStart() {
  _AI->EventChaseComplete.Add(this, &EasyObby_Character_AI::OnChaseComplete);
  _AI->EventIdleComplete.Add(this, &EasyObby_Character_AI::ChaseWaypoint);
  _character->Character()->EventDead().Add(this, &EasyObby_Character_AI::OnDead);
  _character->Character()->EventRevive().Add(this, &EasyObby_Character_AI::HeadForNextCheckpoint);
  // Comes after the subscriptions, because the event of this first revival is what starts the run.
  ReviveNearPlayer();
}

static int Finish() { return static_cast<int>(EasyObby_StageManager::Checkpoints().size()) - 1; }

static Ref<Obby_Checkpoint> PlayersCheckpoint() {
  return EasyObby_StageManager::Checkpoint(EasyObby_Static::CheckpointIndex().Value());
}

// The first and the last checkpoint of a window around the player's own one, which is moved inwards
// at the ends of the course.
std::pair<int, int> EasyObby_Character_AI::CheckpointsNearPlayer() const {
  // With checkpoints 0 to 9 and a range of 2, a player at 5 gives 3 to 7, at 0 gives 0 to 4 and at
  // 9 gives 5 to 9. On a short course the width is cut to the whole course, which keeps the upper
  // bound of the clamp from falling below 0.
  const int width = std::min(2 * _checkpointRange, Finish());
  const int first = std::clamp(EasyObby_Static::CheckpointIndex().Value() - _checkpointRange, 0,
                               Finish() - width);
  return {first, first + width};
}

// A runner that comes back beside the player would appear before his eyes out of nothing. The first
// time it may, because the loading screen hides that.
Ref<Obby_Checkpoint> EasyObby_Character_AI::PickCheckpointNearPlayer() const {
  const auto [first, last] = CheckpointsNearPlayer();
  std::vector<Ref<Obby_Checkpoint>> free;
  for (int i = first; i <= last; ++i)
    if (const Ref<Obby_Checkpoint> one = EasyObby_StageManager::Checkpoint(i);
        !_isPlaced || !IsBesidePlayer(*one))
      free.push_back(one);
  // If the player is beside all of them, the last one of the window is taken, so there is a result
  // in any case.
  return free.empty() ? EasyObby_StageManager::Checkpoint(last) : ExtensionsList::GetRandom(free);
}

bool EasyObby_Character_AI::IsBesidePlayer(const Obby_Checkpoint& checkpoint) {
  constexpr float kBeside = 20;  // metres; the player may run half of them before it comes
  const Ref<Obby::Character> player = Player_Obby::Character();
  auto isNear = [&checkpoint](const Component& other) {
    return glm::distance(other.GetTransform().Position(), checkpoint.GetTransform().Position()) <
           kBeside;
  };
  // For a dead player the checkpoint where he will come back counts as well as the place where he
  // lies.
  return player && (isNear(*player) || (player->IsDead() && isNear(*PlayersCheckpoint())));
}

void EasyObby_Character_AI::ReviveNearPlayer() {
  // The checkpoint must be set before Revive, and _isPlaced only after the choice, as it turns on
  // the distance check for later ones.
  _character->SetCheckpointCurrent(PickCheckpointNearPlayer());
  _isPlaced = true;
  _character->Revive();
}

void EasyObby_Character_AI::OnRestart(const Event_Obby_Restart*) {
  _stuckAnchor.reset();
  ReviveNearPlayer();
}

void EasyObby_Character_AI::OnDead() {
  _waypoint = nullptr;
  // Only the place is chosen here; the run goes on when EventRevive arrives.
  _character->SetCheckpointCurrent(PickCheckpointNearPlayer());
}

// ---- The way

void EasyObby_Character_AI::HeadForNextCheckpoint() {
  _waypoint = nullptr;
  _waypointChasing = false;
  const auto& stages = EasyObby_StageManager::Stages();
  if (stages.empty()) return;
  const bool hasFinished = _character->CheckpointCurrent()->Index() == Finish();
  // A bot at the finish goes back to the player if his window doesn't reach that far. This can't
  // repeat endlessly, since the new checkpoint lies within that window and so before the finish.
  if (hasFinished && CheckpointsNearPlayer().second < Finish()) return ReviveNearPlayer();
  size_t index = static_cast<size_t>(_character->CheckpointCurrent()->Index());
  // The last checkpoint may have no stage of its own, so the index is limited: with 5 stages,
  // index 5 uses stage 4.
  const auto& waypoints = stages[std::min(index, stages.size() - 1)]->AIWaypoints();
  if (waypoints.empty()) return ChaseNextCheckpoint();
  _waypoint = waypoints.front();
  _waypointChasing = true;
  ChaseWaypoint();
}

void EasyObby_Character_AI::ChaseNextCheckpoint() {
  _AI->Chase(_character->CheckpointNext()->GetRandomPosition());
}

void EasyObby_Character_AI::ChaseWaypoint() {
  // Without waypoints to follow, the idling that has just ended was the one at a checkpoint, so
  // the next stage begins.
  if (!_waypointChasing) return HeadForNextCheckpoint();
  if (!_waypoint) {
    // The chain has ended. Clearing the flag makes the idling after the checkpoint lead on to the
    // next stage.
    _waypointChasing = false;
    ChaseNextCheckpoint();
  } else if (_waypoint->Type() == Game::AI_Waypoint_Type::WaitForDistance) {
    _AI->Chase(&_waypoint->GetTransform());
  } else {
    _AI->Chase(_waypoint->GetRandomPosition());
  }
}

void EasyObby_Character_AI::OnChaseComplete() {
  Ref<Game::AI_Waypoint> next;
  // Chosen before the idling, because a waypoint of the waiting kind needs the next target to
  // measure the distance to; at the end of the chain that is the next checkpoint.
  if (_waypoint && !_waypoint->Next().empty()) next = ExtensionsList::GetRandom(_waypoint->Next());
  if (_waypoint && _waypoint->Type() == Game::AI_Waypoint_Type::WaitForDistance) {
    Transform& target = next ? next->GetTransform() : _character->CheckpointNext()->GetTransform();
    _AI->IdleWaitForDistance(&target, _waypoint->Radius());
  } else {
    _AI->Idle();
  }
  // For a chain of A and B, reaching A stores B and reaching B stores null, which sends
  // ChaseWaypoint to the checkpoint.
  _waypoint = next;
}

// ---- Stuck

void EasyObby_Character_AI::OnUpdate() {
  const Ref<Character>& character = _character->Character();
  // Waiting is no sign of being stuck, and a climb hardly changes x and z, the only axes compared
  // below.
  if (character->IsDead() || !_AI->IsChasing() ||
      character->Controller()->StateCurrent() == CharacterKC::State::Climb) {
    _stuckAnchor.reset();
    return;
  }
  Vec3 place = character->GetTransform().Position();
  // Distance is measured from a fixed anchor and not from the last frame, so a bot that runs to
  // and fro on one spot also counts as stuck. Getting beyond the threshold sets a new anchor and
  // restarts the timer.
  if (!_stuckAnchor ||
      std::hypot(place.x - _stuckAnchor->x, place.z - _stuckAnchor->z) > STUCK_MOVE_THRESHOLD) {
    _stuckAnchor = place;
    _stuckTimer = 0;
    return;
  }
  _stuckTimer += Clock::Delta();
  if (_stuckTimer < STUCK_DURATION) return;
  _stuckAnchor.reset();
  ReviveNearPlayer();
}

}  // namespace Obby
