/*
 * Builds a figure from the equipped skin's prefab and replaces it whenever the equipped ID
 * changes.
 */
#include "game/character/skin/equipped_figure.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Equipped_Figure, "Game.Equipped_Figure", Component);

void Equipped_Figure::OnStart() {
  Parlex::DataValue<std::string>& equipped = Data_Character::Equipped();
  equipped.OnValueChanged.Add(this, &Equipped_Figure::Dress);
  // The event reports only changes, so the present outfit is put on by hand.
  Dress(equipped.Value());
}

void Equipped_Figure::Dress(const std::string& id) {
  const Shared<Character_Skin_Asset> skin = Factory_Character::Get(id);
  // Tested before the old figure goes, so an unusable ID leaves that one standing.
  if (!skin || !skin->ReferencePrefab()) return;
  if (_figure) Destroy(_figure);
  _figure = ExtensionsGameObject::Create(skin->ReferencePrefab(), Ref<Transform>(&GetTransform()));
}

}  // namespace Game
