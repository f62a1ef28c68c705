/*
 * Loads animation controllers from JSON and prepares them for use. A module registers the file
 * kind with Resources, ReadController fills the asset through the Describe methods, and OnLoaded
 * then collects the clips and builds the plan. Plan can be called before that and gives an empty
 * plan.
 */
#include "engine/animation/animation_controller.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/animation/animation_plan.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

REGISTER_TYPE(AnimationController, "AnimationController");

namespace {

bool ReadController(Asset& asset, const std::vector<uint8_t>& bytes) {
  std::string error;
  Json json = JsonFields::Parse(JsonFields::TextIn(bytes), error);
  if (!error.empty() || !json.is_object()) {
    Log::Error(asset.Path() + ": " + (error.empty() ? "this is no controller" : error));
    return false;
  }
  // The fields described below include no "type", so it would be reported as unknown if it stayed.
  json.erase("type");
  // Problems with single fields are logged but do not stop the load. Only text that cannot be
  // parsed or is no object does.
  for (const auto& problem :
       JsonFields::Read(json, JsonFields::Describing(asset), JsonFields::Unknown::Report))
    Log::Error(asset.Path() + ": " + problem.field + " " + problem.message);
  return true;
}

bool AddKind() {
  Resources::AddKind(".controller.json",
                     {[] { return Shared<AnimationController>::Make(); }, &ReadController});
  return true;
}
// Constructed at program start, which hands AddKind to the engine to be run at its place in the
// start order.
EngineModule s_controllerKind(StartOrder::AnimationControllers, "animation controllers", &AddKind,
                              nullptr);

}  // namespace

void AnimationController::Parameter::Describe(Fields& fields) {
  fields("name", name);
  fields("kind", kind);
  fields("value", value);
}

void AnimationController::Motion::Describe(Fields& fields) {
  fields("clip", clip);
  fields("at", at);
  fields("speed", speed);
}

void AnimationController::State::Describe(Fields& fields) {
  fields("name", name);
  fields("clip", clip);
  fields("motions", motions);
  fields("blendX", blendX);
  fields("blendY", blendY);
  fields("speed", speed);
  fields("speedParameter", speedParameter);
  fields("loop", loop);
}

void AnimationController::Transition::Describe(Fields& fields) {
  fields("from", from);
  fields("to", to);
  fields("when", when);
  fields("blend", blend);
  fields("exitTime", exitTime);
  fields("toItself", toItself);
}

void AnimationController::Layer::Describe(Fields& fields) {
  fields("name", name);
  fields("weight", weight);
  fields("parts", parts);
  fields("start", start);
  fields("states", states);
  fields("transitions", transitions);
}

// The strings are the keys of the controller file, here and in the nested types. A key that is not
// described gets reported when the file is read.
void AnimationController::Describe(Fields& fields) {
  fields("models", models);
  fields("parameters", parameters);
  fields("layers", layers);
}

void AnimationController::OnLoaded() {
  for (const std::string& model : models)
    for (const Shared<AnimationClip>& clip : AnimationClip::LoadAll(model)) _clips.push_back(clip);
  // The clips must be collected first, since the plan is built from this controller as it stands.
  // AddClip does not build it again.
  _plan = std::make_shared<const AnimationPlan>(*this);
}

// The first match wins, in the order of the models: if two files both hold "Idle", the one listed
// earlier is used. Gives null when no clip has the name.
Shared<AnimationClip> AnimationController::FindClip(std::string_view name) const {
  auto found = std::ranges::find_if(_clips, [&](const auto& clip) { return clip->Name() == name; });
  return found == _clips.end() ? nullptr : *found;
}

const AnimationPlan& AnimationController::Plan() const {
  // Made once and never deleted, so the reference stays valid even while other statics are being
  // destroyed.
  static const AnimationPlan& empty = *new AnimationPlan(AnimationController());
  return _plan ? *_plan : empty;
}
