#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/scene/component.h"

// Plays one clip at a time. Every setting acts at once, also while it plays. A disabled source
// holds its clip and goes on with it when enabled; deactivating its object stops it.
class AudioSource : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  void Play();  // from the start
  void Stop();
  bool IsPlaying() const;  // false while disabled
  float Time() const;      // seconds into the clip

  const Shared<AudioClip>& Clip() const { return _clip; }
  void SetClip(Shared<AudioClip> clip);  // another clip stops the old one
  bool Loop() const { return _loop; }
  void SetLoop(bool loop) { _loop = loop; }
  float Volume() const { return _volume; }
  void SetVolume(float volume) { _volume = volume; }  // 0 to 1
  float Pitch() const { return _pitch; }
  void SetPitch(float pitch) { _pitch = pitch; }
  bool Mute() const { return _mute; }
  void SetMute(bool mute) { _mute = mute; }

  // A placed source is heard from where its object is, a flat one the same everywhere.
  // Up to the minimum distance it has its full level, then minimum / distance of it, and from
  // the maximum distance on it gets no quieter.
  bool IsPlaced() const { return _placed; }
  void SetPlaced(bool placed) { _placed = placed; }
  float MinimumDistance() const { return _minimumDistance; }
  void SetMinimumDistance(float distance) { _minimumDistance = distance; }
  float MaximumDistance() const { return _maximumDistance; }
  void SetMaximumDistance(float distance) { _maximumDistance = distance; }
  float Doppler() const { return _doppler; }
  void SetDoppler(float share) { _doppler = share; }  // 0: none

  const Shared<AudioMixerGroup>& Group() const { return _group; }  // none: the output itself
  void SetGroup(Shared<AudioMixerGroup> group) { _group = std::move(group); }

 private:
  friend class AudioVoices;
  Shared<AudioClip> _clip;
  Shared<AudioMixerGroup> _group;
  bool _loop = false;
  bool _mute = false;
  bool _placed = false;
  bool _playOnStart = false;
  float _volume = 1;
  float _pitch = 1;
  float _minimumDistance = 1;
  float _maximumDistance = 500;
  float _doppler = 0;
  int _voice = -1;  // none while silent
};
