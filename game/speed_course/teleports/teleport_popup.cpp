/*
 * Lists the stages of the current world and takes the player back to one for cups or a rewarded
 * ad. The popup creates an item per listed stage; both ways of paying end in GoBack, which moves
 * the tutorial on and hands the checkpoint to CloseAndReturnTo. During the tutorial step the popup
 * points at one item and lends it the cups it lacks. Leaving without a choice goes through
 * CloseAds.
 */
#include "game/speed_course/teleports/teleport_popup.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/ui/canvas.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/teleports/stage_return.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Teleport_Popup_Item, "Game.ZTL_Teleport_Popup_Item", Component);
REGISTER_TYPE(ZTL_Teleport_Popup, "Game.ZTL_Teleport_Popup", Component);

// The tutorial phase in which this popup gives its lesson; GoBack raises it to 3.
constexpr int kTutorialPhase = 2;

// Going back completes this step of the tutorial, however it was paid for.
static void GoBack(const Ref<Parlex::Popup>& popup, int checkpoint) {
  Quest_Focus_Pointer::StopFocus(false);
  // Only this phase is advanced, so going back at another time neither skips nor repeats a step.
  if (Data_Zoomtile::TutorialPhase().Value() == kTutorialPhase)
    Data_Zoomtile::TutorialPhase().SetValue(kTutorialPhase + 1);
  CloseAndReturnTo(popup, checkpoint);
}

// ---- One stage

void ZTL_Teleport_Popup_Item::Describe(Fields& fields) {
  fields("_txtStage", _txtStage);
  fields("_txtEntrophy", _txtEntrophy);
  fields("_btnTeleportEntrophy", _btnTeleportEntrophy);
  fields("_btnTeleportAds", _btnTeleportAds);
  fields("_goReached", _goReached);
  fields("_goLock", _goLock);
  fields("_grayscaleImages", _grayscaleImages);
  fields("_notEnoughEntrophyColor", _notEnoughEntrophyColor);
}

void ZTL_Teleport_Popup_Item::OnCreate() {
  // Kept before UpdateTexts first changes the colour, as it is needed again once the player can
  // pay.
  _defaultEntrophyColor = _txtEntrophy->GetColor();
  if (_btnTeleportEntrophy)
    _btnTeleportEntrophy->clicked.Add(this, [this] { TriggerEntrophyClick(); });
  if (_btnTeleportAds) _btnTeleportAds->clicked.Add(this, &ZTL_Teleport_Popup_Item::OnAdsClicked);
  Locales::SelectedChanged().Add(this, &ZTL_Teleport_Popup_Item::UpdateTexts);
  // Affordability depends on the balance, so the price colour follows each change of it.
  Data_Currency::Cup().OnValueChanged.Add(this, [this](const double&) { UpdateTexts(); });
}

void ZTL_Teleport_Popup_Item::Init(const Shared<ZTL_Teleport_Asset>& stage) {
  _asset = stage;
  UpdateTexts();
  bool isUnlocked = stage->IsUnlocked();
  if (_goReached) _goReached->SetActive(isUnlocked);
  if (_goLock) _goLock->SetActive(!isUnlocked);
  for (const Ref<Image>& image : _grayscaleImages)
    if (image) image->SetMaterial(isUnlocked ? nullptr : Factory_Config::MaterialGrayScale());
}

void ZTL_Teleport_Popup_Item::UpdateTexts() {
  // A change of language or cups can arrive before Init has set the stage.
  if (!_asset) return;
  _txtStage->SetContent(Factory_Localize::Get(LocalizeKey::Stage, {_asset->ID()}));
  _txtEntrophy->SetContent(_asset->PriceStr());
  // In the lesson the price looks payable whatever the balance, because TriggerEntrophyClick makes
  // up the difference.
  const bool canPay = _isInLesson || Data_Currency::Cup().Value() >= _asset->Price();
  _txtEntrophy->SetColor(canPay ? _defaultEntrophyColor : _notEnoughEntrophyColor);
}

void ZTL_Teleport_Popup_Item::ShowInLesson() {
  _isInLesson = true;
  UpdateTexts();
}

bool ZTL_Teleport_Popup_Item::IsOpen() const {
  // More than a query: for a locked stage it also tells the player so, and should only be called
  // in answer to a click.
  if (_asset->IsUnlocked()) return true;
  Parlex::UINotificationText::Push(Factory_Localize::Get(
      "{0}: {1}",
      {Factory_Localize::Get(LocalizeKey::Stage, {_asset->ID()}), GameConstants::MsgZtlRun()}));
  return false;
}

bool ZTL_Teleport_Popup_Item::TriggerEntrophyClick() {
  if (!IsOpen()) return false;
  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  // Raises the balance to the price and no further: with 20 cups and a price of 50 it becomes 50,
  // and the normal payment below can go through. A richer player's balance is not touched.
  if (_isInLesson && cups.Value() < _asset->Price()) cups.SetValue(_asset->Price());
  if (!Factory_Currency::TryPayCups(_asset->Price())) return false;
  // Stage IDs count from 1 and checkpoints from 0, so stage 1 leads to the start of the world and
  // stage 3 to checkpoint 2.
  GoBack(GetInParents<Parlex::Popup>(true), _asset->ID() - 1);
  return true;
}

