/*
 * Plays a plan on the objects of one figure. Move advances the phases of each layer and then looks
 * for a transition to take; Pose mixes the clips of the playing states into one pose per part,
 * lays the layers over each other from the rest pose upwards and writes the result to the
 * transforms. Values, parts and layers stand in the same order as in the plan, so its indices fit
 * them directly. Blending works with shares, which tell how far clips decide a part, so that a
 * state without clips lets the layers below show.
 */
#include "engine/animation/animator_run.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene_object.h"

namespace {

// Searches depth first, the root included, so with equal names the first in child order is used.
Transform* FindBelow(Transform& root, const std::string& name) {
  if (root.Owner().Name() == name) return &root;
  for (int i = 0; i < root.ChildCount(); ++i)
    if (Transform* found = FindBelow(root.Child(i), name)) return found;
  return nullptr;
}

// Walks up from the part and stops after the root, so objects above the figure cannot match by
// name.
bool IsNamedOrBelow(const Transform& part, const Transform& root,
                    const std::vector<std::string>& names) {
  for (const Transform* above = &part; above; above = above->Parent()) {
    if (std::ranges::count(names, above->Owner().Name()) > 0) return true;
    if (above == &root) return false;
  }
  return false;
}

}  // namespace

AnimatorRun::AnimatorRun(Animator& animator, const AnimationPlan& animationPlan)
    : plan(animationPlan), _animator(animator) {
  for (const auto& parameter : plan.parameters) _values.push_back(parameter.value);
  for (const auto& layer : plan.layers) {
    Layer& made = layers.emplace_back();
    made.weight = layer.weight;
    made.now.state = layer.start;
  }
  // The transforms are still empty here; Pose looks them up, since the figure's parts may not
  // exist yet.
  _parts.resize(plan.parts.size());
}

float* AnimatorRun::Value(int id, AnimationParameterKind kind) {
  int place = plan.FindParameter(id);
  if (place < 0 || plan.parameters[static_cast<size_t>(place)].kind != kind) return nullptr;
  return &_values[static_cast<size_t>(place)];
}

// With both blend times at 0 the layer counts as not blending, so a blend under way is dropped and
// the state shows at once.
void AnimatorRun::Play(int layer, int state) {
  Layer& played = layers[static_cast<size_t>(layer)];
  played.now = {state, 0};
  played.blendLength = played.blendPassed = 0;
}

// ---- Time and transitions

void AnimatorRun::Advance(const AnimationPlan::State& state, Playing& playing,
                          float seconds) const {
  const std::vector<float>& weights = Weights(state);
  float length = 0;
  // The motions share one phase, so a walk and a run stay in step. A round lasts the weighted mean
  // of their lengths: clips of 1 and 2 seconds at half weight each take 1.5 seconds. The lower
  // bound on speed prevents a division by zero.
  for (size_t i = 0; i < weights.size(); ++i)
    length +=
        weights[i] * state.motions[i].clip->Length() / std::max(state.motions[i].speed, 1e-3f);
  float speed = state.speed;
  if (state.speedParameter >= 0) speed *= _values[static_cast<size_t>(state.speedParameter)];
  // A single pose is at its end at once.
  playing.phase = length > 0 ? std::max(0.0f, playing.phase + seconds * speed / length)
                             : std::max(playing.phase, 1.0f);
  // Whole rounds are taken off before the phase is too large to grow by a frame.
  if (state.loop && playing.phase > 1000) playing.phase -= std::floor(playing.phase) - 1;
}

bool AnimatorRun::Holds(const AnimationPlan::Transition& transition, float phase) const {
  // Phase counts rounds, so an exit time of 1 means one full play. The default of -1 is passed
  // from the start, as phases do not go below 0. Without conditions the exit time decides alone.
  if (phase < transition.exitTime) return false;
  return std::ranges::all_of(transition.conditions, [&](const auto& condition) {
    float value = _values[static_cast<size_t>(condition.parameter)];
    switch (condition.test) {
      case AnimationPlan::Condition::Test::Is: return value != 0;
      case AnimationPlan::Condition::Test::IsNot: return value == 0;
      case AnimationPlan::Condition::Test::Greater: return value > condition.value;
      default: return value < condition.value;
    }
  });
}

