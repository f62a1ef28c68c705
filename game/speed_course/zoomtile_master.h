#pragma once

#include "engine/scene/component.h"

namespace Game {

// Opens a world of the course: starts a fresh session before other components read it.
class ZTL_Master : public Component {
 public:
  int ExecutionOrder() const override { return UpdateOrder::SceneMasters; }
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  static void FindWorld();
  void OnTutorialPhase(const int&);
  void OnTutorialCompleted(const bool&);
};

}  // namespace Game
