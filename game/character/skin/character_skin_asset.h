#pragma once

#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"
#include "game/character/skin/character_skin_type.h"
#include "game/character/skin/data_character.h"
#include "game/shell/save/currency_type.h"

namespace Game {

class Item_Info;
class Item_Info_Weapon;

// A skin: how a character can look, and what that costs.
class Character_Skin_Asset : public Asset {
 public:
  const std::string& ID() const { return Name(); }  // the name of its file
  const std::string& SkinName() const { return _skinName; }
  Character_Skin_Type Type() const { return _type; }
  const Shared<Sprite>& Avatar() const { return _avatar; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  Currency_Type UnlockType() const { return _unlockType; }
  double UnlockPrice() const { return _unlockPrice; }
  bool IsDailyLoginOnly() const { return _dailyLoginOnly; }
  const Ref<SceneObject>& ReferencePrefab() const { return _referencePrefab; }
  Shared<Item_Info> InfoWeapon() const;  // built in, for figures that can hold nothing
  bool IsSkinAllowEquipItem() const;     // can hold items

  // What turns another figure of the same kind into this one.
  const Shared<Mesh>& CachedMesh();
  const std::vector<Shared<Material>>& CachedMaterials();

  CharacterSkinData& Data() const;
  bool IsUnlocked() const { return Data().isUnlocked; }
  bool IsEquipped() const { return Data_Character::Equipped().Value() == ID(); }
  void UnlockOnly();
  void Unlock();  // bought: it is put on at once
  void Equip();   // only when it is owned
  void UnlockAndEquip();

  void Describe(Fields& fields) override;

 private:
  void FillCache();

  std::string _skinName;
  Character_Skin_Type _type = Character_Skin_Type::Normal;
  Shared<Sprite> _avatar, _thumbnail;
  Currency_Type _unlockType = Currency_Type::Money;
  double _unlockPrice = 0;
  bool _dailyLoginOnly = false;
  Owned<Item_Info> _infoWeapon;
  Ref<SceneObject> _referencePrefab;  // a template with a Character_Skin on its root

  Shared<Mesh> _cachedMesh;
  std::vector<Shared<Material>> _cachedMaterials;
};

}  // namespace Game
