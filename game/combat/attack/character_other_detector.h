#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// stand-in: who is near enough to be hit
class Character_OtherDetector : public MonoCached {};

}  // namespace Game
