/*
 * Switches music by where the player is. One kind of zone keeps its own source playing and swaps
 * volumes with the background music; the other leaves playback to BGMHelper and changes its track.
 * Bots are ignored.
 */
#include "game/obstacles/music_zone.h"

#include "base/core/data/data_settings.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/audio/bgm_helper.h"

namespace Game {

REGISTER_TYPE(Obs_MusicZone, "Game.Obs_MusicZone", MonoCached);
REGISTER_TYPE(BGM_Area, "Game.BGM_Area", MonoCached);

using Parlex::Settings::DataSettings;

void Obs_MusicZone::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_audioSource", _audioSource);
}

void Obs_MusicZone::OnStart() {
  // The player may already have entered before the start; the volume set then must survive.
  if (!_isPlayerInside) _audioSource->SetVolume(0);
  _audioSource->Play();
  DataSettings::MusicVolume().OnValueChanged.Add(this, &Obs_MusicZone::OnVolumeChanged);
}

void Obs_MusicZone::OnVolumeChanged(const float& volume) {
  // Outside, the source stays silent. The new setting is read on the next entry.
  if (_isPlayerInside) _audioSource->SetVolume(volume);
}

void Obs_MusicZone::OnDisable() {
  OptCollisionRegister::OnDisable();
  // Restores the background music only if this zone had muted it, and clears the flag so that it
  // happens once.
  if (std::exchange(_isPlayerInside, false)) BGMHelper::SetVolume(1);
}

void Obs_MusicZone::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  _isPlayerInside = true;
  // A fade from a recent exit would otherwise go on and silence the zone after a quick return.
  _tween.Stop();
  _audioSource->SetVolume(DataSettings::MusicVolume().Value());
  BGMHelper::SetVolume(0);
}

void Obs_MusicZone::OnTriggerExitFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  _isPlayerInside = false;
  // The zone fades out over half a second while the background music is already back.
  _tween = Tween::Property(_audioSource, &AudioSource::Volume, &AudioSource::SetVolume, 0, 0.5f)
               .SetEase(Ease::Linear);
  BGMHelper::SetVolume(1);
}

void BGM_Area::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_bgm", _bgm);
}

void BGM_Area::OnCreate() {
  OptCollisionRegister::OnCreate();
  BGMHelper::Prepare(_bgm);
}

void BGM_Area::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  // The background music may have been muted elsewhere, and the track would then start unheard.
  BGMHelper::SetVolume(1);
  BGMHelper::Play(_bgm, BGMHelper::DEFAULT_FADE_TIME);
}

void BGM_Area::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) BGMHelper::Fallback();
}

}  // namespace Game
