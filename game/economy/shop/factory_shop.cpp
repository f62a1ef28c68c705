/*
 * Answers what the shops sell and how the boost stand is filled, out of one loaded settings asset,
 * and opens the two shop popups. Loading builds an index from ID to boost for lookups by ID, while
 * lookups by ranking walk the list itself. Restock weights come in two steps: first the config of
 * the highest world within the player's reach, then its base or its alternative set. Built-in
 * weights step in when no such config applies or it has no set.
 */
#include "game/economy/shop/factory_shop.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/shop_all.h"
#include "game/shell/factory_currency.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(Factory_Shop, "Game.Factory_Shop", Asset);

// The callback is set before the first scene, so that Factory_Currency can already open the cup
// tab when scene code runs.
static const StartHook s_showsCups(StartMoment::BeforeFirstScene, [] {
  Factory_Currency::ShowCupShop = [] { Factory_Shop::Show(Shop_All_Type::Cup); };
});

void Factory_Shop::Describe(Fields& fields) {
  fields("_shopAllPopup", _shopAllPopup);
  fields("_freeCupPerDay", _freeCupPerDay);
  fields("_freeCupPerReward", _freeCupPerReward);
  fields("_boostItemCapacity", _boostItemCapacity);
  fields("_boostItems", _boostItems);
  fields("_shopBoostPrefab", _shopBoostPrefab);
  fields("_boostDisplaySlotCount", _boostDisplaySlotCount);
  fields("_boostRestockIntervalSeconds", _boostRestockIntervalSeconds);
  fields("_boostAltWeightEvery", _boostAltWeightEvery);
  fields("_boostRestockWorlds", _boostRestockWorlds);
}

void Factory_Shop::OnInitialize() {
  ConfigAssetSingleton::OnInitialize();
  // Emptied first, so that a repeated initialization keeps no boost that has left the list. Empty
  // entries are skipped, and of two boosts with the same ID the later one wins.
  _boostByID.clear();
  for (const Shared<Shop_Boost_Asset>& boost : _boostItems)
    if (boost) _boostByID[boost->ID()] = boost;
}

// ---- Opening

void Factory_Shop::Show(Shop_All_Type type) {
  Ref<SceneObject> popup = Loaded()._shopAllPopup;
  if (!popup) return;
  // The popup must exist before the event is posted: its tabs and panels subscribe when they are
  // created and would miss an earlier one.
  if (!Shop_All::HasInstance()) Parlex::PopupManager::Create(popup);
  Parlex::StaticBus<Event_Shop_All_TabSelected>::Post({.type = type});
}

Ref<Parlex::Popup> Factory_Shop::ShowBoostShop(Shop_Boost_Tab_Type tabType) {
  if (!Loaded()._shopBoostPrefab) return {};
  Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(Loaded()._shopBoostPrefab);
  Parlex::StaticBus<Event_Shop_Boost_Tab_Selected>::Post({.tabType = tabType});
  return popup;
}

// ---- Boosts

Shared<Shop_Boost_Asset> Factory_Shop::GetBoost(const std::string& id) {
  auto found = Loaded()._boostByID.find(id);
  // An empty ID finds nothing, even if a boost without an ID got into the index.
  return id.empty() || found == Loaded()._boostByID.end() ? nullptr : found->second;
}

Factory_Shop::Boosts Factory_Shop::GetBoostsByRanking(Ranking_Type ranking) {
  Boosts found;
  for (const Shared<Shop_Boost_Asset>& boost : BoostItems())
    if (boost && boost->Ranking() == ranking) found.push_back(boost);
  return found;
}

Shop_Boost_Stock_Range Factory_Shop::GetBoostStockRange(Ranking_Type ranking) {
  static constexpr Shop_Boost_Stock_Range DEFAULT_STOCK_RANGES[] = {
      {Ranking_Type::Common, 1, 2}, {Ranking_Type::Uncommon, 1, 2},  {Ranking_Type::Rare, 1, 2},
      {Ranking_Type::Epic, 1, 1},   {Ranking_Type::Legendary, 1, 1}, {Ranking_Type::Mythical, 1, 1},
  };
  for (const Shop_Boost_Stock_Range& range : DEFAULT_STOCK_RANGES)
    if (range.Ranking == ranking) return range;
  // A ranking that is not in the table gets the same numbers as the three rarest ones.
  return {ranking, 1, 1};
}

// ---- What a restock brings

Shop_Boost_Slot_Weight_Set Factory_Shop::DefaultWeights() {
  // These add up to 306, so they are shares and not percentages.
  const Weights weights{{Ranking_Type::Common, 100},  {Ranking_Type::Uncommon, 100},
                        {Ranking_Type::Rare, 80},     {Ranking_Type::Epic, 20},
                        {Ranking_Type::Legendary, 5}, {Ranking_Type::Mythical, 1}};
  // Both sets are the same here, so asking for the alternative weights changes nothing while the
  // defaults apply.
  return {weights, weights};
}

const Shop_Boost_Restock_World_Config* Factory_Shop::GetActiveBoostRestockWorldConfig() {
  int highest = Factory_Zoomtile::GetHighestUnlockedWorldID();
  const Shop_Boost_Restock_World_Config* active = nullptr;
  // The order of the list does not matter. With worlds 1, 2 and 5 configured and 3 the highest
  // unlocked, 5 is out of reach and 2 beats 1. Of two configs for one world the first stays, and
  // the result is null when all are out of reach.
  for (const Shop_Boost_Restock_World_Config& config : Loaded()._boostRestockWorlds)
    if (config.WorldID() <= highest && (!active || config.WorldID() > active->WorldID()))
      active = &config;
  return active;
}

Factory_Shop::Weights Factory_Shop::GetSlotWeights(bool useAlt) {
  const Shop_Boost_Restock_World_Config* active = GetActiveBoostRestockWorldConfig();
  Shop_Boost_Slot_Weight_Set set =
      active && active->Weights() ? *active->Weights() : DefaultWeights();
  // A set without alternative weights falls back to its base weights, so a world config may leave
  // them out.
  return useAlt && !set.AltWeights().empty() ? set.AltWeights() : set.BaseWeights();
}

}  // namespace Game
