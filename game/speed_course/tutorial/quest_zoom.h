#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"
#include "game/presentation/ui/bound_call.h"

namespace Game {

// Two fingers that show how to zoom, until the player has zoomed the camera or pressed the back
// key. They wait until all popups are closed.
class Quest_Zoom : public Parlex::MonoSingleton<Quest_Zoom> {
 public:
  Event<> OnCompleted;

  static void Show(const BoundCall& onCompleted);
  static void Hide();  // without calling onCompleted
  static bool IsActive();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Begin(const BoundCall& onCompleted);
  void End();
  void PutHome();
  void Pinch();
  static bool IsZoomedBy(float difference);

  Ref<SceneObject> _root;  // what is shown
  Ref<RectTransform> _right, _left;
  Ref<RectTransform> _center;  // where the fingers move to
  float _moveFraction = 0.6f;  // of the way
  float _pinchDuration = 0.8f;
  Ease _ease = Ease::InOutSine;
  float _minShowDuration = 0.5f;
  float _zoomThreshold = 0.15f;

  Vec2 _rightHome{0, 0}, _leftHome{0, 0};
  bool _active = false, _isWaiting = false, _isAnswered = false;
  double _shownTime = 0;
  Sequence _sequence;
  BoundCall _onCompleted;
};

}  // namespace Game
