/*
 * Decides which wings a character wears and how high it jumps with them. Lending, equipping an
 * item and loading a skin all end in Choose, which works out the whole state afresh, so their
 * order doesn't matter.
 */
#include "game/character/parts/character_wing.h"

#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_events.h"
#include "game/character/parts/character_item.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/wing/factory_wing.h"

namespace Game {

REGISTER_TYPE(Character_Wing, "Game.Character_Wing", MonoCached);

void Character_Wing::OnCreate() {
  Parlex::StaticBus<Event_Wing_Equip>::Subscribe(this, &Character_Wing::OnWingEquip);
  Parlex::StaticBus<Event_Wing_Unequip>::Subscribe(this, &Character_Wing::OnWingUnequip);
  if (!Character()) return;
  if (Character()->Item())
    Character()->Item()->EventEquipped.Add(this, &Character_Wing::OnEquipped);
  if (Character()->Renderer())
    Character()->Renderer()->EventSkinLoaded.Add(this, &Character_Wing::OnSkinLoaded);
}

void Character_Wing::Choose() {
  Shared<Wing_Asset> wing = _lent;
  if (!wing && Character_Extensions::IsSkinAllowEquipItem(Character()))
    if (auto weapon = Character_Extensions::GetEquippedItem(Character()).As<Item_Info_Weapon>())
      wing = weapon->IncludedWing;

  // A multiplier of 0.25 gives 1.25, and no wing gives 1, which takes an earlier bonus back. This
  // comes before the check for a skin, so the jump doesn't wait for a figure to load; the wings
  // follow with EventSkinLoaded.
  if (const Ref<CharacterKC>& controller = Character()->Controller())
    controller->SetJumpVerticalMultiplier("wing", 1 + (wing ? wing->JumpMultiplier() : 0));
  if (!Character_Extensions::IsSkinAvailable(Character())) return;
  const Ref<Character_Renderer>& renderer = Character()->Renderer();
  // A skin with wings of its own gets no second pair, but keeps the higher jump.
  if (wing && !Factory_Wing::HasBuiltInWing(renderer->SkinAsset()))
    renderer->Skin()->SpawnWing(wing);
  else
    renderer->Skin()->ReleaseWing();
}

void Character_Wing::Lend(const Ref<Game::Character>& character, const Shared<Wing_Asset>& wing) {
  // The bus tells every Character_Wing of each event, so those of other characters are dropped
  // here. A null wing ends the loan and brings back the weapon's.
  if (!Character_Extensions::Is(Character(), character)) return;
  _lent = wing;
  Choose();
}

void Character_Wing::OnWingEquip(const Event_Wing_Equip* event) {
  Lend(event->character, event->config);
}
void Character_Wing::OnWingUnequip(const Event_Wing_Unequip* event) {
  Lend(event->character, nullptr);
}

}  // namespace Game
