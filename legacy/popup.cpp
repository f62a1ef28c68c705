/*
 * Creates popups from templates below one root transform and keeps them in a stack of this
 * framework's own. The stack, its two events and the root share one state, which popups reach
 * through JoinStack and LeaveStack and other code through PopupManager. The button uses Create
 * directly, while CreateAsync first borrows a template by name and ties its use to the popup's
 * closing.
 */
#include "legacy/popup.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"

namespace Yarnkit {

REGISTER_TYPE(Popup, "Yarnkit.Popup", MonoCached)
    .Callable("Close", &Popup::Close)
    .Callable("CloseForced", &Popup::CloseForced)
    .Callable("SetEnabled", &Popup::SetEnabled);
REGISTER_TYPE(PopupRootSetter, "Yarnkit.PopupRootSetter", Component);
REGISTER_TYPE(PopupAnimationBackground, "Yarnkit.PopupAnimationBackground", PopupAnimation);
REGISTER_TYPE(UIButtonOpenPopup, "Yarnkit.UIButtonOpenPopup", UIButtonBase);

namespace {

struct State {
  Parlex::PopupStack<Popup> stack;
  Ref<Transform> root;
};
RunStatic<State> s_popups;

}  // namespace

// ---- Popups

void Popup::Describe(Fields& fields) {
  BasicPopup::Describe(fields);
  fields("_isLocked", _isLocked);
  fields("_deactiveOnClosed", _deactiveOnClosed);
}

void Popup::JoinStack() { s_popups->stack.Push(this); }
void Popup::LeaveStack() { s_popups->stack.Pop(this); }

// ---- The stack

Event<const Ref<Popup>&>& PopupManager::EventPopupOpened() { return s_popups->stack.opened; }
Event<const Ref<Popup>&>& PopupManager::EventPopupClosed() { return s_popups->stack.closed; }

void PopupManager::SetRoot(const Ref<Transform>& root) { s_popups->root = root; }

Ref<Transform> PopupManager::Root() {
  // Without a root set by SetRoot, the first canvas found serves and is kept for later calls.
  if (!s_popups->root) s_popups->root = &Scenes::FindFirst<Canvas>()->GetTransform();
  return s_popups->root;
}

Ref<Popup> PopupManager::Create(const Ref<SceneObject>& popupTemplate) {
  // A Popup further down in the template doesn't count, since the clone's root is asked for it
  // below.
  if (!popupTemplate || !popupTemplate->Get<Popup>()) {
    Log::Error("a popup template needs a Popup on its root", popupTemplate.Get());
    return {};
  }
  Ref<SceneObject> made = Clone(popupTemplate, {.parent = Root().Get()});
  // Later siblings are drawn over earlier ones, so the new popup covers those already there.
  made->GetTransform().SetAsLastSibling();
  return made->Get<Popup>();
}

Task<Ref<Popup>> PopupManager::CreateAsync(std::string popupAsset) {
  // The wait comes before the template is borrowed, so the caller never gets the popup within the
  // same frame.
  co_await WaitNextFrame();
  Shared<Template> file = Template::Borrow(popupAsset);
  Ref<Popup> popup = file ? Create(file->Root()) : nullptr;
  // A popup that is only deactivated when it closes goes with its template, too.
  std::function<void()> unload = [file, popup] { Destroy(Ref<SceneObject>(&popup->Owner())); };
  // The handler holds file, so the template stays borrowed while the handler exists.
  if (popup) popup->OnCloseEnd.Add(popup.Get(), unload);
  co_return popup;
}

// ---- The button

void UIButtonOpenPopup::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_popup", _popup);
}

Ref<Popup> UIButtonOpenPopup::SpawnPopup() {
  Ref<Popup> popup = PopupManager::Create(_popup);
  if (!popup) return {};
  // Listeners get the popup before HandleSpawnPopup does; if none was made, neither is called.
  eventSpawnPopup.Raise(popup);
  HandleSpawnPopup(popup);
  return popup;
}

}  // namespace Yarnkit
