/*
 * Holds what one skin is and carries out what the player does with it: unlock, buy and wear.
 * Ownership lives in Data_Character, where Data() looks it up by ID. Buying runs from Unlock
 * through UnlockOnly, which records and saves, to Equip, and both of these tell listeners over the
 * StaticBus.
 */
#include "game/character/skin/character_skin_asset.h"

#include "engine/core/type_registry.h"
#include "engine/render/mesh.h"
#include "game/character/item/item_events.h"
#include "game/character/item/item_info.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/shell/analytics/log_helper.h"

namespace Game {

REGISTER_TYPE(Character_Skin_Asset, "Game.Character_Skin_Asset", Asset);

using Parlex::StaticBus;

void Character_Skin_Asset::Describe(Fields& fields) {
  fields("_skinName", _skinName);
  fields("_type", _type);
  fields("_avatar", _avatar);
  fields("_thumbnail", _thumbnail);
  fields("_unlockType", _unlockType);
  fields("_unlockPrice", _unlockPrice);
  fields("_dailyLoginOnly", _dailyLoginOnly);
  fields("_infoWeapon", _infoWeapon);
  fields("_referencePrefab", _referencePrefab);
}

Shared<Item_Info> Character_Skin_Asset::InfoWeapon() const { return _infoWeapon.Share(); }

bool Character_Skin_Asset::IsSkinAllowEquipItem() const {
  return _type == Character_Skin_Type::Normal || _type == Character_Skin_Type::Party;
}

void Character_Skin_Asset::FillCache() {
  // Without a prefab or a renderer in it the cache stays empty, and the next call tries again.
  if (_cachedMesh || !_referencePrefab) return;
  Ref<BodyRenderer> body = _referencePrefab->GetInChildren<BodyRenderer>(true);
  if (!body) return;
  _cachedMesh = body->GetMesh();
  _cachedMaterials = body->SharedMaterials();
}
const Shared<Mesh>& Character_Skin_Asset::CachedMesh() {
  FillCache();
  return _cachedMesh;
}
const std::vector<Shared<Material>>& Character_Skin_Asset::CachedMaterials() {
  FillCache();
  return _cachedMaterials;
}

// ---- The player's own

CharacterSkinData& Character_Skin_Asset::Data() const {
  // Get adds a record for an unknown ID. SetEquipped refuses IDs without one, so Equip relies on
  // IsUnlocked having come through here.
  CharacterSkinData& data = Data_Character::Get(ID());
  if (_unlockType == Currency_Type::Free) data.isUnlocked = true;
  return data;
}

void Character_Skin_Asset::UnlockOnly() {
  if (IsUnlocked()) return;
  Data().isUnlocked = true;
  Data_Character::Save();
  // Comes after the flag is set, so listeners already find the skin owned.
  StaticBus<Event_Character_Skin_Unlocked>::Post({.config = Factory_Character::Get(ID())});
}

void Character_Skin_Asset::Unlock() {
  if (IsUnlocked()) return;
  // Only a skin not yet owned gets here. The price is neither checked nor taken in this method.
  LogHelper::LogSkinPurchase(_skinName);
  UnlockOnly();
  Equip();
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
}

void Character_Skin_Asset::Equip() {
  if (!IsUnlocked()) return;
  Data_Character::SetEquipped(ID());
  StaticBus<Event_Character_Skin_Equip>::Post({.skin = Factory_Character::Get(ID())});
}

void Character_Skin_Asset::UnlockAndEquip() {
  // Does nothing for a skin that is already owned, hence the separate Equip.
  Unlock();
  Equip();
}

}  // namespace Game
