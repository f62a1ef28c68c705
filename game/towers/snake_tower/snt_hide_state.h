#pragma once

#include "base/core/state/state_machine.h"
#include "engine/core/maths.h"

namespace Game {

class AI;
class SNT_SafeZone;

// A bot that runs to the nearest shelter while the snake is about. Not every bot does.
class SNT_Snake_State_HideToSafeZone : public Parlex::IStateMachine {
 public:
  explicit SNT_Snake_State_HideToSafeZone(Ref<AI> ai) : _AI(std::move(ai)) {}
  void OnStart() override;
  void OnUpdate() override;

 private:
  Ref<SNT_SafeZone> NearestSafeZone() const;

  Ref<AI> _AI;
  Ref<SNT_SafeZone> _safeZone;
  Vec3 _randomOffset{0, 0, 0};
};

}  // namespace Game
