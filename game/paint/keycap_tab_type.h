#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The tabs of the keycap popup.
enum class PKB_Keycap_Tab_Type {
  Catalog = 0,
  Upgrade = 1,
};
ENUM_NAMES(PKB_Keycap_Tab_Type, Catalog, Upgrade)

}  // namespace Game
