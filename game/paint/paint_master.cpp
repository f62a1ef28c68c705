/*
 * Puts state that is shared by the whole program into painting mode and takes it back at the end.
 * OnCreate sets mode, session and limits on skins; OnStart then applies the saved purchases to the
 * fields, the player, the workers and the roller. OnDestroy ends what would otherwise reach into
 * the next scene.
 */
#include "game/paint/paint_master.h"

#include "base/core/components/parlex_factory.h"
#include "engine/core/type_registry.h"
#include "game/character/player/gameplay_ui.h"
#include "game/character/skin/factory_character.h"
#include "game/key_field/keyboard_layout.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/keycap/keycap_lever.h"
#include "game/paint/paint_static.h"
#include "game/paint/paint_upgrade.h"
#include "game/shell/device/device_policy.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(PKB_Master, "Game.PKB_Master", Component);

void PKB_Master::Describe(Fields& fields) { fields("_toast", _toast); }

void PKB_Master::OnCreate() {
  Parlex::Core::ParlexFactory::SetUINotificationTextOverride(_toast);
  Minigame_Static::Type().SetValue(Minigame_Type::PaintKeyboard);
  Keyboard_Static::MODE().SetValue(Keyboard_Mode::Paint);
  PKB_Static::InitSession();
  Gameplay_UI::SetForceHide(true);
  Factory_Character::SetAllowedSkinType(Character_Skin_Type::Normal);
  Factory_Character::BlockSkinVIP();
  DevicePolicy::ApplyPaintKeyboardRenderPolicy();
}

void PKB_Master::OnStart() {
  PKB_Field::ApplyAll();
  PKB_Upgrade::ApplyWalkSpeed();
  PKB_Upgrade::ApplyWorkerSpeedToAll();
  PKB_Upgrade::ApplyRollSize();
  PKB_Item_RNG_Lever::PrewarmAllItemVisualPools();
}

void PKB_Master::OnDestroy() {
  // An empty object withdraws the override, so that messages stop going to this scene's toast.
  Parlex::Core::ParlexFactory::SetUINotificationTextOverride({});
  PKB_Static::CleanSession();
  // Other scenes read the same mode, and their keys would go on taking paint.
  Keyboard_Static::MODE().SetValue(Keyboard_Mode::Normal);
  DevicePolicy::RestorePaintKeyboardRenderPolicy();
}

}  // namespace Game
