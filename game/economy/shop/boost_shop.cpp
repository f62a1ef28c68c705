/*
 * Runs the boost shop: the place that opens it, its tabs, and the stand where boosts are bought
 * with cups. The stand keeps Data_Shop restocked while it is open and makes one cell for each
 * display slot. A cell knows its slot by index and looks up the slot and its boost in Data_Shop
 * and Factory_Shop, then redraws on restocks, purchases and changes in cups. A purchase goes
 * through Data_Shop, whose event updates the cells, the restock button and the tab of owned
 * boosts. Cells must be made after the first restock check, or there may be no slots to read.
 */
#include "game/economy/shop/boost_shop.h"

#include <cstdio>

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/economy/factory_ranking.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Shop_Boost_Trigger, "Game.Shop_Boost_Trigger", MonoCached);
// SetSelected is registered under a string, so whatever calls it by that name depends on the
// string and not on the name of the method.
REGISTER_TYPE(Shop_Boost_UI_Tab, "Game.Shop_Boost_UI_Tab", Parlex::UIButtonBase)
    .Callable("SetSelected", &Shop_Boost_UI_Tab::SetSelected);
REGISTER_TYPE(Shop_Boost_UI_Purchase, "Game.Shop_Boost_UI_Purchase", Component);
REGISTER_TYPE(Shop_Boost_UI_Purchase_Item, "Game.Shop_Boost_UI_Purchase_Item", Component);

using Parlex::StaticBus;
using Parlex::UINotificationText;

static const Color kRed{1, 0, 0, 1};

// ---- The place in the world

void Shop_Boost_Trigger::OnTriggerEnterFunc(Ref<Character> character) {
  // The stored popup also tells that the shop is already open from here, so a second entry doesn't
  // open another one. It is set inside the callback, not by the entry itself.
  if (!character->IsPlayer() || _popup) return;
  GameStatic::Player()->OpenAtPlace(
      [this] { _popup = Factory_Shop::ShowBoostShop(Shop_Boost_Tab_Type::Shop); });
}

void Shop_Boost_Trigger::OnTriggerExitFunc(Ref<Character> character) {
  if (!character->IsPlayer() || !_popup) return;
  _popup->Close();
  // Cleared so that the next entry can open the shop again.
  _popup = nullptr;
}

// ---- Tabs

static RunStatic<Ref<Transform>> s_itemTabTarget;

// Null until a tab of the Item type has been created, so callers have to test it.
Ref<Transform> Shop_Boost_UI_Tab::ItemTabTarget() { return *s_itemTabTarget; }

void Shop_Boost_UI_Tab::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_tabType", _tabType);
  fields("_frameOn", _frameOn);
  fields("_frameOff", _frameOff);
  fields("_onSelected", _onSelected);
  fields("_newDot", _newDot);
  fields("_notifyDuration", _notifyDuration);
}

void Shop_Boost_UI_Tab::OnCreate() {
  UIButtonBase::OnCreate();
  // Taken before any pulse can run, since each pulse starts from this size and returns to it.
  _baseScale = GetTransform().LocalScale();
  StaticBus<Event_Shop_Boost_Tab_Selected>::Subscribe(this, &Shop_Boost_UI_Tab::OnTabSelected);
  // The rest is only for the tab of owned boosts, the one with a dot to keep up to date and the
  // target for bought boosts.
  if (_tabType != Shop_Boost_Tab_Type::Item) return;
  *s_itemTabTarget = &GetTransform();
  StaticBus<Event_Shop_Boost_Item_Purchased>::Subscribe(this, &Shop_Boost_UI_Tab::OnItemPurchased);
  StaticBus<Event_Shop_Boost_Equipped>::Subscribe(this, &Shop_Boost_UI_Tab::OnEquipped);
  RefreshExistingNotification();
}

void Shop_Boost_UI_Tab::OnTabSelected(const Event_Shop_Boost_Tab_Selected* event) {
  if (event->tabType != _tabType) return;
  // Must come before SetSelected, which works out the dot again from this flag. In the other order
  // the dot would stay on for a purchase that the player is about to see.
  if (_tabType == Shop_Boost_Tab_Type::Item) Data_Shop::ClearBoostItemNotification();
  SetSelected(true);
}

void Shop_Boost_UI_Tab::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  SetSelected(true);
}

