#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"

namespace Game {

class Booster_Asset;
class Character;
class Checkpoint;
class Gacha_Box_Asset;
class Item_Asset;

// A character has died, once per death.
struct Event_Character_Dead : Parlex::IEvent {
  const Ref<Character> character;
};

struct Event_Character_Revive : Parlex::IEvent {
  const Ref<Character> character;
};

// A character should continue from its stored checkpoint.
struct Event_Character_Revive_Checkpoint : Parlex::IEvent {
  const Ref<Character> character;
};

// Shows or hides a player's controls.
struct Event_Character_Control_Enable : Parlex::IEvent {
  const Ref<Character> character;
  const bool enable;
};

// A booster has started or ended.
struct Event_Character_Booster : Parlex::IEvent {
  const Ref<Character> character;
  const Shared<Booster_Asset> config;
  const bool isActive;
};

struct Event_Trampoline_Bounced : Parlex::IEvent {
  const Ref<Character> character;
  const float requiredVelocity;
};

// A trampoline has thrown a character, the player's or another. Posted by the character.
struct Event_Trampoline_Player_Bounced : Parlex::IEvent {
  const Ref<Character> character;
  const float requiredVelocity;
};

// The camera should go back to the player.
struct Event_Camera_Reset : Parlex::IEvent {};

struct Event_Checkpoint_Enter : Parlex::IEvent {
  const Ref<Checkpoint> checkpoint;
  const Ref<Character> character;
};

// The player's new model has been loaded.
struct Event_Player_Skin_Changed : Parlex::IEvent {
  const Ref<Character> character;
};

struct Event_Character_Killed_By : Parlex::IEvent {
  const Ref<Character> victim;
  const Ref<Character> killer;
};

// The player looks at a box that opens, without controls.
struct Event_Gacha_Box_Open : Parlex::IEvent {
  const Shared<Gacha_Box_Asset> config;
  const Shared<Item_Asset> item;  // what is inside, owned already
  const bool isDuplicate;
};

// The player has finished looking at the box.
struct Event_Gacha_Box_Open_End : Parlex::IEvent {};

}  // namespace Game
