/*
 * Holds the scene's checkpoints as one ordered list and offers static lookups in it, so callers
 * need no manager at hand.
 */
#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/character/checkpoint/checkpoint.h"
#include "game/character/checkpoint/get_mode.h"

namespace Game {

// The checkpoints of the scene in their order.
class Checkpoint_Manager : public Parlex::MonoSingleton<Checkpoint_Manager> {
 public:
  static const std::vector<Ref<Checkpoint>>& Checkpoints();  // empty without a manager
  static Ref<Checkpoint> GetPlayerCheckpoint(GetMode mode);
  static Ref<Checkpoint> GetNextCheckpoint(GetMode mode);
  static Ref<Checkpoint> GetPreviousCheckpoint(GetMode mode);
  static Ref<Checkpoint> GetCheckpointAroundPlayer(int range);
  static Ref<Checkpoint> CheckpointNearest(const Vec3& point);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_checkpoints", _checkpoints); }
  void OnCreate() override;

 private:
  // Lookups count by position in this vector, not by Checkpoint::Index(), so the authored order
  // has to agree with the indices.
  std::vector<Ref<Checkpoint>> _checkpoints;
};

}  // namespace Game
