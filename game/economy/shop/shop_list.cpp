/*
 * Drives the lists of the shop hub: a panel that keeps one row selected, and a row that sells,
 * equips and shows its state. The rows are made once at the start; from then on, each time the
 * panel is enabled or its tab is chosen, the equipped row is selected and scrolled to. A click in
 * a row goes back to the list, which moves the outline. The derived classes supply the rows, the
 * prices and what happens after payment.
 */
#include "game/economy/shop/shop_list.h"

#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "game/economy/daily/daily_login.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/shop/shop_all.h"
#include "game/economy/shop/shop_scroll_focus.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_currency.h"

namespace Game {

// ---- The panel

void Shop_List::Describe(Fields& fields) { fields("_scrollRect", _scrollRect); }

void Shop_List::OnCreate() {
  Shop_All_Content::ContentActivated().Add(this, &Shop_List::OnContentActivated);
}

void Shop_List::OnStart() {
  MakeRows();
  // Set only once the rows exist. OnEnable and the tab event can come earlier and do nothing until
  // then.
  _initialized = true;
  SelectEquipped(true);
}

void Shop_List::OnEnable() {
  if (_initialized) SelectEquipped(true);
}

// Calls off a scroll that is still waiting for the next frame, so that it does not reach for a
// list that is gone.
void Shop_List::OnDestroy() { _cancelToken.Cancel(); }

void Shop_List::OnContentActivated(Shop_All_Type type) {
  if (_initialized && type == Tab()) SelectEquipped(true);
}

void Shop_List::SelectEquipped(bool scroll) {
  if (_items.empty()) return;
  auto equipped = std::ranges::find_if(_items, [](const auto& row) { return row->IsEquipped(); });
  // With nothing equipped the first row is selected; the check above makes sure that there is one.
  Select(equipped == _items.end() ? _items.front() : *equipped, scroll);
}

void Shop_List::Select(const Ref<Shop_List_Row>& row, bool scroll) {
  if (!row) return;
  // The old outline goes off before the new one comes on. The other way round, selecting the same
  // row again would leave it without an outline.
  if (_selected) _selected->SetOutline(false);
  _selected = row;
  _selected->SetOutline(true);
  if (scroll) Shop_Scroll_Focus::FocusNextFrame(this, _scrollRect, row->GetRect(), _cancelToken);
}

// ---- A row

// The plates behind prices: dark behind white ones, pale behind red ones that are too expensive.
static constexpr Color kDarkPlate{0.15f, 0.19f, 0.36f, 1}, kPalePlate{0.89f, 0.91f, 0.96f, 1};

void Shop_List_Row::OnCreate() {
  if (_btnPreview) _btnPreview->clicked.Add(this, &Shop_List_Row::OnPreviewClick);
  _btnUnlock->clicked.Add(this, &Shop_List_Row::OnUnlockClick);
  // Equipping has two handlers: one moves the selection, the other does what the derived row
  // wants.
  _btnEquip->clicked.Add(this, &Shop_List_Row::SelectThis);
  _btnEquip->clicked.Add(this, &Shop_List_Row::OnEquipClick);
  // Rows without a gift button end here, so anything that every row needs must be wired above this
  // line.
  if (!_btnDailyLoginGet) return;
  _btnDailyLoginGet->clicked.Add(this, &Shop_List_Row::OnDailyLoginClick);
  Daily_Login::StateChanged().Add(this, &Shop_List_Row::UpdateButton);
  if (!_txtDailyLoginGet) _txtDailyLoginGet = _btnDailyLoginGet->GetInChildren<::Text>(true);
}

void Shop_List_Row::OnStart() {
  Data_Currency::Cup().OnValueChanged.Add(this, &Shop_List_Row::OnCupsChanged);
  // The subscription only reports later changes of the balance, so the first state is drawn by
  // hand.
  UpdateButton();
}

void Shop_List_Row::SetOutline(bool isShown) {
  if (_selectionOutline) _selectionOutline->SetActive(isShown);
}

// Shows at most one of four buttons: equip or equipped for an owned item, get or unlock for a
// locked one. A locked item that is no gift and has a negative price shows none of them.
void Shop_List_Row::UpdateButton() {
  bool isUnlocked = IsUnlocked();
  bool isGift = !isUnlocked && IsDailyLoginOnly();
  _btnEquip->Owner().SetActive(isUnlocked && !IsEquipped());
  _btnEquipped->Owner().SetActive(isUnlocked && IsEquipped());
  _btnUnlock->Owner().SetActive(!isUnlocked && !isGift && Price() >= 0);
  _txtPrice->SetContent(Factory_Localize_Number::Format(Price(), 2));
  // The exact price is enough: for a price of 500, a balance of 500 gives white text on the dark
  // plate, and 499 gives red on the pale one.
  bool canPay = Data_Currency::Cup().Value() >= Price();
  _txtPrice->SetColor(canPay ? Color::White : Color{1, 0, 0, 1});
  if (_pricePlate) _pricePlate->SetColor(canPay ? kDarkPlate : kPalePlate);
  if (_btnDailyLoginGet) _btnDailyLoginGet->Owner().SetActive(isGift);
  if (_txtDailyLoginGet) _txtDailyLoginGet->SetContent(Factory_Localize::Get("GET"));
}

void Shop_List_Row::SelectThis() {
  // No scrolling, since the player has just clicked this row and can see it.
  if (_owner) _owner->Select(this, false);
}

void Shop_List_Row::OnUnlockClick() {
  // Ownership is tested first, so a click on an owned item never gets as far as paying. OnBought
  // runs only after the payment has succeeded.
  if (IsUnlocked() || !Factory_Currency::TryPayCups(Price())) return;
  OnBought();
  SelectThis();
  UpdateButton();
}

void Shop_List_Row::OnDailyLoginClick() {
  // Tested again at the click, because the item may have been unlocked since the button was last
  // drawn.
  if (IsDailyLoginOnly() && !IsUnlocked()) Factory_DailyLogin::ShowPopup(Thing());
}

}  // namespace Game
