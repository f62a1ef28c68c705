#include "game/presentation/audio/bgm_helper.h"

#include "engine/core/clock.h"

namespace Game {

using Parlex::Audio::AudioConfig;
using Parlex::Audio::AudioManager;
using Parlex::Audio::AudioScript;

namespace {

// One play of a player, which plays something else for others once that has ended.
class Track {
 public:
  Track() = default;
  explicit Track(const Ref<AudioScript>& player)
      : _player(player), _playNumber(player->PlayNumber()) {}

  bool IsPlaying() const { return _player && _player->PlayNumber() == _playNumber; }
  float Fade() const { return IsPlaying() ? _player->Fade() : 0; }
  void SetFade(float fade) const {
    if (IsPlaying()) _player->SetFade(fade);
  }
  void SetPitch(float pitch) const {
    if (IsPlaying()) _player->AudioSource()->SetPitch(pitch);
  }
  void Stop() {
    if (IsPlaying()) _player->Stop();
    _player = {};
  }

 private:
  Ref<AudioScript> _player;
  uint32_t _playNumber = 0;
};

struct Music {
  Track current;
  Track entering;  // fades in and then takes the current one's place
  Track leaving;   // fades out into silence
  Task<> fade;
  Shared<AudioConfig> currentConfig;  // the track requested last
  Shared<AudioConfig> defaultBGM;
  float pitch = 1;
  float volume = 1;
};
RunStatic<Music> s_music;

void EndFade() {
  s_music->fade.Stop();
  s_music->entering.Stop();
  s_music->leaving.Stop();
}

// Calls step once a frame with the share of the time that has passed.
Task<> OverTime(float seconds, void (*step)(float share, float start), float start) {
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += Clock::UnscaledDelta();
    step(std::clamp(elapsed / seconds, 0.0f, 1.0f), start);
    co_await WaitNextFrame();
  }
}

Task<> CrossFade(float seconds) {
  co_await OverTime(
      seconds,
      [](float share, float start) {
        s_music->current.SetFade(start * (1 - share));
        s_music->entering.SetFade(share * s_music->volume);
      },
      s_music->current.Fade());
  s_music->current.Stop();
  s_music->current = std::exchange(s_music->entering, {});
  s_music->current.SetFade(s_music->volume);
}

Task<> FadeOut(float seconds) {
  co_await OverTime(
      seconds, [](float share, float start) { s_music->leaving.SetFade(start * (1 - share)); },
      s_music->leaving.Fade());
  s_music->leaving.Stop();
}

}  // namespace

void BGMHelper::Play(const Shared<AudioConfig>& config, float fadeTime) {
  bool isPlaying = s_music->current.IsPlaying() || s_music->entering.IsPlaying();
  if (!config || (config == s_music->currentConfig && isPlaying)) return;
  EndFade();
  Ref<AudioScript> next = AudioManager::Play(config, true);
  s_music->currentConfig = next ? config : nullptr;
  if (!next) return;
  s_music->entering = Track(next);
  s_music->entering.SetFade(0);
  s_music->entering.SetPitch(s_music->pitch);
  s_music->fade = CrossFade(fadeTime);
}

void BGMHelper::Stop(float fadeTime) {
  if (!s_music->current.IsPlaying()) s_music->current = std::exchange(s_music->entering, {});
  if (!s_music->current.IsPlaying()) return;
  EndFade();
  s_music->leaving = std::exchange(s_music->current, {});
  s_music->currentConfig = {};
  s_music->fade = FadeOut(fadeTime);
}

void BGMHelper::SetDefaultBGM(const Shared<AudioConfig>& config) {
  s_music->defaultBGM = config;
  Play(config, 0);
}

void BGMHelper::ClearDefaultBGM() { s_music->defaultBGM = {}; }

void BGMHelper::Fallback() {
  if (s_music->defaultBGM)
    Play(s_music->defaultBGM, 0);
  else
    StopImmediately();
}

void BGMHelper::SetPitch(float pitch) {
  s_music->pitch = pitch;
  s_music->current.SetPitch(pitch);
}

void BGMHelper::SetVolume(float volume) {
  s_music->volume = std::clamp(volume, 0.0f, 1.0f);
  s_music->current.SetFade(s_music->volume);
}

}  // namespace Game