// Deselecting only swaps the frame. The authored event is raised on selection alone, and again if
// the tab was already selected.
void Shop_Boost_UI_Tab::SetSelected(bool isSelected) {
  Ref<Image> image = Button() ? Button()->Get<Image>() : nullptr;
  if (image && _frameOn && _frameOff) image->SetSprite(isSelected ? _frameOn : _frameOff);
  if (!isSelected) return;
  if (_tabType == Shop_Boost_Tab_Type::Item) RefreshExistingNotification();
  _onSelected.Raise();
}

void Shop_Boost_UI_Tab::RefreshExistingNotification() {
  if (!_newDot) return;
  bool hasRoom = std::cmp_less(Data_Shop::EquippedBoosts().size(), Data_Shop::BoostCapacity());
  bool hasSpare = std::ranges::any_of(Data_Shop::PurchasedBoosts(), [](const auto& item) {
    return !Data_Shop::IsBoostEquipped(item.UUID());
  });
  // An unseen purchase is enough here, even with no free place. Otherwise a spare boost must also
  // fit: with 2 of 3 places taken and 3 boosts owned the dot shows, with all 3 places taken and 4
  // owned it doesn't.
  _newDot->SetActive(Data_Shop::HasUnseenBoostItem() || (hasRoom && hasSpare));
}

void Shop_Boost_UI_Tab::ShowNewItemNotification() {
  constexpr float kCycle = 0.5f;
  if (_newDot) _newDot->SetActive(true);
  // A purchase during a pulse starts it anew. The size is reset first, or the new pulse would grow
  // from wherever the old one stopped.
  _notifyTween.Kill();
  GetTransform().SetLocalScale(_baseScale);
  // The default of 3 seconds gives 3 / 0.5 = 6 loops. A very short duration such as 0.2 would
  // round to 0, so at least one loop is kept.
  int cycles = std::max(static_cast<int>(std::nearbyint(_notifyDuration / kCycle)), 1);
  _notifyTween = Tween::Scale(GetTransform(), _baseScale * 1.06f, kCycle)
                     .SetEase(Ease::InOutSine)
                     .SetLoops(cycles, TweenLoop::Yoyo)
                     .OnComplete([this] { GetTransform().SetLocalScale(_baseScale); });
}

// ---- The boost stand

void Shop_Boost_UI_Purchase::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
  fields("_txtRestockTimer", _txtRestockTimer);
  fields("_btnAdsRestock", _btnAdsRestock);
  fields("_txtBtnAdsRestock", _txtBtnAdsRestock);
}

void Shop_Boost_UI_Purchase::OnCreate() {
  if (_btnAdsRestock) _btnAdsRestock->clicked.Add(this, &Shop_Boost_UI_Purchase::OnAdsRestockClick);
  if (_txtBtnAdsRestock) _txtBtnAdsRestock->SetContent(GameConstants::MsgButtonRestock());
  StaticBus<Event_Shop_Boost_Item_Purchased>::Subscribe(this,
                                                        &Shop_Boost_UI_Purchase::OnItemPurchased);
  RefreshRestockButton();
}

void Shop_Boost_UI_Purchase::OnStart() {
  // Comes before the cells are made, because Init reads the slots at once. The false means that a
  // restock from here never gives the free first boost.
  Data_Shop::EnsureBoostRestocked(false);
  for (int i = 0; i < Factory_Shop::BoostDisplaySlotCount(); ++i)
    Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()})->Init(i);
  RefreshTimer();
}

void Shop_Boost_UI_Purchase::OnUpdate() {
  // Checked in each update so that the stand restocks while the player watches. It precedes the
  // timer, which then shows the new waiting time instead of staying at zero.
  Data_Shop::EnsureBoostRestocked(false);
  RefreshTimer();
}

void Shop_Boost_UI_Purchase::RefreshTimer() {
  if (!_txtRestockTimer) return;
  int seconds = static_cast<int>(Data_Shop::GetSecondsUntilNextRestock());
  char time[32];
  // Fractions are cut off and minutes don't roll over into hours: 125.9 seconds reads 2:05, and
  // 3725 seconds reads 62:05.
  std::snprintf(time, sizeof time, "%d:%02d", seconds / 60, seconds % 60);
  _txtRestockTimer->SetContent(GameConstants::MsgShopBoostRestockTimer(time));
}

