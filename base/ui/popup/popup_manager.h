#pragma once

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

class Canvas;

namespace Parlex {

class Popup;

// The popups that are open, one on top of the other.
class PopupManager {
 public:
  static Event<>& EventRootUndefine();  // raised when no root is set; a handler should set one
  static Event<const Ref<Popup>&>& EventPopupOpened();
  static Event<const Ref<Popup>&>& EventPopupClosed();  // the top one only

  // Clones a template below the root; it is on the stack and opening when this returns. None for
  // a template without a Popup, and while a scene or the game ends.
  static Ref<Popup> Create(const Ref<SceneObject>& popupTemplate);
  static Ref<Popup> Create(const Ref<SceneObject>& popupTemplate, Transform& specifiedRoot);

  static int Count();
  static Ref<Popup> Top();

  static Ref<Transform> Root();  // searched for unless set
  static Ref<::Canvas> Canvas();
  static void SetRoot(const Ref<Transform>& target, bool force = false);

 private:
  friend class Popup;
  static Ref<Popup> CreateBelow(const Ref<SceneObject>& popupTemplate, Transform* root);
  static void PushToStack(const Ref<Popup>& popup);
  static void PopFromStack(const Ref<Popup>& popup);
  static void FindRoot();
};

// Marks the place below which popups are made.
class PopupRootSetter : public Component {
 public:
  void OnStart() override;

 private:
  void OfferItself();
};

}  // namespace Parlex
