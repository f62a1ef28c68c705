#pragma once

#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/character/item/item_events.h"
#include "game/character/player/player_component.h"
#include "game/presentation/ui/ui_button.h"
#include "game/presentation/ui/ui_events.h"

class Joystick;

namespace Parlex {
class Popup;
}

namespace Game {

// The player's controls on the screen. They are hidden while a popup is open.
class PlayerGUI : public Player_Component {
 public:
  const Ref<SceneObject>& GoMove() const { return _goMove; }
  const Ref<SceneObject>& GoLook() const { return _goLook; }
  const Ref<SceneObject>& GoAction() const { return _goAction; }
  Ref<Joystick> JoystickMove();

  // ---- The action button jumps, or thrusts the jetpack
  void SetJump() { ShowJetpack(false); }
  void SetJetpack() { ShowJetpack(true); }
  void SetJumpButtonVisible(bool visible);
  void SetJetPackFuel(float progress);

  // ---- Attacks
  void SetButtonAttackEnabled(bool enabled);
  void SetAttackPicture(const Shared<Sprite>& weapon);  // none changes nothing
  void UpdateBag();              // shows it while something in it can be used here
  void Cooldown(float seconds);  // counts down on the button

  // ---- The flying carpet; its button is hidden from players without one
  void UpdateBtnCarpet();
  void SetCarpetFuel(float progress);
  void SetCarpetFuelVisible(bool visible);
  void SetCarpetCooldownProgress(float fuel, bool isFlying);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override { _tweenCooldown.Stop(); }

 private:
  void ShowJetpack(bool on);
  void OnAttack();
  void OnCarpet();
  void OnItemUnlocked(const Event_Item_Unlocked*) { OnItemsChanged(); }
  void OnItemLocked(const Event_Item_Locked*) { OnItemsChanged(); }
  void OnItemsChanged();
  void OnPopupOpened(const Ref<Parlex::Popup>&);
  void OnPopupClosed(const Ref<Parlex::Popup>&);
  void OnGameplayUI(const Event_Gameplay_UI_SetActive* event);

  Ref<SceneObject> _root;  // everything that can be hidden
  Ref<SceneObject> _goMove, _goLook, _goAction, _goBag;
  Ref<SceneObject> _goJump, _goJetpack, _goJetpackFuel, _goCarpetFuel;
  Ref<Image> _imgJetPackFuelProgress, _imgCarpetFuelProgress, _imgCarpetCooldown;
  Ref<Image> _imgAttack, _imgAttackCooldown;
  Ref<Text> _txtCooldown;
  Ref<Button> _btnAttack;
  Ref<UI_Button> _btnCarpet;
  TweenHandle _tweenCooldown;
  Ref<Joystick> _joystickMove;
};

}  // namespace Game
