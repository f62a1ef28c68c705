#pragma once

#include "base/core/data/data_block.h"

namespace Game {

struct CharacterSkinData {
  bool isUnlocked = false;
  void Describe(Fields& fields) { fields("_isUnlocked", isUnlocked); }
};

// The player's wardrobe: which skins it owns and wears.
class Data_Character : public Parlex::DataBlock<Data_Character> {
 public:
  static Parlex::DataValue<std::string>& Equipped() { return *Instance()._equipped; }  // an ID
  static CharacterSkinData& Get(const std::string& id) { return Instance()._skins[id]; }

  static void SetEquipped(const std::string& id);  // an unknown ID changes nothing
  static void TryFallbackFirstUnlockedSkin();
  static void FallbackLastNormalSkin();
  // The normal skin that was chosen last, else the first that is owned.
  static Shared<class Character_Skin_Asset> LastNormalSkin();

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<std::string, CharacterSkinData> _skins;
  Parlex::DataCell<std::string> _equipped, _lastNormalEquipped;
};

}  // namespace Game
