/*
 * Opens a tower. Once the loader is idle and a first look is over, the camera flies along the
 * authored path; the flight's start and end are posted as events. The master listens to these
 * itself, to hide the views during the flight and bring them back after it.
 */
#include "game/towers/tower_master.h"

#include "base/core/events/static_bus.h"
#include "base/ui/view/view_container.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_follow_path.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/loading/scene_loader_plus.h"

namespace Game {

REGISTER_TYPE(Tower_Master, "Game.Tower_Master", Component);
REGISTER_TYPE(Tower_Submit, "Game.Tower_Submit", Component);

using Parlex::StaticBus;

constexpr double kFirstLook = 1.5;  // seconds before the flight

void Tower_Master::Describe(Fields& fields) {
  fields("_cameraPath", _cameraPath);
  fields("_countdown", _countdown);
}

void Tower_Master::OnCreate() {
  StaticBus<Event_CutScene_Start>::Subscribe(this, &Tower_Master::OnCutSceneStart);
  StaticBus<Event_CutScene_Complete>::Subscribe(this, &Tower_Master::OnCutSceneComplete);
}

void Tower_Master::OnStart() {
  AdsHelper::ShowBanner();
  GameStatic::Player()->SetEnabledUIControl(false);  // until the flight has ended
  ShowTower();
}

Task<> Tower_Master::ShowTower() {
  while (SceneLoaderPlus::IsBusy()) co_await WaitNextFrame();
  co_await WaitSeconds(kFirstLook);
  std::vector<Vec3> points;
  // Empty entries of the path are skipped, so a path with gaps gives a shorter flight.
  for (const Ref<Transform>& point : _cameraPath)
    if (point) points.push_back(point->Position());
  _tween = CameraFollowPath::Follow(
      points,
      [countdown = _countdown] {
        StaticBus<Event_CutScene_Start>::Post();
        if (countdown) countdown->Countdown();
      },
      [] {
        StaticBus<Event_CutScene_Complete>::Post();
        StaticBus<Event_AI_ConstructAllowed>::Post();
      });
}

// Ends a flight still under way together with its component.
void Tower_Master::OnDestroy() { _tween.Kill(); }

void Tower_Master::ShowViews(bool on) {
  // A scene may have no view container; then there is nothing to switch.
  if (Ref<Parlex::ViewContainer> views = Parlex::ViewContainer::Instance())
    views->Owner().SetActive(on);
}

// A later submit place replaces an earlier one.
void Tower_Submit::OnCreate() { Tower_Static::TowerSubmit() = this; }

}  // namespace Game
