#pragma once

#include <vector>

#include "engine/core/ref.h"

class Transform;

// Where all sound comes out. Without a sound device everything is still mixed, in step with the
// frames, and clips play to their end.
class AudioOutput {
 public:
  static constexpr int kSamplesPerSecond = 48000;

  // A gain for all sound, separate from the player's settings.
  static float MasterGain();
  static void SetMasterGain(float gain);

  // Both are called every frame: `find` returns the listener, `findPlace` where the ears are when
  // they are somewhere else.
  static void SetListener(Ref<Transform> (*find)(), Ref<Transform> (*findPlace)() = nullptr);

  // Keeps the mixed samples, left and right in turn. Runs only without a window: there the
  // frames drive the mixing.
  static void BeginCapture();
  static std::vector<float> TakeCaptured();  // since the begin or the last taking
};
