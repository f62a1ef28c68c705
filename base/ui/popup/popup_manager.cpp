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

struct State {
  std::vector<Ref<Popup>> stack;  // the top one last
  Ref<Transform> root;
  Ref<::Canvas> canvas;
  Event<> rootUndefine;
  Event<const Ref<Popup>&> opened, closed;
};
RunStatic<State> s_popups;

}  // namespace

Event<>& PopupManager::EventRootUndefine() { return s_popups->rootUndefine; }
Event<const Ref<Popup>&>& PopupManager::EventPopupOpened() { return s_popups->opened; }
Event<const Ref<Popup>&>& PopupManager::EventPopupClosed() { return s_popups->closed; }

int PopupManager::Count() { return static_cast<int>(s_popups->stack.size()); }
Ref<Popup> PopupManager::Top() {
  return s_popups->stack.empty() ? Ref<Popup>() : s_popups->stack.back();
}

void PopupManager::PushToStack(const Ref<Popup>& popup) {
  if (Ref<Popup> top = Top()) top->SetEnabledForBackKey(false);
  s_popups->stack.push_back(popup);
  popup->SetEnabledForBackKey(true);
  s_popups->opened.Raise(popup);
}

void PopupManager::PopFromStack(const Ref<Popup>& popup) {
  auto& stack = s_popups->stack;
  bool isTop = Top() == popup;
  std::erase(stack, popup);
  if (!isTop) return;
  if (Ref<Popup> top = Top()) top->SetEnabledForBackKey(true);
  s_popups->closed.Raise(popup);
}

Ref<Popup> PopupManager::Create(const Ref<SceneObject>& popupTemplate) {
  Ref<Transform> root = Root();
  if (!root) Log::Warning("there is no canvas for popups: nobody will see this one");
  return CreateBelow(popupTemplate, root.Get());
}

Ref<Popup> PopupManager::Create(const Ref<SceneObject>& popupTemplate, Transform& specifiedRoot) {
  return CreateBelow(popupTemplate, &specifiedRoot);
}

Ref<Popup> PopupManager::CreateBelow(const Ref<SceneObject>& popupTemplate, Transform* root) {
  if (Scenes::IsTearingDown() || !Application::IsPlaying()) {
    Log::Warning("no popup opens while everything ends");
    return {};
  }
  if (!popupTemplate || !popupTemplate->Get<Popup>()) {
    Log::Error("a popup template needs a Popup on its root", popupTemplate.Get());
    return {};
  }
  Ref<SceneObject> made = Clone(popupTemplate, {.parent = root});
  if (made) made->GetTransform().SetAsLastSibling();
  return made ? made->Get<Popup>() : Ref<Popup>();
}

void PopupManager::SetRoot(const Ref<Transform>& target, bool force) {
  if (s_popups->root && !force) return;
  s_popups->root = target;
  s_popups->canvas = target ? target->GetInParents<::Canvas>(true) : Ref<::Canvas>();
}

// The canvas drawn on top wins, then the first one of the scene.
void PopupManager::FindRoot() {
  Ref<::Canvas> best;
  Ref<Transform> bestRoot;
  bool bestHasSetter = false;
  for (const Ref<::Canvas>& canvas : Scenes::FindAll<::Canvas>()) {
    if (canvas->Mode() != CanvasMode::Overlay || !canvas->IsActiveAndEnabled()) continue;
    Ref<PopupRootSetter> setter = canvas->GetInChildren<PopupRootSetter>();
    bool hasSetter = static_cast<bool>(setter);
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
  if (!s_popups->root) FindRoot();
  return s_popups->root;
}

Ref<::Canvas> PopupManager::Canvas() {
  if (!s_popups->canvas) Root();
  return s_popups->canvas;
}

void PopupRootSetter::OnStart() {
  OfferItself();
  PopupManager::EventRootUndefine().Add(this, &PopupRootSetter::OfferItself);
}
void PopupRootSetter::OfferItself() { PopupManager::SetRoot(&GetTransform()); }

}  // namespace Parlex
