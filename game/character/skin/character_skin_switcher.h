#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/character/i_character_collidable.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

class Character_Skin_Switcher_Group;

// A pad with a statue: whoever steps on it looks like the statue from then on, without owning the
// skin.
class Character_Skin_Switcher : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Generate();  // sets up the statue
  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  Ref<Transform> _renderer;
  Shared<Character_Skin_Asset> _skinAsset;
  float _scale = 2;
};

// A stand with a skin's picture and name.
class Character_Skin_Switcher_Display : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  Ref<Character_Skin_Switcher_Group> Group;

  const Shared<Character_Skin_Asset>& SkinAsset() const { return _skinAsset; }
  void Apply();
  void Equip(const Ref<Character>& character);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  Shared<Character_Skin_Asset> _skinAsset;
  Ref<Image> _thumbnail;
  Ref<::Text> _label;
};

// A group of stands; nobody can take two skins from the same group in a row.
class Character_Skin_Switcher_Group : public Component {
 public:
  bool CanEquip(const Ref<Character>& character) const;
  void NotifyEquipped(const Ref<Character>& character);

  void Describe(Fields& fields) override { fields("_displays", _displays); }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  std::vector<Ref<Character_Skin_Switcher_Display>> _displays;  // all below when none are authored
};

}  // namespace Game
