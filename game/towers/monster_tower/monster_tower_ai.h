#pragma once

#include "engine/core/task.h"
#include "game/npc/ai_component.h"

namespace Game {

class Character;
class Tower_Floor;

// Brings a bot of the monster tower back to its checkpoint when it has fallen far: at once from
// very far, else when it has landed on a lower floor.
class Monster_Tower_AI : public AI_Component {
 public:
  static constexpr float FALL_THRESHOLD = 15, DEEP_FALL_THRESHOLD = 30;  // below its checkpoint
  static constexpr float FALL_REVIVE_GUARD = 2;  // seconds after a revival when falls don't count

  void OnStart() override;
  void OnUpdate() override;

 private:
  float Fallen() const;  // how far below its checkpoint it is
  void ReviveAtCheckpoint();
  void OnRevive();
  void OnFloorChanged(Ref<Tower_Floor> previous, Ref<Tower_Floor> now);
  Task<> ReviveAfterLanding();

  Ref<Character> _character;
  Task<> _landing;
  double _lastReviveTime = -999;
};

}  // namespace Game