// Hides it from players who own as many of each boost as allowed: all new offers would be sold out.
void Shop_Boost_UI_Purchase::RefreshRestockButton() {
  if (!_btnAdsRestock) return;
  // A boost without a limit reports INT_MAX as its remaining stock, so a single one in the list
  // keeps the button visible.
  _btnAdsRestock->Owner().SetActive(std::ranges::any_of(
      Factory_Shop::BoostItems(),
      [](const auto& boost) { return boost && Data_Shop::GetRemainingStock(*boost) > 0; }));
}

void Shop_Boost_UI_Purchase::OnAdsRestockClick() {
  AdsHelper::ShowRewarded(
      [stand = Ref<Shop_Boost_UI_Purchase>(this)](bool isEarned) {
        if (!isEarned) return UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        // Done whether or not the stand still exists, so a player who has earned the restock gets
        // it even if the shop was closed during the ad. Only the label needs the stand.
        Data_Shop::ForceRestockNow();
        if (stand) stand->RefreshTimer();
      },
      AdsPlacement::Shop_Boost_Restock_Rewarded);
}

// ---- One offer

void Shop_Boost_UI_Purchase_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_txtRarity", _txtRarity);
  fields("_txtName", _txtName);
  fields("_icon", _icon);
  fields("_itemTabTarget", _itemTabTarget);
  fields("_flightCanvas", _flightCanvas);
  fields("_txtBoost", _txtBoost);
  fields("_txtStock", _txtStock);
  fields("_colorStockOutOfStock", _colorStockOutOfStock);
  fields("_grayscaleImages", _grayscaleImages);
  fields("_btnUnlockTrophy", _btnUnlockTrophy);
  fields("_txtTrophyPrice", _txtTrophyPrice);
}

void Shop_Boost_UI_Purchase_Item::OnCreate() {
  _btnUnlockTrophy->clicked.Add(this, &Shop_Boost_UI_Purchase_Item::OnBuyClick);
  // The template's colors count as the normal ones. They must be read before RefreshStock tints
  // the texts for the first time.
  _colorStockNormal = _txtStock->GetColor();
  _colorTrophyPriceNormal = _txtTrophyPrice->GetColor();
  // Also while its slot is empty, which hides the whole cell.
  StaticBus<Event_Shop_Boost_Restocked>::Subscribe(this, &Shop_Boost_UI_Purchase_Item::OnRestocked);
}

void Shop_Boost_UI_Purchase_Item::OnEnable() {
  using Item = Shop_Boost_UI_Purchase_Item;
  StaticBus<Event_Shop_Boost_Item_Purchased>::Subscribe(this, &Item::OnItemPurchased);
  Data_Currency::Cup().OnValueChanged.Add(this, &Item::OnCupsChanged);
  // Purchases and cups are not followed while the cell is hidden, so it redraws when it returns.
  // Before Init there is no boost to show yet.
  if (_config) Refresh();
}

void Shop_Boost_UI_Purchase_Item::OnDisable() {
  using Item = Shop_Boost_UI_Purchase_Item;
  StaticBus<Event_Shop_Boost_Item_Purchased>::Unsubscribe(this, &Item::OnItemPurchased);
  Data_Currency::Cup().OnValueChanged.Remove(this, &Item::OnCupsChanged);
}

void Shop_Boost_UI_Purchase_Item::Init(int slotIndex) {
  _slotIndex = slotIndex;
  Refresh();
}

void Shop_Boost_UI_Purchase_Item::OnItemPurchased(const Event_Shop_Boost_Item_Purchased* event) {
  // Compares the kind of boost, not the slot: the limit per player is shared, so two cells that
  // offer the same boost must both update.
  if (_config && event->ordered->BoostID() == _config->ID()) RefreshStock();
}

void Shop_Boost_UI_Purchase_Item::Refresh() {
  const Shop_Boost_Slot_Data* slot = Data_Shop::GetSlot(_slotIndex);
  _config = slot ? Factory_Shop::GetBoost(slot->BoostID()) : nullptr;
  // A slot that is missing or holds an unknown boost hides the cell. The restock event still
  // reaches it and can bring it back.
  Owner().SetActive(static_cast<bool>(_config));
  if (!_config) return;
  Ranking_Asset tier = Factory_Ranking::GetConfig(_config->Ranking());
  _txtRarity->SetContent(GameConstants::MsgRankingName(_config->Ranking()));
  _txtRarity->SetColor(tier.ColorText);
  _frame->SetSprite(tier.FrameLarge);
  _txtName->SetContent(Factory_Localize::Get(_config->Display()));
  if (_icon) _icon->SetSprite(_config->Thumbnail());
  _txtBoost->SetContent(GameConstants::MsgShopBoostValue(_config->BoostValue()));
  _btnUnlockTrophy->Owner().SetActive(true);
  _txtTrophyPrice->SetContent(Factory_Localize_Number::Format(_config->UnlockPrice(), 2));
  RefreshStock();
}

