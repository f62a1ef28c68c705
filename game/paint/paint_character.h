#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// A character of the painting game with its ink.
class PKB_Character : public MonoCached {
 public:
  Color Ink() const;
  bool HasInk() const;
  void ConsumeInk(int keys);
  void AddEarning(int keys);
};

}  // namespace Game
