#include "game/presentation/audio/bgm_helper.h"

#include "engine/core/clock.h"

namespace Game {

using Parlex::Audio::AudioConfig;
using Parlex::Audio::AudioManager;
using Parlex::Audio::AudioScript;

namespace {

// One track on an audio player. Once it has ended the player may play something else, so this
// checks whose turn it is.
class Track {
 public:
  Track() = default;
  explicit Track(const Ref<AudioScript>& player)
      : _player(player), _playNumber(player->PlayNumber()) {}

  bool IsPlaying() const { return _player && _player->PlayNumber() == _playNumber; }
  bool Plays(const Shared<AudioConfig>& config) const {
    return IsPlaying() && _player->Config() == config;
  }
  void SetFade(float fade) const {
    if (IsPlaying()) _player->SetFade(fade);
  }
  // Fades from the current level to another one, by the share of the way.
  void BeginFade() { _fadeStart = IsPlaying() ? _player->Fade() : 0; }
  void FadeTo(float level, float share) const { SetFade(Lerp(_fadeStart, level, share)); }
  void SetPitch(float pitch) const {
    if (IsPlaying()) _player->AudioSource()->SetPitch(pitch);
  }
  void SetHeld(bool isHeld) const {
    if (IsPlaying()) _player->SetHeld(isHeld);
  }
  void Stop() {
    if (IsPlaying()) _player->Stop();
    _player = {};
  }

 private:
  Ref<AudioScript> _player;
  uint32_t _playNumber = 0;
  float _fadeStart = 0;
};

struct Music {
  Track current;
  Track entering;  // fades in and then takes the current one's place
  Track leaving;   // fades out into silence
  Track waiting;   // the default one, or what took its place last; goes on where it stopped
  Task<> fade;
  Shared<AudioConfig> currentConfig;  // the track requested last
  Shared<AudioConfig> defaultBGM;
  float pitch = 1;
  float volume = 1;
};
RunStatic<Music> s_music;

// The track of the place and that of an event take turns: the one that is replaced pauses. Any
// other track ends.
void MakeWay(Track& track, const Shared<AudioConfig>& next) {
  const bool takesTurns = track.Plays(s_music->defaultBGM) || next == s_music->defaultBGM;
  if (takesTurns && track.IsPlaying()) {
    track.SetFade(0);
    track.SetHeld(true);
    std::swap(track, s_music->waiting);
  }
  track.Stop();
}

// Continues a track that is playing or paused, or else starts it. The result is not playing if
// there is no sound.
Track TakeOrStart(const Shared<AudioConfig>& config) {
  for (Track* track : {&s_music->current, &s_music->waiting})
    if (track->Plays(config)) {
      track->SetHeld(false);
      return std::exchange(*track, {});
    }
  Ref<AudioScript> player = AudioManager::Play(config, true);
  if (!player) return {};
  player->SetFade(0);
  return Track(player);
}

// Calls step once a frame with the share of the time that has passed.
Task<> OverTime(float seconds, void (*step)(float share)) {
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += Clock::UnscaledDelta();
    step(std::clamp(elapsed / seconds, 0.0f, 1.0f));
    co_await WaitNextFrame();
  }
}

Task<> CrossFade(float seconds) {
  s_music->current.BeginFade();
  s_music->entering.BeginFade();
  co_await OverTime(seconds, [](float share) {
    s_music->current.FadeTo(0, share);
    s_music->entering.FadeTo(s_music->volume, share);
  });
  MakeWay(s_music->current, s_music->currentConfig);
  s_music->current = std::exchange(s_music->entering, {});
  s_music->current.SetFade(s_music->volume);
}

Task<> FadeOut(float seconds) {
  s_music->leaving.BeginFade();
  co_await OverTime(seconds, [](float share) { s_music->leaving.FadeTo(0, share); });
  s_music->leaving.Stop();
}

}  // namespace

void BGMHelper::Prepare(const Shared<AudioConfig>& config) {
  if (config && config->Clip()) config->Clip()->Prepare();
}

void BGMHelper::Play(const Shared<AudioConfig>& config, float fadeTime) {
  bool isPlaying = s_music->current.IsPlaying() || s_music->entering.IsPlaying();
  if (!config || (config == s_music->currentConfig && isPlaying)) return;
  s_music->fade.Stop();
  s_music->leaving.Stop();
  Track next = TakeOrStart(config);
  MakeWay(s_music->entering, config);
  s_music->entering = next;
  s_music->currentConfig = s_music->entering.IsPlaying() ? config : nullptr;
  if (!s_music->currentConfig) return;
  s_music->entering.SetPitch(s_music->pitch);
  s_music->fade = CrossFade(fadeTime);
}

void BGMHelper::Stop(float fadeTime) {
  s_music->waiting.Stop();
  if (!s_music->current.IsPlaying()) s_music->current = std::exchange(s_music->entering, {});
  if (!s_music->current.IsPlaying()) return;
  s_music->fade.Stop();
  s_music->entering.Stop();
  s_music->leaving.Stop();
  s_music->leaving = std::exchange(s_music->current, {});
  s_music->currentConfig = {};
  s_music->fade = FadeOut(fadeTime);
}

void BGMHelper::SetDefaultBGM(const Shared<AudioConfig>& config) {
  if (config != s_music->defaultBGM) ClearDefaultBGM();
  Play(config, 0);
  s_music->defaultBGM = config;
}

void BGMHelper::ClearDefaultBGM() {
  s_music->waiting.Stop();
  s_music->defaultBGM = {};
}

void BGMHelper::Fallback() {
  if (s_music->defaultBGM)
    Play(s_music->defaultBGM, 0);
  else
    StopImmediately();
}

void BGMHelper::SetPitch(float pitch) {
  s_music->pitch = pitch;
  s_music->current.SetPitch(pitch);
  s_music->entering.SetPitch(pitch);
}

void BGMHelper::SetVolume(float volume) {
  s_music->volume = std::clamp(volume, 0.0f, 1.0f);
  s_music->current.SetFade(s_music->volume);
}

}  // namespace Game
