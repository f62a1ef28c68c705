#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

// Resets the level; in return, speed grows faster for good.
class ZTL_Rebirth_Popup : public Component {
 public:
  static int LevelToBeAllowedRebirth();  // for the next one
  static bool IsMaxRebirth();            // no more are possible

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override { UpdateUI(); }

 private:
  void UpdateUI();
  void OnRebirth();
  void OnSkip();
  static void Grant();
  void OnLevelChanged(const int&) { UpdateUI(); }
  void OnPointsChanged(const double&) { UpdateUI(); }

  Ref<::Text> _txtSpeedBefore, _txtSpeedAfter;
  Ref<SceneObject> _before, _swap, _after;
  Ref<Image> _progressFill;
  Ref<::Text> _progressText, _txtRebirth;
  Ref<UI_Button> _btnRebirth, _btnSkipRebirthReward;
  Ref<SceneObject> _levelLost;  // says what a rebirth costs

  Vec2 _beforePlace{0, 0};
  Vec3 _beforeScale{1, 1, 1};
  Vec2 _rebirthPlace{0, 0};  // of the rebirth button
};

}  // namespace Game
