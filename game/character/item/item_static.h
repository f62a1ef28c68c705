#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/task.h"
#include "game/character/item/item_asset.h"

namespace Game {

// What the current minigame allows players to do with items.
class Item_Static {
 public:
  static Parlex::DataValue<bool>& IsItemAvailable();
  static Parlex::DataValue<bool>& IsRollingAllowed();  // whether a new figure gets an item at once

  static const std::vector<Shared<Item_Asset>>& AvailableItems();  // for NPCs
  static void OverrideAvailableItems(std::vector<Shared<Item_Asset>> items);
  static void Restore();  // back to the minigame's own rules

  // The player's own item, or a random one for an NPC.
  static Shared<Item_Info> GetEquippableItem(const Ref<Character>& character);
  // On the course weapons stay in the bag.
  static bool CanPlayerHold(const Item_Asset& item);
  // Says where an item can be held, if not here. The message waits until the popups that it would
  // cover have closed.
  static Task<> TellWhereToHold(Shared<Item_Asset> item);
};

}  // namespace Game
