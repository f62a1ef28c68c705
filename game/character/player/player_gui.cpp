/*
 * Shows and hides the controls on the screen, passes taps on the attack and carpet buttons to the
 * player, and draws fuel and cooldown as filled pictures. Fuel, cooldown and visibility come in
 * through the setters, while item events refresh the bag and the carpet button. Popups and the
 * gameplay event switch one shared root object, so they leave the state of the single buttons as
 * it was. References to scene objects may be empty, and the setters then skip them.
 */
#include "game/character/player/player_gui.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/ui/joystick.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/item/factory_carpet.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_static.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/presentation/ui/ui_events.h"

namespace Game {

REGISTER_TYPE(PlayerGUI, "Game.PlayerGUI", MonoCached);

void PlayerGUI::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_goJump", _goJump);
  fields("_goJetpack", _goJetpack);
  fields("_goJetpackFuel", _goJetpackFuel);
  fields("_imgJetPackFuelProgress", _imgJetPackFuelProgress);
  fields("_goCarpetFuel", _goCarpetFuel);
  fields("_imgCarpetFuelProgress", _imgCarpetFuelProgress);
  fields("_goMove", _goMove);
  fields("_goLook", _goLook);
  fields("_goAction", _goAction);
  fields("_imgAttack", _imgAttack);
  fields("_imgAttackCooldown", _imgAttackCooldown);
  fields("_txtCooldown", _txtCooldown);
  fields("_btnAttack", _btnAttack);
  fields("_goBag", _goBag);
  fields("_btnCarpet", _btnCarpet);
  fields("_imgCarpetCooldown", _imgCarpetCooldown);
}

void PlayerGUI::OnCreate() {
  Parlex::PopupManager::EventPopupOpened().Add(this, &PlayerGUI::OnPopupOpened);
  Parlex::PopupManager::EventPopupClosed().Add(this, &PlayerGUI::OnPopupClosed);
  Parlex::StaticBus<Event_Gameplay_UI_SetActive>::Subscribe(this, &PlayerGUI::OnGameplayUI);
}

void PlayerGUI::OnStart() {
  if (_btnAttack) _btnAttack->clicked.Add(this, &PlayerGUI::OnAttack);
  SetJump();
  if (_btnCarpet) _btnCarpet->OnClick.Add(this, &PlayerGUI::OnCarpet);
  Parlex::StaticBus<Event_Item_Unlocked>::Subscribe(this, &PlayerGUI::OnItemUnlocked);
  Parlex::StaticBus<Event_Item_Locked>::Subscribe(this, &PlayerGUI::OnItemLocked);
  OnItemsChanged();
}

void PlayerGUI::OnItemsChanged() {
  UpdateBag();
  UpdateBtnCarpet();
}

// Looked up on first use and kept; as long as none is found, each call searches again.
Ref<Joystick> PlayerGUI::JoystickMove() {
  if (!_joystickMove && _goMove) _joystickMove = _goMove->GetInChildren<Joystick>(true);
  return _joystickMove;
}

// ---- Action

static void Show(const Ref<SceneObject>& object, bool visible) {
  if (object) object->SetActive(visible);
}
static void Fill(const Ref<Image>& image, float share) {
  if (image) image->SetFillAmount(share);
}

void PlayerGUI::ShowJetpack(bool on) {
  Show(_goJump, !on);
  Show(_goJetpack, on);
  Show(_goJetpackFuel, on);
}

void PlayerGUI::SetJumpButtonVisible(bool visible) { Show(_goAction, visible); }
void PlayerGUI::SetJetPackFuel(float progress) { Fill(_imgJetPackFuelProgress, progress); }

// ---- Attack

void PlayerGUI::SetButtonAttackEnabled(bool enabled) {
  if (_btnAttack) _btnAttack->Owner().SetActive(enabled);
}

void PlayerGUI::SetAttackPicture(const Shared<Sprite>& weapon) {
  if (_imgAttack && weapon) _imgAttack->SetSprite(weapon);
}

void PlayerGUI::UpdateBag() {
  const auto isOfUse = [](const Shared<Item_Asset>& item) {
    return item && item->IsUnlocked() && Item_Static::CanPlayerHold(*item);
  };
  const Ref<Game::Player> player = GameStatic::Player();
  // Without a player or a figure there are no hands to hold anything, and the bag stays hidden.
  const Shared<Character_Skin_Asset> figure = player ? player->SkinAsset() : nullptr;
  // An Oddball figure holds nothing itself, but can be taken off.
  const bool hasHands =
      figure && (figure->IsSkinAllowEquipItem() || figure->Type() == Character_Skin_Type::Oddball);
  Show(_goBag, hasHands && std::ranges::any_of(Factory_Item::Configs(), isOfUse));
}

