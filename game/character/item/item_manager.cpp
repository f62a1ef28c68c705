/*
 * Resets the item rules and ends loans when a minigame starts or ends, and ends loans by the life
 * when the player dies. Restore() can run more than once for one ending.
 */
#include "game/character/item/item_manager.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_static.h"

namespace Game {

REGISTER_TYPE(Item_Manager, "Game.Item_Manager", Parlex::MonoBase);

void Item_Manager::OnCreate() {
  MonoSingleton::OnCreate();
  // A surplus instance mustn't subscribe, or each event would be handled twice.
  if (!IsTheInstance()) return;
  Parlex::StaticBus<Event_Character_Dead>::Subscribe(this, &Item_Manager::OnCharacterDead);
  Parlex::StaticBus<Event_Home_Return>::Subscribe(this, &Item_Manager::OnHomeReturn);
}

void Item_Manager::OnStart() {
  MonoSingleton::OnStart();
  Restore();
}

// Needed too, because some ways home don't post the event.
void Item_Manager::OnDestroy() {
  MonoSingleton::OnDestroy();
  // While another instance lives, its rules must stay.
  if (!HasInstance()) Restore();
}

void Item_Manager::Restore() {
  Item_Static::Restore();
  Factory_Item::UpdatePerSession();
}

void Item_Manager::OnCharacterDead(const Event_Character_Dead* event) {
  if (event->character && event->character->IsPlayer()) Factory_Item::UpdatePerLives();
}

}  // namespace Game
