#pragma once

#include "base/ui/popup/popup.h"

class Button;

namespace Game {

// The settings popup. In a minigame it also has the way home.
class Settings : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void GoHome();

  Ref<::Button> _btnHome;
  Ref<RectTransform> _rtBoard, _rectTitle;
  Vec2 _boardSizeDelta{650, 545};  // heights of the board with and without the way home
};

}  // namespace Game
