#pragma once

#include "engine/animation/animation_controller.h"

// A controller with every name looked up: places in lists instead of texts.
class AnimationPlan {
 public:
  explicit AnimationPlan(const AnimationController& controller);

  struct Parameter {
    std::string name;
    int id = 0;
    AnimationParameterKind kind = AnimationParameterKind::Float;
    float value = 0;
  };

  // A part that some clip moves, and which of its values.
  struct Part {
    std::string name;
    bool position = false, rotation = false, scale = false;
  };

  struct Motion {
    Shared<AnimationClip> clip;
    std::vector<int> parts;  // where each part of the clip stands in the plan's list
    Vec2 at{0, 0};
    float speed = 1;
  };

  struct Condition {
    enum class Test { Is, IsNot, Greater, Less };
    int parameter = -1;
    Test test = Test::Is;
    float value = 0;
  };
  struct Transition {
    int to = -1;
    std::vector<Condition> conditions;
    float blend = 0, exitTime = -1;
  };

  struct State {
    std::string name;
    int id = 0;
    std::vector<Motion> motions;  // none: the layer leaves the figure to those below it
    int blendX = -1, blendY = -1, speedParameter = -1;
    float speed = 1;
    bool loop = true;
    std::vector<Transition> transitions;  // those from any state first
    int fromAnyState = 0;                 // how many these are
  };

  struct Layer {
    float weight = 1;
    std::vector<std::string> parts;
    int start = -1;  // below 0: no states
    std::vector<State> states;
    int Find(int stateId) const;  // -1 if it has none
  };

  int FindParameter(int id) const;  // -1 if there is none

  std::vector<Parameter> parameters;
  std::vector<Part> parts;
  std::vector<Layer> layers;

 private:
  int PartNamed(const std::string& name);
  bool IsFloat(int parameter) const;
  int FloatNamed(const std::string& name, const std::string& where);  // a parameter
  bool Resolve(const std::string& text, Condition& condition, const std::string& where);
  void AddLayer(const AnimationController::Layer& layer);
  void AddState(const AnimationController::State& state, const std::string& where, Layer& layer);
  void AddTransition(const AnimationController::Transition& transition, const std::string& where,
                     Layer& layer);
  void Complain(const std::string& where, const std::string& what, const std::string& name,
                const std::vector<std::string>& known) const;

  const AnimationController* _controller;  // while it is being made
};
