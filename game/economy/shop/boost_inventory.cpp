/*
 * Shows the player's boosts in two lists, the spare ones and the worn ones, and runs the button
 * that leads to them. Each list fills its cells from Data_Shop when it becomes visible and again
 * on purchase and equip events. A tap hands the cell's UUID to a Data_Shop function, which changes
 * the stored lists and posts an event, and that event brings the visible lists back to Refresh.
 * The lists keep only cells for reuse, so what is owned or worn is read afresh from Data_Shop.
 */
#include "game/economy/shop/boost_inventory.h"

#include "base/ui/popup/popup.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/economy/factory_ranking.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(Shop_Boost_Item, "Game.Shop_Boost_Item", Component);
REGISTER_TYPE(Shop_Boost_UI_Owned, "Game.Shop_Boost_UI_Owned", Component);
REGISTER_TYPE(Shop_Boost_UI_Equipped, "Game.Shop_Boost_UI_Equipped", Component);
REGISTER_TYPE(Shop_Boost_Inventory_Button, "Game.Shop_Boost_Inventory_Button",
              Parlex::UIButtonBase);

using Parlex::StaticBus;

// Compares by value although one side is unsigned: a capacity of -1 means no free place, where a
// plain < would turn it into a huge number.
static bool HasFreePlace() {
  return std::cmp_less(Data_Shop::EquippedBoosts().size(), Data_Shop::BoostCapacity());
}

// ---- A cell

void Shop_Boost_Item::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_frame", _frame);
  fields("_thumbnail", _thumbnail);
  fields("_txtBoost", _txtBoost);
  fields("_goEquipped", _goEquipped);
  fields("_newDot", _newDot);
  fields("_frameEmpty", _frameEmpty);
  fields("_button", _button);
}

void Shop_Boost_Item::OnCreate() {
  // Uses the button from the template, then one on the same object, and adds one as a last resort,
  // so that the subscription below has a target.
  if (!_button) _button = Get<::Button>();
  if (!_button) _button = Owner().Add<::Button>();
  if (!_button->TargetGraphic()) _button->SetTargetGraphic(_frame);
  _button->clicked.Add(this, &Shop_Boost_Item::HandleClick);
}

void Shop_Boost_Item::HandleClick() {
  if (!_uuid.empty() && _onClick) _onClick(std::string(_uuid));  // the click refills this cell
}

// Both a missing item and a boost ID that the factory doesn't know give the empty look. In the
// second case the UUID is kept, so a tap still reaches the action and can take such an item off.
void Shop_Boost_Item::Init(const Shop_Boost_Item_Data* data, Action onClick) {
  _uuid = data ? data->UUID() : "";
  _onClick = onClick;
  Shared<Shop_Boost_Asset> boost = data ? Factory_Shop::GetBoost(data->BoostID()) : nullptr;
  if (_root) _root->SetActive(static_cast<bool>(boost));
  if (_goEquipped) _goEquipped->SetActive(false);
  if (_newDot) _newDot->SetActive(boost && !Data_Shop::IsBoostEquipped(_uuid) && HasFreePlace());
  if (_frame)
    _frame->SetSprite(boost ? Factory_Ranking::GetConfig(boost->Ranking()).Frame : _frameEmpty);
  if (!boost) return;
  if (_thumbnail) _thumbnail->SetSprite(boost->Thumbnail());
  if (_txtBoost) _txtBoost->SetContent("+" + std::to_string(boost->BoostValue()) + "%");
}

// ---- Lists

void Shop_Boost_UI_List::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_txtTitle", _txtTitle);
  fields("_itemPrefab", _itemPrefab);
}

// Events are not heard while the list is hidden, so it catches up with a full Refresh each time it
// appears.
void Shop_Boost_UI_List::OnEnable() {
  StaticBus<Event_Shop_Boost_Item_Purchased>::Subscribe(this, &Shop_Boost_UI_List::OnItemPurchased);
  StaticBus<Event_Shop_Boost_Equipped>::Subscribe(this, &Shop_Boost_UI_List::OnEquipped);
  Refresh();
}

