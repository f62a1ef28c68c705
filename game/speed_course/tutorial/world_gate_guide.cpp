/*
 * Points the guide line from the player to the world gate at the start, on a change of level,
 * after a return with a reward, and after a revive with the stored checkpoint at 0. All of these
 * go through TryShowArrow, which asks IsWanted anew, because the stored flags can change while the
 * component lives. Checkpoints further along the course hide the line, and the world popup sets
 * the flag that ends the guide.
 */
#include "game/speed_course/tutorial/world_gate_guide.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/checkpoint.h"
#include "game/character/player/game_static.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/worlds/world_gate.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_World_Gate_Guide, "Game.ZTL_World_Gate_Guide", Component);

static bool IsPlayer(const Ref<Character>& character) { return character && character->IsPlayer(); }

// Until the lessons are over, the line on the ground belongs to them.
static bool IsWanted() {
  return Data_Zoomtile::IsTutorialCompleted().Value() &&
         !Data_Zoomtile::IsWorldGateGuideCompleted().Value() &&
         Factory_Zoomtile::IsWorldUnlocked(ZTL_World_Gate_Guide::TargetWorldID);
}

void ZTL_World_Gate_Guide::OnCreate() {
  // Leaves before subscribing, so the component handles no events once the guide is finished or in
  // a world other than 1.
  if (Data_Zoomtile::IsWorldGateGuideCompleted().Value() || ZTL_Static::Now().WorldID.Value() != 1)
    return Destroy(Ref<Component>(this));
  using Parlex::StaticBus;
  StaticBus<Event_ZTL_ReturnBackWithReward>::Subscribe(this, &ZTL_World_Gate_Guide::OnFinish);
  StaticBus<Event_Character_Revive_Checkpoint>::Subscribe(this, &ZTL_World_Gate_Guide::OnRevive);
  StaticBus<Event_Checkpoint_Enter>::Subscribe(this, &ZTL_World_Gate_Guide::OnCheckpoint);
  Data_Zoomtile::Level().OnValueChanged.Add(this, &ZTL_World_Gate_Guide::OnLevel);
}

void ZTL_World_Gate_Guide::TryShowArrow() {
  if (!IsWanted()) return;
  Ref<Character> character = GameStatic::PlayersCharacter();
  Ref<Transform> gate = ZTL_World_Teleport_Trigger::Instance();
  // Without a player or a guided gate no line is requested; the next event tries again.
  if (character && gate)
    QuestTargetArrowGuide::PointTo(&character->GetTransform(), gate, {.stopOnReach = true});
}

void ZTL_World_Gate_Guide::OnFinish(const Event_ZTL_ReturnBackWithReward* event) {
  if (IsPlayer(event->character)) TryShowArrow();
}

void ZTL_World_Gate_Guide::OnRevive(const Event_Character_Revive_Checkpoint* event) {
  if (IsPlayer(event->character) && Data_Checkpoint::Get().Value() == 0) TryShowArrow();
}

void ZTL_World_Gate_Guide::OnCheckpoint(const Event_Checkpoint_Enter* event) {
  // IsWanted is asked first so that a line that belongs to the lessons isn't hidden here.
  // Checkpoints 0 and 1 leave the line alone; 2 and above hide it.
  if (IsWanted() && IsPlayer(event->character) && event->checkpoint &&
      event->checkpoint->Index() >= HideAtCheckpointIndex)
    QuestTargetArrowGuide::Hide();
}

}  // namespace Game
