#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/ui/popup/popup.h"

namespace Parlex {

// "No, thanks": appears some time after its popup has opened, and closes it. It acts once.
class PopupButtonNoThanks : public UIButtonBase {
 public:
  Event<> ActionOnClick;

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  Ref<Popup> _popup;  // none: the one it is in
  float _delay = 0.5f, _scaleDuration = 0.25f;
  Ease _ease = Ease::Linear;
  AuthoredEvent<> _eventOnClick;
  bool _wasClicked = false;
};

// Opens a popup when it is clicked.
class PopupButtonOpen : public UIButtonBase {
 public:
  Event<const Ref<Popup>&> eventSpawnPopup;

  Ref<Popup> SpawnPopup();
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;
  virtual void HandleSpawnPopup(const Ref<Popup>&) {}

 private:
  Ref<SceneObject> _popup;
};

}  // namespace Parlex
