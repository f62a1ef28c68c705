#pragma once

#include "base/core/components/mono_singleton.h"

namespace Game {

// Exists once in each scene that has views of its own.
class ViewListener : public Parlex::MonoSingleton<ViewListener> {
 public:
  bool PersistAcrossScenes() const override { return false; }
};

}  // namespace Game
