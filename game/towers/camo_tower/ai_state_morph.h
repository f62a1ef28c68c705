#pragma once

#include "base/core/state/state_machine.h"

namespace Game {

class AI;
class Character_Morph;

// A bot that fetches the colour it needs: it goes to the wall, takes on the colour and continues
// with what it did before. It gives up if it can't get there in time.
class AI_State_Morph : public Parlex::IStateMachine {
 public:
  explicit AI_State_Morph(Ref<AI> ai) : _ai(std::move(ai)) {}
  void Init() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  static constexpr float MORPH_DELAY = 0.5f;  // seconds at the wall
  static constexpr float kGiveUpAfter = 5;    // seconds on the way there
  Ref<AI> _ai;
  Ref<Character_Morph> _characterMorph;
  float _delayTimer = 0;  // since it set out, then since it has the colour
  bool _hasMorphed = false;
};

}  // namespace Game
