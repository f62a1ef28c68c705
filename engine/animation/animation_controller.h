#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/core/enum_names.h"
#include "engine/core/fields.h"

class AnimationPlan;

// The number that stands for the name of a parameter or state. 0 is no name.
constexpr int AnimationId(std::string_view name) {
  if (name.empty()) return 0;
  uint32_t hash = 2166136261u;
  for (char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  return hash == 0 ? 1 : static_cast<int>(hash);
}

enum class AnimationParameterKind { Float, Bool, Trigger };
ENUM_NAMES(AnimationParameterKind, Float, Bool, Trigger)

// What a figure can do and how it gets from one movement to the next. One controller serves
// every figure: parts that a model lacks are passed over. Written as NAME.controller.json:
//   {"models": ["models/kitten.glb"],
//    "parameters": [{"name": "IsRunning", "kind": "Bool"}],
//    "layers": [{"name": "Body",
//                "states": [{"name": "Idle", "clip": "Idle"}, {"name": "Run", "clip": "Run"}],
//                "transitions": [
//                  {"from": "Idle", "to": "Run", "when": ["IsRunning"], "blend": 0.1},
//                  {"from": "Run", "to": "Idle", "when": ["!IsRunning"], "blend": 0.15}]}]}
class AnimationController : public Asset {
 public:
  struct Parameter {
    std::string name = {};
    AnimationParameterKind kind = AnimationParameterKind::Float;
    float value = 0;  // at the start; a truth value is 0 or 1
    void Describe(Fields& fields);
  };

  // One clip of a state. Several are blended: each has its own place among the blend parameters.
  struct Motion {
    std::string clip = {};
    Vec2 at{0, 0};
    float speed = 1;
    void Describe(Fields& fields);
  };

  struct State {
    std::string name = {};
    std::string clip = {};  // short for one motion
    std::vector<Motion> motions = {};
    std::string blendX = {}, blendY = {};  // float parameters
    float speed = 1;
    std::string speedParameter = {};  // multiplies the speed
    bool loop = true;
    void Describe(Fields& fields);
  };

  struct Transition {
    std::string from = {};  // empty: from any state
    std::string to = {};
    std::vector<std::string> when =
        {};                 // "IsJumping", "!IsJumping", "VelocityZ > 0.1"; all must hold
    float blend = 0.1f;     // seconds
    float exitTime = -1;    // not before this share of the clip, 1 its end; below 0: any time
    bool toItself = false;  // for "from any state"
    void Describe(Fields& fields);
  };

  struct Layer {
    std::string name = {};
    float weight = 1;
    std::vector<std::string> parts = {};  // with all below them; empty: the whole figure
    std::string start = {};               // state, else the first
    std::vector<State> states = {};
    std::vector<Transition> transitions = {};
    void Describe(Fields& fields);
  };

  std::vector<std::string> models;  // the files the clips come from
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;

  void Describe(Fields& fields) override;
  void OnLoaded() override;  // looks up clips and names; what is missing is logged once

  const std::vector<Shared<AnimationClip>>& Clips() const { return _clips; }
  void AddClip(Shared<AnimationClip> clip) { _clips.push_back(std::move(clip)); }
  Shared<AnimationClip> FindClip(std::string_view name) const;

  // This controller with every name looked up, as animators use it.
  const AnimationPlan& Plan() const;

 private:
  std::vector<Shared<AnimationClip>> _clips;
  std::shared_ptr<const AnimationPlan> _plan;
};
