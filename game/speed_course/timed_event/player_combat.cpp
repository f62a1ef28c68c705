/*
 * Arms the player while an active timed event allows weapons, and changes the weapon as the kill
 * count grows. OnStart disarms first and EnterCombat arms a frame later; from then on changes of
 * the kill count choose the weapon, until the end of the event leads to ExitCombat. The flag
 * _isArmed links these steps: it decides whether there is anything to undo and whether a newly
 * loaded skin gets the weapon.
 */
#include "game/speed_course/timed_event/player_combat.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_asset.h"
#include "game/character/parts/character_animator.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/player/player_gui.h"
#include "game/character/skin/character_renderer.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_PlayerCombat, "Game.ZTL_MinigameEvent_PlayerCombat", MonoCached);

static void ShowAttackButton(bool isShown) {
  Ref<Player> player = GameStatic::Player();
  if (player && player->GUI()) player->GUI()->SetButtonAttackEnabled(isShown);
}

void ZTL_MinigameEvent_PlayerCombat::OnCreate() {
  _ztlCharacter = Get<ZTL_Character>();
  if (Character()->Renderer())
    Character()->Renderer()->EventSkinLoaded.Add(this,
                                                 &ZTL_MinigameEvent_PlayerCombat::OnSkinLoaded);
  Parlex::StaticBus<Event_ZTL_MinigameEvent_End>::Subscribe(
      this, &ZTL_MinigameEvent_PlayerCombat::OnEventEnd);
}

void ZTL_MinigameEvent_PlayerCombat::OnStart() {
  _ztlCharacter->SetNoWeapon();
  EnterCombat();
}

Task<> ZTL_MinigameEvent_PlayerCombat::EnterCombat() {
  // OnStart does not wait for this task. The active event is read after the pause, so one that is
  // set during the same frame is still found.
  co_await WaitNextFrame();
  const Shared<ZTL_MinigameEvent_Config> event = ZTL_Static::Now().ActiveMinigameEvent.Value();
  if (!event || !event->EnableWeaponEquip) co_return;
  _isArmed = true;
  ShowAttackButton(true);
  EquipEventWeapon(0);
  ZTL_Static::Now().MinigameEventBotKillCount.OnValueChanged.Add(
      this, &ZTL_MinigameEvent_PlayerCombat::OnKillCount);
}

void ZTL_MinigameEvent_PlayerCombat::ExitCombat() {
  // Without this check, an event that never armed the player would still take the weapon and hide
  // the button when it ends.
  if (!std::exchange(_isArmed, false)) return;
  ZTL_Static::Now().MinigameEventBotKillCount.OnValueChanged.Remove(
      this, &ZTL_MinigameEvent_PlayerCombat::OnKillCount);
  _ztlCharacter->SetNoWeapon();
  ShowAttackButton(false);
}

void ZTL_MinigameEvent_PlayerCombat::EquipEventWeapon(int level) {
  // The level is kept as asked for, before it is limited to the list, so OnSkinLoaded can repeat
  // the same request.
  _currentEvolutionLevel = level;
  const Shared<ZTL_MinigameEvent_Config> event = ZTL_Static::Now().ActiveMinigameEvent.Value();
  const int count = event ? static_cast<int>(event->WeaponEvolutions.size()) : 0;
  // Levels past the end keep the last weapon: with 3 weapons, level 5 gives index 2.
  const Shared<Item_Asset> weapon =
      count > 0 ? event->WeaponEvolutions[static_cast<size_t>(std::min(level, count - 1))]
                : nullptr;
  if (!weapon) return _ztlCharacter->SetNoWeapon();
  _ztlCharacter->SetWeaponEnabled();
  Character_Extensions::DoEquipItem(Character(), weapon->BaseInfo());
  const Shared<Item_Info_Weapon> info = weapon->BaseInfo().As<Item_Info_Weapon>();
  Character()->Animator()->SetHasWeapon(true);
  Character()->Animator()->SetAttackType(info ? info->AttackType : 1);
}

void ZTL_MinigameEvent_PlayerCombat::OnKillCount(const int&) {
  const Shared<ZTL_MinigameEvent_Config> event = ZTL_Static::Now().ActiveMinigameEvent.Value();
  // A kill count of 0 per step would divide by zero, so it means no upgrades. The division rounds
  // down: with 3 kills per step, 7 kills give level 2.
  if (event && !event->WeaponEvolutions.empty() && event->WeaponEvolutionKillCount > 0)
    EquipEventWeapon(ZTL_Static::Now().MinigameEventBotKillCount.Value() /
                     event->WeaponEvolutionKillCount);
}

void ZTL_MinigameEvent_PlayerCombat::OnSkinLoaded(Ref<Character_Skin>) {
  if (_isArmed) EquipEventWeapon(_currentEvolutionLevel);
}

}  // namespace Game
