/*
 * Holds what pursuers out of a box have in common: coming alive, a rest and the run after the
 * player. ComeAlive must be called first, as it stores the config that the rest reads. After that
 * a derived class calls BeginRest once, HasRested in each frame until it is true, and then
 * RunAfterPlayer in each frame, which sets the speed anew and gives the AI a point near the
 * player.
 */
#include "game/speed_course/box_event/pursuer.h"

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/clock.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/player/game_static.h"
#include "game/npc/ai.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/speed_course/box_event/box_event.h"
#include "game/speed_course/racers/zoomtile_ai.h"

namespace Game {

void ZTL_BoxEvent_Pursuer::Describe(Fields& fields) {
  fields("_ai", _ai);
  fields("_character", _character);
}

void ZTL_BoxEvent_Pursuer::OnCreate() {
  if (!_ai) _ai = GetInChildren<ZTL_AI>(true);
  if (!_character) _character = GetInChildren<Game::Character>(true);
}

void ZTL_BoxEvent_Pursuer::ComeAlive(const Vec3& place, const Shared<ZTL_BoxEvent_Config>& config,
                                     const Ref<ZTL_BoxEvent_Manager>& manager) {
  _config = config;
  _manager = manager;
  GetTransform().SetPositionAndRotation(place, {1, 0, 0, 0});
  if (Ref<AI> brain = Brain()) brain->HuntsUnseen = true;
  if (!_character) return;
  _character->SetImmortal(true);
  _character->IsHitImmune = true;
  _character->Revive(place, {1, 0, 0, 0});
}

bool ZTL_BoxEvent_Pursuer::IsAiReady() const { return !_ai || _ai->IsInitialized(); }
Ref<AI> ZTL_BoxEvent_Pursuer::Brain() const { return _ai ? _ai->AI() : nullptr; }
Vec3 ZTL_BoxEvent_Pursuer::Place() const {
  return (_character ? _character->GetTransform() : GetTransform()).Position();
}

bool ZTL_BoxEvent_Pursuer::HasRested() {
  if (!IsAiReady()) return false;
  // A negative value means that the rest has yet to be drawn, which waits for the AI because its
  // waypoint and movement are cleared at the same time.
  if (_restLeft < 0) {
    if (Ref<AI> brain = Brain()) {
      if (brain->FollowWaypoint()) Destroy(Ref<Component>(brain->FollowWaypoint()));
      brain->SwitchState(AI_State::Stop);
      brain->ClearMove();
    }
    _restLeft = ExtensionsVector2::RandomWithin(_config->IdleAfterSpawn());
  }
  // The clamp keeps a finished rest at 0; below it, the next call would draw a new one. A rest of
  // 1 second at 0.25 per frame is over in the fourth call, since the first already counts.
  _restLeft = std::max(0.0f, _restLeft - Clock::Delta());
  return _restLeft == 0;
}

// Adjusts its speed to the player's, but never below the usual speed of a beginner.
void ZTL_BoxEvent_Pursuer::MatchSpeed(float ratio) {
  // Needs a player's character, which RunAfterPlayer has checked.
  const Ref<CharacterKC> player = GameStatic::PlayersCharacter()->Controller();
  const Ref<CharacterKC> own = _character ? _character->Controller() : nullptr;
  if (!player || !own) return;
  // If the usual speed were 8 and the ratio 0.9, a player at 12 would give 10.8 and so an extra
  // 2.8; a player at 6 would give 5.4 and no extra.
  const float add = std::max(
      0.0f, player->StableMoveSpeedMax() * ratio - Factory_CharacterKC::Get().stableMoveSpeedMax);
  own->SetStableMoveSpeedAdd(add);
  own->SetAirMoveSpeedAdd(add);
}

bool ZTL_BoxEvent_Pursuer::RunAfterPlayer(float speedRatio, float distance) {
  Ref<AI> brain = Brain();
  const Ref<Game::Character> hunted = GameStatic::PlayersCharacter();
  // True, so that a caller's countdown goes on even with nobody to chase.
  if (!brain || !hunted) return true;
  MatchSpeed(speedRatio);
  if (!IsHunted(hunted)) distance = ZTL_AI::kWaitingDistance;
  const Transform& player = hunted->GetTransform();
  Vec3 away = (Place() - player.Position()) * Vec3(1, 0, 1);
  if (SquaredLength(away) < 1e-4f) away = -player.Forward();
  // The goal lies on the pursuer's side of the player. With the player at z 10, the pursuer at z 4
  // and a distance of 1, it is z 9.
  brain->Chase(player.Position() + Normalized(away) * distance);
  return IsHunted(hunted);
}

bool ZTL_BoxEvent_Pursuer::IsHunted(const Ref<Game::Character>& character) {
  return character && character->IsPlayer() && character->IsKillable();
}

}  // namespace Game
