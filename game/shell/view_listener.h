#pragma once

#include "base/core/components/mono_singleton.h"

namespace Game {

// Stands in scenes that have views of their own, once per scene.
class ViewListener : public Parlex::MonoSingleton<ViewListener> {
 public:
  bool PersistAcrossScenes() const override { return false; }
};

}  // namespace Game
