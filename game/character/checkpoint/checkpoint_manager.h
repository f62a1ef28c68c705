#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/character/checkpoint/checkpoint.h"
#include "game/character/checkpoint/get_mode.h"

namespace Game {

// The checkpoints of the scene in their order.
class Checkpoint_Manager : public Parlex::MonoSingleton<Checkpoint_Manager> {
 public:
  static Ref<Checkpoint> GetPlayerCheckpoint(GetMode mode);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_checkpoints", _checkpoints); }

 private:
  std::vector<Ref<Checkpoint>> _checkpoints;
};

}  // namespace Game
