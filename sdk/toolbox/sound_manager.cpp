/*
 * Plays sounds by the name of their object and keeps the player's switches for sound, music and
 * vibration in the preferences. The static methods reach the sounds through the manager created
 * last, and without one Play and Stop do nothing. Effects and music obey their switches
 * differently: an effect is not started when sound is off, while music is started anyway and
 * silenced by its volume.
 */
#include "sdk/toolbox/sound_manager.h"

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/scene/scene_object.h"

namespace WelkorCommon {

REGISTER_TYPE(SoundManager, "WelkorCommon.SoundManager", Component);
REGISTER_TYPE(Sound, "WelkorCommon.Sound", Component);
REGISTER_TYPE(BtnOnOffSound, "WelkorCommon.BtnOnOffSound", Component);
REGISTER_TYPE(BtnSound, "WelkorCommon.BtnSound", Component);
REGISTER_TYPE(BtnVibration, "WelkorCommon.BtnVibration", Component);

static RunStatic<Ref<SoundManager>> s_sounds;

// ---- Switches

static bool IsOn(const char* key) { return Preferences::GetInt(key, 1) == 1; }

// A switch that was never stored counts as on, because IsOn falls back to 1.
bool SoundManager::IsOnSound() { return IsOn("onSound"); }
bool SoundManager::IsOnMusic() { return IsOn("onMusic"); }
bool SoundManager::IsOnVibration() { return IsOn("onVibration"); }
// Only Sound::Play asks for this switch, so an effect that is already playing is not cut off here.
void SoundManager::OnSound(bool on) { Preferences::SetInt("onSound", on); }
void SoundManager::OnVibration(bool on) { Preferences::SetInt("onVibration", on); }
void SoundManager::OnMusic(bool on) {
  // Has to be stored first, as ApplyMusic reads the switch back from the preferences.
  Preferences::SetInt("onMusic", on);
  ApplyMusic();
}

void SoundManager::ApplyMusic() {
  // With no manager yet the stored switch is enough: it is applied when a piece of music is
  // played.
  if (!*s_sounds) return;
  for (const Ref<Sound>& music : (*s_sounds)->_listMusic)
    if (IsOnMusic())
      music->ResetVolumn();
    else
      music->SetVolumn(0);
}

// ---- Sounds

void SoundManager::OnCreate() {
  *s_sounds = this;
  // The sounds are on this object or its children, so music plays on across scene changes.
  Owner().SurviveSceneChanges();
  for (const Ref<Sound>& sound : Owner().GetAllInChildren<Sound>()) {
    const std::string& name = sound->Owner().Name();
    // Names must be unique among these objects, for Play and Stop know a sound by its name alone.
    if (!_dicSound.try_emplace(name, sound).second) return Log::Warning("Sound exist: " + name);
    if (sound->IsMusic()) _listMusic.push_back(sound);
  }
}

static Ref<Sound> Find(const std::map<std::string, Ref<Sound>>& sounds, const std::string& name) {
  auto found = sounds.find(name);
  // An unknown name gives none, which Play and Stop pass over silently.
  return found == sounds.end() ? nullptr : found->second;
}

void SoundManager::Play(const std::string& name) {
  if (!*s_sounds) return;
  if (Ref<Sound> sound = Find((*s_sounds)->_dicSound, name)) sound->Play();
}
void SoundManager::Stop(const std::string& name) {
  if (!*s_sounds) return;
  if (Ref<Sound> sound = Find((*s_sounds)->_dicSound, name)) sound->Stop();
}

void SoundManager::Vibrate() {
  if (IsOnVibration()) Haptics::Play(HapticKind::Light);
}
void SoundManager::VibrateMedium() {
  if (IsOnVibration()) Haptics::Play(HapticKind::Medium);
}

void Sound::OnCreate() {
  _source = Get<AudioSource>();
  _startVolumn = _source->Volume();
}

void Sound::Play() {
  // Sets the volume of all listed music before the source starts, so nothing is heard if music is
  // off. Because the source runs even then, OnMusic(true) makes it audible without another Play.
  if (_isMusic) SoundManager::ApplyMusic();
  if (_isMusic || SoundManager::IsOnSound()) _source->Play();
}

// ---- The button for the switches

void BtnOnOffSound::Describe(Fields& fields) {
  fields("sound", _sound);
  fields("music", _music);
  fields("vibration", _vibration);
  fields("bodyOn", _bodyOn);
  fields("bodyOff", _bodyOff);
}

void BtnOnOffSound::OnStart() {
  // The button is expected on the same object as this component.
  Get<Button>()->clicked.Add(this, &BtnOnOffSound::OnClick);
  ShowState();
}

void BtnOnOffSound::OnClick() {
  // Each chosen switch is flipped by itself, and ShowState then reads the stored results.
  if (_sound) SoundManager::OnSound(!SoundManager::IsOnSound());
  if (_music) SoundManager::OnMusic(!SoundManager::IsOnMusic());
  if (_vibration) SoundManager::OnVibration(!SoundManager::IsOnVibration());
  ShowState();
}

void BtnOnOffSound::ShowState() {
  // One button can stand for several switches but shows one state: vibration goes before music,
  // and music before sound. With sound and music chosen, music off and sound on, it shows off.
  // With none chosen it shows off as well.
  bool isOn = _vibration ? SoundManager::IsOnVibration()
              : _music   ? SoundManager::IsOnMusic()
                         : _sound && SoundManager::IsOnSound();
  // Exactly one of the two bodies is switched on, and both have to be set.
  _bodyOn->SetActive(isOn);
  _bodyOff->SetActive(!isOn);
}

}  // namespace WelkorCommon
