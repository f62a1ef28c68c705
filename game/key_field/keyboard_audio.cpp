/*
 * TryPlay passes a time gate, asks the equipped key for its next sound, frees a slot and keeps
 * what it started in _activeClips, where MakeRoom and Stop find it again.
 */
#include "game/key_field/keyboard_audio.h"

#include "engine/core/clock.h"
#include "game/key_field/factory_keyboard.h"

namespace Game {

using Parlex::Audio::AudioConfig;
using Parlex::Audio::AudioManager;

// False once the player has moved on to another sound, so Stop doesn't cut off a sound that isn't
// this field's.
bool Keyboard_Audio::ActiveClip::IsPlaying() const {
  return audio && audio->Config() == sound && audio->AudioSource() &&
         audio->AudioSource()->IsPlaying();
}

bool Keyboard_Audio::MayPlayNow() {
  float interval = Factory_Keyboard::GetAudioInterval(_currentSpeed);
  if (interval <= 0) return true;
  if (Clock::UnscaledTime() - _lastAudioTime < static_cast<double>(interval)) return false;
  _lastAudioTime = Clock::UnscaledTime();
  return true;
}

void Keyboard_Audio::MakeRoom() {
  std::erase_if(_activeClips, [](const ActiveClip& clip) { return !clip.IsPlaying(); });
  // A limit of 0 means no limit. With a limit of 3 and three clips playing, the oldest is stopped,
  // so the new one makes three again.
  auto most = static_cast<size_t>(Factory_Keyboard::AudioMaxConcurrent());
  while (most > 0 && _activeClips.size() >= most) {
    _activeClips.front().audio->TryStop(_activeClips.front().sound);
    _activeClips.erase(_activeClips.begin());
  }
}

void Keyboard_Audio::TryPlay() {
  if (!MayPlayNow()) return;
  Shared<ZTL_Key_Asset> equipped = Factory_Keyboard::EquippedKey();
  Shared<AudioConfig> sound = equipped ? equipped->NextSfx(_lastSfxIndex) : nullptr;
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
