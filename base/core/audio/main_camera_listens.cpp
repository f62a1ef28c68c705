#include "engine/audio/audio_output.h"
#include "engine/camera/camera_driver.h"
#include "engine/camera/free_look_rig.h"
#include "engine/render/camera.h"
#include "engine/scene/application.h"

namespace {

Ref<Transform> Ears() {
  Ref<Camera> camera = Camera::Main();
  return camera ? &camera->GetTransform() : nullptr;
}

// The ears turn with the camera but sit on the character it follows, which therefore hears itself
// equally well however far away the camera is.
Ref<Transform> EarsPlace() {
  Ref<Camera> camera = Camera::Main();
  Ref<CameraDriver> driver = camera ? camera->Get<CameraDriver>() : nullptr;
  Ref<FreeLookRig> rig = driver ? driver->ActiveView().As<FreeLookRig>() : nullptr;
  return rig ? rig->Follow() : nullptr;
}

const StartHook s_hook(StartMoment::BeforeAnything,
                       [] { AudioOutput::SetListener(&Ears, &EarsPlace); });

}  // namespace
