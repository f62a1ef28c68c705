/*
 * Brings the player to its checkpoint at the start and when a revive event asks for it, and notes
 * the checkpoints that its character enters. OnCreate subscribes to both events whoever the
 * character is, so each handler has to sort out events meant for others. Only the player's part
 * moves its character or listens to the stored number.
 */
#include "game/character/checkpoint/character_checkpoint.h"

#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/parts/character_effect.h"
#include "game/character/parts/character_sfx.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Character_Checkpoint, "Game.Character_Checkpoint", MonoCached);

void Character_Checkpoint::OnCreate() {
  Parlex::StaticBus<Event_Checkpoint_Enter>::Subscribe(this, &Character_Checkpoint::OnEntered);
  Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Subscribe(
      this, &Character_Checkpoint::OnMoveBack);
}

void Character_Checkpoint::OnStart() {
  if (!IsPlayer()) return;
  Parlex::DataValue<int>& stored = Data_Checkpoint::Get();
  if (Minigame_Static::ShouldResetCheckpointOnStart()) stored.SetValue(0);
  MoveToCheckpoint();
  stored.OnValueChanged.Add(this, &Character_Checkpoint::OnStoredChanged);
  // The listener added above is for later changes, so the rule is applied once by hand for the
  // number stored now.
  OnStoredChanged(stored.Value());
}

// Before the first checkpoint a fallen player gets up when the stick is pushed, later by itself.
void Character_Checkpoint::OnStoredChanged(const int&) {
  Character()->IsAllowRagdollGetUpByJoystick().SetValue(Data_Checkpoint::Get().Value() <= 0);
}

bool Character_Checkpoint::MoveToCheckpoint() {
  Ref<ICheckpoint> checkpoint = Checkpoint_Static::GetCheckpointPlayer(GetMode::Clamp);
  if (!checkpoint) return false;
  Character()->Teleport(checkpoint->Place().Position(), checkpoint->Place().Rotation());
  Parlex::StaticBus<Event_Camera_Reset>::Post();
  return true;
}

void Character_Checkpoint::OnEntered(const Event_Checkpoint_Enter* event) {
  // An event that names no character counts as the player's.
  if (!event->checkpoint || !Character_Extensions::Is(Character(), event->character)) return;
  // The course is run in laps, so there the checkpoint's number may also go down.
  int entered = event->checkpoint->Index();
  bool isCourse = Minigame_Static::Type().Value() == Minigame_Type::Zoomtile;
  // For example, with 5 reached, entering 3 leaves 5, while on the course it gives 3.
  _now.SetValue(isCourse ? entered : std::max(_now.Value(), entered));
  if (IsPlayer()) AdsHelper::ShowBanner();
}

void Character_Checkpoint::OnMoveBack(const Event_Character_Revive_Checkpoint* event) {
  if (!IsPlayer() || !Character_Extensions::Is(Character(), event->character)) return;
  if (Character()->State() == Character_State::Ragdoll) Character()->EscapseFromRagdoll();
  Character()->EventAliveTeleport.Raise();
  // Without a checkpoint the character stays where it is, keeps its effects and gets no arrival
  // shield or sound, though by then its ragdoll has been told to end and EventAliveTeleport has
  // been raised.
  if (!MoveToCheckpoint()) return;
  if (Character()->Effect()) Character()->Effect()->ClearAllEffects();
  Character()->ProtectArrival();
  if (Character()->Sfx()) Character()->Sfx()->PlayRespawn();
}

}  // namespace Game
