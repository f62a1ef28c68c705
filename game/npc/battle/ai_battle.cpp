/*
 * Binds an NPC to an area and takes over its life cycle there. SetArea starts a task that waits
 * for the AI's state machine, adds the battle states and then subscribes to death and revival.
 * From then on a death leads to a revival one frame later, and a revival sends the NPC back
 * towards its area.
 */
#include "game/npc/battle/ai_battle.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/free_place.h"
#include "game/npc/ai.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/battle/ai_battle_states.h"
#include "game/npc/battle/area_battle.h"

namespace Game {

REGISTER_TYPE(AI_Battle, "Game.AI_Battle", MonoCached);

constexpr float kFarAway = 30;  // metres up or down

void AI_Battle::SetArea(const Ref<Area_Battle>& area) {
  _area = area;
  // A second call may come while the first task still waits; stopping that one keeps the states
  // from being added twice.
  _learning.Stop();
  _learning = LearnToFight();
}

Task<> AI_Battle::LearnToFight() {
  while (AI() && !AI()->StateMachine()) co_await WaitNextFrame();
  const Ref<Game::AI> ai = AI();
  if (!ai || !_area) co_return;
  Parlex::StateMachine<AI_State>& states = *ai->StateMachine();
  states.AddState(AI_State::Battle_MoveToArea, std::make_shared<AI_State_Battle_MoveToArea>(ai));
  states.AddState(AI_State::Battle_Frenzy, std::make_shared<AI_State_Battle_Frenzy>(ai));
  states.AddState(AI_State::Battle_PatrolInsideArea,
                  std::make_shared<AI_State_Battle_PatrolInsideArea>(ai));
  // Comes after the states have been added, since it enters one of them.
  ai->SetState(AI_State::Battle_MoveToArea);
  ai->ReleaseReviveEvent();
  if (ai->FollowWaypoint()) Destroy(ai->FollowWaypoint());
  ai->Character()->EventRevive().Add(this, &AI_Battle::OnRevive);
  ai->Character()->EventDead().Add(this, &AI_Battle::OnDead);
}

void AI_Battle::OnDead() {
  GiveUpTarget();
  _revival = ReviveNextFrame();
}

void AI_Battle::GiveUpTarget() {
  // Clears the focus and keeps the old target for the check below: the area's mark is taken back
  // only if that target was the player.
  const Ref<Character> target = std::exchange(AI()->Character()->CharacterFocus, nullptr);
  if (target && target->IsPlayer() && _area) _area->SetCharacterFocusingOnPlayer(nullptr);
}

bool AI_Battle::IsAway() { return _area && !_area->IsContains(AI()->Character()); }

void AI_Battle::OnRevive() {
  AI()->SetState(AI_State::Battle_MoveToArea);
  AI()->WakeUp();
}

Task<> AI_Battle::ReviveNextFrame() {
  // Puts the revival off until the handlers of the death event are done.
  co_await WaitNextFrame();
  const Ref<Character> character = AI()->Character();
  if (_area && _area->RespawnPoint()) character->Revive(_area->RespawnPoint());
  Character_Extensions::LoadRandomSkin(character);
}

bool AI_Battle::TryTeleportToArea() {
  const Ref<Character>& character = AI()->Character();
  // With the area at height 0, 31 or -31 is far away, while exactly 30 isn't.
  if (!_area || std::abs(character->GetTransform().Position().y -
                         _area->GetTransform().Position().y) <= kFarAway)
    return false;
  // False can also mean that the drawn point was in the picture; the next call draws another.
  return AppearAt(_area->GetRandomPoint());
}

bool AI_Battle::AppearAt(const Vec3& place) {
  if (FreePlace::IsInPicture(place)) return false;
  AI()->Character()->SetPosition(place);
  return true;
}

}  // namespace Game
