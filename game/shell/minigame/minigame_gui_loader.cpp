#include "game/shell/minigame/minigame_gui_loader.h"

#include "base/ui/view/view_container.h"
#include "engine/core/type_registry.h"
#include "game/presentation/audio/bgm_helper.h"

namespace Game {

REGISTER_TYPE(Minigame_GUI_Loader, "Game.Minigame_GUI_Loader", Component);

namespace {

// The task belongs to no scene: a view that arrives after its scene has gone is closed at once.
Task<> OpenView(Ref<Minigame_GUI_Loader> loader, std::string reference, CancelToken token,
                std::function<void(Ref<Parlex::View>)> keep) {
  Ref<Parlex::View> view = co_await Parlex::ParlexViewHelper::PushAsync(reference, token);
  if (loader)
    keep(view);
  else if (view)
    view->Close();
}

}  // namespace

void Minigame_GUI_Loader::OnStart() {
  BGMHelper::Stop(1);
  if (_viewGUIReference.empty()) return;
  OpenView(this, _viewGUIReference, _cancelView,
           [this](const Ref<Parlex::View>& view) { _viewGUI = view; });
}

void Minigame_GUI_Loader::OnDestroy() {
  _cancelView.Cancel();
  if (_viewGUI) _viewGUI->Close();
}

}  // namespace Game
