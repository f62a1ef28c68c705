#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "engine/tween/tween_handle.h"
#include "game/obstacle_course/obby_events.h"

namespace Obby {

class CameraTransition;
class EasyObby_Character;
class EasyObby_Master;

// The player's way along the course: it is saved, shown, rewarded at its end, and begun anew.
class EasyObby_Player : public Component {
 public:
  void ContinueFromStart();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override { _tween.Stop(); }

 private:
  void OnConstructed(const Event_EasyObby_Constructed*);
  void OnCheckpointChanged();
  Task<> ShowFinish();
  void ShowControls(bool on);
  void OnDead();
  void OnRevive();
  void OnSkip();
  Task<> Complete();
  void UpdateTutorialIndicator();

  Ref<SceneObject> _tutorialIndicator;  // stands at the next checkpoint
  Ref<CameraTransition> _cameraTransition;
  Ref<Transform> _finishView;  // where the camera flies to on the very first visit
  Ref<EasyObby_Character> _character;
  Ref<EasyObby_Master> _master;
  TweenHandle _tween;  // the wait before the result
  int _deaths = 0;     // on this stage
};

}  // namespace Obby
