#pragma once

#include "engine/scene/component.h"

namespace Welkor {

// Marks the place on the screen where an ad in the game's own look may stand.
class WelkorNativeAdContainer : public Component {
  // stand-in: ads in the game's own look
};

}  // namespace Welkor
