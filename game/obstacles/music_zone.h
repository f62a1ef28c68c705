#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "engine/audio/audio_source.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// Plays music of its own for a player inside.
class Obs_MusicZone : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  void OnVolumeChanged(const float& volume);

  Ref<AudioSource> _audioSource;
  bool _isPlayerInside = false;
  TweenHandle _tween;
};

// Plays its own track while the player is inside. Areas must not overlap.
class BGM_Area : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  Shared<Parlex::Audio::AudioConfig> _bgm;
};

}  // namespace Game
