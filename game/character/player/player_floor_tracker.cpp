/*
 * Watches the player move between tower floors and, after a fall, waits for a quiet moment on the
 * ground before it offers a return to the checkpoint. There is one waiting task at most: a later
 * change between two floors or a revival cancels it through the shared token. The distance is
 * judged only at the end of the wait, from where the player then stands.
 */
#include "game/character/player/player_floor_tracker.h"

#include "base/core/events/static_bus.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/checkpoint/tower_floor.h"
#include "game/character/motor/character_kc.h"
#include "game/character/player/player.h"
#include "game/character/player/popup_shelter.h"
#include "game/character/result/factory_result.h"

namespace Game {

REGISTER_TYPE(Player_Floor_Tracker, "Game.Player_Floor_Tracker", MonoCached);

constexpr double kTimeToSettle = 0.5;  // seconds on the ground before the offer

static float HeightOf(const MonoCached& thing) { return thing.GetTransform().Position().y; }

void Player_Floor_Tracker::Describe(Fields& fields) {
  fields("_fallThreshold", _fallThreshold);
  fields("_reviveGuardDuration", _reviveGuardDuration);
}

void Player_Floor_Tracker::OnCreate() {
  const Ref<Character>& character = Player()->Character();
  character->EventCurrentFloorChanged.Add(this, &Player_Floor_Tracker::OnFloorChanged);
  character->EventRevive().Add(this, &Player_Floor_Tracker::OnRevive);
  Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Subscribe(
      this, &Player_Floor_Tracker::OnReviveAtCheckpoint);
}

void Player_Floor_Tracker::OnRevive() {
  _cancelToken.Cancel();
  _lastReviveTime = Clock::Time();
}

void Player_Floor_Tracker::OnReviveAtCheckpoint(const Event_Character_Revive_Checkpoint* event) {
  if (event->character && event->character->IsPlayer()) OnRevive();
}

void Player_Floor_Tracker::OnFloorChanged(Ref<Tower_Floor> previous, Ref<Tower_Floor> current) {
  if (!previous || !current || previous == current) return;
  bool falls = HeightOf(*current) < HeightOf(*previous);
  // A revival can itself put the player on a lower floor, and that is no fall to make up for.
  if (falls && Clock::Time() - _lastReviveTime < _reviveGuardDuration) return;
  _cancelToken.Cancel();
  if (!falls) return;
  // The old token is spent, so the new wait needs its own.
  _cancelToken = CancelToken();
  OfferWhenLanded(previous, _cancelToken);
}

Task<> Player_Floor_Tracker::OfferWhenLanded(Ref<Tower_Floor> fellFrom, CancelToken token) {
  Ref<Character> character = Player()->Character();
  while (!character->Controller()->IsStableOnGround()) co_await WaitNextFrame(token);
  co_await WaitSeconds(kTimeToSettle, token);
  co_await WaitUntil(&PopupShelter::MayInterrupt, token);
  // With the floor at 40, the checkpoint at 30 and the player at 12, 30 - 12 = 18 reaches the
  // default threshold of 15. With the checkpoint at 20 only 8 are to be won, and nothing is
  // offered.
  float height = HeightOf(*fellFrom);
  // After a flight the checkpoint may be lower: returning there must be worth it.
  if (Ref<ICheckpoint> checkpoint = Checkpoint_Static::GetCheckpointPlayer(GetMode::Clamp))
    height = std::min(height, checkpoint->Place().Position().y);
  if (!character->IsDead() && height - HeightOf(*character) >= _fallThreshold)
    Factory_Result::ShowReviveCheckpoint();
}

}  // namespace Game
