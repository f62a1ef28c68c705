#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The kinds of boosters. All stands for every kind.
enum class Booster_Type {
  JetPack = 0,
  Shoes = 1,
  All = 999,
};
ENUM_NAMES(Booster_Type, JetPack, Shoes, All)

struct Booster_Type_Helper {
  static constexpr Booster_Type Types[] = {Booster_Type::JetPack, Booster_Type::Shoes};
};

}  // namespace Game
