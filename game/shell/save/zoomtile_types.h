#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The kinds of treadmills.
enum class ZTL_Treadmill_Type {
  Normal = 0,
  Candy = 1,
  Chocolate = 2,
  Admin = 3,
  VIP = 4,
  Special = 8888,
};
ENUM_NAMES(ZTL_Treadmill_Type, Normal, Candy, Chocolate, Admin, VIP, Special)

// The timed events of a world.
enum class ZTL_Event_Type {
  CandyTreadmill = 0,
  AdminTreadmill = 1,
  X2Exp = 2,
  X5Exp = 3,
};
ENUM_NAMES(ZTL_Event_Type, CandyTreadmill, AdminTreadmill, X2Exp, X5Exp)

}  // namespace Game
