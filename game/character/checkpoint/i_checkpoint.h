#pragma once

#include "engine/scene/transform.h"

namespace Game {

// Where a character starts, revives and is put back to.
class ICheckpoint {
 public:
  virtual ~ICheckpoint() = default;
  virtual int Index() const = 0;
  virtual Transform& Place() const = 0;
};

}  // namespace Game
