/*
 * Both messages pair a character with a light; their references are const, so one receiver can't
 * change them for the next.
 */
#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/ref.h"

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

}  // namespace Game
