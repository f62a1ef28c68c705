/*
 * Gives static access to one settings asset with the shop popups, the free cups, the boosts and
 * the numbers of the boost stand. The plain getters read through Loaded(), so callers hold no
 * instance. Describe ties the fields to their names in the data, and OnInitialize then derives the
 * index that GetBoost searches.
 */
#pragma once

#include <unordered_map>

#include "base/core/components/config_asset.h"
#include "game/economy/shop/boost_asset.h"
#include "game/economy/shop/shop_types.h"

namespace Parlex {
class Popup;
}

namespace Game {

// The settings of the shops, and the way into them.
class Factory_Shop : public Parlex::ConfigAssetSingleton<Factory_Shop> {
 public:
  using Boosts = std::vector<Shared<Shop_Boost_Asset>>;
  using Weights = Shop_Boost_Slot_Weight_Set::Weights;

  static void Show(Shop_All_Type type);  // the shop hub; an open one changes to this tab
  // Returns the new popup, or an empty reference when no prefab is set.
  static Ref<Parlex::Popup> ShowBoostShop(Shop_Boost_Tab_Type tabType);

  static int FreeCupPerDay() { return Loaded()._freeCupPerDay; }
  static int FreeCupPerReward() { return Loaded()._freeCupPerReward; }

  static const Boosts& BoostItems() { return Loaded()._boostItems; }
  static Shared<Shop_Boost_Asset> GetBoost(const std::string& id);  // none for an unknown one
  // Builds a new list on each call, in the order of the settings; it is empty when no boost has
  // this ranking.
  static Boosts GetBoostsByRanking(Ranking_Type ranking);
  // How many boosts can be worn at once.
  static int BoostItemCapacity() { return Loaded()._boostItemCapacity; }

  // ---- The boost stand
  static int BoostDisplaySlotCount() { return Loaded()._boostDisplaySlotCount; }
  static int BoostRestockIntervalSeconds() { return Loaded()._boostRestockIntervalSeconds; }
  static int BoostAltWeightEvery() { return Loaded()._boostAltWeightEvery; }
  static Shop_Boost_Stock_Range GetBoostStockRange(Ranking_Type ranking);
  static Shop_Boost_Slot_Weight_Set DefaultWeights();
  // Null when no config is within reach. The pointer leads into the settings' own list, so it must
  // not outlive a change to that list.
  static const Shop_Boost_Restock_World_Config* GetActiveBoostRestockWorldConfig();
  static Weights GetSlotWeights(bool useAlt);

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Shop>;
  Ref<SceneObject> _shopAllPopup;
  int _freeCupPerDay = 5, _freeCupPerReward = 100;
  int _boostItemCapacity = 5;
  Boosts _boostItems;
  Ref<SceneObject> _shopBoostPrefab;
  // The default of 200 seconds makes 3 minutes and 20 seconds between restocks.
  int _boostDisplaySlotCount = 4, _boostRestockIntervalSeconds = 200, _boostAltWeightEvery = 4;
  std::vector<Shop_Boost_Restock_World_Config> _boostRestockWorlds;

  // Derived from _boostItems in OnInitialize and absent from Describe. A later change to the list
  // does not reach it by itself.
  std::unordered_map<std::string, Shared<Shop_Boost_Asset>> _boostByID;
};

}  // namespace Game
