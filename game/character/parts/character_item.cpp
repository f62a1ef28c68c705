/*
 * Moves items in and out of a character's hands and keeps speed, jump, fall and visibility in step
 * with them. Changes come from the availability value, from the equip event on the static bus, or
 * from direct calls to Equip. Equip first ends the old item's effects, then lets the skin take the
 * new one, and only then applies the new effects, because Release and Boost both ask the activator
 * what is held. Listeners of EventEquipped hear of it last, when all of that is in place.
 */
#include "game/character/parts/character_item.h"

#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_events.h"
#include "game/character/item/item_static.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Item, "Game.Character_Item", MonoCached);

constexpr float kFaintAlpha = 0.4f;  // of a player under a cape; NPCs are not seen at all

void Character_Item::OnCreate() {
  if (!Character()) return;
  Item_Static::IsItemAvailable().OnValueChanged.Add(this, &Character_Item::OnItemsAvailable);
  Parlex::StaticBus<Event_Item_Equipped>::Subscribe(this, &Character_Item::OnItemEquipped);
  Character()->EventRevive().Add(this, &Character_Item::OnRevive);
  if (Character()->Renderer())
    Character()->Renderer()->EventSkinBeforeReleased.Add(this, &Character_Item::OnSkinReleased);
}

bool Character_Item::CanCarry() { return Character_Extensions::IsSkinAllowEquipItem(Character()); }

Shared<Item_Info> Character_Item::Held() {
  Ref<Item_Activator> activator = Character_Extensions::ItemActivator(Character());
  return activator ? activator->EquippedInfo() : nullptr;
}

void Character_Item::OnRevive() {
  if (Character()->Animator()) Character()->Animator()->OnRevive();
}

// Null empties the hands and passes even while equipping is forbidden, since that check only
// concerns a real item.
void Character_Item::Equip(const Shared<Item_Info>& info) {
  if (!CanCarry() || (info && !IsEquipAllowed())) return;
  // The nested call carries null, so it skips this line and can't recurse further.
  if (info && info->IsAttackable() && Character()->ForceNoWeapon().Value()) return Equip(nullptr);
  // Has to come before the skin changes items: with the hands already empty, Release would return
  // early and leave the old boosts on.
  Release();
  if (const Ref<Character_Skin>& skin = Character()->Renderer()->Skin()) skin->DoEquipItem(info);
  ApplyCapeVisual(info);
  Boost();
  OnRevive();
  EventEquipped.Raise(info);
}

// `add` is a share on top of the normal pace: 0.5 makes the animator play at 1.5, and 0 removes
// the source again.
void Character_Item::SetSpeed(const std::string& source, float add) {
  if (Character()->Controller()) Character()->Controller()->SetMoveSpeedAddition(source, add);
  Ref<Character_Animator> animator = Character()->Animator();
  if (!animator) return;
  if (add == 0)
    animator->RemoveSpeedSource(source);
  else
    animator->SetSpeedSource(source, 1 + add);
}

void Character_Item::Boost() {
  Shared<Item_Info> item = Held();
  if (!item) return;
  if (auto spring = item.As<Item_Info_CoilSpring>(); spring && Character()->Controller()) {
    Character()->Controller()->SetJumpVerticalMultiplier("item", 1 + spring->JumpMultiplier);
    // A rate of 0.3 leaves 0.7 of the gravity; the clamp keeps rates above 1 from turning it
    // negative.
    Character()->Controller()->SetFallGravityMultiplier(1 - Clamp01(spring->FallDecreaseRate));
  }
  if (item->Type() == Item_Type::Shoes) {
    auto shoes = item.As<Item_Info_SpeedBoost>();
    SetSpeed(HashDictionary::ItemShoesSpeedSource, shoes ? shoes->SpeedMultiplier : 1);
  }
  if (auto weapon = item.As<Item_Info_Weapon>())
    SetSpeed(HashDictionary::ItemWeaponSpeedSource, weapon->SpeedMultiplier);
}

// Only the effects end here, the item itself stays in the hands. Both speed sources are cleared
// whatever the item was, as clearing an unused one changes nothing.
void Character_Item::Release() {
  if (!Held()) return;
  if (const Ref<CharacterKC>& controller = Character()->Controller()) {
    controller->SetJumpVerticalMultiplier("item", 1);
    controller->SetFallGravityMultiplier(1);
  }
  SetSpeed(HashDictionary::ItemShoesSpeedSource, 0);
  SetSpeed(HashDictionary::ItemWeaponSpeedSource, 0);
  ApplyCapeVisual(nullptr);
}

void Character_Item::ApplyCapeVisual(const Shared<Item_Info>& info) {
  const Ref<Character_Skin>& skin = Character()->Renderer()->Skin();
  if (!CanCarry() || !skin) return;
  float underCape = IsPlayer() ? kFaintAlpha : 0;
  // Anything but a cape, empty hands included, makes the figure fully visible again.
  skin->SetStealthAlphaImmediate(info.As<Item_Info_Cape>() ? underCape : 1);
}

void Character_Item::SetEquippedActive(bool active) {
  Ref<Item_Activator> activator = Character_Extensions::ItemActivator(Character());
  if (CanCarry() && activator) activator->SetEquippedActive(active);
}

void Character_Item::OnItemsAvailable(const bool& available) {
  if (!CanCarry() || !Character()->Renderer()->Skin()) return;
  if (!available)
    Equip(nullptr);
  else if (!IsPlayer())  // the player's item comes from Player_Renderer
    Equip(Item_Static::GetEquippableItem(Character()));
}

void Character_Item::OnItemEquipped(const Event_Item_Equipped* event) {
  if (!Character_Extensions::Is(Character(), event->character) || !CanCarry()) return;
  // A support item leaves the held one alone, but listeners are still told, with the item that is
  // in the hands.
  if (event->config && event->config->Class() == Item_Class::Support)
    EventEquipped.Raise(Held());  // the hands stay as they are
  else
    Equip(event->config ? event->config->BaseInfo() : nullptr);
  // Ignores the default weapon, which is only what remains when something else is put away.
  if (IsPlayer() && event->config && event->config != Factory_Item::DefaultWeapon())
    Item_Static::TellWhereToHold(event->config);
}

}  // namespace Game
