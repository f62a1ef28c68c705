#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/core/task.h"
#include "game/character/character_events.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/shell_events.h"

namespace Game {

class CameraManager;
class Character;
class Character_Skin;
class Character_Skin_Asset;
class Item_Info;
class PlayerControl;
class PlayerGUI;

// The person in front of the screen: connects the character with its camera, the keys and the
// controls on the screen, and does what only happens to players.
class Player : public Parlex::MonoSingleton<Player> {
 public:
  const Ref<Game::Character>& Character() const { return _character; }
  const Ref<Game::CameraManager>& CameraManager() const { return _cameraManager; }
  const Ref<PlayerGUI>& GUI() const { return _GUI; }
  const Ref<PlayerControl>& Control() const { return _control; }
  Shared<Character_Skin_Asset> SkinAsset() const;

  void Revive();                       // at its checkpoint
  void SetModeCarpetEnabled(bool on);  // a locked carpet stays off
  // For places that open a popup when a player arrives. Returns false when the player is not on its
  // feet or no popup has opened. While the popup is open the player only falls straight down, and
  // held keys count again once they are pressed anew.
  bool OpenAtPlace(const std::function<void()>& open);
  void StopWalking();  // until a key or the stick is pressed anew

  void SetEnabled(bool enabled);           // the character, the keys and the controls on the screen
  void SetEnabledUI(bool enabled);         // the same, but its size stays
  void SetEnabledUIControl(bool enabled);  // only the keys and the controls on the screen

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 protected:
  void Tick() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
  void OnDead();
  void OnRevive();
  Task<> ResultDeadLater();
  void ResultDead();
  void OnGetUpAllowed() { _isCharacterAllowedGetUp = true; }
  bool IsRagdollSettled() const;
  void GetUpIfWanted();
  void UpdateFuel();
  void UpdateAttackButton(bool includesSkin = false);

  void OnEquipped(Shared<Item_Info> item);
  void OnFlightChanged(const bool& isFlying);
  void OnArmsAllowed(const bool&) { UpdateAttackButton(); }
  void OnCutSceneStart(const Event_CutScene_Start*) { SetEnabledUI(false); }
  void OnCutSceneComplete(const Event_CutScene_Complete*) { SetEnabledUI(true); }
  void OnBooster(const Event_Character_Booster* event);
  void OnControlEnable(const Event_Character_Control_Enable* event);
  void OnGachaOpen(const Event_Gacha_Box_Open*);
  void OnGachaEnd(const Event_Gacha_Box_Open_End*);
  void OnTrampoline(const Event_Trampoline_Player_Bounced* event);
  void OnHomeReturn(const Event_Home_Return*) { SetModeCarpetEnabled(false); }
  void TakeShelter();
  void OnAdsBreakAsked(bool& isOK);

  Task<> BounceFOVAsync(float requiredVelocity);

  Ref<Game::Character> _character;
  Ref<Game::CameraManager> _cameraManager;
  Ref<PlayerGUI> _GUI;
  Ref<PlayerControl> _control;

  Task<> _reviveDelay;
  Task<> _bounce;
  bool _isCharacterAllowedGetUp = false;
  bool _wasSettled = false;  // true once the fallen figure lies still
  double _settledSince = 0;
};

}  // namespace Game
