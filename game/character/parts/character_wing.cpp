#include "game/character/parts/character_wing.h"

#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_events.h"
#include "game/character/parts/character_item.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/wing/factory_wing.h"

namespace Game {

REGISTER_TYPE(Character_Wing, "Game.Character_Wing", MonoCached);

using Parlex::StaticBus;

void Character_Wing::OnCreate() {
  StaticBus<Event_Wing_Equip>::Subscribe(this, &Character_Wing::OnWingEquip);
  StaticBus<Event_Wing_Unequip>::Subscribe(this, &Character_Wing::OnWingUnequip);
  if (!Character()) return;
  if (Character()->Item()) Character()->Item()->EventEquipped.Add(this, &Character_Wing::Equip);
  if (const Ref<Character_Renderer>& renderer = Character()->Renderer()) {
    renderer->EventSkinLoaded.Add(this, &Character_Wing::OnSkinLoaded);
    renderer->EventSkinBeforeReleased.Add(this, &Character_Wing::OnSkinReleased);
  }
}

void Character_Wing::OnSkinLoaded(Ref<Character_Skin> skin) {
  Character_Skin_Type type = Character()->Renderer()->SkinAsset()->Type();
  if (type == Character_Skin_Type::Oddball) return Release(false);
  if (type != Character_Skin_Type::Tiny)
    Equip(skin && skin->ItemActivator() ? skin->ItemActivator()->EquippedInfo() : nullptr);
}

void Character_Wing::Equip(Shared<Item_Info> info) {
  if (!Character_Extensions::IsSkinAllowEquipItem(Character())) return Release(false);
  auto weapon = info.As<Item_Info_Weapon>();
  if (weapon && weapon->IncludedWing)
    StaticBus<Event_Wing_Equip>::Post({.config = weapon->IncludedWing, .character = Character()});
  else
    Release(true);
}

void Character_Wing::Release(bool releaseVisual) {
  if (!_equipped) return;
  if (releaseVisual)
    StaticBus<Event_Wing_Unequip>::Post({.config = _equipped, .character = Character()});
  else
    Wear(nullptr);
}
void Character_Wing::Wear(const Shared<Wing_Asset>& wing) {
  _equipped = wing;
  if (Character()->Controller())
    Character()->Controller()->SetJumpVerticalMultiplier("wing",
                                                         1 + (wing ? wing->JumpMultiplier() : 0));
}

void Character_Wing::OnWingEquip(const Event_Wing_Equip* event) {
  if (!Character_Extensions::Is(Character(), event->character)) return;
  const Ref<Character_Renderer>& renderer = Character()->Renderer();
  if (renderer && renderer->Skin()) {
    if (Factory_Wing::HasBuiltInWing(renderer->SkinAsset()))
      renderer->Skin()->ReleaseWing();
    else
      renderer->Skin()->SpawnWing(event->config);
  }
  Wear(event->config);
}

void Character_Wing::OnWingUnequip(const Event_Wing_Unequip* event) {
  if (!Character_Extensions::Is(Character(), event->character)) return;
  Wear(nullptr);
  const Ref<Character_Renderer>& renderer = Character()->Renderer();
  if (renderer && renderer->Skin()) renderer->Skin()->ReleaseWing();
}

}  // namespace Game
