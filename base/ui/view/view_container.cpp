/*
 * Registers the container and the button that opens views, and lets callers push a view without
 * looking for the container first.
 */
#include "base/ui/view/view_container.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(ViewContainer, "Parlex.UIView.ViewContainer", MonoBase);
REGISTER_TYPE(ViewButtonOpen, "Parlex.UIView.ViewButtonOpen", UIButtonBase);

void ViewContainer::OnCreate() {
  MonoSingleton::OnCreate();
  // A surplus container must not react to scene changes beside the real one.
  if (IsTheInstance()) FollowScenes();
}

Task<Ref<View>> ParlexViewHelper::PushAsync(std::string viewAsset, CancelToken token) {
  Ref<ViewContainer> container = ViewContainer::Instance();
  if (!container) {
    Log::Error("there is no ViewContainer for " + viewAsset);
    co_return Ref<View>();
  }
  Ref<View> view = co_await container->PushAsync(viewAsset, token);
  co_return view;
}

}  // namespace Parlex
