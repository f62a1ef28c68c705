#pragma once

#include "base/core/components/mono_singleton.h"
#include "base/core/components/ui_button_base.h"
#include "base/ui/view/view.h"

namespace Parlex {

// Holds the stack of views over all scenes. The views of a scene end with it.
class ViewContainer : public MonoSingleton<ViewContainer> {
 public:
  // Loads a view's template and opens it on top. None while another push is under way, for a
  // file without a View, and when the scene changes or the token is cancelled meanwhile.
  Task<Ref<View>> PushAsync(std::string viewAsset, CancelToken token = {});

  Ref<View> GetTopView() const;
  int Count() const { return static_cast<int>(_views.size()); }

  bool PersistAcrossScenes() const override { return true; }
  void OnCreate() override;

 private:
  struct Entry {
    Ref<View> view;
    bool isBlocked = false;  // by a view above
  };
  class Transit;

  void OnViewClosing(const Ref<View>& view);
  void RevealTopView();
  void OnActiveSceneChanged(Ref<Scene> previous, Ref<Scene> next);

  std::vector<Entry> _views;  // the top one last
  bool _isTransiting = false;
  CancelToken _sceneToken;  // ends the pushes of a scene that is left
};

class ParlexViewHelper {
 public:
  static Task<Ref<View>> PushAsync(std::string viewAsset, CancelToken token = {});
};

// Opens a view when it is clicked.
class ViewButtonOpen : public UIButtonBase {
 public:
  Event<const Ref<View>&> eventViewOpened;  // none when the push was refused

  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;
  virtual void OnViewOpened(const Ref<View>&) {}

 private:
  Task<> PushView();
  std::string _view;
};

}  // namespace Parlex
