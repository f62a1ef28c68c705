/*
 * Fills a popup with one row per world and lets each row's button go to its world. OnStart creates
 * the rows and hands each its asset through Init, which works out the lock state and the current
 * world once; UpdateTexts draws from these stored flags and runs again on a change of language.
 * While the gate guide is unfinished, OnStart also hides the guide line, makes the second world's
 * button pulse, and has the guide marked as completed.
 */
#include "game/speed_course/worlds/world_popup.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/teleports/stage_return.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_World_Popup_Item, "Game.ZTL_World_Popup_Item", Component);
REGISTER_TYPE(ZTL_World_Popup, "Game.ZTL_World_Popup", Component);

// ---- One world

void ZTL_World_Popup_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_txtStage", _txtStage);
  fields("_txtLevelRequired", _txtLevelRequired);
  fields("_btnGoTo", _btnGoTo);
  fields("_txtBtnGoTo", _txtBtnGoTo);
  fields("_grayscaleImages", _grayscaleImages);
  fields("_frameSprites", _frameSprites);
  fields("_lockedTextColor", _lockedTextColor);
}

void ZTL_World_Popup_Item::OnCreate() {
  // Must be read before UpdateTexts recolors the label, or a locked row would keep the locked
  // color here. Init therefore needs OnCreate to have run.
  _unlockedTextColor = _txtBtnGoTo->GetColor();
  _btnGoTo->clicked.Add(this, &ZTL_World_Popup_Item::BtnGoTo_OnClick);
  Locales::SelectedChanged().Add(this, &ZTL_World_Popup_Item::UpdateTexts);
}

void ZTL_World_Popup_Item::Init(const Shared<ZTL_World_Asset>& world) {
  _asset = world;
  _isUnlocked = Factory_Zoomtile::IsWorldUnlocked(world->WorldID());
  // The scene has to match too: with the same ID but another active scene, the button loads the
  // world through Switch.
  _isCurrentWorld = ZTL_Static::Now().WorldID.Value() == world->WorldID() &&
                    Scenes::Active()->Name() == world->SceneName();
  UpdateTexts();
  // The row's place among its siblings picks the frame: index 4 with 3 sprites gives 4 % 3 = 1.
  // The check also prevents a remainder by zero.
  if (!_frameSprites.empty())
    _frame->SetSprite(
        _frameSprites[static_cast<size_t>(GetTransform().SiblingIndex()) % _frameSprites.size()]);
}

void ZTL_World_Popup_Item::UpdateTexts() {
  // The language can change before Init has set the asset.
  if (!_asset) return;
  std::string level = GameConstants::MsgLevelShort(_asset->LevelRequired());
  _txtStage->SetContent(GameConstants::MsgZtlWorldTitle(_asset->WorldID()));
  _txtLevelRequired->SetContent(level);
  _txtBtnGoTo->SetContent(_isUnlocked ? Factory_Localize::Get(LocalizeKey::GoTo) : level);
  _txtBtnGoTo->SetColor(_isUnlocked ? _unlockedTextColor : _lockedTextColor);

  // Null while unlocked, so a row that was gray before loses the gray material.
  Shared<Material> look = _isUnlocked ? nullptr : Factory_Config::MaterialGrayScale();
  if (Ref<Graphic> button = _btnGoTo->TargetGraphic()) button->SetMaterial(look);
  for (const Ref<Image>& image : _grayscaleImages)
    if (image) image->SetMaterial(look);
}

void ZTL_World_Popup_Item::BtnGoTo_OnClick() {
  if (!_isUnlocked) {
    Parlex::UINotificationText::Push(GameConstants::MsgWorldLevelRequired(_asset->LevelRequired()));
    return;
  }
  Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true);
  if (_isCurrentWorld) return CloseAndReturnTo(popup, 0);
  if (popup) popup->Close();
  _asset->Switch();
}

void ZTL_World_Popup_Item::PlayGoToAttentionPulse() {
  Transform& button = _btnGoTo->GetTransform();
  // Two pulses on one button would fight over its scale. From a scale of 1 it swings to 1.15 in
  // 0.4 s and back, without end.
  Tween::KillAllOf(button);
  Tween::Scale(button, button.LocalScale() * 1.15f, 0.4f)
      .SetLoops(-1, TweenLoop::Yoyo)
      .SetUnscaled();
}

// ---- All of them

void ZTL_World_Popup::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
}

void ZTL_World_Popup::OnStart() {
  MonoSingleton::OnStart();
  bool isGuided = !Data_Zoomtile::IsWorldGateGuideCompleted().Value() &&
                  ZTL_Static::Now().WorldID.Value() == 1 &&
                  Factory_Zoomtile::IsWorldUnlocked(GateGuideTargetWorldID);
  for (const Shared<ZTL_World_Asset>& world : Factory_Zoomtile::Worlds()) {
    if (!world) continue;
    Ref<ZTL_World_Popup_Item> item =
        ExtensionsGameObject::Create(_itemPrefab, _scrollRect->Content());
    item->Owner().SetActive(true);
    item->Init(world);
    if (isGuided && world->WorldID() == GateGuideTargetWorldID) item->PlayGoToAttentionPulse();
  }
  if (!isGuided) return;
  QuestTargetArrowGuide::Hide();
  // With a popup the flag waits until closing has ended, so if the game quits before that, the
  // guide remains for the next time.
  if (Ref<Parlex::Popup> popup = Get<Parlex::Popup>())
    popup->OnCloseEnd.Add(this, &ZTL_World_Popup::CompleteGuide);
  else
    CompleteGuide();
}

void ZTL_World_Popup::CompleteGuide() { Data_Zoomtile::IsWorldGateGuideCompleted().SetValue(true); }

}  // namespace Game
