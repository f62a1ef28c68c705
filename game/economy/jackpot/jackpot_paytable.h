#pragma once

#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/economy/jackpot/jackpot_spin_asset.h"

namespace Game {

// One symbol with its chance, and with its amount if others look the same.
class Jackpot_Paytable_Item : public Component {
 public:
  void Initialize(const Shared<Jackpot_Spin_Asset>& asset);
  void Describe(Fields& fields) override;

 private:
  Ref<Image> _icon;
  Ref<::Text> _txtAmount, _txtRate;
  Color _jackpotColor{1, 0.45f, 0.05f, 1};
};

// All symbols of the machine, the rarest first. A button shows and hides them.
class Jackpot_Paytable : public Component {
 public:
  void SetVisible(bool isVisible);
  void Hide() { SetVisible(false); }
  void TableButton_OnClick() { SetVisible(!_isVisible); }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void ShowPanel(bool isShown, bool immediately = false);
  void BuildItems();

  Ref<::Button> _tableButton;
  Ref<SceneObject> _panel;  // fades if it has a UIGroup
  Ref<Transform> _content;
  Ref<Jackpot_Paytable_Item> _itemPrefab;
  bool _isVisible = false;
};

}  // namespace Game
