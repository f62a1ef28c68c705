#pragma once

#include "engine/core/event.h"

namespace Game {

// What things that hang on a character can see of it.
class ICharacterEventSource {
 public:
  virtual ~ICharacterEventSource() = default;
  virtual bool IsPlayer() const = 0;
  virtual Event<>& EventDead() = 0;
  virtual Event<>& EventRevive() = 0;
  virtual Event<bool>& EventGroundedChanged() = 0;
  virtual bool IsGrounded() const = 0;
  virtual Event<float>& EventScaleChanged() = 0;
  virtual float CurrentScale() const = 0;
  virtual Event<>& EventMovedAway() = 0;  // by a teleport
};

}  // namespace Game
