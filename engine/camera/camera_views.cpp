/*
 * Keeps the enabled views and drivers and, once a frame in the camera slot, places the views and
 * hands the last one with its pose to the drivers. The lists hold plain pointers, so whatever is
 * added must be removed before it is destroyed.
 */
#include "engine/camera/camera_views.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

struct State {
  std::vector<CameraView*> views;
  std::vector<CameraDriver*> drivers;
  int64_t changedIn = -1;  // frame
};
RunStatic<State> s_state;

bool StartCameras() {
  FrameLoop::Add(FrameSlot::CameraRig, &CameraViews::Run);
  return true;
}
EngineModule module(StartOrder::Cameras, "cameras", &StartCameras, nullptr);

}  // namespace

void CameraViews::Add(CameraView& view) {
  s_state->views.push_back(&view);
  s_state->changedIn = Clock::Frame();
}
void CameraViews::Remove(CameraView& view) {
  // Keeps the order of the rest, so the view enabled before becomes the last again.
  std::erase(s_state->views, &view);
  s_state->changedIn = Clock::Frame();
}
void CameraViews::Add(CameraDriver& driver) { s_state->drivers.push_back(&driver); }
void CameraViews::Remove(CameraDriver& driver) { std::erase(s_state->drivers, &driver); }

bool CameraViews::ChangedInThisFrame() { return s_state->changedIn == Clock::Frame(); }

void CameraViews::Run() {
  std::optional<CameraPose> pose;
  // Every view is placed, also the covered ones, but only the last result stays, even if it is
  // empty.
  for (CameraView* view : s_state->views) pose = view->Place(Clock::Delta());
  Ref<CameraView> last = s_state->views.empty() ? nullptr : s_state->views.back();
  for (CameraDriver* driver : s_state->drivers) driver->Drive(last, pose, Clock::Delta());
}
