#pragma once

#include "base/core/audio/audio_manager.h"
#include "game/character/character_component.h"

namespace Game {

// A character's own sounds; those that are not set stay silent.
class Character_Sfx : public Character_Component {
 public:
  void PlayJump() const { Parlex::Audio::AudioManager::Play(_sfxJump); }
  void PlayHeroLanding() const { Parlex::Audio::AudioManager::Play(_sfxHeroLanding); }
  void PlayDead() const { Parlex::Audio::AudioManager::Play(_sfxDead); }
  void PlayRespawn() const { Parlex::Audio::AudioManager::Play(_sfxRespawn); }

  void Describe(Fields& fields) override;

 private:
  Shared<Parlex::Audio::AudioConfig> _sfxJump, _sfxDead, _sfxHeroLanding, _sfxRespawn;
};

}  // namespace Game