void AnimatorRun::FollowTransitions(size_t index) {
  Layer& layer = layers[index];
  const auto& states = plan.layers[index].states;
  // The first transition that holds wins, and a layer takes at most one per Move.
  for (const auto& transition : states[static_cast<size_t>(layer.now.state)].transitions) {
    if (!Holds(transition, layer.now.phase)) continue;
    for (const auto& condition : transition.conditions) {
      auto place = static_cast<size_t>(condition.parameter);
      // The trigger is cleared as soon as one layer uses it, so layers further on in the same Move
      // no longer see it.
      if (plan.parameters[place].kind == AnimationParameterKind::Trigger) _values[place] = 0;
    }
    bool overtakes = layer.blendPassed < layer.blendLength;
    // A transition that starts during a blend continues from the mixture shown at that moment,
    // kept as a still pose, so the figure does not jump. It must be taken before now, before and
    // the blend times change, since LayerPose reads them.
    if (overtakes) {
      LayerPose(index, _layerPose);
      layer.frozen = _layerPose;
    }
    layer.fromFrozen = overtakes;
    layer.before = layer.now;
    layer.now = {transition.to, 0};
    layer.blendPassed = 0;
    layer.blendLength = transition.blend;
    return;
  }
}

void AnimatorRun::Move(float seconds) {
  for (size_t i = 0; i < layers.size(); ++i) {
    Layer& layer = layers[i];
    if (layer.now.state < 0) continue;
    const auto& states = plan.layers[i].states;
    Advance(states[static_cast<size_t>(layer.now.state)], layer.now, seconds);
    if (layer.blendPassed < layer.blendLength) {
      // Blend time runs with the animator's speed but not with that of the states.
      layer.blendPassed += seconds;
      if (!layer.fromFrozen)
        Advance(states[static_cast<size_t>(layer.before.state)], layer.before, seconds);
    }
    // Comes last, so a new state is first shown at phase 0 and begins to move with the next call.
    FollowTransitions(i);
  }
}

// ---- Poses

// Each motion has full weight at its own place among the blend parameters, and fades towards the
// others.
const std::vector<float>& AnimatorRun::Weights(const AnimationPlan::State& state) const {
  // The result is a shared buffer and is valid until the next call of this method.
  std::vector<float>& weights = _weights;
  weights.assign(state.motions.size(), 1);
  if (weights.size() < 2) return weights;
  Vec2 point{0, 0};
  if (state.blendX >= 0) point.x = _values[static_cast<size_t>(state.blendX)];
  if (state.blendY >= 0) point.y = _values[static_cast<size_t>(state.blendY)];
  float sum = 0;
  // With motions at 0, 1 and 3 and the point at 2, the first gets 1 - 2, raised to 0. The second
  // gets 1 - 2/4 towards the third, and the third the same towards the second, so both end at 0.5.
  for (size_t i = 0; i < weights.size(); ++i) {
    for (const auto& other : state.motions) {
      Vec2 way = other.at - state.motions[i].at;
      float length = SquaredLength(way);
      // Leaves out the motion itself and others at the same place, for which there is no direction
      // to fade in.
      if (length > 0)
        weights[i] = std::min(weights[i], 1 - glm::dot(point - state.motions[i].at, way) / length);
    }
    weights[i] = std::max(weights[i], 0.0f);
    sum += weights[i];
  }
  for (float& weight : weights) weight = sum > 0 ? weight / sum : 0;
  if (sum <= 0) weights[0] = 1;
  return weights;
}

void AnimatorRun::Blend(PartPose& pose, const PartPose& other, float share) {
  float whole = pose.share * (1 - share) + other.share * share;
  if (whole <= 0) return;
  float part = other.share * share / whole;
  if (part >= 1) {
    pose = other;
  } else if (part > 0) {
    pose.position = Lerp(pose.position, other.position, part);
    pose.rotation = Slerp(pose.rotation, other.rotation, part);
    pose.scale = Lerp(pose.scale, other.scale, part);
  }
  pose.share = whole;
}

void AnimatorRun::Sample(const AnimationPlan::State& state, float phase, FigurePose& pose) const {
  // Parts that no clip here moves keep share 0, which leaves them to what lies below.
  pose.assign(_parts.size(), {});
  // A loop at 2.25 shows 0.25, and one at exactly 1 still shows its end. Other states stay at
  // their end.
  phase = state.loop && phase > 1 ? phase - std::floor(phase) : std::min(phase, 1.0f);
  const std::vector<float>& weights = Weights(state);
  float sum = 0;
  for (size_t i = 0; i < weights.size(); ++i) {
    if (weights[i] <= 0) continue;
    sum += weights[i];
    const AnimationPlan::Motion& motion = state.motions[i];
    float time = phase * motion.clip->Length();
    for (size_t k = 0; k < motion.parts.size(); ++k) {
      auto place = static_cast<size_t>(motion.parts[k]);
      if (!_parts[place].transform) continue;
      const AnimationClip::Part& moved = motion.clip->Parts()[k];
      // Values for which the clip has no keys come from the rest pose.
      PartPose now = _parts[place].rest;
      now.share = 1;
      if (!moved.position.values.empty()) now.position = moved.position.At(time);
      if (!moved.rotation.values.empty()) now.rotation = moved.rotation.At(time);
      if (!moved.scale.values.empty()) now.scale = moved.scale.At(time);
      // Dividing by the sum so far gives the right mixture one clip at a time: weights 0.5, 0.3
      // and 0.2 are blended in with 1, 0.375 and 0.2.
      Blend(pose[place], now, weights[i] / sum);
    }
  }
}

