#include "game/character/skin/minigame_skin_reload.h"

#include "engine/core/type_registry.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Minigame_Skin_Reload, "Game.Minigame_Skin_Reload", Component);

void Minigame_Skin_Reload::EquipNormal() {
  auto skins = Factory_Character::SkinNormal();
  if (!skins.empty() && skins.front()) skins.front()->Equip();
}

}  // namespace Game
