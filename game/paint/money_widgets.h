#pragma once

#include "engine/scene/component.h"
#include "game/paint/paint_events.h"
#include "game/presentation/ui/ui_button.h"

class Text;
class TextAnimation;

namespace Game {

// Shows by how much all earnings are multiplied.
class PKB_Money_Multiplier_Text : public Component {
 public:
  void Describe(Fields& fields) override { fields("_text", _text); }
  void OnCreate() override;
  void OnEnable() override { Refresh(); }
  void OnUpdate() override;

 private:
  static constexpr float UI_TICK_INTERVAL = 1;  // seconds
  void OnRebirth(const Event_PKB_Rebirth*) { Refresh(); }
  void Refresh();

  Ref<::Text> _text;
  float _tickTimer = 0;
};

// Doubles all money for an ad and shows how long that lasts.
class PKB_UI_Button_MoneyX2 : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override { UpdateUI(); }
  void OnUpdate() override;

 private:
  static constexpr float UI_TICK_INTERVAL = 0.2f;  // seconds
  void OnClick();
  void UpdateUI();

  Ref<UI_Button> _btn;
  Ref<::Text> _txtRemaining;
  Ref<TextAnimation> _txtRemainingAnimator;  // may be none
  float _tickTimer = 0;
};

}  // namespace Game
