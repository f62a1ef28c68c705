/*
 * Turns an animation controller, in which states, clips, parameters and figure parts refer to each
 * other by name, into lists in which they refer to each other by index. The constructor does
 * everything in one pass: parameters first, then the layers, and within a layer the states before
 * the transitions, because the later steps look up what the earlier ones added. A name that cannot
 * be found is logged together with the nearest known one, and the rest of the plan is still built.
 * AnimatorRun then works from these lists and keeps its own values and parts in the same order.
 */
#include "engine/animation/animation_plan.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"

namespace {

template <class List>
std::vector<std::string> NamesOf(const List& list) {
  std::vector<std::string> names;
  for (const auto& thing : list) names.push_back(thing.name);
  return names;
}

}  // namespace

AnimationPlan::AnimationPlan(const AnimationController& controller) : _controller(&controller) {
  for (const auto& parameter : controller.parameters)
    parameters.push_back(
        {parameter.name, AnimationId(parameter.name), parameter.kind, parameter.value});
  // Blend parameters and conditions are looked up in the parameter list, so it has to be complete
  // before the first layer is added.
  for (const auto& layer : controller.layers) AddLayer(layer);
  // The pointer serves clip lookups and log messages during construction; the finished plan does
  // not hold on to its controller.
  _controller = nullptr;
}

void AnimationPlan::Complain(const std::string& where, const std::string& what,
                             const std::string& name, const std::vector<std::string>& known) const {
  std::string nearest = TypeRegistry::Nearest(name, known);
  Log::Error(where + ": there is no " + what + " '" + name + "'" +
                 (nearest.empty() ? "" : "; the nearest is '" + nearest + "'"),
             _controller);
}

// Clips of different states and layers that name the same part share one entry. Entries are added
// at the end and not removed, so an index handed out earlier stays right.
int AnimationPlan::PartNamed(const std::string& name) {
  auto found = std::ranges::find(parts, name, &Part::name);
  if (found != parts.end()) return static_cast<int>(found - parts.begin());
  parts.emplace_back().name = name;
  return static_cast<int>(parts.size()) - 1;
}

bool AnimationPlan::IsFloat(int parameter) const {
  return parameters[static_cast<size_t>(parameter)].kind == AnimationParameterKind::Float;
}

// An empty name means that no parameter is wanted and gives -1 silently. An unknown name, or one
// of a Bool or Trigger, gives -1 as well but is logged.
int AnimationPlan::FloatNamed(const std::string& name, const std::string& where) {
  if (name.empty()) return -1;
  int place = FindParameter(AnimationId(name));
  if (place >= 0 && IsFloat(place)) return place;
  Complain(where, "Float parameter", name, NamesOf(parameters));
  return -1;
}

// With duplicate ids the first parameter wins.
int AnimationPlan::FindParameter(int id) const {
  for (size_t i = 0; i < parameters.size(); ++i)
    if (parameters[i].id == id) return static_cast<int>(i);
  return -1;
}

int AnimationPlan::Layer::Find(int stateId) const {
  for (size_t i = 0; i < states.size(); ++i)
    if (states[i].id == stateId) return static_cast<int>(i);
  return -1;
}

void AnimationPlan::AddLayer(const AnimationController::Layer& layer) {
  Layer& made = layers.emplace_back();
  made.weight = layer.weight;
  made.parts = layer.parts;
  std::string where = "layer '" + layer.name + "'";
  for (const auto& state : layer.states) AddState(state, where, made);
  // start stays at -1 here, which AnimatorRun takes as a layer to pass over.
  if (made.states.empty()) return;
  // Without a named start the first state is used, and an unknown name falls back to it too, so a
  // layer that has states has a valid start.
  made.start = layer.start.empty() ? 0 : made.Find(AnimationId(layer.start));
  if (made.start < 0) {
    Complain(where, "state", layer.start, NamesOf(made.states));
    made.start = 0;
  }
  // Transitions are stored inside the states and point at them by index, so the states must all be
  // there by now.
  for (const auto& transition : layer.transitions) AddTransition(transition, where, made);
}

