/*
 * Fills the keycap popup: its tabs, the collection of keycaps and the upgrade entries. A tab click
 * only posts an event on a static bus, and tab buttons and panels each compare the event's type
 * with their own, so neither needs a reference to the other. They subscribe in OnCreate, and the
 * popup posts the first selection in OnStart. Collection cards redraw when enabled, when an unlock
 * changes and when luck changes, while upgrade entries recompute their texts and button state on
 * each Refresh.
 */
#include "game/paint/keycap/keycap_popup.h"

#include "engine/core/type_registry.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"

namespace Game {

REGISTER_TYPE(PKB_Keycap_Popup, "Game.PKB_Keycap_Popup", Component);
REGISTER_TYPE(PKB_Keycap_Tab, "Game.PKB_Keycap_Tab", Component);
REGISTER_TYPE(PKB_Keycap_Content, "Game.PKB_Keycap_Content", Component);
REGISTER_TYPE(PKB_Keycap_Collection, "Game.PKB_Keycap_Collection", Component);
REGISTER_TYPE(PKB_Keycap_UI_Item, "Game.PKB_Keycap_UI_Item", Component);
REGISTER_TYPE(PKB_Keycap_Upgrade_Item, "Game.PKB_Keycap_Upgrade_Item", Component);

using NumberText::Format;
using TabBus = Parlex::StaticBus<Event_PKB_Keycaps_TabSelected>;

// ---- Tabs

void PKB_Keycap_Popup::OnStart() { TabBus::Post({.tabType = PKB_Keycap_Tab_Type::Upgrade}); }

void PKB_Keycap_Tab::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_imgFrame", _imgFrame);
  fields("_spriteDefault", _spriteDefault);
  fields("_spriteSelected", _spriteSelected);
  fields("_type", _type);
}
void PKB_Keycap_Tab::OnCreate() {
  UIButtonBase::OnCreate();
  TabBus::Subscribe(this, &PKB_Keycap_Tab::OnTabSelected);
}
// The clicked tab doesn't highlight itself here; it gets its sprite through the same event as the
// others.
void PKB_Keycap_Tab::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  TabBus::Post({.tabType = _type});
}
void PKB_Keycap_Tab::OnTabSelected(const Event_PKB_Keycaps_TabSelected* event) {
  const Shared<Sprite>& sprite = event->tabType == _type ? _spriteSelected : _spriteDefault;
  // A tab without a sprite for the new state keeps the one it has.
  if (_imgFrame && sprite) _imgFrame->SetSprite(sprite);
}

void PKB_Keycap_Content::Describe(Fields& fields) {
  fields("_content", _content);
  fields("_type", _type);
}
void PKB_Keycap_Content::OnCreate() { TabBus::Subscribe(this, &PKB_Keycap_Content::OnTabSelected); }
void PKB_Keycap_Content::OnTabSelected(const Event_PKB_Keycaps_TabSelected* event) {
  // Only _content is switched. As long as that is a separate object, a hidden panel can still
  // receive the event that brings it back.
  if (_content) _content->SetActive(event->tabType == _type);
}

// ---- The collection

void PKB_Keycap_Collection::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
}
// Cards are made once, in the order of Items(). The prefab must carry its PKB_Keycap_UI_Item where
// Get finds it, because Init is called directly on the result.
void PKB_Keycap_Collection::OnStart() {
  for (const Shared<PKB_Item_Asset>& item : Factory_PaintKeyboard::Items())
    Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()})
        ->Get<PKB_Keycap_UI_Item>()
        ->Init(item);
}

void PKB_Keycap_UI_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_icon", _icon);
  fields("_txtRate", _txtRate);
  fields("_txtMoneyMultiplier", _txtMoneyMultiplier);
  fields("_lockedQuestionMark", _lockedQuestionMark);
  fields("_lockedMoneyText", _lockedMoneyText);
}

// An unlock changes the icon's tint, the question mark and the money text; luck changes the odds.
void PKB_Keycap_UI_Item::OnCreate() {
  PKB_Item_Asset::OnUnlockChanged().Add(this, &PKB_Keycap_UI_Item::Refresh);
  Data_PaintKeyboard::RollLuck().OnValueChanged.Add(this, &PKB_Keycap_UI_Item::OnLuckChanged);
}

void PKB_Keycap_UI_Item::Init(const Shared<PKB_Item_Asset>& config) {
  _config = config;
  Refresh();
}

