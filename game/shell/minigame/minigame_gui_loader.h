#pragma once

#include "base/ui/view/view.h"

namespace Game {

// Opens the minigame's own interface and closes it with the scene.
class Minigame_GUI_Loader : public Component {
 public:
  void Describe(Fields& fields) override { fields("_viewGUIReference", _viewGUIReference); }
  void OnStart() override;
  void OnDestroy() override;

 private:
  std::string _viewGUIReference;  // a view's template
  CancelToken _cancelView;
  Ref<Parlex::View> _viewGUI;
};

}  // namespace Game
