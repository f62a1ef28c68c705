/*
 * Keeps the saved state of the shop: the daily free cups, the boosts owned and worn, and the slots
 * of the stand with their next restock. Worn boosts are stored as UUIDs of owned items, and each
 * item names a boost ID that Factory_Shop turns into its settings. Changes to boosts and slots are
 * made first and then announced on the bus, so that listeners can read the new state. Restocks
 * have no timer of their own here: callers ask for them through EnsureBoostRestocked. Init has to
 * run before the stored cells are used.
 */
#include "game/economy/shop/data_shop.h"

#include <climits>

#include "base/core/events/static_bus.h"
#include "base/ui/extensions/extensions_list.h"
#include "base/ui/utils/utils_app.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/scene/application.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/factory_shop.h"
#include "game/shell/shell_events.h"
#include "game/speed_course/zoomtile_character.h"

namespace Game {

// Registered before the first scene, so the character code has its source of worn boosts from the
// start. The end of the tutorial asks for a restock with a free boost, which is given only if that
// call makes the very first restock.
static const StartHook s_answers(StartMoment::BeforeFirstScene, [] {
  ZTL_Character::WornBoosts = &Data_Shop::EquippedBoostMultiplier;
  Parlex::StaticBus<Event_Tutorial_Completed>::Subscribe(
      nullptr, [](const Event_Tutorial_Completed*) { Data_Shop::EnsureBoostRestocked(true); });
});

using Parlex::EnsureCell;
using Parlex::StaticBus;
using UtilsTime::DateTime;
namespace UtilsApp = Parlex::Utilities::Utils::UtilsApp;

// ---- Stored

void Shop_Boost_Item_Data::Describe(Fields& fields) {
  fields("_UUID", _UUID);
  fields("_boostID", _boostID);
}

// Negative stock becomes 0. Members are initialized in the order of their declaration, so
// _totalStock must be declared before _remainingStock, which copies it.
Shop_Boost_Slot_Data::Shop_Boost_Slot_Data(int slotIndex, std::string boostID, int stock)
    : _slotIndex(slotIndex),
      _boostID(std::move(boostID)),
      _totalStock(std::max(stock, 0)),
      _remainingStock(_totalStock) {}

void Shop_Boost_Slot_Data::Describe(Fields& fields) {
  fields("_slotIndex", _slotIndex);
  fields("_boostID", _boostID);
  fields("_totalStock", _totalStock);
  fields("_remainingStock", _remainingStock);
}

void Data_Shop::Describe(Fields& fields) {
  fields("_freeCupTodayLeft", _freeCupTodayLeft);
  fields("_freeCupLastResetDate", _freeCupLastResetDate);
  fields("_purchasedBoosts", _purchasedBoosts);
  fields("_equippedBoosts", _equippedBoosts);
  fields("_boostSlots", _boostSlots);
  fields("_boostNextRestockUtc", _boostNextRestockUtc);
  fields("_boostRestockCount", _boostRestockCount);
  fields("_boostItemNewNotification", _boostItemNewNotification);
}

void Data_Shop::Init() {
  DataBlock::Init();
  EnsureCell(_freeCupTodayLeft, Factory_Shop::FreeCupPerDay());
  EnsureCell(_freeCupLastResetDate, "");
  EnsureCell(_boostNextRestockUtc, "");
  EnsureCell(_boostRestockCount, 0);
  EnsureCell(_boostItemNewNotification, false);
  // A longer list can't come from the game, and it would be searched in each frame.
  _equippedBoosts.resize(
      std::min(_equippedBoosts.size(), static_cast<size_t>(std::max(BoostCapacity(), 0))));
  // Reads and writes cells that are created above, so it has to stay below them.
  EnsureDailyFreeGemReset();
}

// ---- Free cups

void Data_Shop::EnsureDailyFreeGemReset() {
  // Despite the method's name, it refills the free cups. The date is stored along with them, so
  // later calls on the same day return early.
  std::string today = std::to_string(UtilsApp::CurrentDateInt());
  if (today == FreeCupLastResetDate().Value()) return;
  FreeCupTodayLeft().SetValue(Factory_Shop::FreeCupPerDay());
  FreeCupLastResetDate().SetValue(today);
}

// ---- Owned boosts

const std::vector<Shop_Boost_Item_Data>& Data_Shop::PurchasedBoosts() {
  return Instance()._purchasedBoosts;
}

// The pointer leads into the stored list, so the next purchase can make it invalid. Use it at once
// and don't keep it.
const Shop_Boost_Item_Data* Data_Shop::GetPurchased(const std::string& uuid) {
  for (const Shop_Boost_Item_Data& item : PurchasedBoosts())
    if (item.UUID() == uuid) return &item;
  return nullptr;
}

// Null for an unknown UUID as well as for an item whose boost ID the factory doesn't know.
Data_Shop::Boost Data_Shop::GetBoostConfigByUUID(const std::string& uuid) {
  const Shop_Boost_Item_Data* item = GetPurchased(uuid);
  return item ? Factory_Shop::GetBoost(item->BoostID()) : nullptr;
}

int Data_Shop::GetPurchasedCount(const std::string& boostID) {
  return static_cast<int>(
      std::ranges::count(PurchasedBoosts(), boostID, &Shop_Boost_Item_Data::BoostID));
}

// With a limit of 10 and 4 owned, 6 remain. A player who owns more than the limit, say 12, gets 0
// and not -2.
int Data_Shop::GetRemainingStock(const Shop_Boost_Asset& config) {
  if (config.MaxStock() <= 0) return INT_MAX;
  return std::max(config.MaxStock() - GetPurchasedCount(config.ID()), 0);
}

void Data_Shop::BoostItemPurchased(const Shop_Boost_Asset& config) {
  Shop_Boost_Item_Data item(NewGuid(), config.ID());
  Instance()._purchasedBoosts.push_back(item);
  // The item is stored and marked as unseen before the event, because listeners rebuild their
  // lists and dots from this state.
  MarkBoostItemUnseen();
  // The event points to a local copy, so listeners must not keep the pointer after the call.
  StaticBus<Event_Shop_Boost_Item_Purchased>::Post({.ordered = &item});
}

// ---- Equipped boosts

int Data_Shop::BoostCapacity() { return Factory_Shop::BoostItemCapacity(); }

bool Data_Shop::IsBoostEquipped(const std::string& uuid) {
  return std::ranges::find(EquippedBoosts(), uuid) != EquippedBoosts().end();
}

// The result is a share to add, not a full factor: boosts of 5 and 10 percent give 0.15, and no
// boosts give 0. Unknown ones are skipped.
double Data_Shop::EquippedBoostMultiplier() {
  double percent = 0;
  for (const std::string& uuid : EquippedBoosts())
    if (Boost boost = GetBoostConfigByUUID(uuid)) percent += boost->BoostValue();
  return percent / 100;
}

// Positive if a is stronger. The tier decides first, so a higher tier with 5 percent beats a lower
// one with 50. This relies on the values of Ranking_Type rising with the tier.
int Data_Shop::CompareStrength(const Shop_Boost_Asset& a, const Shop_Boost_Asset& b) {
  int tiers = static_cast<int>(a.Ranking()) - static_cast<int>(b.Ranking());
  return tiers != 0 ? tiers : a.BoostValue() - b.BoostValue();
}

namespace {

struct Wearable {
  std::string uuid;
  Data_Shop::Boost boost;
};

// Leaves out items whose boost is unknown and keeps the order of the rest, so callers can use each
// boost without a test.
std::vector<Wearable> WithTheirBoosts(const std::vector<std::string>& uuids) {
  std::vector<Wearable> known;
  for (const std::string& uuid : uuids)
    if (Data_Shop::Boost boost = Data_Shop::GetBoostConfigByUUID(uuid))
      known.push_back({uuid, boost});
  return known;
}

}  // namespace

void Data_Shop::EquipBoost(const std::string& uuid) {
  std::vector<std::string>& equipped = Instance()._equippedBoosts;
  Boost boost = GetBoostConfigByUUID(uuid);
  if (!boost || IsBoostEquipped(uuid)) return;
  if (std::cmp_less(equipped.size(), BoostCapacity())) {
    equipped.push_back(uuid);
  } else {
    // Takes off the weakest one, preferably of another kind.
    std::vector<Wearable> worn = WithTheirBoosts(equipped);
    if (worn.empty()) return;
    std::ranges::stable_sort(worn, [](const Wearable& a, const Wearable& b) {
      return CompareStrength(*a.boost, *b.boost) < 0;
    });
    // If worn are A with 5 percent and B with 10 in the same tier, a new A replaces B, although
    // the old A is weaker. Only if all are of the new kind does the weakest go. The new boost's
    // own strength isn't considered.
    auto victim = std::ranges::find_if(
        worn, [&](const Wearable& item) { return item.boost->ID() != boost->ID(); });
    if (victim == worn.end()) victim = worn.begin();
    // Replaced where it stands, so the other worn boosts keep their places.
    std::ranges::replace(equipped, victim->uuid, uuid);
  }
  StaticBus<Event_Shop_Boost_Equipped>::Post();
}

void Data_Shop::EquipBestBoost() {
  std::vector<std::string> owned;
  for (const Shop_Boost_Item_Data& item : PurchasedBoosts()) owned.push_back(item.UUID());
  std::vector<Wearable> best = WithTheirBoosts(owned);
  std::ranges::stable_sort(best, [](const Wearable& a, const Wearable& b) {
    return CompareStrength(*a.boost, *b.boost) > 0;
  });
  // With a capacity of 2, boosts of 5, 20 and 10 percent in one tier leave 20 and 10. A negative
  // capacity counts as 0.
  best.resize(std::min(best.size(), static_cast<size_t>(std::max(BoostCapacity(), 0))));
  std::vector<std::string>& equipped = Instance()._equippedBoosts;
  equipped.clear();
  for (const Wearable& item : best) equipped.push_back(item.uuid);
  StaticBus<Event_Shop_Boost_Equipped>::Post();
}

void Data_Shop::UnequipBoost(const std::string& uuid) {
  // Posts only if something was taken off, so an unknown UUID causes no redraw.
  if (std::erase(Instance()._equippedBoosts, uuid) > 0)
    StaticBus<Event_Shop_Boost_Equipped>::Post();
}

void Data_Shop::UnequipAll() {
  Instance()._equippedBoosts.clear();
  StaticBus<Event_Shop_Boost_Equipped>::Post();
}

// ---- The boost stand

static Shop_Boost_Slot_Data* FindSlot(std::vector<Shop_Boost_Slot_Data>& slots, int slotIndex) {
  // Searches by the stored index and not by position, since a restock can leave a slot out and
  // shift those after it.
  auto found = std::ranges::find(slots, slotIndex, &Shop_Boost_Slot_Data::SlotIndex);
  return found == slots.end() ? nullptr : &*found;
}

const Shop_Boost_Slot_Data* Data_Shop::GetSlot(int slotIndex) {
  return FindSlot(Instance()._boostSlots, slotIndex);
}

int Data_Shop::GetBoostRemainingStock(int slotIndex) {
  const Shop_Boost_Slot_Data* slot = GetSlot(slotIndex);
  return slot ? slot->RemainingStock() : 0;
}

// Takes no payment: the caller checks and pays the price. Both the slot's stock and the player's
// limit are tested before anything changes.
bool Data_Shop::TryPurchaseBoost(int slotIndex) {
  Shop_Boost_Slot_Data* slot = FindSlot(Instance()._boostSlots, slotIndex);
  if (!slot || slot->RemainingStock() <= 0) return false;
  Boost boost = Factory_Shop::GetBoost(slot->BoostID());
  if (!boost || GetRemainingStock(*boost) <= 0) return false;
  // Precedes the event from the next call, whose listeners read the slot's remaining stock.
  slot->Consume();
  BoostItemPurchased(*boost);
  return true;
}

void Data_Shop::EnsureBoostRestocked(bool grantInitialItem) {
  // A number of slots other than the stand displays also calls for a restock, whatever the timer
  // says. An empty list is the usual case.
  bool isFull = std::cmp_equal(BoostSlots().size(), Factory_Shop::BoostDisplaySlotCount());
  if (!isFull || GetSecondsUntilNextRestock() <= 0) RestockBoostSlots(grantInitialItem);
}

// A time that can't be read becomes the earliest possible one, which makes a restock due at once.
DateTime Data_Shop::ParseNextRestockUtc() {
  std::optional<int64_t> next = Clock::ParseDate(Instance()._boostNextRestockUtc->Value());
  return next ? UtilsTime::FromUnixSeconds(*next) : DateTime::min();
}

double Data_Shop::GetSecondsUntilNextRestock() {
  DateTime now = UtilsApp::NowUTC(), next = ParseNextRestockUtc();
  // Returning here also keeps that earliest time out of the subtraction below, where it could
  // overflow.
  if (next <= now) return 0;
  double left = std::chrono::duration<double>(next - now).count();
  // No restock sets a time further away than one interval. With an interval of 300 seconds, 4000
  // left means that the clock has changed, and the restock is due now.
  bool isFromWrongClock = left > Factory_Shop::BoostRestockIntervalSeconds();
  return isFromWrongClock ? 0 : left;
}

void Data_Shop::RestockBoostSlots(bool grantInitialItem) {
  Data_Shop& block = Instance();
  Parlex::DataValue<int>& count = *block._boostRestockCount;
  // Has to be read before the count goes up and the slots are replaced.
  bool isFirst = count.Value() <= 0 && block._boostSlots.empty();
  count.SetValue(count.Value() + 1);
  // The count is already raised, so with a setting of 5 the special weights apply to restocks 5,
  // 10 and so on. The lower bound of 1 prevents a division by zero.
  bool useAlt = count.Value() % std::max(Factory_Shop::BoostAltWeightEvery(), 1) == 0;
  Weights weights = Factory_Shop::GetSlotWeights(useAlt);

  std::vector<Shop_Boost_Slot_Data> slots;
  for (int i = 0; i < Factory_Shop::BoostDisplaySlotCount(); ++i) {
    Ranking_Type ranking = isFirst ? Ranking_Type::Common : RollRanking(weights);
    Factory_Shop::Boosts choice = Factory_Shop::GetBoostsByRanking(ranking);
    if (choice.empty()) continue;
    const Boost& boost = ExtensionsList::GetRandom(choice);
    // The free boost is the one that also goes into the first slot, and only a player who owns
    // none gets it.
    if (isFirst && grantInitialItem && i == 0 && PurchasedBoosts().empty())
      BoostItemPurchased(*boost);
    Shop_Boost_Stock_Range range = Factory_Shop::GetBoostStockRange(ranking);
    // The upper end of Range is exclusive, hence the + 1: a range of 1 to 3 can give 3.
    slots.emplace_back(i, boost->ID(), Random::Global().Range(range.Min, range.Max + 1));
  }
  block._boostSlots = std::move(slots);
  std::string next = Clock::Iso(Clock::UtcSeconds() + Factory_Shop::BoostRestockIntervalSeconds());
  // Puts seven decimals before the closing character, so 12:00:00Z becomes 12:00:00.0000000Z.
  // ParseNextRestockUtc has to be able to read this form.
  next.insert(next.size() - 1, ".0000000");
  block._boostNextRestockUtc->SetValue(next);
  StaticBus<Event_Shop_Boost_Restocked>::Post({});
}

Ranking_Type Data_Shop::RollRanking(const Weights& weights) {
  if (weights.empty()) return Ranking_Type::Common;
  float sum = 0;
  for (const Shop_Boost_Rank_Weight& entry : weights) sum += std::max(entry.Weight, 0.0f);
  if (sum <= 0) return weights.front().Ranking;
  // With weights 70, 25 and 5, a random value of 0.8 gives a roll of 80. The running sum is 70
  // after the first entry and 95 after the second, so the second is chosen.
  float roll = sum * Random::Global().Value(), passed = 0;
  for (const Shop_Boost_Rank_Weight& entry : weights) {
    passed += std::max(entry.Weight, 0.0f);
    if (passed >= roll) return entry.Ranking;
  }
  // Reached only if rounding leaves the running sum just below the roll.
  return weights.back().Ranking;
}

}  // namespace Game
