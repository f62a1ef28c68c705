#include "base/ui/view/view_container.h"

#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/template.h"

namespace Parlex {

REGISTER_TYPE(ViewContainer, "Parlex.UIView.ViewContainer", MonoBase);
REGISTER_TYPE(ViewButtonOpen, "Parlex.UIView.ViewButtonOpen", UIButtonBase);

void ViewContainer::OnCreate() {
  MonoSingleton::OnCreate();
  if (IsTheInstance()) Scenes::ActiveChanged().Add(this, &ViewContainer::OnActiveSceneChanged);
}

// However a push ends, the next one is accepted.
class ViewContainer::Transit {
 public:
  explicit Transit(ViewContainer& container) : _container(&container) {
    container._isTransiting = true;
  }
  ~Transit() {
    if (_container) _container->_isTransiting = false;
  }
  Transit(const Transit&) = delete;
  Transit& operator=(const Transit&) = delete;

 private:
  Ref<ViewContainer> _container;
};

Task<Ref<View>> ViewContainer::PushAsync(std::string viewAsset, CancelToken token) {
  if (_isTransiting) co_return Ref<View>();
  Transit transit(*this);
  co_await WaitNextFrame(token, _sceneToken);  // also for what is loaded already
  Ref<SceneObject> viewTemplate = Template::Load(viewAsset);
  if (!viewTemplate || !viewTemplate->Get<View>()) {
    Log::Error("Failed to get View component from loaded asset: " + viewAsset, this);
    co_return Ref<View>();
  }
  Ref<View> view = Clone(viewTemplate, {.parent = &GetTransform()})->Get<View>();
  view->Owner().SetActive(false);
  if (!_views.empty() && _views.back().view) {
    _views.back().isBlocked = true;
    _views.back().view->Block();
  }
  _views.push_back({view});
  view->onCloseStart.Add(this, [this, view] { OnViewClosing(view); });
  view->onCloseEnd.Add(this, [this, view] {
    Destroy(Ref<SceneObject>(&view->Owner()));
    RevealTopView();
  });
  // One that is destroyed instead of closed leaves the stack all the same.
  view->Ending().Add(this, [this, view] {
    OnViewClosing(view);
    if (Application::IsPlaying()) RevealTopView();
  });
  view->Open();
  co_return view;
}

void ViewContainer::OnViewClosing(const Ref<View>& view) {
  std::erase_if(_views, [&view](const Entry& entry) { return entry.view == view || !entry.view; });
}

// Only a view that was blocked comes back; one that is still opening is left alone.
void ViewContainer::RevealTopView() {
  if (_views.empty() || !_views.back().isBlocked) return;
  _views.back().isBlocked = false;
  if (_views.back().view) _views.back().view->Reveal();
}

Ref<View> ViewContainer::GetTopView() const {
  return _views.empty() ? Ref<View>() : _views.back().view;
}

void ViewContainer::OnActiveSceneChanged(Ref<Scene>, Ref<Scene>) {
  _sceneToken.Cancel();
  Owner().SetActive(true);  // a cut scene that was cut short may have hidden it
  std::vector<Entry> old = std::exchange(_views, {});
  for (size_t i = old.size(); i-- > 0;)
    if (old[i].view) old[i].view->Close();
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

void ViewButtonOpen::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_view", _view);
}

void ViewButtonOpen::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  PushView();
}

Task<> ViewButtonOpen::PushView() {
  Ref<View> view = co_await ParlexViewHelper::PushAsync(_view);
  eventViewOpened.Raise(view);
  OnViewOpened(view);
}

}  // namespace Parlex
