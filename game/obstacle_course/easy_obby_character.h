#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/tween/tween_handle.h"
#include "game/obstacle_course/obby_events.h"

namespace Obby {

// How far one character has come. The dead come back at their checkpoint after a while.
class EasyObby_Character : public Parlex::MonoCached {
 public:
  static constexpr float REVIVE_DELAY = 2;  // seconds

  Event<> EventCheckpointChanged;

  const Ref<Obby::Character>& Character();
  const Ref<Obby_Checkpoint>& CheckpointCurrent() const { return _checkpointCurrent; }
  void SetCheckpointCurrent(const Ref<Obby_Checkpoint>& checkpoint);
  const Ref<Obby_Checkpoint>& CheckpointNext() const { return _checkpointNext; }

  void Revive();

  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override { _tween.Stop(); }

 private:
  void OnCheckpoint(const Event_EasyObby_Checkpoint* event);
  void OnDead();

  Ref<Obby::Character> _character;
  Ref<Obby_Checkpoint> _checkpointCurrent, _checkpointNext;
  TweenHandle _tween;
};

}  // namespace Obby
