#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace Game {

class Keyboard;

// Builds the key fields of a scene one after another, with a time limit per frame: a low one while
// the player looks on, a higher one behind the loading screen. Fields that it doesn't list are
// never built.
class Keyboard_Manager : public Component {
 public:
  using Progress = std::function<void(float)>;

  static bool AreFieldsManaged();  // then they don't build themselves

  Task<> LoadKeyboardsAsync(Progress report, float budgetMs);  // 0: all in one frame

  void Describe(Fields& fields) override;
  // Starts before any field could build itself.
  int ExecutionOrder() const override { return UpdateOrder::Singletons; }
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void ApplyLowEndGraphics();

  bool _autoLoadOnStart = true;
  TaskPoint _yieldTiming = TaskPoint::Update;  // where in the next frame it goes on
  float _budgetMs = 6, _budgetMsViaLoader = 200;
  std::vector<Ref<Keyboard>> _keyboards;
  bool _lowEndGraphicsApplied = false;
  bool _registeredToLoader = false;
};

// Logs how long it took to build all key fields of the scene.
class ZTL_Keyboard_Vertex_BatchProfiler : public Component {
 public:
  void Describe(Fields& fields) override { fields("_logOnStart", _logOnStart); }
  void OnStart() override;

 private:
  Task<> Measure();

  bool _logOnStart = true;
};

}  // namespace Game
