#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// stand-in: the floors of a tower
class Tower_Floor : public MonoCached {};

}  // namespace Game
