/*
 * Connects animation to the scene: enabled animators stand in one list, and a frame loop callback
 * evaluates them with the time of the frame. An animator holds its settings and the controller,
 * while the playing itself is done by an AnimatorRun, which is made when first needed and replaced
 * by Rebind. The public calls check ids, kinds and layer numbers and then read or change that run,
 * so without a controller they do nothing or return an empty result.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator_run.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

REGISTER_TYPE(Animator, "Animator", Component);

namespace {

RunStatic<std::vector<Animator*>> s_enabled;

bool StartAnimators() {
  FrameLoop::Add(FrameSlot::Animators, [] {
    for (Animator* animator : *s_enabled) animator->Evaluate(Clock::Delta());
  });
  return true;
}
EngineModule s_animators(StartOrder::Animators, "animators", &StartAnimators, nullptr);

}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("controller", _controller);
  fields("speed", _speed);
}

void Animator::OnEnable() { s_enabled->push_back(this); }
void Animator::OnDisable() { std::erase(*s_enabled, this); }

// Made on first use, even by a const getter, so parameters set before the first frame are already
// kept. The run poses the figure and needs a mutable animator, hence the cast.
AnimatorRun* Animator::Run() const {
  if (!_run && _controller)
    _run = std::make_unique<AnimatorRun>(const_cast<Animator&>(*this), _controller->Plan());
  return _run.get();
}

bool Animator::HasParameter(int id, AnimationParameterKind kind) const {
  AnimatorRun* run = Run();
  return run && run->Value(id, kind);
}

float Animator::GetFloat(int id) const {
  AnimatorRun* run = Run();
  float* value = run ? run->Value(id, AnimationParameterKind::Float) : nullptr;
  return value ? *value : 0;
}
void Animator::SetFloat(int id, float value) {
  AnimatorRun* run = Run();
  float* held = run ? run->Value(id, AnimationParameterKind::Float) : nullptr;
  // An infinite value or NaN would spread through blend weights and phases into the transforms, so
  // the old value is kept.
  if (held && std::isfinite(value)) *held = value;
}
bool Animator::GetBool(int id) const {
  AnimatorRun* run = Run();
  float* value = run ? run->Value(id, AnimationParameterKind::Bool) : nullptr;
  return value && *value != 0;
}
void Animator::SetBool(int id, bool value) {
  AnimatorRun* run = Run();
  if (float* held = run ? run->Value(id, AnimationParameterKind::Bool) : nullptr) *held = value;
}
void Animator::SetTrigger(int id) {
  AnimatorRun* run = Run();
  if (float* held = run ? run->Value(id, AnimationParameterKind::Trigger) : nullptr) *held = 1;
}
void Animator::ResetTrigger(int id) {
  AnimatorRun* run = Run();
  if (float* held = run ? run->Value(id, AnimationParameterKind::Trigger) : nullptr) *held = 0;
}

int Animator::LayerCount() const {
  AnimatorRun* run = Run();
  return run ? static_cast<int>(run->layers.size()) : 0;
}
void Animator::SetLayerWeight(int layer, float weight) {
  if (layer >= 0 && layer < LayerCount()) Run()->layers[static_cast<size_t>(layer)].weight = weight;
}
const std::string& Animator::CurrentState(int layer) const {
  // The string is allocated once and not freed, so the returned reference stays valid even while
  // statics are destroyed at exit.
  static const std::string& none = *new std::string;
  if (layer < 0 || layer >= LayerCount()) return none;
  auto place = static_cast<size_t>(layer);
  int state = Run()->layers[place].now.state;
  return state < 0 ? none : Run()->plan.layers[place].states[static_cast<size_t>(state)].name;
}

void Animator::Play(std::string_view state, int layer) {
  // With three layers, -1 gives the range 0 to 3, 1 gives 1 to 2, and 7 gives 7 to 3, which is
  // empty. Without a controller the count is 0, so Run() is not dereferenced in the loop.
  int first = layer < 0 ? 0 : layer,
      last = layer < 0 ? LayerCount() : std::min(layer + 1, LayerCount());
  for (int i = first; i < last; ++i) {
    int found = Run()->plan.layers[static_cast<size_t>(i)].Find(AnimationId(state));
    if (found >= 0) return Run()->Play(i, found);
  }
}

void Animator::Evaluate(float seconds) {
  AnimatorRun* run = Run();
  if (!run) return;
  // With 0 seconds no phase moves, but a transition whose conditions hold is still taken.
  run->Move(seconds * _speed);
  run->Pose();
}

void Animator::Rebind() {
  // Moving the old run out leaves _run empty, which makes Run() build a new one. The old one lives
  // until the end of the method because its rest poses are copied.
  std::unique_ptr<AnimatorRun> before = std::move(_run);
  if (AnimatorRun* run = Run(); run && before) run->KeepRestPoses(*before);
}

void Animator::SetController(Shared<AnimationController> controller) {
  // Setting the same controller again must not restart what is playing.
  if (controller == _controller) return;
  Shared<AnimationController> before = std::exchange(_controller, std::move(controller));
  Rebind();  // the old controller is kept until this is done
}

float Animator::ClipLength(std::string_view clip) const {
  Shared<AnimationClip> found = _controller ? _controller->FindClip(clip) : nullptr;
  return found ? found->Length() : 0;
}
