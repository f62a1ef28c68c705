#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/ui/button.h"

namespace WelkorCommon {

class Sound;

// Plays its children by their names and keeps the switches for sound, music and vibration.
class SoundManager : public Component {
 public:
  static bool IsOnSound();
  static bool IsOnMusic();
  static bool IsOnVibration();
  static void OnSound(bool on);
  static void OnMusic(bool on);  // off: music goes on in silence
  static void OnVibration(bool on);

  static void Play(const std::string& name);
  static void Stop(const std::string& name);
  static void Vibrate();
  static void VibrateMedium();

  void OnCreate() override;

 private:
  friend class Sound;
  static void ApplyMusic();

  std::map<std::string, Ref<Sound>> _dicSound;
  std::vector<Ref<Sound>> _listMusic;
};

// One sound, beside its source.
class Sound : public Component {
 public:
  bool IsMusic() const { return _isMusic; }
  void Play();
  void Stop() { _source->Stop(); }
  void SetVolumn(float volume) { _source->SetVolume(volume); }
  void ResetVolumn() { SetVolumn(_startVolumn); }

  void Describe(Fields& fields) override { fields("isMusic", _isMusic); }
  void OnCreate() override;

 private:
  bool _isMusic = false;
  Ref<AudioSource> _source;
  float _startVolumn = 1;
};

// A button that flips one or more of the switches and shows their state.
class BtnOnOffSound : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnClick();
  void ShowState();

  bool _sound = false, _music = false, _vibration = false;
  Ref<SceneObject> _bodyOn, _bodyOff;
};

class BtnSound : public Component, public IPointerDown {
 public:
  void Describe(Fields& fields) override { fields("soundName", _soundName); }
  void OnPointerDown(const PointerEvent&) override { SoundManager::Play(_soundName); }

 private:
  std::string _soundName = "Click";
};

class BtnVibration : public Component, public IPointerDown {
 public:
  void OnPointerDown(const PointerEvent&) override { SoundManager::Vibrate(); }
};

}  // namespace WelkorCommon
