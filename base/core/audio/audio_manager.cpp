/*
 * Plays configured sounds through pooled players. AudioManager::Play takes a player from the pool,
 * lists it in _actives and lets the AudioScript set up its source and time its own end; Stop then
 * hands it back through ReturnPool. The two volumes and the stop-all event are shared by the whole
 * run, and each player listens to them from its creation, so players waiting in the pool are told
 * of changes as well.
 */
#include "base/core/audio/audio_manager.h"

#include "base/core/audio/audio_mixer_factory.h"
#include "engine/audio/audio_output.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Parlex::Audio {

REGISTER_TYPE(AudioConfig, "Parlex.Audio.AudioConfig", Asset);
REGISTER_TYPE(AudioScript, "Parlex.Audio.AudioScript", Component);
REGISTER_TYPE(AudioManager, "Parlex.Audio.AudioManager", MonoBase);

namespace {

constexpr float kVolumeSeconds = 0.1f;

// Made afresh for each run, so a run starts at full volume and without listeners of the one
// before.
RunStatic<DataValue<float>> s_musicVolume{[] { return DataValue<float>(1); }};
RunStatic<DataValue<float>> s_soundVolume{[] { return DataValue<float>(1); }};
RunStatic<Event<AudioType>> s_stopAll;

bool IsNearly(float a, float b) {
  // The tolerance is a millionth of the larger value, about 5e-7 near 0.5. The tiny lower bound
  // matters at zero: without it, 0 and 0 would compare 0 < 0 and count as different.
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)),
                                    8 * std::numeric_limits<float>::denorm_min());
}

}  // namespace

void AudioConfig::Describe(Fields& fields) {
  fields("_clip", _clip);
  fields("_type", _type);
  fields("_mode", _mode);
  fields("_earsDistance", _earsDistance);
  fields("_volume", _volume);
  fields("_bus", _bus);
}

void AudioScript::OnCreate() {
  AudioManager::VolumeSound().OnValueChanged.Add(this, &AudioScript::OnVolumeChanged);
  AudioManager::VolumnMusic().OnValueChanged.Add(this, &AudioScript::OnVolumeChanged);
  AudioManager::EventStopAll().Add(this, &AudioScript::OnStopAll);
  AudioManager::Attach(GetTransform());
}

void AudioScript::OnDisable() {
  // A timer left running could end the next sound of this reused player.
  _tweenVolume.Stop();
  _end.Stop();
}

Ref<::AudioSource> AudioScript::AudioSource() {
  if (!_audioSource) _audioSource = Get<::AudioSource>();
  return _audioSource;
}

bool AudioScript::Init(const Shared<AudioConfig>& config, bool loop) {
  Ref<::AudioSource> source = AudioSource();
  if (!config || !config->Clip() || !source) return false;
  _config = config;
  source->SetEnabled(true);  // its last user may have paused it
  source->SetClip(config->Clip());
  source->SetLoop(loop);
  source->SetPitch(1);
  source->SetMinimumDistance(config->EarsDistance().x);
  source->SetMaximumDistance(config->EarsDistance().y);
  source->SetPlaced(config->Mode() == AudioMode::Mode3D);
  source->SetDoppler(0);
  source->SetGroup(AudioMixerFactory::GetGroup(config->Bus()));
  // A glide left from the last sound would overwrite the level set next, which applies at once.
  _tweenVolume.Stop();
  SetLevel(GetVolume());
  source->SetMute(_level <= 0);
  return true;
}

void AudioScript::Play(const Shared<AudioConfig>& config, bool loop) {
  if (!Init(config, loop)) return;
  ++_playNumber;
  _began = Clock::UnscaledTime();
  _audioSource->Play();
  // Ends the timer of the sound before, also for a loop, which gets no new one and must not be cut
  // off.
  _end.Stop();
  if (!loop) _end = StopAfter(config->Clip()->Length());
}

Task<> AudioScript::StopAfter(float seconds) {
  // Waits in game time: at time scale 0 the player stays in use. Stop() also stops _end, the task
  // running here, so nothing may follow it.
  co_await WaitSeconds(static_cast<double>(seconds));
  Stop();
}

void AudioScript::Stop() {
  if (!AudioManager::HasInstance()) return;
  ++_playNumber;
  _tweenVolume.Stop();
  _end.Stop();
  if (Ref<::AudioSource> source = AudioSource()) source->Stop();
  AudioManager::ReturnPool(this);
}

void AudioScript::TryStop(const Shared<AudioConfig>& config) {
  if (config) TryStop(config->Clip());
}

void AudioScript::TryStop(const Shared<AudioClip>& clip) {
  Ref<::AudioSource> source = AudioSource();
  if (clip && source && source->IsPlaying() && source->Clip() == clip) Stop();
}

