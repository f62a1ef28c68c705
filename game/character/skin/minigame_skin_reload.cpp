/*
 * Creating and destroying the component run the same check: a worn normal or VIP skin stays as it
 * is, while another type, or no skin, triggers the fallback.
 */
#include "game/character/skin/minigame_skin_reload.h"

#include "engine/core/type_registry.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Minigame_Skin_Reload, "Game.Minigame_Skin_Reload", Component);

void Minigame_Skin_Reload::EquipNormal() {
  Factory_Character::Skin worn = Factory_Character::GetEquipped();
  bool isAllowed = worn && (worn->Type() == Character_Skin_Type::Normal ||
                            worn->Type() == Character_Skin_Type::VIP);
  if (!isAllowed) Data_Character::FallbackLastNormalSkin();
}

}  // namespace Game
