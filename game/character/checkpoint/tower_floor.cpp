/*
 * Tells characters which tower floor they are on and records the player's win. A fall detector
 * hands its floor to whoever enters its trigger, and again to a player revived inside it. The win
 * detector marks the current minigame as completed for the session.
 */
#include "game/character/checkpoint/tower_floor.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_minigame.h"

namespace Game {

REGISTER_TYPE(Tower_Floor, "Game.Tower_Floor", MonoCached);
REGISTER_TYPE(Tower_Fall_Detector, "Game.Tower_Fall_Detector", MonoCached);
REGISTER_TYPE(Tower_WinDetector, "Game.Tower_WinDetector", MonoCached);

void Tower_Fall_Detector::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_towerFloor", _towerFloor);
}

void Tower_Fall_Detector::OnCreate() {
  OptCollisionRegister::OnCreate();
  // An authored floor takes precedence; the search only fills an empty field.
  if (!_towerFloor) _towerFloor = GetInChildren<Tower_Floor>(true);
  Parlex::StaticBus<Event_Character_Revive>::Subscribe(this, &Tower_Fall_Detector::OnRevive);
}

void Tower_Fall_Detector::OnTriggerEnterFunc(Ref<Character> character) {
  character->SetTowerFloor(_towerFloor, false);
}

// A player who is revived in the same room doesn't come in again.
void Tower_Fall_Detector::OnRevive(const Event_Character_Revive* event) {
  if (!event->character->IsPlayer()) return;
  // Raised a little, so that feet on the lower edge of the trigger count as inside.
  const Vec3 ankles = event->character->GetTransform().Position() + 0.3f * kUp;
  // ClosestPoint returns the point itself when it lies inside the collider, so equality is the
  // test for being inside.
  for (const Ref<Collider>& collider : _colliders)
    if (collider && collider->ClosestPoint(ankles) == ankles)
      event->character->SetTowerFloor(_towerFloor, true);
}

void Tower_WinDetector::OnTriggerEnterFunc(Ref<Character> character) {
  Minigame_Type minigame = Minigame_Static::Type().Value();
  Parlex::DataValue<bool>& isCompleted = Data_Minigame::GetCompletedThisSession(minigame);
  // Once completed, further arrivals in the session do nothing, so the win is logged once.
  if (!character->IsPlayer() || isCompleted.Value()) return;
  isCompleted.SetValue(true);
  LogHelper::WinMiniGame(minigame);
}

}  // namespace Game
