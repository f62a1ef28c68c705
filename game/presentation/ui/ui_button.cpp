/*
 * Adds a click event and a grey look to the base button, keeping the look separate from whether it
 * can be clicked.
 */
#include "game/presentation/ui/ui_button.h"

#include "engine/core/type_registry.h"
#include "game/presentation/config/factory_config.h"

namespace Game {

REGISTER_TYPE(UI_Button, "Game.UI_Button", Parlex::UIButtonBase);

void UI_Button::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_others", _others);
}

void UI_Button::Button_OnClick() {
  // The base class handles the click before the listeners hear of it.
  UIButtonBase::Button_OnClick();
  OnClick.Raise();
}

void UI_Button::SetGrayscale(bool grey) {
  // Null takes the grey material off again, from the button's own graphic and from the listed
  // images alike.
  Shared<Material> look = grey ? Factory_Config::MaterialGrayScale() : nullptr;
  if (Ref<Graphic> own = Button() ? Button()->TargetGraphic() : nullptr) own->SetMaterial(look);
  for (const Ref<Image>& other : _others)
    if (other) other->SetMaterial(look);
}

void UI_Button::SetInteractable(bool interactable) {
  SetInteractableOnly(interactable);
  SetGrayscale(!interactable);
}

void UI_Button::SetInteractableOnly(bool interactable) {
  if (Ref<::Button> button = Button()) button->SetInteractable(interactable);
}

}  // namespace Game
