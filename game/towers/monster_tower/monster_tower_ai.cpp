/*
 * Watches how far a bot is below its checkpoint and revives it there. The update catches very deep
 * falls in mid-air, while a change to a lower floor starts a task that waits for the landing and
 * then measures. A revival from anywhere stops that task and starts a short time in which drops
 * are ignored.
 */
#include "game/towers/monster_tower/monster_tower_ai.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/checkpoint/free_place.h"
#include "game/character/checkpoint/tower_floor.h"
#include "game/npc/ai.h"

namespace Game {

REGISTER_TYPE(Monster_Tower_AI, "Game.Monster_Tower_AI", MonoCached);

constexpr double kRestAfterLanding = 0.5;  // seconds

void Monster_Tower_AI::OnStart() {
  _character = AI()->Character();
  if (!_character) return;
  _character->EventCurrentFloorChanged.Add(this, &Monster_Tower_AI::OnFloorChanged);
  _character->EventRevive().Add(this, &Monster_Tower_AI::OnRevive);
}

static Ref<ICheckpoint> CheckpointOf(const Character& character) {
  // A character without a checkpoint component is measured against the one with index 0.
  return Checkpoint_Static::Get(character.Checkpoint() ? character.Checkpoint()->Now().Value() : 0);
}

float Monster_Tower_AI::Fallen() const {
  // Positive below the checkpoint: with the checkpoint at 40 and the bot at 22 it is 18.
  Ref<ICheckpoint> checkpoint = CheckpointOf(*_character);
  return checkpoint ? checkpoint->Place().Position().y - _character->GetTransform().Position().y
                    : 0;
}

void Monster_Tower_AI::ReviveAtCheckpoint() {
  _landing.Stop();
  const Transform& place = CheckpointOf(*_character)->Place();
  _character->Revive(FreePlace::Beside(place.Position()), place.Rotation());
}

void Monster_Tower_AI::OnUpdate() {
  if (_character && _character->Checkpoint() && Fallen() > DEEP_FALL_THRESHOLD)
    ReviveAtCheckpoint();
}

void Monster_Tower_AI::OnRevive() {
  _landing.Stop();
  _lastReviveTime = Clock::Time();
}

void Monster_Tower_AI::OnFloorChanged(Ref<Tower_Floor> previous, Ref<Tower_Floor> now) {
  if (!previous || !now || previous == now) return;
  const bool isDrop = now->GetTransform().Position().y < previous->GetTransform().Position().y;
  // A revival can itself change the floor, which must not pass for a fall.
  if (isDrop && Clock::Time() - _lastReviveTime < static_cast<double>(FALL_REVIVE_GUARD)) return;
  // Reaching a higher floor in the meantime also cancels a pending return.
  _landing.Stop();
  if (isDrop) _landing = ReviveAfterLanding();
}

Task<> Monster_Tower_AI::ReviveAfterLanding() {
  auto hasLanded = [this] { return _character->Controller()->IsStableOnGround(); };
  co_await WaitUntil(hasLanded);
  co_await WaitSeconds(kRestAfterLanding);
  // Measured only now, so a drop that ends 10 below the checkpoint leaves the bot where it landed.
  if (Fallen() >= FALL_THRESHOLD) ReviveAtCheckpoint();
}

}  // namespace Game
