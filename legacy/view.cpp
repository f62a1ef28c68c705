/*
 * Registers the view types by name, keeps the view container following scenes just while it is
 * enabled, and lets callers push a view without holding the container.
 */
#include "legacy/view.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(ViewTransitionEntity, "Yarnkit.ViewTransitionEntity", MonoCached);
REGISTER_TYPE(View, "Yarnkit.View", MonoCached).Callable("Close", &View::Close);
REGISTER_TYPE(ViewContainer, "Yarnkit.ViewContainer", MonoBase);
REGISTER_TYPE(UIButtonOpenView, "Yarnkit.UIButtonOpenView", UIButtonBase);

void ViewContainer::OnEnable() {
  MonoSingleton::OnEnable();
  FollowScenes();
}

void ViewContainer::OnDisable() {
  MonoSingleton::OnDisable();
  StopFollowingScenes();
}

// The container is looked up when the push starts, and the caller resumes once its push has
// finished.
Task<Ref<View>> ViewHelper::PushAsync(std::string viewAsset) {
  Ref<ViewContainer> container = ViewContainer::Instance();
  Ref<View> view = co_await container->PushAsync(viewAsset);
  co_return view;
}

}  // namespace Yarnkit
