#include "game/character/checkpoint/checkpoint_manager.h"

#include "engine/core/type_registry.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Checkpoint_Manager, "Game.Checkpoint_Manager", Parlex::MonoBase);

Ref<Checkpoint> Checkpoint_Manager::GetPlayerCheckpoint(GetMode mode) {
  if (!HasInstance() || Instance()->_checkpoints.empty()) return {};
  const auto& all = Instance()->_checkpoints;
  int count = static_cast<int>(all.size()), index = Data_Checkpoint::Get().Value();
  index = mode == GetMode::Loop ? ((index % count) + count) % count
                                : std::clamp(index, 0, count - 1);
  return all[static_cast<size_t>(index)];
}

}  // namespace Game
