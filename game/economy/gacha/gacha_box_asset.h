#pragma once

#include "engine/scene/scene_object.h"
#include "game/character/item/item_asset.h"

namespace Game {

// What a box may hold; a greater weight is drawn more often.
class Gacha_Box_Reward {
 public:
  const Shared<Item_Asset>& Item() const { return _item; }
  float Weight() const { return std::max(_weight, 0.0f); }

  void Describe(Fields& fields);

 private:
  Shared<Item_Asset> _item;
  float _weight = 1;
};

// A box to buy for gems, with one of its items inside.
class Gacha_Box_Asset : public Asset {
 public:
  const std::string& BoxName() const { return _boxName; }
  const std::vector<Gacha_Box_Reward>& Rewards() const { return _rewards; }
  int RewardCount() const { return static_cast<int>(_rewards.size()); }
  double Price() const { return _price; }                     // gems
  std::string PriceText() const;                              // written like the balance
  const Ref<SceneObject>& Prefab() const { return _prefab; }  // with a Gacha_Box
  std::vector<Shared<Item_Asset>> Items() const;              // in the order of the rewards

  Shared<Item_Asset> RollItem() const;                      // none when nothing can be drawn
  double GetPercent(const Shared<Item_Asset>& item) const;  // how likely it is
  bool HoldsNew() const;                                    // something the player doesn't own

  void Describe(Fields& fields) override;

 private:
  float TotalWeight() const;

  std::string _boxName;
  std::vector<Gacha_Box_Reward> _rewards;
  double _price = 0;
  Ref<SceneObject> _prefab;
};

}  // namespace Game
