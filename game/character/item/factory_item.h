#pragma once

#include "base/core/components/config_asset.h"
#include "game/character/item/item_asset.h"

namespace Game {

// All items, and what the player holds: a weapon, and a support item beside it.
class Factory_Item : public Parlex::ConfigAssetSingleton<Factory_Item> {
 public:
  using Item = Shared<Item_Asset>;

  static const std::vector<Item>& Configs() { return Loaded()._configs; }  // without the carpet
  static Item DefaultWeapon() { return Loaded()._default; }
  static Item Get(const std::string& id);
  static Item Get(Item_Type type);
  static Shared<Sprite> Get(Item_Rank rank);  // the frame for pictures of this rank

  static Item GetEquipped();  // else the default weapon
  static Item GetEquippedBuff();
  static void EnsureEquippedSlots();  // a support item never takes the weapon's place
  static void EquipNothing();

  static void UnlockAll();
  static void UpdatePerLives();
  static void UpdatePerSession();

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Item>;
  std::vector<Item> _configs;
  Item _default, _carpet;
  std::map<Item_Rank, Shared<Sprite>> _frameByRank;
  std::map<std::string, Item> _byId;
  std::map<Item_Type, Item> _byType;
};

}  // namespace Game
