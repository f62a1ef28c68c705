#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/data/data_value.h"
#include "base/core/pool/pool_prefab.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

// All skins, what characters have in common, and which skins NPCs may wear in the current minigame.
class Factory_Character : public Parlex::ConfigAssetSingleton<Factory_Character> {
 public:
  using Skin = Shared<Character_Skin_Asset>;
  using Skins = std::vector<Skin>;
  using Type = Character_Skin_Type;

  static Skin Get(const std::string& id);
  static Skin GetEquipped();
  static Skin SkinDefault() { return Loaded()._skinDefault; }
  static Skin SkinTiny() { return Loaded()._skinTiny; }
  static const Skins& SkinNormal() { return Loaded()._skinNormal; }
  static const Skins& SkinOddball() { return Loaded()._skinOddball; }
  static const Skins& SkinVIP() { return Loaded()._skinVIP; }
  static Skins GetSnakeRobots();

  // ---- What all characters share
  static float BoosterJumpMultiple() { return Loaded()._boosterJumpMultiple; }
  static float ScaleMin() { return Loaded()._scaleMin; }
  static float PlayerAttackRangeExtra() { return Loaded()._playerAttackRangeExtra; }
  static float PlayerAttackAngleExtra() { return Loaded()._playerAttackAngleExtra; }  // degrees
  static float ReviveDelay() { return Loaded()._reviveDelay; }
  static float ReviveProtectDuration() { return Loaded()._reviveProtectDuration; }
  static const Shared<Parlex::PoolPrefabConfig>& FxLevelUp() { return Loaded()._fxLevelUp; }
  static bool IsShieldReviveAllowed();

  // ---- The minigame's choice
  static Parlex::DataValue<Type>& AllowedSkinType();
  static void SetAllowedSkinType(Type type);  // Normal may also change the player's own skin
  static void SetAllowedSkinTypes(const std::vector<Type>& types);
  static Skin GetRandomAllowed();
  static Skin GetRandomSkin(Type type);
  static Skin GetFirstUnlockedSkin(Type type);
  static void BlockSkinVIP();  // takes a VIP skin off the player

  static void UnlockAllSkin();
  static void FallbackSkin();
  static void Bake();  // replaces a worn skin that the player doesn't own

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Character>;
  Skins OfType(Type type) const;

  Skin _skinDefault, _skinTiny;
  Skins _skinNormal, _skinParty, _skinOddball, _skinRobot, _skinVIP;
  float _boosterJumpMultiple = 1.7f, _scaleMin = 0.3f;
  float _playerAttackRangeExtra = 1.25f, _playerAttackAngleExtra = 45;
  float _reviveDelay = 2, _reviveProtectDuration = 2;  // seconds
  Shared<Parlex::PoolPrefabConfig> _fxLevelUp;
  std::map<std::string, Skin> _byId;
};

}  // namespace Game
