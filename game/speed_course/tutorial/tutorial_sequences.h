#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/camera/camera_view.h"
#include "engine/core/task.h"

namespace Game {

// The third step: clears the screen, points a camera at the place that asks for a higher level, and
// says so.
class ZTL_Tutorial_LevelRecommended : public Parlex::MonoSingleton<ZTL_Tutorial_LevelRecommended> {
 public:
  static constexpr int TARGET_PHASE = 3;

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnPhase(const int&);
  Task<> RunPhase3();

  Ref<SceneObject> _goCamera;  // with the camera; off until then
  Ref<Transform> _recommendedTrans;
  Vec2 _focusSize{625, 225};
  float _focusHoldDuration = 1;  // the least time that the hint stays, in seconds
  Ref<CameraView> _view;
  float _fieldOfView = 0;  // in a window of 16:9
  bool _isHintClosed = false;
  Task<> _sequence;
};

// The last step: the player zooms.
class ZTL_Tutorial_Zoom : public Parlex::MonoSingleton<ZTL_Tutorial_Zoom> {
 public:
  static constexpr int TARGET_PHASE = 5;

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_hideUIDelay", _hideUIDelay); }
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnPhase(const int&);
  Task<> RunPhase5();

  float _hideUIDelay = 0.3f;
  bool _isZoomed = false;
  Task<> _sequence;
};

}  // namespace Game
