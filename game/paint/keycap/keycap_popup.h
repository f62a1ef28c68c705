#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/paint/keycap/keycap_item.h"
#include "game/paint/paint_events.h"
#include "game/paint/upgrade/upgrade_entry.h"

namespace Game {

// The player's keycaps, and what makes rolling them better. It opens on the upgrades.
class PKB_Keycap_Popup : public Component {
 public:
  void OnStart() override;
};

// A tab's button.
class PKB_Keycap_Tab : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnTabSelected(const Event_PKB_Keycaps_TabSelected* event);

  Ref<Image> _imgFrame;
  Shared<Sprite> _spriteDefault, _spriteSelected;
  PKB_Keycap_Tab_Type _type = PKB_Keycap_Tab_Type::Catalog;
};

// What a tab shows.
class PKB_Keycap_Content : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnTabSelected(const Event_PKB_Keycaps_TabSelected* event);

  Ref<SceneObject> _content;
  PKB_Keycap_Tab_Type _type = PKB_Keycap_Tab_Type::Catalog;
};

// Lists all keycaps that there are.
class PKB_Keycap_Collection : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<ScrollView> _scrollRect;
  Ref<SceneObject> _itemPrefab;  // a template with a PKB_Keycap_UI_Item
};

// One keycap, with its odds; a black shape until it was rolled.
class PKB_Keycap_UI_Item : public Component {
 public:
  void Init(const Shared<PKB_Item_Asset>& config);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

 private:
  void OnLuckChanged(const float&) { Refresh(); }
  void Refresh();

  Ref<Image> _frame, _icon;
  Ref<::Text> _txtRate, _txtMoneyMultiplier;
  Ref<SceneObject> _lockedQuestionMark;
  std::string _lockedMoneyText = "???";
  Shared<PKB_Item_Asset> _config;
};

enum class PKB_Keycap_Upgrade_Type { RollSpeed = 0, RollLuck = 1 };
ENUM_NAMES(PKB_Keycap_Upgrade_Type, RollSpeed, RollLuck)

// Faster rolls for money, up to a limit, or luckier ones for an ad.
class PKB_Keycap_Upgrade_Item : public PKB_Upgrade_Entry {
 public:
  void Refresh() override;
  void Describe(Fields& fields) override;

 protected:
  void UpdateInteractable() override;
  void OnClickUpgrade() override;

 private:
  bool IsRollSpeedMaxed() const;

  PKB_Keycap_Upgrade_Type _type = PKB_Keycap_Upgrade_Type::RollSpeed;
  std::vector<Ref<Image>> _rollSpeedMaxGrayscaleImages;
  std::string _rollSpeedNameKey = "ROLL_SPEED", _rollSpeedLevelKey = "UPGRADE_LEVEL_ROLL_SPEED";
  std::string _rollLuckNameKey = "ROLL_LUCK", _rollLuckLevelKey = "UPGRADE_LEVEL_ROLL_LUCK";
  std::string _freeLabelKey = "FREE", _maxLabel = "MAX";
};

}  // namespace Game
