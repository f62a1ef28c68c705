/*
 * Draws one reward of a box at random by weight and works out the odds that go with that draw.
 * Rewards without an item are left out of the total, the draw and the odds, so the three agree.
 * The total is summed afresh on each call, so no stored sum can go stale.
 */
#include "game/economy/gacha/gacha_box_asset.h"

#include "base/ui/numbers/big_number.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Gacha_Box_Asset, "Game.Gacha_Box_Asset", Asset);

void Gacha_Box_Reward::Describe(Fields& fields) {
  fields("_item", _item);
  fields("_weight", _weight);
}

void Gacha_Box_Asset::Describe(Fields& fields) {
  fields("_boxName", _boxName);
  fields("_rewards", _rewards);
  fields("_price", _price);
  fields("_prefab", _prefab);
}

std::string Gacha_Box_Asset::PriceText() const { return BigNumber(_price).ToCompactString(2); }

std::vector<Shared<Item_Asset>> Gacha_Box_Asset::Items() const {
  std::vector<Shared<Item_Asset>> items;
  for (const Gacha_Box_Reward& reward : _rewards) items.push_back(reward.Item());
  return items;
}

float Gacha_Box_Asset::TotalWeight() const {
  float total = 0;
  for (const Gacha_Box_Reward& reward : _rewards)
    if (reward.Item()) total += reward.Weight();
  return total;
}

// Walks the running sum until it reaches the roll: with weights 1 and 3 the total is 4, so a roll
// of 0.8 gives the first item and 2.5 the second.
Shared<Item_Asset> Gacha_Box_Asset::RollItem() const {
  float total = TotalWeight();
  if (total <= 0) return {};
  float roll = Random::Global().Value() * total, passed = 0;
  for (const Gacha_Box_Reward& reward : _rewards) {
    if (!reward.Item()) continue;
    passed += reward.Weight();
    if (passed >= roll) return reward.Item();
  }
  return {};
}

// An item listed twice has its weights added: 1 and 1 out of 4 give 50.
double Gacha_Box_Asset::GetPercent(const Shared<Item_Asset>& item) const {
  float total = TotalWeight(), own = 0;
  if (!item || total <= 0) return 0;
  for (const Gacha_Box_Reward& reward : _rewards)
    if (reward.Item() == item) own += reward.Weight();
  return static_cast<double>(own) / static_cast<double>(total) * 100;
}

bool Gacha_Box_Asset::HoldsNew() const {
  return std::ranges::any_of(_rewards, [](const Gacha_Box_Reward& reward) {
    return reward.Item() && reward.Weight() > 0 && !reward.Item()->IsPermanentUnlocked();
  });
}

}  // namespace Game
