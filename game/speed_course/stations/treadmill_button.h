#pragma once

#include "engine/text/text.h"
#include "game/presentation/ui/ui_button_focus.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/stations/treadmill.h"

namespace Game {

// Floats over the treadmill that the player stands at. A press starts the training, after a payment
// where one is needed.
class ZTL_Treadmill_Button : public UI_Button_Focus {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 protected:
  void Button_OnClick() override;

 private:
  static Ref<ZTL_Treadmill> Offered();
  void OnSelected(const Ref<ZTL_Treadmill>&) { Refresh(); }
  void Refresh();
  void ShowTexts();
  void ReplaceSign(const Ref<ZTL_Treadmill>& treadmill);
  static void Settle(const Ref<ZTL_Treadmill>& treadmill, const Ref<ZTL_Character>& racer,
                     bool isPaid);
  bool TryPurchase(const Ref<ZTL_Treadmill>& treadmill);

  Ref<SceneObject> _goAds, _goRunState, _goBuyState;
  Ref<::Text> _txtRun, _txtBuyRun;  // none: the first text below its state
  Ref<::Text> _txtCupPrice, _txtSpeed;
  Ref<ZTL_Treadmill> _withoutSign;
};

// Shows the treadmills that a timed event of the world brings, as long as it runs.
class ZTL_Treadmill_Builder : public Component {
 public:
  void Describe(Fields& fields) override { fields("_dictionary", _dictionary); }
  void OnCreate() override;

 private:
  void OnEventStart(const Event_ZTL_Event_Start* event);
  void OnEventEnd(const Event_ZTL_Event_End*) { HideAll(); }
  void HideAll();

  std::map<ZTL_Event_Type, Ref<SceneObject>> _dictionary;
};

}  // namespace Game