void AnimationPlan::AddState(const AnimationController::State& state, const std::string& layerName,
                             Layer& layer) {
  std::string where = layerName + ", state '" + state.name + "'";
  State& made = layer.states.emplace_back();
  made.name = state.name;
  made.id = AnimationId(state.name);
  made.speed = state.speed;
  made.loop = state.loop;
  made.blendX = FloatNamed(state.blendX, where);
  made.blendY = FloatNamed(state.blendY, where);
  made.speedParameter = FloatNamed(state.speedParameter, where);

  std::vector<AnimationController::Motion> motions = state.motions;
  // The single clip of a state becomes a motion like the others, in front of them, at the origin
  // of the blend plane and at normal speed.
  if (!state.clip.empty()) motions.insert(motions.begin(), {state.clip, {0, 0}, 1});
  for (const auto& motion : motions) {
    Shared<AnimationClip> clip = _controller->FindClip(motion.clip);
    if (!clip) {
      std::vector<std::string> known;
      for (const auto& other : _controller->Clips()) known.push_back(other->Name());
      if (!known.empty()) Complain(where, "clip", motion.clip, known);  // else reported already
      // Just this motion is dropped. The state stays, so transitions to it still resolve.
      continue;
    }
    Motion& added = made.motions.emplace_back();
    added.clip = clip;
    added.at = motion.at;
    added.speed = motion.speed;
    for (const AnimationClip::Part& part : clip->Parts()) {
      int place = PartNamed(part.name);
      // Entry k belongs to part k of the clip; AnimatorRun::Sample walks both lists with one
      // index.
      added.parts.push_back(place);
      Part& moved = parts[static_cast<size_t>(place)];
      // The flags gather over the clips of the whole plan, and AnimatorRun::Pose writes a value of
      // a part when its flag is set.
      moved.position |= !part.position.values.empty();
      moved.rotation |= !part.rotation.values.empty();
      moved.scale |= !part.scale.values.empty();
    }
  }
}

void AnimationPlan::AddTransition(const AnimationController::Transition& transition,
                                  const std::string& where, Layer& layer) {
  Transition made;
  made.blend = transition.blend;
  made.exitTime = transition.exitTime;
  made.to = layer.Find(AnimationId(transition.to));
  if (made.to < 0) return Complain(where, "state", transition.to, NamesOf(layer.states));
  // One condition that cannot be resolved drops the whole transition; without that condition it
  // would be taken too easily.
  for (const std::string& text : transition.when)
    if (!Resolve(text, made.conditions.emplace_back(), where)) return;
  if (!transition.from.empty()) {
    int from = layer.Find(AnimationId(transition.from));
    if (from < 0) return Complain(where, "state", transition.from, NamesOf(layer.states));
    layer.states[static_cast<size_t>(from)].transitions.push_back(made);
    return;
  }
  // A transition without a source is copied into the states, leaving out its own target unless
  // toItself is set.
  for (State& state : layer.states) {
    bool isItself = &state == &layer.states[static_cast<size_t>(made.to)];
    // Copies go behind earlier ones of their kind and before the state's own transitions: [any1,
    // own1] with a count of 1 becomes [any1, any2, own1] with a count of 2. The first that holds
    // is taken, so this order is their priority.
    if (!isItself || transition.toItself)
      state.transitions.insert(state.transitions.begin() + state.fromAnyState++, made);
  }
}

// "IsJumping", "!IsJumping", "VelocityZ > 0.1"
bool AnimationPlan::Resolve(const std::string& text, Condition& condition,
                            const std::string& where) {
  // For "VelocityZ > 0.1" the sign is at 10, the name is what stands before it and the number what
  // follows. Without a sign the whole text is the name.
  size_t sign = text.find_first_of("<>");
  std::string name(Utf8::Trimmed(text.substr(0, sign)));
  if (name.starts_with('!')) {
    condition.test = Condition::Test::IsNot;
    name = Utf8::Trimmed(name.substr(1));
  }
  condition.parameter = FindParameter(AnimationId(name));
  if (condition.parameter < 0) {
    Complain(where, "parameter", name, NamesOf(parameters));
    return false;
  }
  bool isFloat = IsFloat(condition.parameter);
  // A Bool or Trigger alone is complete, with the test left at Is or set to IsNot above.
  if (sign == std::string::npos && !isFloat) return true;
  std::optional<double> value;
  if (sign != std::string::npos) value = NumberText::Parse(Utf8::Trimmed(text.substr(sign + 1)));
  // Three cases end here: a Float without a comparison, a comparison whose number cannot be read,
  // and a comparison with a Bool or Trigger.
  if (!value || !isFloat) {
    Log::Error(where + ": the condition '" + text + "' does not fit its parameter", _controller);
    return false;
  }
  condition.test = text[sign] == '>' ? Condition::Test::Greater : Condition::Test::Less;
  condition.value = static_cast<float>(*value);
  return true;
}
