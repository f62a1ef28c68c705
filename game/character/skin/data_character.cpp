/*
 * Keeps the player's choice of skin and finds a replacement when that choice cannot be worn.
 * Besides the equipped ID it remembers the last normal one, to return to from other kinds.
 */
#include "game/character/skin/data_character.h"

#include "game/character/skin/factory_character.h"

namespace Game {

void Data_Character::Describe(Fields& fields) {
  fields("_skins", _skins);
  fields("_equipped", _equipped);
  fields("_lastNormalEquipped", _lastNormalEquipped);
}

void Data_Character::Init() {
  DataBlock::Init();
  // Both cells must exist before Bake, which reads them to check the outfit.
  Parlex::EnsureCell(_equipped, "");
  Parlex::EnsureCell(_lastNormalEquipped, "");
  Factory_Character::Bake();
}

void Data_Character::SetEquipped(const std::string& id) {
  Data_Character& block = Instance();
  if (!block._skins.contains(id)) return;
  block._equipped->SetValue(id);
  Shared<Character_Skin_Asset> skin = Factory_Character::Get(id);
  // The ID has a record but no skin in the factory, so the default is tried instead.
  if (!skin)
    TryFallbackFirstUnlockedSkin();
  else if (skin->Type() == Character_Skin_Type::Normal)
    block._lastNormalEquipped->SetValue(id);
}

void Data_Character::TryFallbackFirstUnlockedSkin() { Factory_Character::FallbackSkin(); }

Shared<Character_Skin_Asset> Data_Character::LastNormalSkin() {
  Shared<Character_Skin_Asset> last =
      Factory_Character::Get(Instance()._lastNormalEquipped->Value());
  // Checked anew, as the remembered skin may no longer be listed, normal or owned. The result is
  // null if no normal skin is owned.
  bool isWearable = last && last->Type() == Character_Skin_Type::Normal && last->IsUnlocked();
  return isWearable ? last : Factory_Character::GetFirstUnlockedSkin(Character_Skin_Type::Normal);
}

void Data_Character::FallbackLastNormalSkin() {
  if (Shared<Character_Skin_Asset> skin = LastNormalSkin())
    skin->Equip();
  else
    TryFallbackFirstUnlockedSkin();
}

}  // namespace Game
