#pragma once

#include "engine/ui/button.h"

class Text;

namespace Game {

// Cups for watching an ad, a few times a day.
class Shop_Cup_Reward_Item : public Component {
 public:
  void UpdateTodayLeft();
  void UpdateValueText();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void Localize();
  void OnRewardClick();

  Ref<::Text> _txtValue, _txtLeft;
  Ref<Transform> _icon;  // where the cups start to fly
  Ref<::Button> _btnReward;
  bool _isAdAsked = false;
};

}  // namespace Game
