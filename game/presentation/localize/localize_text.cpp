/*
 * Shows the translation of a key in its object's text when the component is created, when the key
 * is set and whenever the selected language changes.
 */
#include "game/presentation/localize/localize_text.h"

#include "engine/core/type_registry.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"

namespace Game {

REGISTER_TYPE(Localize_Text, "Game.Localize_Text", Component)
    .Callable("SetKey", &Localize_Text::SetKey);

void Localize_Text::Describe(Fields& fields) {
  Localize_Component::Describe(fields);
  fields("_key", _key);
}

void Localize_Text::OnCreate() {
  Apply();
  Locales::SelectedChanged().Add(this, &Localize_Text::Apply);
}

void Localize_Text::SetKey(std::string key) {
  _key = std::move(key);
  Apply();
}

void Localize_Text::Apply() {
  // Without a key the text keeps the content it was given in the scene.
  if (_key.empty()) return;
  if (Ref<::Text> text = Text()) text->SetContent(Factory_Localize::Get(_key));
}

std::vector<std::string> Localize_Text::GetAllKeys() {
  return {LocalizeKey::All.begin(), LocalizeKey::All.end()};
}

}  // namespace Game
