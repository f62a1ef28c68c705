#pragma once

#include "base/core/audio/audio_manager.h"

namespace Game {

// The background music, one track at a time. Its fades go on while the game's time stands still;
// a new request ends the fade that runs.
//   BGMHelper::Play(track, BGMHelper::DEFAULT_FADE_TIME);
class BGMHelper {
 public:
  static constexpr float DEFAULT_FADE_TIME = 1;  // seconds

  // Decodes a track in advance, because that takes long.
  static void Prepare(const Shared<Parlex::Audio::AudioConfig>& config);
  // Fades over to the track. If it was the last one requested, it simply goes on.
  static void Play(const Shared<Parlex::Audio::AudioConfig>& config, float fadeTime);
  static void Stop(float fadeTime);
  static void StopImmediately() { Stop(0); }

  // The track of the place: it plays at once, and again when an area or event is over. Both go on
  // where they stopped.
  static void SetDefaultBGM(const Shared<Parlex::Audio::AudioConfig>& config);
  static void ClearDefaultBGM();
  static void Fallback();  // silence without a default

  static void SetPitch(float pitch);    // of this and all later tracks
  static void SetVolume(float volume);  // 0 to 1, on top of the player's own setting
};

}  // namespace Game
