/*
 * Sends a bot to the nearest shelter, after a roll at the start that decides whether it goes at
 * all. A bot that fails the roll or finds no shelter goes back to Idle at once. Otherwise each
 * update looks for the nearest shelter anew and moves towards it.
 */
#include "game/towers/snake_tower/snt_hide_state.h"

#include "game/character/character.h"
#include "game/npc/ai.h"
#include "game/towers/snake_tower/factory_snt_tower.h"
#include "game/towers/snake_tower/snt_tower.h"

namespace Game {

constexpr float kSpread = 1;  // metres round the shelter's middle

void SNT_Snake_State_HideToSafeZone::OnStart() {
  const bool hides =
      Random::Global().Unit() < static_cast<double>(Factory_SNTTower::AIHideToSafeZoneRate());
  _safeZone = hides ? NearestSafeZone() : nullptr;
  if (!_safeZone) return _AI->SetState(AI_State::Idle);
  // Rolled once per hiding, so bots spread out while each keeps its own spot: a shelter at x 4
  // gives a goal between 3 and 5.
  _randomOffset = {Random::Global().Range(-kSpread, kSpread), 0,
                   Random::Global().Range(-kSpread, kSpread)};
}

void SNT_Snake_State_HideToSafeZone::OnUpdate() {
  if (!_safeZone) return;
  _safeZone = NearestSafeZone();  // another one after a fall
  _AI->JumpIfNecessary();
  _AI->MoveTo(_safeZone->GetTransform().Position() + _randomOffset, false, false);
}

Ref<SNT_SafeZone> SNT_Snake_State_HideToSafeZone::NearestSafeZone() const {
  return SNT_Tower::GetNearestSafeZone(_AI->Character()->GetTransform().Position());
}

}  // namespace Game
