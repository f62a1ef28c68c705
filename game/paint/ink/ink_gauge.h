#pragma once

#include "engine/scene/component.h"

class Image;
class Text;

namespace Game {

class PKB_Ink_Can;

// Shows on the screen how much ink the player has left, and blinks when that is little.
class PKB_GUI_View : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override { Refresh(); }
  void OnUpdate() override { Refresh(); }

 private:
  void Refresh();
  void Warn(float ratio) const;

  Ref<Image> _inkProgressBar;
  Ref<::Text> _txtInkProgress;
  std::string _inkTitleKey = "PAINT", _inkUnitKey = "GAL";
  Ref<Image> _warning;
  float _warningThreshold = 0.15f;  // share of a full can
  float _warningBlinkSpeed = 4, _warningMaxAlpha = 1;

  Ref<PKB_Ink_Can> _playerInkCan;
};

}  // namespace Game
