#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/npc/morph_color.h"

namespace Game {

class Character;
class Obs_GreenRedLight;

struct Event_Character_Party_Enter_DollLight : Parlex::IEvent {
  const Ref<Character> character;
  const Ref<Obs_GreenRedLight> light;
};

struct Event_Character_Party_Exit_DollLight : Parlex::IEvent {
  const Ref<Character> character;
  const Ref<Obs_GreenRedLight> light;
};

// Posted without an object.
struct Event_SNT_Snake_Appear : Parlex::IEvent {};

// Posted without an object.
struct Event_SNT_Snake_Leave : Parlex::IEvent {};

struct Event_Character_Morph_SwitchColor : Parlex::IEvent {
  const MorphColor color;
};

}  // namespace Game
