#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// stand-in: platforms that count down, fade away and come back, again and again
class Platform_Fade_Countdown : public MonoCached {};

}  // namespace Game
