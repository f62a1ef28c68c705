/*
 * Shows one minigame in the hub and starts it on a click. An item is locked from its creation
 * until Init, and then follows whether a scene is loading. A click counts the entry, asks the
 * asset to switch and posts an event that locks the other items too; if the load is refused, all
 * of them are unlocked again.
 */
#include "game/hub/minigame_selection_item.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/loading/scene_change.h"
#include "game/shell/save/data_minigame.h"

namespace Game {

REGISTER_TYPE(Minigame_Selection_Item_Status, "Game.Minigame_Selection_Item_Status", Component);
REGISTER_TYPE(Minigame_Selection_Item, "Game.Minigame_Selection_Item", Parlex::MonoBase);

void Minigame_Selection_Item_Status::ForceLayoutIconPercent(float percent) {
  if (!_layoutIcon || !GetRect()) return;
  // In a row 400 wide, 0.3 gives an icon 120 wide. The width is worked out once, so it does not
  // follow a later change of the row.
  _layoutIcon->SetPreferredSize({GetRect()->Size().x * percent, _layoutIcon->PreferredSize().y});
}

void Minigame_Selection_Item::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_txtTitle", _txtTitle);
  fields("_txtOnline", _txtOnline);
  fields("_imgThumbnail", _imgThumbnail);
  fields("_commingSoon", _commingSoon);
  fields("_status", _status);
}

void Minigame_Selection_Item::OnCreate() {
  UIButtonBase::OnCreate();
  Parlex::StaticBus<Event_Minigame_Selection>::Subscribe(this, &Minigame_Selection_Item::OnPicked);
  SceneLoaderPlus::BusyChanged().Add(this, &Minigame_Selection_Item::OnBusyChanged);
  SetInteractable(false);
}

void Minigame_Selection_Item::Init(const Shared<Minigame_Selection_Asset>& config) {
  _config = config;
  // Drawn once and kept, so that a change of language shows the same number again.
  _online = Random::Global().Range(1000, 10000);
  if (_imgThumbnail) _imgThumbnail->SetSprite(config->Thumbnail());
  if (_commingSoon) _commingSoon->SetActive(config->IsCommingSoon());
  OnBusyChanged(false);
  ShowTexts();
  // Added only now, since ShowTexts reads _config without a check.
  Locales::SelectedChanged().Add(this, &Minigame_Selection_Item::ShowTexts);
}

void Minigame_Selection_Item::ShowTexts() {
  if (_txtTitle) _txtTitle->SetContent(Factory_Localize::Get(_config->Title()));
  if (_txtOnline) _txtOnline->SetContent(Factory_Localize::Get("{0} Online", {_online}));
}

void Minigame_Selection_Item::SetInteractable(bool interactable) {
  if (Button()) Button()->SetInteractable(interactable);
}

// Asks the loader itself and ignores the argument, so Init can call it too and an item made during
// a load stays locked.
void Minigame_Selection_Item::OnBusyChanged(bool) { SetInteractable(!SceneLoaderPlus::IsBusy()); }

void Minigame_Selection_Item::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  if (_config->IsCommingSoon() || IsSceneChanging()) return;
  SetInteractable(false);
  Parlex::DataValue<int>& entered = Data_Minigame::GetEnter(_config->Type());
  entered.SetValue(entered.Value() + 1);
  LogHelper::EnterMiniGame(_config->Type());
  if (entered.Value() == 1) LogHelper::FirstEnterMiniGame(_config->Type());

  bool isOnItsWay = _config->Switch();
  // Posted after a refusal as well, and it locks every item that listens, so the unlocking below
  // has to come after it.
  Parlex::StaticBus<Event_Minigame_Selection>::Post({.config = _config});
  if (isOnItsWay) return;
  Log::Error("the scene of " + _config->Title() + " cannot be loaded now", this);
  for (const Ref<Minigame_Selection_Item>& item : Scenes::FindAll<Minigame_Selection_Item>())
    item->SetInteractable(true);
}

}  // namespace Game
