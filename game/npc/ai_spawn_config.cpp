/*
 * Keeps three lists of NPC groups and hands out the one for the device's tier; the middle list
 * also serves a tier that is neither High nor Low.
 */
#include "game/npc/ai_spawn_config.h"

#include "game/presentation/device/device.h"

namespace Game {

void AI_Spawn_Config::Group::Describe(Fields& fields) {
  fields("type", type);
  fields("count", count);
}

void AI_Spawn_Config::Describe(Fields& fields) {
  fields("_low", _low);
  fields("_middle", _middle);
  fields("_high", _high);
}

const AI_Spawn_Config::Groups& AI_Spawn_Config::Get() const {
  switch (Device::Tier()) {
    case DeviceTier::High: return _high;
    case DeviceTier::Low: return _low;
    default: return _middle;
  }
}

}  // namespace Game
