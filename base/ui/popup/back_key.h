#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace Parlex {

// Whatever covers the screen takes the back key. Only the frontmost taker is asked, before anything
// else happens in the frame; one that can't respond yet swallows the key.
//   BackKey::Take(*this, [this] { Close(); });
class BackKey {
 public:
  // Holds the key until the owner leaves or is destroyed. The frontmost taker is the one drawn on
  // top, or else the one that came last.
  static void Take(
      Component& owner, std::function<void()> answer = [] {});
  static void Leave(Component& owner);
};

}  // namespace Parlex
