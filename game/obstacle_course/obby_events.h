#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"

namespace Obby {

class Character;
class Obby_Checkpoint;

struct Event_EasyObby_Checkpoint : Parlex::IEvent {
  const Ref<Obby_Checkpoint> checkpoint;
  const Ref<Character> character;
};

// The course has been set up.
struct Event_EasyObby_Constructed : Parlex::IEvent {};

// The player has started the course again.
struct Event_Obby_Restart : Parlex::IEvent {};

}  // namespace Obby
