#pragma once

#include "base/core/components/mono_base.h"
#include "engine/core/enum_names.h"
#include "engine/render/camera.h"
#include "engine/tween/tween.h"

namespace Parlex {

// Lets an orthographic camera show a box inside one rectangle of the interface.
class UtilsCameraOrthographicFitRectTransform : public MonoBase {
 public:
  // A pivot of (0.5, 0.5) shows the box in the middle of the rectangle.
  static void Fit(Camera& cam, const RectTransform& canvasRect, const RectTransform& targetRect,
                  const Bounds& bounds, const Vec2& fitPivot);
  // Moves the camera there smoothly.
  void Fit(Camera& cam, const RectTransform& canvasRect, const RectTransform& targetRect,
           const Bounds& bounds, const Vec2& fitPivot, float duration, Ease ease);

  void OnDestroy() override { _sequence.Kill(); }

 private:
  Sequence _sequence;
};

// Gives a perspective camera the field of view that a rectangle at some distance fills.
class UtilsCameraPerspectiveFitView : public Component {
 public:
  enum class CallMethod { AtCreation, BeforeFirstFrame, WhenEnabled, None };

  void FitView();
  // A tween towards it; none without a camera.
  Tween FitView(const Vec2& viewSize, float distance, float duration, Ease ease,
                std::function<void()> onStart = {}, std::function<void()> onComplete = {});

  void Describe(Fields& fields) override;
  void OnCreate() override { FitWhen(CallMethod::AtCreation); }
  void OnStart() override { FitWhen(CallMethod::BeforeFirstFrame); }
  void OnEnable() override { FitWhen(CallMethod::WhenEnabled); }
  void OnUpdate() override;

 private:
  void FitWhen(CallMethod moment) {
    if (_callMethod == moment) FitView();
  }
  void Fit();  // to the rectangle that was asked for last
  Ref<::Camera> Camera();

  CallMethod _callMethod = CallMethod::AtCreation;
  Vec2 _viewSize{0, 0};  // metres
  float _distance = 0;
  Ref<::Camera> _camera;
  Vec2 _askedSize{0, 0};
  float _askedDistance = 0;
  IVec2 _fittedWindow{0, 0};
  Tween _tween;
};
ENUM_NAMES_IN_CLASS(UtilsCameraPerspectiveFitView::CallMethod, AtCreation, BeforeFirstFrame,
                    WhenEnabled, None)

}  // namespace Parlex
