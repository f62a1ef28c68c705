/*
 * Puts the component's settings and life cycle on top of AudioVoices, which does the playing. The
 * source itself stores settings and the index of its voice; playing, stopping and asking for the
 * time go through the voices.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio_voices.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"

REGISTER_TYPE(AudioSource, "AudioSource", Component)
    .Callable("Play", &AudioSource::Play)
    .Callable("Stop", &AudioSource::Stop);

void AudioSource::Describe(Fields& fields) {
  fields("clip", _clip);
  fields("group", _group);
  fields("loop", _loop);
  fields("mute", _mute);
  fields("playOnStart", _playOnStart);
  fields("volume", _volume);
  fields("pitch", _pitch);
  fields("placed", _placed);
  fields("minimumDistance", _minimumDistance);
  fields("maximumDistance", _maximumDistance);
  fields("doppler", _doppler);
}

void AudioSource::OnEnable() {
  // A held voice goes before playOnStart, or enabling the source again would begin the clip anew.
  if (AudioVoices::Get().IsHeld(*this))
    AudioVoices::Get().GoOn(*this);
  else if (_playOnStart)
    Play();
}

void AudioSource::OnDisable() {
  // Both disabling the source and deactivating its object end up here; the object's state tells
  // them apart.
  if (Owner().ActiveInHierarchy())
    AudioVoices::Get().Hold(*this);
  else
    Stop();
}

void AudioSource::OnDestroy() { Stop(); }

void AudioSource::Play() {
  if (Owner().ActiveInHierarchy()) AudioVoices::Get().Play(*this);
}
void AudioSource::Stop() { AudioVoices::Get().Stop(*this); }
bool AudioSource::IsPlaying() const { return AudioVoices::Get().IsPlaying(*this); }
float AudioSource::Time() const { return AudioVoices::Get().Time(*this); }

void AudioSource::SetClip(Shared<AudioClip> clip) {
  // Setting the same clip again lets it play on.
  if (clip == _clip) return;
  Stop();
  _clip = std::move(clip);
}
