#pragma once

#include "engine/text/text.h"
#include "game/presentation/ui/ui_button.h"

class TextAnimation;

namespace Game {

class ZTL_Character;

// The course's own part of the screen: the speed boost of ads, with its next step and the time
// left, and the timed event of the world.
class ZTL_GUI : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  // A line of text that is only written when it has changed.
  struct Line {
    Ref<::Text> text;
    Ref<TextAnimation> animation;
    Ref<SceneObject> ground = {};                 // the board behind it, if any
    void Show(const std::string& content) const;  // an empty text hides the line
  };

  void OnBoostClicked();
  void Refresh();
  void RefreshBoost(ZTL_Character& racer);
  Ref<ZTL_Character> Racer();

  Ref<UI_Button> _btnSpeedBoost;
  Ref<::Text> _txtSpeedBoost;  // the next multiplier
  Line _remaining, _event;
  Ref<::Text> _bossChase;  // the time left; a child says what to do
  float _tickTimer = 0;
  Ref<ZTL_Character> _racer;
};

}  // namespace Game
