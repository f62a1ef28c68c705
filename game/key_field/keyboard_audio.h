#pragma once

#include "base/core/audio/audio_manager.h"

namespace Game {

// The clicks of one key field: spaced in time, few at once, with the sound that the player has
// equipped.
class Keyboard_Audio {
 public:
  void SetSpeed(float speed) { _currentSpeed = speed; }
  void TryPlay();
  void Stop();

 private:
  struct ActiveClip {
    Ref<Parlex::Audio::AudioScript> audio;
    Shared<Parlex::Audio::AudioConfig> sound;
    bool IsPlaying() const;  // players are reused for other sounds
  };

  bool MayPlayNow();
  void MakeRoom();

  std::vector<ActiveClip> _activeClips;  // the oldest first
  int _lastSfxIndex = -1;
  double _lastAudioTime = -999;
  float _currentSpeed = 0;
};

}  // namespace Game
