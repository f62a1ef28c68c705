#pragma once

#include "base/ui/popup/popup_animations.h"
#include "legacy/widgets.h"

namespace Yarnkit {

using Parlex::PopupAnimation;
using Parlex::PopupAnimationFade;
using Parlex::PopupAnimationScale;

struct PopupRules {
  static constexpr float kDuration = 0.2f;
  static constexpr float kShortestPause = 0.05f;
  static constexpr bool kStartsAtZero = true;
  static constexpr bool kRemembersClose = false;
  static constexpr bool kKeepsSpeed = true;
};

class Popup : public Parlex::BasicPopup<MonoCached, PopupRules> {
 public:
  Popup() { _ignoreTimeScale = true; }

  void Describe(Fields& fields) override;

 protected:
  void JoinStack() override;
  void LeaveStack() override;
};

// The open popups of this framework.
class PopupManager {
 public:
  static Event<const Ref<Popup>&>& EventPopupOpened();
  static Event<const Ref<Popup>&>& EventPopupClosed();  // the top one only

  static Ref<Popup> Create(const Ref<SceneObject>& popupTemplate);  // none without a Popup on it
  // Unloads the template with the popup.
  static Task<Ref<Popup>> CreateAsync(std::string popupAsset);

  static Ref<Transform> Root();  // the first canvas unless set
  static void SetRoot(const Ref<Transform>& root);
};

// Marks the place below which popups are made.
class PopupRootSetter : public Component {
 public:
  void OnCreate() override { PopupManager::SetRoot(&GetTransform()); }
};

class PopupAnimationBackground : public Parlex::PopupAnimationBackground {
 public:
  PopupAnimationBackground() : Parlex::PopupAnimationBackground({0, 0, 0, 0.5f}) {}
};

// Opens a popup when it is clicked.
class UIButtonOpenPopup : public UIButtonBase {
 public:
  Event<const Ref<Popup>&> eventSpawnPopup;

  Ref<Popup> SpawnPopup();
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override { SpawnPopup(); }
  virtual void HandleSpawnPopup(const Ref<Popup>&) {}

 private:
  Ref<SceneObject> _popup;
};

}  // namespace Yarnkit
