#pragma once

#include "base/core/components/mono_singleton.h"
#include "base/core/components/ui_button_base.h"
#include "base/ui/view/view.h"

namespace Parlex {

class ViewContainer : public BasicViewContainer<MonoSingleton<ViewContainer>, View> {
 public:
  void OnCreate() override;
};

class ParlexViewHelper {
 public:
  static Task<Ref<View>> PushAsync(std::string viewAsset, CancelToken token = {});
};

// Opens a view when it is clicked.
template <class View, class Helper>
class BasicViewButtonOpen : public UIButtonBase {
 public:
  Event<const Ref<View>&> eventViewOpened;  // none when the push was refused

  void Describe(Fields& fields) override {
    UIButtonBase::Describe(fields);
    fields("_view", _view);
  }

 protected:
  void Button_OnClick() override { PushView(); }
  virtual void OnViewOpened(const Ref<View>&) {}

 private:
  Task<> PushView() {
    Task<Ref<View>> push = Helper::PushAsync(_view);  // goes on if the click removes this button
    Ref<View> view = co_await push;
    eventViewOpened.Raise(view);
    OnViewOpened(view);
  }
  std::string _view;
};
class ViewButtonOpen : public BasicViewButtonOpen<View, ParlexViewHelper> {};

}  // namespace Parlex
