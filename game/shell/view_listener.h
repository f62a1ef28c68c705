#pragma once

#include "base/core/components/mono_singleton.h"

namespace Game {

// Marks a scene that has views of its own. No scene of the game has one.
class ViewListener : public Parlex::MonoSingleton<ViewListener> {
 public:
  bool PersistAcrossScenes() const override { return false; }
};

}  // namespace Game
