#pragma once

#include "base/core/components/config_asset.h"
#include "engine/render/texture.h"

namespace Game {

// The settings of the painting game.
class Factory_PaintKeyboard {
 public:
  static const Color& DefaultColor();  // of keys that nobody has painted
  static float ResetDelay();           // seconds a painted key keeps its colour
  static float ResetDuration();        // seconds it takes to lose it

  static Shared<Texture> PatternAtlas();  // none: plain colours only
  static Vec2 PatternAtlasGrid();         // columns, rows
  static int FindPatternArraySliceByColor(const Color& color);  // -1: no pattern
};

}  // namespace Game
