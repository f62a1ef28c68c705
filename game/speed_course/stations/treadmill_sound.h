#pragma once

#include "base/core/audio/audio_manager.h"

namespace Game {

// The sounds while the player trains; never the same one twice in a row.
class TreadmillSound {
 public:
  void Play();  // silent during the timed event
  void Stop();

 private:
  Ref<Parlex::Audio::AudioScript> _audio;
  Shared<Parlex::Audio::AudioConfig> _sound;
  int _last = -1;
};

}  // namespace Game
