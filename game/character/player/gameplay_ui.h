#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/shell_events.h"

namespace Parlex {
class Popup;
}

namespace Game {

// What a minigame shows on the screen besides the player's own controls. It is hidden at home, in
// cut scenes and while a popup is open.
class Gameplay_UI : public Parlex::MonoSingleton<Gameplay_UI> {
 public:
  // While it is set nothing shows the interface, until the player goes home.
  static bool ForceHide() { return *s_forceHide; }
  static void SetForceHide(bool on) { *s_forceHide = on; }

  void SetActive(bool active);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_root", _root); }
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void OnRequest(const Event_Gameplay_UI_SetActive* event) { SetActive(event->isActive); }
  void OnCutSceneStart(const Event_CutScene_Start*) { SetActive(false); }
  void OnCutSceneComplete(const Event_CutScene_Complete*) { SetActive(true); }
  void OnHomeReturn(const Event_Home_Return*);
  void OnPopupOpened(const Ref<Parlex::Popup>&);
  void OnPopupClosed(const Ref<Parlex::Popup>&);

  Ref<SceneObject> _root;

  static inline RunStatic<bool> s_forceHide;
};

// The same for a view. It hides only when asked to, because it may briefly coexist with the view of
// the next scene.
class Gameplay_UI_View : public Component {
 public:
  void Describe(Fields& fields) override { fields("_root", _root); }
  void OnCreate() override;

 private:
  void OnRequest(const Event_Gameplay_UI_SetActive* event) { _root->SetActive(event->isActive); }

  Ref<SceneObject> _root;
};

}  // namespace Game
