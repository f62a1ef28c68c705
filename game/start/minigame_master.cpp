/*
 * Turns the type set in the scene into rules that other code reads from shared state: key timing,
 * items, trails and allowed skins. This state outlives the scene, so each minigame has to set or
 * clear it itself on creation.
 */
#include "game/start/minigame_master.h"

#include "engine/core/type_registry.h"
#include "game/character/item/item_manager.h"
#include "game/character/item/item_static.h"
#include "game/character/skin/factory_character.h"
#include "game/character/skin/minigame_skin_reload.h"
#include "game/economy/gacha/gacha_box_popup.h"
#include "game/key_field/keyboard.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/towers/snake_tower/snt_tower_master.h"

namespace Game {

REGISTER_TYPE(Minigame_Master, "Game.Minigame_Master", Component);

// Tells the tower's interface whether a gacha box is open through a replaceable function, set
// before any scene can ask.
static const StartHook s_hidesSnakeTowerGUI(StartMoment::BeforeFirstScene, [] {
  SNT_Tower_GUI::IsBoxOpen = [] { return Gacha_Box_Popup::HasInstance(); };
});

void Minigame_Master::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_overrideKeyboardPressDuration", _overrideKeyboardPressDuration);
  fields("_pressDownDuration", _pressDownDuration);
  fields("_pressUpDuration", _pressUpDuration);
}

void Minigame_Master::OnCreate() {
  Minigame_Static::Type().SetValue(_type);
  if (_overrideKeyboardPressDuration)
    Keyboard::SetPressDurationOverride(_pressDownDuration, _pressUpDuration);
  else
    Keyboard::ClearPressDurationOverride();

  Item_Static::IsItemAvailable().SetValue(Minigame_Static::IsWeaponAllowedForType(_type));
  Minigame_Static::IsTrailAvailable().SetValue(_type != Minigame_Type::MonsterTower);
  using Skin = Character_Skin_Type;
  if (_type == Minigame_Type::MonsterTower)
    Factory_Character::SetAllowedSkinTypes({Skin::Normal, Skin::Oddball, Skin::Robot, Skin::VIP});
  if (_type == Minigame_Type::SnakeTower || _type == Minigame_Type::CamoTower) {
    // Starts from the full set, so that limits from an earlier game, such as the four kinds of
    // MonsterTower, don't carry over. VIP is taken out afterwards.
    Factory_Character::SetAllowedSkinType(Skin::All);
    Factory_Character::BlockSkinVIP();
  }

  // Lent items go back in every minigame. Earned monster skins may only be worn in the towers.
  Owner().Add<Item_Manager>();
  if (_type != Minigame_Type::MonsterTower && _type != Minigame_Type::SnakeTower &&
      _type != Minigame_Type::CamoTower)
    Owner().Add<Minigame_Skin_Reload>();
}

// The override is shared by all keyboards and would otherwise stay in force in the next scene.
void Minigame_Master::OnDestroy() { Keyboard::ClearPressDurationOverride(); }

}  // namespace Game
