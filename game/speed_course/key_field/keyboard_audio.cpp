/*
 * Plays one of the equipped key's sounds on request, limited in rate by the current speed and in
 * number by a maximum of clips at a time. TryPlay takes the steps in order: the rate check, the
 * choice of a sound, making room, and only then playing. New clips go to the end of _activeClips,
 * so its front holds the oldest, which is stopped first.
 */
#include "game/speed_course/key_field/keyboard_audio.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "game/speed_course/key_field/factory_keyboard.h"

namespace Game {

using Parlex::Audio::AudioConfig;
using Parlex::Audio::AudioManager;

bool Keyboard_Audio::ActiveClip::IsPlaying() const {
  // A clip whose audio has since been given another sound counts as over.
  return audio && audio->Config() == sound && audio->AudioSource() &&
         audio->AudioSource()->IsPlaying();
}

bool Keyboard_Audio::MayPlayNow() {
  float interval = Factory_Keyboard::GetAudioInterval(_currentSpeed);
  if (interval <= 0) return true;
  if (Clock::UnscaledTime() - _lastAudioTime < static_cast<double>(interval)) return false;
  // Refused calls leave the time alone, so quick typing can't put off the next sound.
  _lastAudioTime = Clock::UnscaledTime();
  return true;
}

Shared<AudioConfig> Keyboard_Audio::Pick() {
  Shared<ZTL_Key_Asset> equipped = Factory_Keyboard::EquippedKey();
  if (!equipped || equipped->Sounds().empty()) return {};
  int count = static_cast<int>(equipped->Sounds().size());
  if (equipped->SfxMode() == ZTL_Key_SfxMode::Sequence) {
    _lastSfxIndex = (_lastSfxIndex + 1) % count;
  } else if (count == 1) {
    _lastSfxIndex = 0;
  } else if (_lastSfxIndex < 0 || _lastSfxIndex >= count) {
    _lastSfxIndex = Random::Global().Range(0, count);
  } else {
    int other = Random::Global().Range(0, count - 1);  // any but the last one
    // With 4 sounds and 1 as the last, the draw is 0, 1 or 2, which becomes 0, 2 or 3.
    _lastSfxIndex = other + (other >= _lastSfxIndex ? 1 : 0);
  }
  return equipped->Sounds()[static_cast<size_t>(_lastSfxIndex)];
}

void Keyboard_Audio::MakeRoom() {
  std::erase_if(_activeClips, [](const ActiveClip& clip) { return !clip.IsPlaying(); });
  auto most = static_cast<size_t>(Factory_Keyboard::AudioMaxConcurrent());
  // One place is left free for the new clip; a maximum of 0 means no limit.
  while (most > 0 && _activeClips.size() >= most) {
    _activeClips.front().audio->TryStop(_activeClips.front().sound);
    _activeClips.erase(_activeClips.begin());
  }
}

void Keyboard_Audio::TryPlay() {
  if (!MayPlayNow()) return;
  Shared<AudioConfig> sound = Pick();
  if (!sound) return;
  MakeRoom();
  if (auto audio = AudioManager::Play(sound)) _activeClips.push_back({audio, sound});
}

void Keyboard_Audio::Stop() {
  for (const ActiveClip& clip : _activeClips)
    if (clip.IsPlaying()) clip.audio->TryStop(clip.sound);
  _activeClips.clear();
}

}  // namespace Game
