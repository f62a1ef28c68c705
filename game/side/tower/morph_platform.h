#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// stand-in: the platforms of the camouflage tower that change their colour
class MorphPlatform : public MonoCached {};

}  // namespace Game
