#pragma once

#include "engine/scene/component.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// Says which minigame the scene is and applies its rules, before other components start.
class Minigame_Master : public Component {
 public:
  void Describe(Fields& fields) override;
  int ExecutionOrder() const override { return UpdateOrder::SceneMasters; }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Minigame_Type _type = Minigame_Type::Zoomtile;
  bool _overrideKeyboardPressDuration = false;
  float _pressDownDuration = 0.3f, _pressUpDuration = 0.4f;  // seconds
};

}  // namespace Game
