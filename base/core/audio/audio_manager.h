#pragma once

#include <unordered_map>

#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_singleton.h"
#include "base/core/data/data_value.h"
#include "base/core/pool/object_pool.h"
#include "engine/audio/audio_source.h"
#include "engine/core/task.h"
#include "engine/tween/tween_handle.h"

namespace Parlex::Audio {

enum class AudioType { Sound = 0, Music = 1 };
ENUM_NAMES(AudioType, Sound, Music)
enum class AudioMode { Mode2D = 0, Mode3D = 1 };
ENUM_NAMES(AudioMode, Mode2D, Mode3D)
enum class AudioBus {
  None = 0,
  Master = 10,
  Music = 20,
  UI = 30,
  Sound = 40,
  Voice = 50,
  Ambience = 60
};
ENUM_NAMES(AudioBus, None, Master, Music, UI, Sound, Voice, Ambience)

// A sound and how it is heard.
class AudioConfig : public Asset {
 public:
  const Shared<AudioClip>& Clip() const { return _clip; }
  AudioType Type() const { return _type; }
  AudioMode Mode() const { return _mode; }
  const Vec2& EarsDistance() const { return _earsDistance; }
  float Volume() const { return _volume; }
  AudioBus Bus() const { return _bus; }

  void Describe(Fields& fields) override;

 private:
  Shared<AudioClip> _clip;
  AudioType _type = AudioType::Sound;
  AudioMode _mode = AudioMode::Mode2D;
  Vec2 _earsDistance{1, 10};  // least and greatest, in metres
  float _volume = 1;
  AudioBus _bus = AudioBus::Master;
};

// Plays one sound at a time for the AudioManager and returns to it when a sound that does not loop
// has ended. Code that keeps a player stops it with TryStop, because it may be playing something
// else by then.
class AudioScript : public MonoCached {
 public:
  void OnCreate() override;
  void OnDisable() override;

  const Shared<AudioConfig>& Config() const { return _config; }
  Ref<::AudioSource> AudioSource();
  // Changes with every start and stop, so that a holder can tell whether its own sound still plays.
  uint32_t PlayNumber() const { return _playNumber; }

  void Play(const Shared<AudioConfig>& config, bool loop);
  void Stop();
  void TryStop(const Shared<AudioConfig>& config);
  void TryStop(const Shared<AudioClip>& clip);

  void SetHeld(bool isHeld) { AudioSource()->SetEnabled(!isHeld); }  // released, it goes on

  float GetVolume() const;  // the configured one times that of all sounds, or of all music
  void UpdateVolume();      // glides there in 0.1 s

  // Multiplies all other volumes, at once. Back to 1 whenever a player is taken.
  float Fade() const { return _fade; }
  void SetFade(float fade);

 private:
  friend class AudioManager;
  bool Init(const Shared<AudioConfig>& config, bool loop);
  void OnVolumeChanged(const float&) { UpdateVolume(); }
  void OnStopAll(AudioType type);
  void SetLevel(float level);
  Task<> StopAfter(float seconds);

  Shared<AudioConfig> _config;
  Ref<::AudioSource> _audioSource;
  uint32_t _playNumber = 0;
  double _began = 0;  // in unscaled time
  float _level = 1;
  float _fade = 1;
  TweenHandle _tweenVolume;
  Task<> _end;
};

// Every sound and all music of the game:
//   AudioManager::Play(config);
//   Ref<AudioScript> track = AudioManager::Play(music, true);
class AudioManager : public MonoSingleton<AudioManager> {
 public:
  // Returns none without a clip, when the same sound has just started at the same place, and once
  // the game quits.
  static Ref<AudioScript> Play(const Shared<AudioConfig>& config, bool loop = false) {
    return Play(config, {0, 0, 0}, loop);
  }
  static Ref<AudioScript> Play(const Shared<AudioConfig>& config, const Vec3& place,
                               bool loop = false);
  static void ForceStopAll(AudioType type) { EventStopAll().Raise(type); }
  static void ReturnPool(const Ref<AudioScript>& audio);

  static DataValue<float>& VolumnMusic();
  static DataValue<float>& VolumeSound();
  static Event<AudioType>& EventStopAll();

  // Scales everything that is heard; never saved.
  static float MasterGain();
  static void SetMasterGain(float gain);

  static int ActiveCount();  // players in use
  static int WaitingCount();

  bool PersistAcrossScenes() const override { return true; }

 private:
  bool HasJustBegun(const Shared<AudioConfig>& config, const Vec3& place) const;

  std::unordered_map<uint32_t, Ref<AudioScript>> _actives;
  ObjectPool<AudioScript> _pool{&AudioManager::CreatePlayer, 50};
  static Ref<AudioScript> CreatePlayer();
};

// Helpers that accept a missing player.
class AudioExtensions {
 public:
  static void TryStop(const Ref<AudioScript>& audio, const Shared<AudioConfig>& config);
  static bool IsClip(const Ref<AudioScript>& audio, const Shared<AudioConfig>& config);
};

}  // namespace Parlex::Audio