// With a keyboard F is the attack button.
void PlayerGUI::OnUpdate() {
  // The key follows the button: where SetButtonAttackEnabled has switched it off, F does nothing
  // either.
  if (Input::WentDown(KeyCode::F) && _btnAttack && _btnAttack->IsActiveAndEnabled()) OnAttack();
}

void PlayerGUI::OnAttack() {
  Ref<Game::Player> player = GameStatic::Player();
  if (player && player->Character()->Attack()) player->Character()->Attack()->Attack();
}

void PlayerGUI::Cooldown(float seconds) {
  // Two countdowns at once would both write to the button, so a new one replaces the old.
  _tweenCooldown.Stop();
  Fill(_imgAttackCooldown, 1);
  // The tween runs from seconds down to 0. Of 4 seconds with 2.5 left, the picture is filled to
  // 0.625 and the text rounds up to 3s, so it doesn't read 0s while time is left. The check of
  // seconds avoids a division by zero.
  auto show = [this, seconds](float left) {
    Fill(_imgAttackCooldown, seconds > 0 ? left / seconds : 0);
    if (_txtCooldown) _txtCooldown->SetContent(std::to_string(ToInt(std::ceil(left))) + "s");
  };
  auto end = [this] {
    Fill(_imgAttackCooldown, 0);
    if (_txtCooldown) _txtCooldown->SetContent("");
  };
  _tweenCooldown =
      TweenHandle::Value(this, seconds, 0, seconds, show, {.ease = Ease::Linear}).OnComplete(end);
}

// ---- Carpet

void PlayerGUI::OnCarpet() {
  Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  const Ref<Game::Player> player = GameStatic::Player();
  if (!carpet || !carpet->IsUnlocked() || !player || !player->Character()->IsAbleToAct()) return;
  bool isOn = true;
  // Three cases: a carpet not yet equipped is equipped and switched on, one in use is put away,
  // and one equipped but idle is only switched on.
  if (!carpet->IsEquipped()) {
    carpet->Equip();
  } else if (carpet->IsActived()) {
    carpet->Unequip();
    isOn = false;
  }
  // A carpet unlocked this way is good for one use: putting it away locks it again, and the player
  // must unlock it anew.
  if (!carpet->IsEquipped() &&
      carpet->LastUnlockType() == Unlock_Type::FreeWithWaitingTimeAndLockWhenUse)
    carpet->Lock();
  player->SetModeCarpetEnabled(isOn);
}

void PlayerGUI::UpdateBtnCarpet() {
  if (!_btnCarpet) return;
  Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  _btnCarpet->Owner().SetActive(carpet && carpet->IsUnlocked());
  _btnCarpet->SetGrayscale(carpet && carpet->IsActived());
}

void PlayerGUI::SetCarpetFuel(float progress) { Fill(_imgCarpetFuelProgress, progress); }
void PlayerGUI::SetCarpetFuelVisible(bool visible) {
  // Without the fuel system the gauge stays hidden, whatever the caller asks for.
  Show(_goCarpetFuel, visible && Factory_Carpet::UseFuelSystem());
}

void PlayerGUI::SetCarpetCooldownProgress(float fuel, bool isFlying) {
  // The button is blocked only while the carpet isn't flying, until fuel is back at 1. In flight
  // it must stay usable, as it also ends the flight. A fuel of 0.3 leaves 0.7 of the cooldown
  // picture filled.
  bool refuels = Factory_Carpet::UseFuelSystem() && fuel < 1 && !isFlying;
  if (_imgCarpetCooldown) {
    _imgCarpetCooldown->Owner().SetActive(refuels);
    _imgCarpetCooldown->SetFillAmount(1 - Clamp01(fuel));
  }
  if (_btnCarpet) _btnCarpet->SetInteractableOnly(!refuels);
}

// ---- Hidden while something else is open

void PlayerGUI::OnPopupOpened(const Ref<Parlex::Popup>&) { Show(_root, false); }

void PlayerGUI::OnPopupClosed(const Ref<Parlex::Popup>&) {
  // The popup that closes may have lain over another; the controls come back with the last one.
  if (Parlex::PopupManager::Count() == 0) Show(_root, true);
}

void PlayerGUI::OnGameplayUI(const Event_Gameplay_UI_SetActive* event) {
  if (event->includePlayerGUI) Show(_root, event->isActive);
}

}  // namespace Game