void AnimatorRun::LayerPose(size_t index, FigurePose& pose) {
  Layer& layer = layers[index];
  const auto& states = plan.layers[index].states;
  if (layer.blendPassed >= layer.blendLength)
    return Sample(states[static_cast<size_t>(layer.now.state)], layer.now.phase, pose);
  if (layer.fromFrozen)
    pose = layer.frozen;
  else
    Sample(states[static_cast<size_t>(layer.before.state)], layer.before.phase, pose);
  // Uses _target as its buffer, so callers must not pass that as pose.
  Sample(states[static_cast<size_t>(layer.now.state)], layer.now.phase, _target);
  float share = layer.blendPassed / layer.blendLength;
  for (size_t i = 0; i < pose.size(); ++i) Blend(pose[i], _target[i], share);
}

void AnimatorRun::Pose() {
  if (_looksLeft > 0) FindParts();
  _figure.resize(_parts.size());
  for (size_t i = 0; i < _parts.size(); ++i) _figure[i] = _parts[i].rest;
  for (size_t i = 0; i < layers.size(); ++i) {
    // The lowest layer has full weight whatever its setting.
    float weight = i == 0 ? 1 : Clamp01(layers[i].weight);
    if (weight <= 0 || layers[i].now.state < 0) continue;
    LayerPose(i, _layerPose);
    for (size_t k = 0; k < _figure.size(); ++k) {
      if (!layers[i].rules.empty() && !layers[i].rules[k]) continue;
      // The clips' share goes into the blend weight and the pose itself then counts in full, so
      // this becomes a plain mix with the layers below. At weight 0.5, angles of 60 below and 0
      // here give 30.
      float share = _layerPose[k].share * weight;
      _layerPose[k].share = 1;
      Blend(_figure[k], _layerPose[k], share);
    }
  }
  for (size_t i = 0; i < _parts.size(); ++i) {
    Transform* transform = _parts[i].transform.Get();
    if (!transform) continue;
    // Values that no clip of the plan moves are not written, so other code can set them.
    if (plan.parts[i].position) transform->SetLocalPosition(_figure[i].position);
    if (plan.parts[i].rotation) transform->SetLocalRotation(_figure[i].rotation);
    if (plan.parts[i].scale) transform->SetLocalScale(_figure[i].scale);
  }
}

// Takes over transform and rest pose together. FindParts then sees the same transform and keeps
// the rest pose, instead of recording the animated pose as the new one.
void AnimatorRun::KeepRestPoses(const AnimatorRun& earlier) {
  for (size_t i = 0; i < _parts.size(); ++i)
    for (size_t k = 0; k < earlier._parts.size(); ++k)
      if (plan.parts[i].name == earlier.plan.parts[k].name) _parts[i] = earlier._parts[k];
}

void AnimatorRun::FindParts() {
  --_looksLeft;
  Transform& root = _animator.GetTransform();
  bool foundAll = true;
  for (size_t i = 0; i < _parts.size(); ++i) {
    Transform* found = FindBelow(root, plan.parts[i].name);
    foundAll &= found != nullptr;
    if (!found || _parts[i].transform == found) continue;
    _parts[i].transform = found;
    _parts[i].rest = {found->LocalPosition(), found->LocalRotation(), found->LocalScale(), 1};
  }
  // Otherwise one more Pose looks again, until the looks are used up.
  if (foundAll) _looksLeft = 0;
  for (size_t i = 0; i < layers.size(); ++i) {
    const auto& names = plan.layers[i].parts;
    if (names.empty()) continue;
    // Parts not found stay at 0 and so outside the layer. A layer that names no parts keeps its
    // rules empty and moves everything.
    layers[i].rules.assign(_parts.size(), 0);
    for (size_t k = 0; k < _parts.size(); ++k)
      if (Transform* part = _parts[k].transform.Get())
        layers[i].rules[k] = IsNamedOrBelow(*part, root, names);
  }
}
