#pragma once

#include "engine/animation/animation_plan.h"
#include "engine/animation/animator.h"

// What an animator is doing: parameter values, the state of each layer, the figure's parts.
class AnimatorRun {
 public:
  AnimatorRun(Animator& animator, const AnimationPlan& plan);

  float* Value(int id, AnimationParameterKind kind);  // none when there is no such parameter
  void Play(int layer, int state);
  void Move(float seconds);
  void Pose();
  void KeepRestPoses(const AnimatorRun& earlier);  // it has moved the parts since

  struct PartPose {
    Vec3 position{0, 0, 0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1, 1, 1};
    float share = 0;  // how much of this pose clips decide
  };
  using FigurePose = std::vector<PartPose>;

  // A state that is playing; phase 1 is its end.
  struct Playing {
    int state = -1;
    float phase = 0;
  };
  struct Layer {
    float weight = 1;
    Playing now, before;
    float blendPassed = 0, blendLength = 0;
    FigurePose frozen;  // what was shown when a transition was overtaken by the next
    bool fromFrozen = false;
    std::vector<uint8_t> rules;  // by part, whether the layer moves it; empty: all
  };

  const AnimationPlan& plan;
  std::vector<Layer> layers;

 private:
  struct Part {
    Ref<Transform> transform;
    PartPose rest;
  };

  void Advance(const AnimationPlan::State& state, Playing& playing, float seconds) const;
  void FollowTransitions(size_t layer);
  bool Holds(const AnimationPlan::Transition& transition, float phase) const;
  const std::vector<float>& Weights(const AnimationPlan::State& state) const;
  void FindParts();
  void Sample(const AnimationPlan::State& state, float phase, FigurePose& pose) const;
  void LayerPose(size_t layer, FigurePose& pose);
  static void Blend(PartPose& pose, const PartPose& other, float share);

  Animator& _animator;
  std::vector<float> _values;
  std::vector<Part> _parts;
  int _looksLeft = 2;                       // parts that are made a frame later are found too
  FigurePose _figure, _layerPose, _target;  // kept, as the next, to save allocations
  mutable std::vector<float> _weights;
};
