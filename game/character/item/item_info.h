#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/render/sprite.h"
#include "game/character/item/item_type.h"
#include "game/presentation/fx/effect_type.h"
#include "game/presentation/fx/fx_info.h"

namespace Game {

class Character;
class Item_Asset;
class Wing_Asset;

// What an item is and does. The classes below add the values of their kinds.
class Item_Info : public Asset {
 public:
  const std::string& Name() const { return _name; }  // also its ID
  Item_Type Type() const { return _type; }
  Item_Rank Rank() const { return _rank; }
  bool IsFree() const { return _isFree; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  const Ref<SceneObject>& Prefab() const { return _prefab; }
  const Shared<Item_Asset>& SubItem() const { return _subItem; }  // comes with this one
  Item_Class Class() const { return _class; }
  const Shared<Parlex::Audio::AudioConfig>& SfxUsed() const { return _sfxUsed; }
  const Shared<Parlex::Audio::AudioConfig>& SfxHit() const { return _sfxHit; }

  Shared<Item_Info> SubInfo() const;
  bool IsAttackable() const;  // with itself or its sub item
  virtual Effect_Type AttackEffect() const { return Effect_Type::None; }  // of a hit

  void PlayFxUsed(const Vec3& position) const;
  void PlayFxHit(const Vec3& position) const;
  void PlayFxUsed(const Ref<Character>& owner, const Vec3& position, const Quat& rotation) const;

  void Describe(Fields& fields) override;

 private:
  std::string _name;
  Item_Type _type = Item_Type::None;
  Item_Rank _rank = Item_Rank::Normal;
  bool _isFree = false;
  Shared<Sprite> _thumbnail;
  Ref<SceneObject> _prefab;
  Shared<Item_Asset> _subItem;
  Item_Class _class = Item_Class::Battle;
  Shared<Parlex::Audio::AudioConfig> _sfxUsed, _sfxHit;
  std::vector<Fx_Info> _fxUsed;
};

class Item_Info_Weapon : public Item_Info {
 public:
  int AttackType = 1;  // which motion; only controllers with several use it
  float Range = 5, Power = 30, Cooldown = 2.5f;
  float SpeedMultiplier = 0;  // added to its owner's speed
  bool IsMoveLockedWhenAttacking = false;
  float AttackDuration = 0.25f;
  bool IsOneShot = false;
  Effect_Type Effect = Effect_Type::None;
  Shared<Wing_Asset> IncludedWing;

  // The item itself or its sub item; none if neither is a weapon.
  static Shared<Item_Info_Weapon> Of(const Shared<Item_Info>& item);
  Effect_Type AttackEffect() const override { return Effect; }
  void Describe(Fields& fields) override;
};

class Item_Info_Cape : public Item_Info {
 public:
  float AttackAimDecreaseRate = 0.5f;
  void Describe(Fields& fields) override;
};

class Item_Info_CoilSpring : public Item_Info {
 public:
  float JumpMultiplier = 1, FallDecreaseRate = 0.5f;
  void Describe(Fields& fields) override;
};

class Item_Info_SpeedBoost : public Item_Info {
 public:
  float SpeedMultiplier = 2;
  void Describe(Fields& fields) override;
};

}  // namespace Game
