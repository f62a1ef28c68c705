#pragma once

#include "game/key_field/zoomtile_key_asset.h"

namespace Game {

// A moment of typing with a key sound, to hear it before it is bought. One at a time.
class ZTL_Key_SoundPreview {
 public:
  static constexpr float DEFAULT_DURATION = 1;  // seconds
  static constexpr float PREVIEW_SPEED = 5;     // metres a second of a runner who types this fast

  static float GetInterval();
  static void Play(const Shared<ZTL_Key_Asset>& config, float duration = DEFAULT_DURATION);
  static void Stop();
};

}  // namespace Game