void PKB_Keycap_UI_Item::Refresh() {
  // OnEnable also calls this, possibly before Init has supplied the item.
  if (!_config) return;
  const bool isUnlocked = _config->IsUnlocked();
  if (_frame) _frame->SetSprite(Factory_PaintKeyboard::GetRankFrame(_config->Rank()));
  if (_icon) {
    _icon->SetSprite(_config->Icon());
    _icon->SetColor(isUnlocked ? Color::White : Color::Black);
  }
  if (_lockedQuestionMark) _lockedQuestionMark->SetActive(!isUnlocked);
  // The odds follow the player's current luck and are shown for locked keycaps too.
  const double rolls = PKB_Item_RNG::RollsFor(*_config, PKB_Upgrade::CurrentRollLuck());
  if (_txtRate) _txtRate->SetContent(Factory_Localize::Get("1 in {0:N0}", {rolls}));
  if (_txtMoneyMultiplier)
    _txtMoneyMultiplier->SetContent(
        "+$" + (isUnlocked ? Format(_config->MoneyPerStep(), "0") : _lockedMoneyText));
}

// ---- Upgrades

void PKB_Keycap_Upgrade_Item::Describe(Fields& fields) {
  PKB_Upgrade_Entry::Describe(fields);
  fields("_type", _type);
  fields("_rollSpeedMaxGrayscaleImages", _rollSpeedMaxGrayscaleImages);
  fields("_rollSpeedNameKey", _rollSpeedNameKey);
  fields("_rollLuckNameKey", _rollLuckNameKey);
  fields("_rollSpeedLevelKey", _rollSpeedLevelKey);
  fields("_rollLuckLevelKey", _rollLuckLevelKey);
  fields("_freeLabelKey", _freeLabelKey);
  fields("_maxLabel", _maxLabel);
}

// False for a luck entry even when roll speed is at its limit, so such an entry is not greyed out
// for it.
bool PKB_Keycap_Upgrade_Item::IsRollSpeedMaxed() const {
  return _type == PKB_Keycap_Upgrade_Type::RollSpeed && PKB_Upgrade::IsRollSpeedMaxed();
}

void PKB_Keycap_Upgrade_Item::UpdateInteractable() {
  // Passing nullptr takes the grey material off again, so a refresh can go in either direction.
  for (const Ref<Image>& image : _rollSpeedMaxGrayscaleImages)
    if (image)
      image->SetMaterial(IsRollSpeedMaxed() ? Factory_Config::MaterialGrayScale() : nullptr);
  const double price =
      Factory_PaintKeyboard::RollSpeedUpgradePrice(Data_PaintKeyboard::RollSpeedLevel().Value());
  const bool isFree = _type == PKB_Keycap_Upgrade_Type::RollLuck;
  // Luck costs no money, so its button stays usable. Speed needs a level left to buy and enough
  // money; having exactly the price is enough.
  if (Button())
    Button()->SetInteractable(isFree ||
                              (!IsRollSpeedMaxed() && price <= PKB_Upgrade::Money().Value()));
}

void PKB_Keycap_Upgrade_Item::Refresh() {
  UpdateInteractable();
  if (_type == PKB_Keycap_Upgrade_Type::RollLuck) {
    const float luck = PKB_Upgrade::CurrentRollLuck();
    // With a luck of 1.5 and a step of 0.25 the entry reads "1.50x › 1.75x".
    Show(_rollLuckNameKey, _rollLuckLevelKey,
         Format(luck, "0.00x") + " › " +
             Format(luck + Factory_PaintKeyboard::RollLuckRewardStep(), "0.00x"),
         Factory_Localize::Get(_freeLabelKey));
    return;
  }
  const int level = Data_PaintKeyboard::RollSpeedLevel().Value();
  const bool isMaxed = IsRollSpeedMaxed();
  auto time = [](int at) { return Format(Factory_PaintKeyboard::RollTimeSeconds(at), "0.00s"); };
  // At the limit only the current time is shown, and the conditionals leave time(level + 1)
  // unevaluated, so no time past the last level is asked for. Below it, times of 2 and 1.8 seconds
  // give "2.00s › 1.80s".
  Show(_rollSpeedNameKey, isMaxed ? "" : _rollSpeedLevelKey,  // one number needs no wording
       isMaxed ? Format(PKB_Upgrade::CurrentRollTimeSeconds(), "0.00")
               : time(level) + " › " + time(level + 1),
       isMaxed ? Factory_Localize::Get(_maxLabel)
               : Factory_Localize_Number::CompactRounded(
                     Factory_PaintKeyboard::RollSpeedUpgradePrice(level), 2));
}

void PKB_Keycap_Upgrade_Item::OnClickUpgrade() {
  if (_type == PKB_Keycap_Upgrade_Type::RollLuck) {
    // The answer comes through a callback, by which time the popup may be gone, hence the checked
    // Ref instead of a bare this. The entry refreshes whatever the outcome.
    PKB_Upgrade::TryUpgradeRollLuckByAd([item = Ref(this)](bool) {
      if (item) item->Refresh();
    });
  } else {
    PKB_Upgrade::TryUpgradeRollSpeed();
    // A purchase changes the level, the next price and perhaps the limit, so the entry is redrawn
    // at once.
    Refresh();
  }
}

}  // namespace Game
