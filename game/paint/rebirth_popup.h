#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

// Restarts the painting game; from then on money counts more. For an ad the player keeps
// everything.
class PKB_Rebirth_Popup : public Component {
 public:
  static double Requirement();  // money for the next rebirth

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override { UpdateUI(); }

 private:
  void OnMoneyChanged(const double&) { UpdateUI(); }
  void OnRebirth();
  void OnSkip();
  static void DoRebirth(bool fullReset);
  void UpdateUI();

  Ref<::Text> _txtWorkerBonus, _txtMoneyMultiplier;
  Ref<Image> _progressFill;
  Ref<::Text> _progressText;
  Ref<UI_Button> _btnRebirth, _btnSkipRebirth;
};

// Marks the way to the rebirth while the player can pay for one.
class PKB_Rebirth_Notify : public Component {
 public:
  void Describe(Fields& fields) override { fields("_goNoti", _goNoti); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnMoneyChanged(const double&) { UpdateNoti(); }
  void UpdateNoti();

  Ref<SceneObject> _goNoti;
};

}  // namespace Game
