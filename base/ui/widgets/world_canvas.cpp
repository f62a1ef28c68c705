/*
 * Keeps one root transform for interface objects placed in the world. Bootstrap resets the shared
 * state before the first scene and listens for scene loads; each load makes sure that a root
 * exists and resizes the canvas made here if the orientation has changed. Push puts a transform
 * under the root and creates the root first if need be.
 */
#include "base/ui/widgets/world_canvas.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"

namespace Parlex {

REGISTER_TYPE(WorldCanvasRootSetter, "Parlex.Utilities.CanvasWorld.WorldCanvasRootSetter");

namespace {

struct WorldCanvasState {
  // May also come from SetRoot. With no canvas made here, Refresh then leaves the given root
  // alone.
  Ref<Transform> root;
  Ref<RectTransform> ownCanvas;  // the last one made here
  int orientation = 0;
};
RunStatic<WorldCanvasState> s_world;

void OnSceneLoaded(Ref<Scene>) { WorldCanvasManager::ForceRefresh(); }

const StartHook s_bootstraps(StartMoment::BeforeFirstScene, &WorldCanvasManager::Bootstrap);

}  // namespace

Ref<Transform> WorldCanvasManager::Root() { return s_world->root; }
void WorldCanvasManager::SetRoot(const Ref<Transform>& root) { s_world->root = root; }

void WorldCanvasManager::Bootstrap() {
  *s_world = {.orientation = DeviceInfo::Facts().orientation};
  // Removing first keeps a single subscription if this runs again.
  Scenes::LoadedEvent().Remove(&OnSceneLoaded);
  Scenes::LoadedEvent().Add(&OnSceneLoaded);
}

void WorldCanvasManager::ForceRefresh() {
  EnsureCanvas();
  int orientation = DeviceInfo::Facts().orientation;
  // Stores the new orientation and compares the old one in a single step.
  if (std::exchange(s_world->orientation, orientation) != orientation) Refresh();
}

void WorldCanvasManager::EnsureCanvas() {
  if (s_world->root) return;
  Ref<SceneObject> object = SceneObject::CreateRect("CanvasWorld");
  object->SurviveSceneChanges();
  object->Add<Canvas>([](Canvas& made) { made.SetMode(CanvasMode::World); });
  // At this scale 1280 canvas units span 12.8 world units.
  object->GetTransform().SetLocalScale(Vec3(0.01f));
  s_world->ownCanvas = object->GetRect();
  s_world->root = &object->GetTransform();
  // Needed here because ForceRefresh resizes only when the orientation has changed.
  Refresh();
}

void WorldCanvasManager::Refresh() {
  if (!s_world->ownCanvas) return;
  const DeviceFacts& device = DeviceInfo::Facts();
  bool isWide = device.orientation == 3 || device.orientation == 4;
  bool isTall = device.orientation == 1 || device.orientation == 2;
  // For other orientation values the shape of the screen decides; a square one counts as tall.
  if (!isWide && !isTall) isWide = device.screenWidth > device.screenHeight;
  s_world->ownCanvas->SetSize(isWide ? Vec2(1280, 720) : Vec2(720, 1280));
}

void WorldCanvasUtility::CheckCanvas() {
  if (!WorldCanvasManager::Root()) WorldCanvasManager::ForceRefresh();
}

void WorldCanvasUtility::Push(const Ref<Transform>& transform) {
  CheckCanvas();
  // Read after CheckCanvas, which may just have created it.
  Ref<Transform> root = WorldCanvasManager::Root();
  if (!root || !transform) return;
  transform->SetParent(&*root, false);
  transform->SetAsLastSibling();
}

}  // namespace Parlex
