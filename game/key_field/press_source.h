#pragma once

#include "game/character/character_component.h"

namespace Game {

// How fast somebody runs who presses keys.
class IKB_SpeedSource {
 public:
  virtual ~IKB_SpeedSource() = default;
  virtual float CurrentSpeedMax() = 0;
  virtual float BaseSpeedMax() = 0;  // without what it has gained
  virtual bool IsPlayer() = 0;
};

// Somebody whose steps paint keys.
class IKB_Painter {
 public:
  virtual ~IKB_Painter() = default;
  virtual bool HasInk() const = 0;
  virtual Color PaintColor() const = 0;
  virtual void OnPainted(int freshKeys) = 0;
};

// The speed of a game character.
class KB_SpeedSource_Game : public Character_Component, public IKB_SpeedSource {
 public:
  float CurrentSpeedMax() override;
  float BaseSpeedMax() override;
  bool IsPlayer() override { return Character() && Character_Component::IsPlayer(); }
};

}  // namespace Game