void Shop_Boost_UI_List::OnDisable() {
  StaticBus<Event_Shop_Boost_Item_Purchased>::Unsubscribe(this,
                                                          &Shop_Boost_UI_List::OnItemPurchased);
  StaticBus<Event_Shop_Boost_Equipped>::Unsubscribe(this, &Shop_Boost_UI_List::OnEquipped);
}

void Shop_Boost_UI_List::ShowCells(size_t count) {
  while (_items.size() < count)
    _items.push_back(Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()}));
  for (size_t i = 0; i < _items.size(); ++i) _items[i]->Owner().SetActive(i < count);
}

void Shop_Boost_UI_Owned::Refresh() {
  struct Entry {
    const Shop_Boost_Item_Data* item;
    Shared<Shop_Boost_Asset> boost;
  };
  // The entries point into the list of purchases, so they hold only until that list changes. They
  // are used up before this method returns.
  std::vector<Entry> spare;
  for (const Shop_Boost_Item_Data& item : Data_Shop::PurchasedBoosts())
    if (!Data_Shop::IsBoostEquipped(item.UUID()))
      if (Shared<Shop_Boost_Asset> boost = Factory_Shop::GetBoost(item.BoostID()))
        spare.push_back({&item, boost});
  std::ranges::stable_sort(spare, [](const Entry& a, const Entry& b) {
    return Data_Shop::CompareStrength(*a.boost, *b.boost) > 0;
  });

  // The title counts worn boosts too: with 3 owned and 1 worn it gets 3, while 2 cells are shown.
  if (_txtTitle)
    _txtTitle->SetContent(
        GameConstants::MsgShopBoostOwnedTitle(Data_Shop::PurchasedBoosts().size()));
  ShowCells(spare.size());
  for (size_t i = 0; i < spare.size(); ++i) _items[i]->Init(spare[i].item, &Data_Shop::EquipBoost);
}

void Shop_Boost_UI_Equipped::Describe(Fields& fields) {
  Shop_Boost_UI_List::Describe(fields);
  fields("_btnUnequipAll", _btnUnequipAll);
  fields("_btnEquipBest", _btnEquipBest);
}

void Shop_Boost_UI_Equipped::OnCreate() {
  if (_btnUnequipAll) _btnUnequipAll->clicked.Add(&Data_Shop::UnequipAll);
  if (_btnEquipBest) _btnEquipBest->clicked.Add(&Data_Shop::EquipBestBoost);
}

void Shop_Boost_UI_Equipped::Refresh() {
  const std::vector<std::string>& equipped = Data_Shop::EquippedBoosts();
  auto capacity = static_cast<size_t>(std::max(Data_Shop::BoostCapacity(), 0));
  if (_txtTitle)
    _txtTitle->SetContent(GameConstants::MsgShopBoostEquippedTitle(equipped.size(), capacity));
  ShowCells(capacity);
  // Places beyond the worn boosts get an empty cell: with a capacity of 3 and 2 worn, the third is
  // empty.
  for (size_t i = 0; i < capacity; ++i)
    _items[i]->Init(i < equipped.size() ? Data_Shop::GetPurchased(equipped[i]) : nullptr,
                    &Data_Shop::UnequipBoost);
}

// ---- The way in

void Shop_Boost_Inventory_Button::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_notify", _notify);
}

void Shop_Boost_Inventory_Button::Tick() {
  bool hasSpare = std::ranges::any_of(Data_Shop::PurchasedBoosts(), [](const auto& item) {
    return !Data_Shop::IsBoostEquipped(item.UUID());
  });
  bool isWaiting = hasSpare && (Data_Shop::HasUnseenBoostItem() || HasFreePlace());
  // This runs again and again, so the dot is touched only on a change. Until a boost first waits,
  // it stays as the template has it.
  if (isWaiting == _lastNotificationState) return;
  _lastNotificationState = isWaiting;
  if (_notify) _notify->SetActive(isWaiting);
}

void Shop_Boost_Inventory_Button::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  Factory_Shop::ShowBoostShop(Shop_Boost_Tab_Type::Item);
}

}  // namespace Game
