#pragma once

#include "base/core/state/state_machine.h"

namespace Game {

class AI;
class Character_Morph;

// A bot that fetches the colour it needs on its way: goes to the wall, takes it on and goes on with
// what it did before.
class AI_State_Morph : public Parlex::IStateMachine {
 public:
  explicit AI_State_Morph(Ref<AI> ai) : _ai(std::move(ai)) {}
  void Init() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  static constexpr float MORPH_DELAY = 0.5f;  // seconds at the wall
  Ref<AI> _ai;
  Ref<Character_Morph> _characterMorph;
  float _delayTimer = 0;
  bool _hasMorphed = false;
};

}  // namespace Game
