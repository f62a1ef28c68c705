#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_singleton.h"
#include "base/core/optimize/collision_lookup.h"
#include "engine/render/particle_system.h"
#include "game/character/checkpoint/get_mode.h"
#include "game/character/checkpoint/i_checkpoint.h"
#include "game/character/i_character_collidable.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// A step on the way up: the player doesn't fall back behind it.
class Tower_Checkpoint : public Parlex::OptCollisionRegister<ICharacterCollidable>,
                         public ICheckpoint {
 public:
  int Index() const override { return _index; }
  void SetIndex(int index) { _index = index; }
  Transform& Place() const override { return GetTransform(); }

  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  void PlayFx();

  Ref<ParticleSystem> _fxUnlock;
  Shared<Parlex::Audio::AudioConfig> _sfx;
  int _index = 0;
};

// The tower of a scene: which minigame it is, how far it reaches, and its checkpoints from the
// bottom to the top.
class Tower_Manager : public Parlex::MonoSingleton<Tower_Manager> {
 public:
  // Without a tower these return none, and bounds without a size.
  static const std::vector<Ref<Tower_Checkpoint>>& CHECKPOINTS();
  static ::Bounds Bounds();
  static Ref<Tower_Checkpoint> GetPlayerCheckpoint(GetMode mode);
  static Ref<Tower_Checkpoint> GetNextCheckpoint(GetMode mode);
  static Ref<Tower_Checkpoint> GetPreviousCheckpoint(GetMode mode);
  static Ref<Tower_Checkpoint> GetCheckpointAroundPlayer(int range);
  static Ref<Tower_Checkpoint> CheckpointNearest(const Vec3& point);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  Minigame_Type _minigameType = Minigame_Type::SnakeTower;
  std::vector<Ref<Tower_Checkpoint>> _checkpoints;
  Ref<BoxCollider> _boundsCollider;  // only its size and place count
};

}  // namespace Game
