#pragma once

#include <vector>

#include "base/core/components/ui_button_base.h"
#include "engine/ui/image.h"

namespace Game {

// The game's button: raises events for clicks, and can look grey.
class UI_Button : public Parlex::UIButtonBase {
 public:
  Event<> OnClick;

  void SetGrayscale(bool grey);
  void SetInteractable(bool interactable);  // grey when not
  bool Interactable() { return Button() && Button()->IsInteractable(); }
  void SetInteractableOnly(bool interactable);  // keeps its look

  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  std::vector<Ref<Image>> _others;  // turn grey with it
};

}  // namespace Game
