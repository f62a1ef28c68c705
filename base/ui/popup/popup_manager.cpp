/*
 * Keeps the stack of open popups and the place where new ones are made. Create looks up the root
 * and clones the template below it; the popup itself joins the stack when it is enabled and leaves
 * it when it is disabled. A root is sought only when one is needed: handlers of rootUndefine, such
 * as PopupRootSetter, are asked first, then FindRoot searches the canvases.
 */
#include "base/ui/popup/popup_manager.h"

#include "base/ui/popup/popup.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"

namespace Parlex {

REGISTER_TYPE(PopupRootSetter, "Parlex.UIPopup.PopupRootSetter", Component);

namespace {

// SetRoot writes root and canvas together. Both turn empty when their objects are destroyed, and
// the next call of Root searches again.
struct State {
  PopupStack<Popup> stack;
  Ref<Transform> root;
  Ref<::Canvas> canvas;
  Event<> rootUndefine;
};
RunStatic<State> s_popups;

}  // namespace

Event<>& PopupManager::EventRootUndefine() { return s_popups->rootUndefine; }
Event<const Ref<Popup>&>& PopupManager::EventPopupOpened() { return s_popups->stack.opened; }
Event<const Ref<Popup>&>& PopupManager::EventPopupClosed() { return s_popups->stack.closed; }

int PopupManager::Count() { return s_popups->stack.Count(); }
Ref<Popup> PopupManager::Top() { return s_popups->stack.Top(); }

void PopupManager::PushToStack(const Ref<Popup>& popup) { s_popups->stack.Push(popup); }
void PopupManager::PopFromStack(const Ref<Popup>& popup) { s_popups->stack.Pop(popup); }

Ref<Popup> PopupManager::Create(const Ref<SceneObject>& popupTemplate) {
  Ref<Transform> root = Root();
  // Only a warning: the clone is still made, without a parent.
  if (!root) Log::Warning("there is no canvas for popups, so this one is invisible");
  return CreateBelow(popupTemplate, root.Get());
}

Ref<Popup> PopupManager::Create(const Ref<SceneObject>& popupTemplate, Transform& specifiedRoot) {
  return CreateBelow(popupTemplate, &specifiedRoot);
}

Ref<Popup> PopupManager::CreateBelow(const Ref<SceneObject>& popupTemplate, Transform* root) {
  if (Scenes::IsTearingDown() || !Application::IsPlaying()) {
    Log::Warning("no popup opens while a scene or the game ends");
    return {};
  }
  // Checked on the template, so a failure leaves no clone behind in the scene.
  if (!popupTemplate || !popupTemplate->Get<Popup>()) {
    Log::Error("a popup template needs a Popup on its root", popupTemplate.Get());
    return {};
  }
  Ref<SceneObject> made = Clone(popupTemplate, {.parent = root});
  // The popup opens within Clone, and a handler of OnOpenStart may already have destroyed it, for
  // instance with CloseForced(true).
  if (made) made->GetTransform().SetAsLastSibling();
  return made ? made->Get<Popup>() : Ref<Popup>();
}

void PopupManager::SetRoot(const Ref<Transform>& target, bool force) {
  // Without force the first root stays, so of several setters the first to offer itself wins.
  if (s_popups->root && !force) return;
  s_popups->root = target;
  s_popups->canvas = target ? target->GetInParents<::Canvas>(true) : Ref<::Canvas>();
}

// A canvas with a PopupRootSetter wins, then the one drawn on top, then the first of the scene.
void PopupManager::FindRoot() {
  Ref<::Canvas> best;
  Ref<Transform> bestRoot;
  bool bestHasSetter = false;
  for (const Ref<::Canvas>& canvas : Scenes::FindAll<::Canvas>()) {
    if (canvas->Mode() != CanvasMode::Overlay || !canvas->IsActiveAndEnabled()) continue;
    Ref<PopupRootSetter> setter = canvas->GetInChildren<PopupRootSetter>();
    bool hasSetter = static_cast<bool>(setter);
    // SortingOrder decides only between canvases that are alike in having a setter: one with a
    // setter at 0 beats one without at 5. On equal orders the strict comparison keeps the earlier
    // canvas.
    bool isBetter = !best || (hasSetter && !bestHasSetter) ||
                    (hasSetter == bestHasSetter && canvas->SortingOrder() > best->SortingOrder());
    if (!isBetter) continue;
    best = canvas;
    bestHasSetter = hasSetter;
    bestRoot = setter ? &setter->GetTransform() : &canvas->GetTransform();
  }
  if (bestRoot) SetRoot(bestRoot);
}

Ref<Transform> PopupManager::Root() {
  if (!s_popups->root) s_popups->rootUndefine.Raise();
  // Tested again, because a handler may just have set a root.
  if (!s_popups->root) FindRoot();
  return s_popups->root;
}

Ref<::Canvas> PopupManager::Canvas() {
  if (!s_popups->canvas) Root();
  return s_popups->canvas;
}

void PopupRootSetter::OnStart() {
  OfferItself();
  // Stays subscribed after the first offer, so it can step in when a later root is gone.
  PopupManager::EventRootUndefine().Add(this, &PopupRootSetter::OfferItself);
}
void PopupRootSetter::OfferItself() { PopupManager::SetRoot(&GetTransform()); }

}  // namespace Parlex
