#pragma once

#include "engine/core/task.h"
#include "game/npc/ai_component.h"

namespace Game {

class Area_Battle;

// Makes an NPC a warrior of its area: it walks there, fights, looks round while it is alone, and
// comes back after its death.
class AI_Battle : public AI_Component {
 public:
  const Ref<Area_Battle>& Area() const { return _area; }
  void SetArea(const Ref<Area_Battle>& area);
  bool TryTeleportToArea();          // when it was thrown far above or below
  bool AppearAt(const Vec3& place);  // not where the player looks
  void GiveUpTarget();               // so that another one can attack the player
  bool IsAway();                     // from its area

 private:
  Task<> LearnToFight();
  void OnDead();
  void OnRevive();
  Task<> ReviveNextFrame();

  Ref<Area_Battle> _area;
  Task<> _learning, _revival;
};

}  // namespace Game