void ZTL_Teleport_Popup_Item::OnAdsClicked() {
  if (!IsOpen()) return;
  AdsHelper::ShowRewarded(
      [popup = GetInParents<Parlex::Popup>(true), stage = _asset->ID() - 1](bool isEarned) {
        if (isEarned) GoBack(popup, stage);
      },
      AdsPlacement::Zoomtile_Teleport_Rewarded);
}

RectTransform* ZTL_Teleport_Popup_Item::EntrophyButtonRect() const {
  return _btnTeleportEntrophy ? _btnTeleportEntrophy->GetRect() : nullptr;
}

void ZTL_Teleport_Popup_Item::FocusEntrophyButton(const std::string& message,
                                                  const BoundCall& onCompleted,
                                                  const Vec2& extraSize) {
  // Without a button nothing is focused, and onCompleted is not passed on.
  if (!EntrophyButtonRect()) return;
  Quest_Focus_Pointer::Focus({.uiTarget = EntrophyButtonRect(),
                              .extendSize = extraSize,
                              .message = message,
                              .showMessage = !message.empty(),
                              .handOffset = {0, 70},
                              .dismissOnClickFocusBox = false,
                              .dismissOnClickOutside = false,
                              .onCompleted = onCompleted});
}

// ---- All of them

void ZTL_Teleport_Popup::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
}

void ZTL_Teleport_Popup::OnCreate() {
  MonoSingleton::OnCreate();
  const auto* stages = Factory_Zoomtile::GetTeleports(ZTL_Static::Now().WorldID.Value());
  // Only the singleton's own instance fills the list, so the base OnCreate has to run first.
  if (!IsTheInstance() || !stages) return;
  for (const Shared<ZTL_Teleport_Asset>& stage : *stages) {
    // The first stage is listed even while locked, the others only once unlocked. If just the
    // third of three is unlocked, the list shows the first and the third.
    if (!stage || (stage != stages->front() && !stage->IsUnlocked())) continue;
    Ref<ZTL_Teleport_Popup_Item> item =
        ExtensionsGameObject::Create(_itemPrefab, _scrollRect->Content());
    item->Owner().SetActive(true);
    // UpdateTexts, called from Init, uses the colour that the item's OnCreate has stored, so the
    // item must be created by now.
    item->Init(stage);
    _items.push_back(item);
  }
}

void ZTL_Teleport_Popup::OnStart() {
  MonoSingleton::OnStart();
  // The focus needs the final place of a button, so the new items are laid out first.
  Canvas::LayOutAll();
  if (Data_Zoomtile::TutorialPhase().Value() == kTutorialPhase) FocusTutorialItem();
}

void ZTL_Teleport_Popup::OnDestroy() {
  // A surplus copy of the popup must not end the focus that belongs to the real one.
  if (IsTheInstance()) Quest_Focus_Pointer::StopFocus(false);
  MonoSingleton::OnDestroy();
}

void ZTL_Teleport_Popup::FocusTutorialItem() {
  auto first = std::ranges::find_if(_items, [](const Ref<ZTL_Teleport_Popup_Item>& item) {
    // Takes the first item that can really be used: a listed first stage may still be locked, and
    // an item may lack the button. If none fits, the lesson shows no focus.
    return item && item->Asset()->IsUnlocked() && item->EntrophyButtonRect();
  });
  if (first == _items.end()) return;
  _tutorialFocusItem = *first;
  // Must come before the click, so that the player can pay in the lesson.
  _tutorialFocusItem->ShowInLesson();
  Quest_Focus_Pointer::Focus({.uiTarget = _tutorialFocusItem->EntrophyButtonRect(),
                              .showMessage = false,
                              .handOffset = {0, -25},
                              .dismissOnClickOutside = false,
                              .onCompleted = {this, &ZTL_Teleport_Popup::OnTutorialFocusClicked}});
}

void ZTL_Teleport_Popup::OnTutorialFocusClicked() {
  if (_tutorialFocusItem) _tutorialFocusItem->TriggerEntrophyClick();
  Quest_Focus_Pointer::StopFocus(true);
}

void ZTL_Teleport_Popup::CloseAds() {
  Quest_Focus_Pointer::StopFocus(false);
  Ref<Parlex::Popup> popup = Get<Parlex::Popup>();
  if (!popup) return;
  // Until the tutorial is completed the popup closes without an ad. Afterwards the ad waits for
  // the end of closing and is dropped if the scenes are being torn down.
  if (Data_Zoomtile::IsTutorialCompleted().Value())
    popup->OnCloseEnd.Add(popup.Get(), [] {
      if (!Scenes::IsTearingDown())
        AdsHelper::ShowInterstitial(AdsPlacement::Zoomtile_Teleport_Close);
    });
  popup->Close();
}

}  // namespace Game