// The lower of what the slot has left and what the player may still own: with 3 in the slot, a
// limit of 10 and 9 owned, it is 1. Needs a _config, which it uses without a test.
int Shop_Boost_UI_Purchase_Item::StockForPlayer() const {
  return std::min(Data_Shop::GetBoostRemainingStock(_slotIndex),
                  Data_Shop::GetRemainingStock(*_config));
}

void Shop_Boost_UI_Purchase_Item::RefreshStock() {
  if (!_config) return;
  bool isSoldOut = StockForPlayer() <= 0;
  const Shop_Boost_Slot_Data* slot = Data_Shop::GetSlot(_slotIndex);
  // The first number is what this player can still buy, the second what the slot was filled with,
  // so a player near the limit can see 1/3 before buying anything here.
  _txtStock->SetContent(std::to_string(StockForPlayer()) + "/" +
                        std::to_string(slot ? slot->TotalStock() : 0));
  _txtStock->SetColor(isSoldOut ? _colorStockOutOfStock : _colorStockNormal);

  // Set in both cases, so that a cell that was sold out loses its gray look after a restock.
  Shared<Material> look = isSoldOut ? Factory_Config::MaterialGrayScale() : nullptr;
  if (Ref<Image> button = _btnUnlockTrophy->Get<Image>()) button->SetMaterial(look);
  for (const Ref<Image>& image : _grayscaleImages)
    if (image) image->SetMaterial(look);

  // Having exactly the price is enough: with 50 cups a price of 50 keeps its normal color.
  bool isTooDear = _config->UnlockType() == Currency_Type::Cup &&
                   Data_Currency::Cup().Value() < _config->UnlockPrice();
  _txtTrophyPrice->SetColor(isTooDear ? kRed : _colorTrophyPriceNormal);
}

void Shop_Boost_UI_Purchase_Item::OnBuyClick() {
  if (!_config) return;
  if (StockForPlayer() <= 0) return UINotificationText::Push(GameConstants::MsgOutOfStock());
  double price = _config->UnlockPrice();
  // The cups are checked first but taken only after Data_Shop has agreed to the purchase, so a
  // refused purchase costs nothing. Data_Shop itself knows nothing of the price.
  if (!Factory_Currency::CanPayCups(price) || !Data_Shop::TryPurchaseBoost(_slotIndex)) return;
  Factory_Currency::TryPayCups(price);
  // The purchase event has already redrawn the cell, but before the cups were paid. This time the
  // price color fits what is left.
  RefreshStock();
  PlayPurchaseAnimation();
  GameStatic::OnPurchaseSuccess();
}

void Shop_Boost_UI_Purchase_Item::PlayPurchaseAnimation() {
  constexpr float kDuration = 0.55f;
  // References set in the template win over the tab and canvas found at run time. If one is still
  // missing, only the animation is dropped, as the purchase is complete by now.
  Ref<Transform> target = _itemTabTarget ? _itemTabTarget : Shop_Boost_UI_Tab::ItemTabTarget();
  Ref<Canvas> canvas = _flightCanvas ? _flightCanvas : GetInParents<Canvas>();
  if (!_icon || !target || !canvas) return;
  Ref<SceneObject> flight = SceneObject::CreateRect("BoostPurchaseFlight", &canvas->GetTransform());
  Ref<Image> image = flight->Add<Image>();
  image->SetSprite(_icon->GetSprite());
  image->SetKeepsAspect(true);
  // The copy flies over the shop and must not catch taps meant for the buttons below it.
  image->SetTakesHits(false);
  RectTransform& rect = *flight->GetRect();
  rect.SetSize(_icon->GetRect()->Size());
  rect.SetPosition(_icon->GetTransform().Position());
  Tween::Move(rect, target->Position(), kDuration).SetEase(Ease::InOutQuad);
  // Both tweens last equally long, so the end of this one can also remove the copy when it reaches
  // the tab.
  Tween::Scale(rect, 0.35f, kDuration).SetEase(Ease::InOutQuad).OnComplete([flight] {
    Destroy(flight);
  });
}

}  // namespace Game
