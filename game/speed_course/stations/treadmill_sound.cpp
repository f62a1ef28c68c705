/*
 * Plays one looping choice from the treadmill sounds at a time, ending the previous one first.
 */
#include "game/speed_course/stations/treadmill_sound.h"

#include "engine/core/random.h"
#include "game/presentation/config/factory_audio.h"
#include "game/speed_course/timed_event/event_manager.h"

namespace Game {

void TreadmillSound::Play() {
  Stop();
  const Factory_Audio::Sounds& sounds = Factory_Audio::SfxTreadmill();
  int count = static_cast<int>(sounds.size());
  if (count == 0 || ZTL_MinigameEvent_SceneManager::HasInstance()) return;
  int drawn = count == 1 ? 0 : Random::Global().Range(0, count - 1);
  // Draws from one sound fewer and skips the last: after index 1 of three, a draw of 0 stays 0 and
  // 1 becomes 2.
  if (count > 1 && drawn >= _last) ++drawn;
  _last = drawn;
  _sound = sounds[static_cast<size_t>(drawn)];
  _audio = Parlex::Audio::AudioManager::Play(_sound, true);
}

void TreadmillSound::Stop() {
  if (_audio) _audio->TryStop(_sound);
  _audio = nullptr;
}

}  // namespace Game
