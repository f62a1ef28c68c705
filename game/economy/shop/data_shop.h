#pragma once

#include "base/core/data/data_block.h"
#include "base/ui/utils/utils_time.h"
#include "game/economy/shop/boost_asset.h"

namespace Game {

// A boost that the player owns. Several may be of one kind; the UUID tells them apart.
class Shop_Boost_Item_Data {
 public:
  Shop_Boost_Item_Data() = default;
  Shop_Boost_Item_Data(std::string uuid, std::string boostID)
      : _UUID(std::move(uuid)), _boostID(std::move(boostID)) {}

  const std::string& UUID() const { return _UUID; }
  const std::string& BoostID() const { return _boostID; }

  void Describe(Fields& fields);

 private:
  std::string _UUID, _boostID;
};

// One offer of the boost stand.
class Shop_Boost_Slot_Data {
 public:
  Shop_Boost_Slot_Data() = default;
  Shop_Boost_Slot_Data(int slotIndex, std::string boostID, int stock);

  int SlotIndex() const { return _slotIndex; }
  const std::string& BoostID() const { return _boostID; }
  int TotalStock() const { return _totalStock; }
  int RemainingStock() const { return _remainingStock; }
  void Consume() { _remainingStock = std::max(_remainingStock - 1, 0); }

  void Describe(Fields& fields);

 private:
  int _slotIndex = 0;
  std::string _boostID;
  int _totalStock = 0, _remainingStock = 0;
};

// What the player has from the shops, and what the boost stand offers. It moves no money.
class Data_Shop : public Parlex::DataBlock<Data_Shop> {
 public:
  using Boost = Shared<Shop_Boost_Asset>;
  using Weights = Shop_Boost_Slot_Weight_Set::Weights;

  // ---- Free cups
  static Parlex::DataValue<int>& FreeCupTodayLeft() { return *Instance()._freeCupTodayLeft; }
  static Parlex::DataValue<std::string>& FreeCupLastResetDate() {
    return *Instance()._freeCupLastResetDate;  // "20260131"
  }
  static void EnsureDailyFreeGemReset();  // with each new day of the calendar, in UTC

  // ---- Owned boosts, in the order they came
  static const std::vector<Shop_Boost_Item_Data>& PurchasedBoosts();
  static const Shop_Boost_Item_Data* GetPurchased(const std::string& uuid);  // none: not owned
  static Boost GetBoostConfigByUUID(const std::string& uuid);  // none also if it no longer exists
  static int GetPurchasedCount(const std::string& boostID);
  static int GetRemainingStock(const Shop_Boost_Asset& config);    // that the player may still own
  static void BoostItemPurchased(const Shop_Boost_Asset& config);  // gives one, whatever the limit

  static bool HasUnseenBoostItem() { return Instance()._boostItemNewNotification->Value(); }
  static void MarkBoostItemUnseen() { Instance()._boostItemNewNotification->SetValue(true); }
  static void ClearBoostItemNotification() {
    Instance()._boostItemNewNotification->SetValue(false);
  }

  // ---- Equipped boosts, by UUID
  static const std::vector<std::string>& EquippedBoosts() { return Instance()._equippedBoosts; }
  static int BoostCapacity();
  static bool IsBoostEquipped(const std::string& uuid);
  static double EquippedBoostMultiplier();  // 0.25 for five of 5 %
  static int CompareStrength(const Shop_Boost_Asset& a, const Shop_Boost_Asset& b);
  static void EquipBoost(const std::string& uuid);  // replaces the weakest in a full set
  static void EquipBestBoost();
  static void UnequipBoost(const std::string& uuid);
  static void UnequipAll();

  // ---- The boost stand
  static const std::vector<Shop_Boost_Slot_Data>& BoostSlots() { return Instance()._boostSlots; }
  static const Shop_Boost_Slot_Data* GetSlot(int slotIndex);
  static int GetBoostRemainingStock(int slotIndex);
  static bool TryPurchaseBoost(int slotIndex);              // the caller pays when it returns true
  static void EnsureBoostRestocked(bool grantInitialItem);  // when it is due
  static void ForceRestockNow() { RestockBoostSlots(true); }
  static void RestockBoostSlots(bool grantInitialItem);
  static Ranking_Type RollRanking(const Weights& weights);
  static UtilsTime::DateTime ParseNextRestockUtc();  // the earliest date when there is none
  static double GetSecondsUntilNextRestock();

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  Parlex::DataCell<int> _freeCupTodayLeft;
  Parlex::DataCell<std::string> _freeCupLastResetDate;
  std::vector<Shop_Boost_Item_Data> _purchasedBoosts;
  std::vector<std::string> _equippedBoosts;
  std::vector<Shop_Boost_Slot_Data> _boostSlots;
  Parlex::DataCell<std::string> _boostNextRestockUtc;
  Parlex::DataCell<int> _boostRestockCount;
  Parlex::DataCell<bool> _boostItemNewNotification;
};

}  // namespace Game
