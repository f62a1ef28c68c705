#pragma once

#include <functional>

#include "base/core/components/mono_cached.h"
#include "engine/render/renderer.h"

namespace Game {

// Lets a floor fade away some time after it was touched, and come back.
class PlatformFade : public MonoCached {
 public:
  Event<> EventFadeStarted;

  bool AllowsCollisionFade() const;
  // Times of -1 mean the platform's own. False when it fades already or may not.
  bool TryFade(float fadeDuration = -1, float appearDelay = -1, float fadeInDuration = -1);
  void Rebind(const Ref<MeshRenderer>& renderer);  // fades this one from now on
  void CopyConfigFrom(const PlatformFade& other);
  // Whoever takes over a fade gets its three times.
  void SetFadeRedirect(std::function<void(float, float, float)> redirect);
};

}  // namespace Game
