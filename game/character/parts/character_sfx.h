#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/motor/motor.h"
#include "game/character/character_component.h"

namespace Game {

struct Event_CutScene_Complete;

// A character's own sounds; those that are not set stay silent.
class Character_Sfx : public Character_Component {
 public:
  void PlayJump() const { Play(_sfxJump); }
  void PlayHeroLanding() const { Play(_sfxHeroLanding); }
  void PlayDead() const { Play(_sfxDead); }
  void PlayRespawn() const;
  void PlayScream();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Play(const Shared<Parlex::Audio::AudioConfig>& sound) const;
  void OnCutSceneComplete(const Event_CutScene_Complete*) { _isRespawnAllowed = true; }
  void OnVolumeChanged(const float& volume);
  Ref<Parlex::Audio::AudioScript> Footsteps() const;  // none once they have been stopped

  Shared<Parlex::Audio::AudioConfig> _sfxFootsteps, _sfxJump, _sfxDead, _sfxHeroLanding,
      _sfxRespawn;
  Ref<AudioSource> _asScream;
  float _footstepThreshold = 0.5f;  // metres a second
  bool _isRespawnAllowed = false;   // set by the first cut scene, unless authored

  Ref<Motor> _motor;
  Ref<Parlex::Audio::AudioScript> _footsteps;
  uint32_t _footstepsNumber = 0;
};

}  // namespace Game
