#pragma once

#include "game/character/character_component.h"
#include "game/key_field/index_texture.h"

namespace Game {

// The speed of a runner who presses keys.
class IKB_SpeedSource {
 public:
  virtual ~IKB_SpeedSource() = default;
  virtual float CurrentSpeedMax() = 0;
  virtual float BaseSpeedMax() = 0;  // without levels and upgrades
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

// A foot, a paw or a roller on the keys.
struct KeyTouch {
  Vec3 place{0, 0, 0};  // in the world
  int radiusCells = 1;  // 1: the 2 x 2 keys around the place, 2: the 4 x 4
  float downSpeed = 0;  // whole presses a second
  bool isHeard = false;
  Ref<IKB_Painter> by = {};
};

// The paint that a touch leaves on keys.
struct KeyPaint {
  Rgba8 color;
  bool sticks = true;  // false without ink: then keys are only pressed
  bool presses = true;
};

// The speed of a game character.
class KB_SpeedSource_Game : public Character_Component, public IKB_SpeedSource {
 public:
  float CurrentSpeedMax() override;
  float BaseSpeedMax() override;
  bool IsPlayer() override { return Character() && Character_Component::IsPlayer(); }
};

}  // namespace Game
