/*
 * Opens the popups that ask how to go on after a fall or a death, from templates kept in one
 * config asset. Before creating anything, a Show method looks for a popup of its kind that still
 * exists: three ask the popup's own class for its instance, while the stage popup is remembered in
 * a variable. The checkpoint question turns into the stage question when the minigame is Zoomtile.
 */
#include "game/character/result/factory_result.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/result/result_revive_checkpoint.h"
#include "game/character/result/result_revive_skip_checkpoint.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(Factory_Result, "Game.Factory_Result", Asset);

void Factory_Result::Describe(Fields& fields) {
  fields("_reviveCheckpoint", _reviveCheckpoint);
  fields("_reviveCheckpointWithKiller", _reviveCheckpointWithKiller);
  fields("_reviveStage", _reviveStage);
  fields("_reviveSkipCheckpoint", _reviveSkipCheckpoint);
}

template <class T>
static Ref<T> Open(const Ref<SceneObject>& popupTemplate) {
  Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(popupTemplate);
  // Null when no popup could be created, which is why the killer popup is tested before Init.
  return popup ? popup->GetInChildren<T>(true) : nullptr;
}

void Factory_Result::ShowReviveCheckpoint() {
  if (Minigame_Static::Type().Value() == Minigame_Type::Zoomtile)
    ShowReviveStage();
  else if (!Result_Revive_Checkpoint::HasInstance())
    Open<Result_Revive_Checkpoint>(Loaded()._reviveCheckpoint);
}

void Factory_Result::ShowReviveStage() {
  static RunStatic<Ref<Parlex::Popup>> s_popup;
  // The reference turns false once the popup is gone, and the next call then creates a new one.
  if (!*s_popup) *s_popup = Parlex::PopupManager::Create(Loaded()._reviveStage);
}

Ref<Result_Revive_Killed> Factory_Result::ShowReviveCheckpointWithKiller(
    const Shared<Character_Skin_Asset>& skin, const Shared<Item_Info>& killerWeapon) {
  // An open popup keeps the killer it was first given; the new skin and weapon are ignored.
  if (Result_Revive_Killed::HasInstance()) return Result_Revive_Killed::Instance();
  Ref<Result_Revive_Killed> popup =
      Open<Result_Revive_Killed>(Loaded()._reviveCheckpointWithKiller);
  if (popup) popup->Init(skin, killerWeapon);
  return popup;
}

void Factory_Result::ShowReviveSkipCheckpoint() {
  if (!Result_Revive_SkipCheckpoint::HasInstance())
    Open<Result_Revive_SkipCheckpoint>(Loaded()._reviveSkipCheckpoint);
}

}  // namespace Game
