#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_singleton.h"
#include "base/core/optimize/collision_lookup.h"
#include "game/obstacle_course/i_character_collidable.h"

namespace Obby {

// A pad on the way where characters come back to life.
class Obby_Checkpoint : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  static constexpr Vec3 SIZE{8, 1, 8};

  int Index() const { return _index; }  // its place on the course
  void Construct(int index);
  void PlayFX();
  Vec3 GetRandomPosition() const;  // just above the pad, not near its edges

  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  Ref<SceneObject> _objTrigger;
  Ref<SceneObject> _vfx;  // a template
  Shared<Parlex::Audio::AudioConfig> _sfx;
  int _index = 0;
};

class EasyObby_Stage;

// Knows the way from the first checkpoint to the last.
class EasyObby_StageManager : public Parlex::MonoSingleton<EasyObby_StageManager> {
 public:
  static const std::vector<Ref<Obby_Checkpoint>>& Checkpoints();
  static Ref<Obby_Checkpoint> Checkpoint(int index);        // clamped to the first and the last
  static const std::vector<Ref<EasyObby_Stage>>& Stages();  // each begins at its checkpoint

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  std::vector<Ref<Obby_Checkpoint>> _checkpoints;
  std::vector<Ref<EasyObby_Stage>> _stages;
};

}  // namespace Obby
