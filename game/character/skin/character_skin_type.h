#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The kinds of skins. All stands for every kind.
enum class Character_Skin_Type {
  Normal = 0,
  Party = 1,
  Oddball = 2,
  Tiny = 101,
  Robot = 401,
  VIP = 888,
  All = 9999,
};
ENUM_NAMES(Character_Skin_Type, Normal, Party, Oddball, Tiny, Robot, VIP, All)

}  // namespace Game
