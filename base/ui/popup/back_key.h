#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace Parlex {

// Who covers the screen takes the back key. Only the one in front is asked, before anything else
// happens in the frame; one that can't answer yet swallows the key.
//   BackKey::Take(*this, [this] { Close(); });
class BackKey {
 public:
  // Until it leaves or has ended. In front is what is drawn on top, else who came last.
  static void Take(
      Component& owner, std::function<void()> answer = [] {});
  static void Leave(Component& owner);
};

}  // namespace Parlex
