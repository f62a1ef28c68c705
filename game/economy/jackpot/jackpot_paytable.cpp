/*
 * Fills a table with the symbols of the jackpot machine and opens or closes it. OnCreate hides the
 * panel without a fade and clones one row per symbol, so later toggles only switch visibility. The
 * button and the back key both go through SetVisible, which keeps the flag, the panel and the hold
 * on the back key in step.
 */
#include "game/economy/jackpot/jackpot_paytable.h"

#include "base/ui/popup/back_key.h"
#include "base/ui/widgets/ui_group.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/economy/factory_ranking.h"
#include "game/economy/jackpot/factory_jackpot.h"
#include "game/economy/jackpot/jackpot_spin_ui_item.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Jackpot_Paytable, "Game.Jackpot_Paytable", Component);
REGISTER_TYPE(Jackpot_Paytable_Item, "Game.Jackpot_Paytable_Item", Component);

void Jackpot_Paytable::Describe(Fields& fields) {
  fields("_tableButton", _tableButton);
  fields("_panel", _panel);
  fields("_content", _content);
  fields("_itemPrefab", _itemPrefab);
}

void Jackpot_Paytable::OnCreate() {
  _tableButton->clicked.Add(this, &Jackpot_Paytable::TableButton_OnClick);
  ShowPanel(false, true);
  BuildItems();
}

void Jackpot_Paytable::SetVisible(bool isVisible) {
  _isVisible = isVisible;
  ShowPanel(isVisible);
  if (isVisible)
    Parlex::BackKey::Take(*this, [this] { Hide(); });
  else
    Parlex::BackKey::Leave(*this);
}

void Jackpot_Paytable::ShowPanel(bool isShown, bool immediately) {
  if (!_panel) return;
  if (_panel == &Owner()) {  // the table itself stays on
    // Switching off its own object would also switch off this component, so its children are
    // switched instead.
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
      GetTransform().Child(i).Owner().SetActive(isShown);
  } else if (Ref<Parlex::UIGroup> group = _panel->Get<Parlex::UIGroup>()) {
    isShown ? group->Show() : group->Hide(immediately);
  } else {
    _panel->SetActive(isShown);
  }
}

void Jackpot_Paytable::BuildItems() {
  if (!_content || !_itemPrefab) return;
  // A copy, since the pool is shared and gets filtered and sorted here.
  Factory_Jackpot::SymbolPool symbols = Factory_Jackpot::Pool();
  std::erase(symbols, nullptr);
  // Symbols of the same ranking keep their order in the pool.
  std::ranges::stable_sort(symbols, std::greater(),
                           [](const auto& symbol) { return symbol->Ranking(); });
  for (const auto& symbol : symbols) Clone(_itemPrefab, {.parent = &*_content})->Initialize(symbol);
}

void Jackpot_Paytable_Item::Describe(Fields& fields) {
  fields("_icon", _icon);
  fields("_txtAmount", _txtAmount);
  fields("_txtRate", _txtRate);
  fields("_jackpotColor", _jackpotColor);
}

// Expects an asset; BuildItems has dropped the empty entries.
void Jackpot_Paytable_Item::Initialize(const Shared<Jackpot_Spin_Asset>& asset) {
  _icon->SetSprite(asset->Thumbnail());
  if (_txtAmount) {
    std::string amount = Jackpot_Spin_UI_Item::GetDisplayValue(*asset);
    _txtAmount->SetContent(amount);
    _txtAmount->Owner().SetActive(!amount.empty());
  }
  if (!_txtRate) return;
  // Without an override the claim type decides; with one, only the override does.
  bool isJackpot = asset->DisplayOverride() == Jackpot_Display_Override::None
                       ? asset->ClaimType() == Jackpot_Claim_Type::OnlyX3
                       : asset->DisplayOverride() == Jackpot_Display_Override::Jackpot;
  // 0 is a rate to show; only a negative one falls back to the real rate. 12.50 reads as 12.5%.
  float rate = asset->DisplayRate() >= 0 ? asset->DisplayRate() : asset->Rate();
  _txtRate->SetContent(isJackpot ? Factory_Localize::Get("JACKPOT")
                                 : Locales::Fill("{0:0.##}%", {rate}));
  _txtRate->SetColor(isJackpot ? _jackpotColor
                               : Factory_Ranking::GetConfig(asset->Ranking()).ColorText);
}

}  // namespace Game