void AudioScript::OnStopAll(AudioType type) {
  Ref<::AudioSource> source = AudioSource();
  // _config outlives the sound, so IsPlaying is what keeps waiting players out of this.
  if (_config && _config->Type() == type && source && source->IsPlaying()) Stop();
}

float AudioScript::GetVolume() const {
  if (!_config) return 0;
  bool isMusic = _config->Type() == AudioType::Music;
  return _config->Volume() *
         (isMusic ? AudioManager::VolumnMusic() : AudioManager::VolumeSound()).Value();
}

void AudioScript::UpdateVolume() {
  Ref<::AudioSource> source = AudioSource();
  if (!_config || !source) return;
  float target = GetVolume();
  source->SetMute(target <= 0);
  // Must come before the comparison. If music goes off and on within a frame, _level has not moved
  // yet and equals the new target; returning with the old glide alive would still take it to 0.
  _tweenVolume.Stop();
  if (IsNearly(target, _level)) return;
  _tweenVolume = TweenHandle::Value(this, _level, target, kVolumeSeconds,
                                    [this](float level) { SetLevel(level); });
}

void AudioScript::SetLevel(float level) {
  _level = level;
  // Level and fade are kept apart so that a glide and a fade do not undo each other: 0.1 * 0.5
  // gives 0.05.
  if (Ref<::AudioSource> source = AudioSource()) source->SetVolume(_level * _fade);
}

void AudioScript::SetFade(float fade) {
  _fade = fade;
  SetLevel(_level);
}

Ref<AudioScript> AudioManager::CreatePlayer() {
  Ref<SceneObject> object = SceneObject::Create("Parlex.Audio.AudioScript");
  object->Add<AudioSource>();
  return object->Add<AudioScript>();
}

// The same sound twice at once is only louder. A placed sound may start elsewhere at the same time.
bool AudioManager::HasJustBegun(const Shared<AudioConfig>& config, const Vec3& place) const {
  constexpr double kJustNow = 0.03;  // seconds
  constexpr float kSamePlace = 5;    // metres
  // At 60 frames per second a repeat one frame later (0.017 s) is refused and one two frames later
  // (0.033 s) is not. Players already returned are not in _actives and no longer count.
  return std::ranges::any_of(_actives, [&](const auto& active) {
    const Ref<AudioScript>& audio = active.second;
    return audio && audio->_config == config && Clock::UnscaledTime() - audio->_began < kJustNow &&
           (config->Mode() == AudioMode::Mode2D ||
            glm::distance(place, audio->GetTransform().Position()) < kSamePlace);
  });
}

Ref<AudioScript> AudioManager::Play(const Shared<AudioConfig>& config, const Vec3& place,
                                    bool loop) {
  if (!config || !config->Clip() || !Application::IsPlaying()) return {};
  Ref<AudioManager> manager = SafeInstance();
  if (!manager || (!loop && manager->HasJustBegun(config, place))) return {};
  Ref<AudioScript> audio = manager->_pool.Get();
  manager->_actives.emplace(audio.Id(), audio);
  audio->GetTransform().SetPosition(place);
  // Set directly: Play applies it along with the new level, whereas SetFade would first give the
  // source the old level again.
  audio->_fade = 1;
  audio->Play(config, loop);
  return audio;
}

void AudioManager::ReturnPool(const Ref<AudioScript>& audio) {
  Ref<AudioManager> manager = Instance();
  // erase returns 0 for a player that is no longer listed, so stopping twice releases it once.
  if (audio && manager && manager->_actives.erase(audio.Id())) manager->_pool.Release(audio);
}

DataValue<float>& AudioManager::VolumnMusic() { return *s_musicVolume; }
DataValue<float>& AudioManager::VolumeSound() { return *s_soundVolume; }
Event<AudioType>& AudioManager::EventStopAll() { return *s_stopAll; }

float AudioManager::MasterGain() { return AudioOutput::MasterGain(); }
void AudioManager::SetMasterGain(float gain) { AudioOutput::SetMasterGain(gain); }

int AudioManager::ActiveCount() {
  return HasInstance() ? static_cast<int>(Instance()->_actives.size()) : 0;
}
int AudioManager::WaitingCount() { return HasInstance() ? Instance()->_pool.WaitingCount() : 0; }

void AudioExtensions::TryStop(const Ref<AudioScript>& audio, const Shared<AudioConfig>& config) {
  if (audio) audio->TryStop(config);
}

bool AudioExtensions::IsClip(const Ref<AudioScript>& audio, const Shared<AudioConfig>& config) {
  Ref<AudioSource> source = audio ? audio->AudioSource() : nullptr;
  return source && config && config->Clip() && source->Clip() == config->Clip();
}

}  // namespace Parlex::Audio
