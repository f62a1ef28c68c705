/*
 * Holds two forms of the revive question, one with a time limit and one with a picture of the
 * killer, and the stage where that killer is posed. Both questions supply their text and what
 * happens without an answer, and leave buttons, ads and closing to their base classes. For the
 * picture, Init has Result_Killer::Build put an armed figure on the stage and hands the returned
 * container to the world image.
 */
#include "game/character/result/result_revive_checkpoint.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/rating/rating.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Result_Revive_Checkpoint, "Game.Result_Revive_Checkpoint", MonoCached);
REGISTER_TYPE(Result_Revive_Killed, "Game.Result_Revive_Killed", MonoCached);
REGISTER_TYPE(Result_Killer, "Game.Result_Killer", MonoCached);

// ---- Without a killer

void Result_Revive_Checkpoint::Describe(Fields& fields) {
  TimedRevivePopup::Describe(fields);
  fields("_txtDescription", _txtQuestion);
  fields("_msgReviveAds", _msgRevived);
}

void Result_Revive_Checkpoint::Localize() {
  RevivePopup::Localize();
  Question(LocalizeKey::ResultReturnHighestSavePoint);
}

// In the monster tower a player who has only fallen plays on where it landed.
void Result_Revive_Checkpoint::OnUnanswered() {
  // GiveUp would move even a living player and ask for an ad. Below, a living player only gets its
  // controls back, and a dead one starts again from checkpoint 0.
  if (Minigame_Static::Type().Value() != Minigame_Type::MonsterTower) return GiveUp();
  Ref<Player> player = GameStatic::Player();
  if (!player || !player->Character()) return;
  player->Character()->ForceUpdateLastEnterFloor();  // or the next floor would ask again
  if (player->Character()->IsDead()) {
    Data_Checkpoint::Get().SetValue(0);
    player->Revive();
  }
  EnableControls(true);
}

// ---- With the killer

void Result_Revive_Killed::Describe(Fields& fields) {
  RevivePopup::Describe(fields);
  fields("_txtDesc", _txtQuestion);
  fields("_msgReviveAds", _msgRevived);
  fields("_worldImage", _worldImage);
}

void Result_Revive_Killed::Init(const Shared<Character_Skin_Asset>& skin,
                                const Shared<Item_Info>& killerWeapon) {
  Ref<Transform> killer = Result_Killer::Build(skin, killerWeapon);
  // Build returns nothing without a stage, a skin or a weapon, and the question then appears
  // without a picture.
  if (killer && _worldImage) _worldImage->Add(&killer->Owner());
}

void Result_Revive_Killed::Localize() {
  RevivePopup::Localize();
  Question(LocalizeKey::ResultReturnToAvenge);
}

void Result_Revive_Killed::OnUnanswered() {
  // GiveUp does not tell whether it found a player, so this is tested first. Otherwise the rating
  // would be shown with nobody to give up.
  if (!GameStatic::Player()) return;
  GiveUp();
  RatingHelper::Show();
}

void Result_Killer::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_container", _container);
}

// The killer's stage belongs to the world, since a canvas changes its scale with the window.
void Result_Killer::OnCreate() {
  MonoSingleton::OnCreate();
  if (_root) _root->GetTransform().SetParent(nullptr, false);
}

void Result_Killer::OnDestroy() {
  MonoSingleton::OnDestroy();
  // OnCreate took _root out of this object's hierarchy, so it has to be destroyed by hand.
  if (_root) Destroy(_root);
}

Ref<Transform> Result_Killer::Build(const Shared<Character_Skin_Asset>& skin,
                                    const Shared<Item_Info>& weapon) {
  Ref<Result_Killer> stage = Instance();
  if (!stage || !stage->_container) return {};
  // The stage is cleared before the new killer is checked, so that a former one does not stay
  // behind when no figure can be built.
  for (const Ref<Transform>& before : stage->_container->Children())
    Destroy(Ref<SceneObject>(&before->Owner()));
  if (!weapon || !skin || !skin->ReferencePrefab()) return {};
  if (stage->_root) stage->_root->SetActive(true);  // a hidden figure takes no weapon
  Ref<SceneObject> killer =
      ExtensionsGameObject::Create(skin->ReferencePrefab(), stage->_container);
  // The prefab may bring a placement of its own; the figure has to stand exactly as the container
  // does.
  killer->GetTransform().SetLocalPosition(Vec3(0));
  killer->GetTransform().SetLocalRotation(Quat(1, 0, 0, 0));
  killer->GetTransform().SetLocalScale(Vec3(1));
  // A prefab without a Character_Skin is still shown, but unarmed.
  if (Ref<Character_Skin> figure = killer->Get<Character_Skin>()) {
    figure->SetSkinAsset(skin);
    figure->DoEquipItem(weapon);
  }
  return stage->_container;
}

void Result_Killer::Hide() {
  // The figure stays on the stage, only switched off, until the next Build clears it and switches
  // the stage on again.
  if (Ref<Result_Killer> stage = Instance(); stage && stage->_root) stage->_root->SetActive(false);
}

}  // namespace Game
