#include "engine/audio/audio_output.h"
#include "engine/render/camera.h"
#include "engine/scene/application.h"

namespace {

Ref<Transform> Ears() {
  Ref<Camera> camera = Camera::Main();
  return camera ? &camera->GetTransform() : nullptr;
}

const StartHook s_hook(StartMoment::BeforeAnything, [] { AudioOutput::SetListener(&Ears); });

}  // namespace
