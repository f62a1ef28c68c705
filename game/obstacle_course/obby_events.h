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

// Posted without an object.
struct Event_EasyObby_Constructed : Parlex::IEvent {};

// Posted without an object.
struct Event_Obby_Restart : Parlex::IEvent {};

}  // namespace Obby
