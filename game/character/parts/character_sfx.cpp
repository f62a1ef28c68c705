/*
 * Plays a character's one-shot sounds where it stands and keeps a single footsteps sound at its
 * feet. OnStart starts the footsteps once, with their source disabled; OnUpdate then moves that
 * source along and switches it on and off with the walk, instead of starting it anew. OnCreate
 * subscribes to the end of cut scenes, which allows the respawn sound, and to the volume setting,
 * which goes to the scream's own source.
 */
#include "game/character/parts/character_sfx.h"

#include "base/core/data/data_settings.h"
#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/shell/shell_events.h"

namespace Game {

REGISTER_TYPE(Character_Sfx, "Game.Character_Sfx", MonoCached);

using Parlex::Audio::AudioManager;
using Parlex::Settings::DataSettings;

void Character_Sfx::Describe(Fields& fields) {
  fields("_sfxFootsteps", _sfxFootsteps);
  fields("_sfxJump", _sfxJump);
  fields("_sfxDead", _sfxDead);
  fields("_sfxHeroLanding", _sfxHeroLanding);
  fields("_sfxRespawn", _sfxRespawn);
  fields("_asScream", _asScream);
  fields("_footstepThreshold", _footstepThreshold);
  fields("_isRespawnAllowed", _isRespawnAllowed);
}

void Character_Sfx::OnCreate() {
  _motor = GetInParents<Motor>(true);
  Parlex::StaticBus<Event_CutScene_Complete>::Subscribe(this, &Character_Sfx::OnCutSceneComplete);
  DataSettings::SoundVolume().OnValueChanged.Add(this, &Character_Sfx::OnVolumeChanged);
}

void Character_Sfx::OnStart() {
  // Gives the scream the volume already in force, as the handler otherwise waits for the next
  // change.
  OnVolumeChanged(DataSettings::SoundVolume().Value());
  _footsteps = AudioManager::Play(_sfxFootsteps, true);
  if (!_footsteps) return;
  _footstepsNumber = _footsteps->PlayNumber();
  _footsteps->AudioSource()->SetEnabled(false);
}

// The number noted in OnStart tells whether the script still plays these footsteps. Once it
// differs, callers get none, and so neither move nor stop a sound that isn't theirs.
Ref<Parlex::Audio::AudioScript> Character_Sfx::Footsteps() const {
  return _footsteps && _footsteps->PlayNumber() == _footstepsNumber ? _footsteps : nullptr;
}

void Character_Sfx::OnDestroy() {
  if (Ref<Parlex::Audio::AudioScript> footsteps = Footsteps()) footsteps->Stop();
}

void Character_Sfx::OnVolumeChanged(const float& volume) {
  if (_asScream) _asScream->SetVolume(volume);
}

void Character_Sfx::OnUpdate() {
  const Ref<Parlex::Audio::AudioScript> footsteps = Footsteps();
  if (!footsteps || !_motor) return;
  footsteps->GetTransform().SetPosition(GetTransform().Position());
  // At a threshold of 0.5, a velocity of (0.3, 0, 0.4) has length 0.5 and stays silent, while
  // (0.6, 0, 0.8) is heard. A frame of no length, as in a pause, is silent too.
  footsteps->AudioSource()->SetEnabled(Clock::Delta() > 0 && _motor->IsEnabled() &&
                                       _motor->Ground().stable &&
                                       glm::length(_motor->BaseVelocity()) > _footstepThreshold);
}

void Character_Sfx::Play(const Shared<Parlex::Audio::AudioConfig>& sound) const {
  AudioManager::Play(sound, GetTransform().Position());
}

void Character_Sfx::PlayRespawn() const {
  if (_isRespawnAllowed) Play(_sfxRespawn);
}

void Character_Sfx::PlayScream() {
  const Factory_Audio::Sounds& screams = Factory_Audio::SfxScreams();
  if (!_asScream || screams.empty()) return;
  Shared<Parlex::Audio::AudioConfig> scream = ExtensionsList::GetRandom(screams);
  if (!scream) return;
  _asScream->SetClip(scream->Clip());
  _asScream->Play();
}

}  // namespace Game
