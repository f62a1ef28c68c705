#pragma once

#include <AL/alc.h>

#include <cstdint>
#include <map>
#include <vector>

#include "engine/audio/audio_source.h"

// The sounds that are playing, and the device that mixes them.
class AudioVoices {
 public:
  static AudioVoices& Get();
  static bool Exist();  // in this run
  ~AudioVoices() { Close(); }

  void Open(bool withDevice);
  void Close();

  void Play(AudioSource& source);
  void Stop(AudioSource& source);
  void Hold(AudioSource& source);
  void GoOn(AudioSource& source);
  bool IsHeld(const AudioSource& source) const;
  bool IsPlaying(const AudioSource& source) const;
  float Time(const AudioSource& source) const;
  void Forget(uint32_t clip);

  void Frame();  // brings every voice up to date and mixes the frame's length without a device
  void HoldAll(bool hold);
  void SkipTime() { _mixedUntil = -1; }  // what passed since the last frame is not mixed
  void SetMasterGain(float gain);

  float masterGain = 1;
  Ref<Transform> (*findListener)() = nullptr;
  Ref<Transform> (*findListenerPlace)() = nullptr;
  bool captures = false;
  std::vector<float> captured;

 private:
  struct Voice {
    uint32_t handle = 0;
    Ref<AudioSource> source;  // none: free
    Shared<AudioClip> clip;
    bool placed = false;
    bool held = false;
    Vec3 position{0, 0, 0};
  };
  struct Buffers {
    uint32_t flat = 0, placed = 0;
    bool isMusic = false;  // large, and only kept while it plays
  };

  bool OpenIfNeeded();
  void PauseDevice();
  Voice* Of(const AudioSource& source);
  const Voice* Of(const AudioSource& source) const;
  int FreeVoice();
  float LoudnessOf(const Voice& voice) const;
  uint32_t BufferOf(AudioClip& clip, bool placed);
  void Begin(Voice& voice, float second);
  void Update(Voice& voice, float seconds);
  void Free(Voice& voice);
  void ForgetMusicThatEnded();
  void Listen();
  void Mix(double seconds);

  ALCdevice* _device = nullptr;
  ALCcontext* _context = nullptr;
  bool _isLoopback = false;
  bool _failed = false;
  bool _held = false;
  std::vector<Voice> _voices;
  std::map<uint32_t, Buffers> _buffers;  // by clip
  Vec3 _ears{0, 0, 0};
  double _mixedUntil = -1;  // in real time
  double _owedSamples = 0;
};
