#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_controller.h"
#include "engine/scene/component.h"

class AnimatorRun;

// Moves the parts of the figure below its object as its controller says, after the tweens of each
// frame, in game time. Switched off it leaves them alone. States, parameters and layers that the
// controller lacks, or has as another kind, are no error: nothing happens.
class Animator : public Component {
 public:
  Animator();
  ~Animator() override;

  bool HasParameter(int id, AnimationParameterKind kind) const;

  // By AnimationId(name).
  float GetFloat(int id) const;
  void SetFloat(int id, float value);
  bool GetBool(int id) const;
  void SetBool(int id, bool value);
  void SetTrigger(int id);  // holds until a transition uses it
  void ResetTrigger(int id);

  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }

  int LayerCount() const;
  void SetLayerWeight(int layer, float weight);
  // The target once a transition has begun; empty when there is no such layer.
  const std::string& CurrentState(int layer = 0) const;

  // Plays a state at once, from its start. A layer of -1 means the first that has the state.
  void Play(std::string_view state, int layer = -1);
  void Evaluate(float seconds);  // moves on by this time and poses the figure now; 0 only poses
  void Rebind();                 // start states, parameters at their defaults, parts looked up anew

  const Shared<AnimationController>& Controller() const { return _controller; }
  void SetController(Shared<AnimationController> controller);
  float ClipLength(std::string_view clip) const;  // seconds; 0 if there is none

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class AnimatorRun;
  AnimatorRun* Run() const;  // none without a controller

  Shared<AnimationController> _controller;
  float _speed = 1;
  mutable std::unique_ptr<AnimatorRun> _run;
};
