#pragma once

#include "base/core/components/config_asset.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

// The skins, and what all characters have in common.
class Factory_Character : public Parlex::ConfigAssetSingleton<Factory_Character> {
 public:
  static Shared<Character_Skin_Asset> SkinDefault() { return Loaded()._skinDefault; }
  static float BoosterJumpMultiple() { return Loaded()._boosterJumpMultiple; }
  static float ReviveDelay() { return Loaded()._reviveDelay; }
  static float ReviveProtectDuration() { return Loaded()._reviveProtectDuration; }
  static bool IsShieldReviveAllowed();

  // stand-in: the wardrobe has one skin
  static Shared<Character_Skin_Asset> GetEquipped() { return SkinDefault(); }
  static std::vector<Shared<Character_Skin_Asset>> SkinNormal() { return {SkinDefault()}; }
  static Shared<Character_Skin_Asset> GetRandomAllowed() { return SkinDefault(); }
  static void SetAllowedSkinType(Character_Skin_Type) {}
  static void SetAllowedSkinTypes(const std::vector<Character_Skin_Type>&) {}
  static void BlockSkinVIP() {}

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Character>;

  Shared<Character_Skin_Asset> _skinDefault;
  float _boosterJumpMultiple = 1.7f;
  float _reviveDelay = 2, _reviveProtectDuration = 2;  // seconds
};

}  // namespace Game
