#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "engine/render/particle_system.h"
#include "game/character/checkpoint/i_checkpoint.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A checkpoint of the open world: the player who enters it doesn't fall back behind it.
class Checkpoint : public Parlex::OptCollisionRegister<ICharacterCollidable>, public ICheckpoint {
 public:
  int Index() const override { return _index; }
  void SetIndex(int index) { _index = index; }
  Transform& Place() const override { return GetTransform(); }

  void Construct(int index);  // opens it under this index
  void SetCollisionEnabled(bool enabled);
  void PlayFx();
  void SnapToGround(float up);  // searches from this height above it

  void OnTriggerEnterFunc(Ref<Character> character) override;
  void Describe(Fields& fields) override;

 private:
  Ref<ParticleSystem> _fxUnlock;
  Shared<Parlex::Audio::AudioConfig> _sfx;
  int _index = 0;
};

}  // namespace Game
