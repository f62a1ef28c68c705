/*
 * Fits cameras to content in two ways. The orthographic one sets size and position so that a box
 * appears inside an interface rectangle, either at once or through a sequence that ends in that
 * pose. The perspective one sets only the field of view, from a size and a distance; it remembers
 * the last request and repeats it when the window size changes.
 */
#include "base/ui/widgets/camera_fit.h"

#include "base/ui/extensions/extensions_camera.h"
#include "engine/core/type_registry.h"
#include "engine/render/window.h"

namespace Parlex {

REGISTER_TYPE(UtilsCameraOrthographicFitRectTransform,
              "Parlex.Utilities.CameraSystem.UtilsCameraOrthographicFitRectTransform", MonoBase);
// The cast picks the overload without arguments, as the name alone fits two methods.
REGISTER_TYPE(UtilsCameraPerspectiveFitView,
              "Parlex.Utilities.CameraSystem.UtilsCameraPerspectiveFitView")
    .Callable("FitView", static_cast<void (UtilsCameraPerspectiveFitView::*)()>(
                             &UtilsCameraPerspectiveFitView::FitView));

void UtilsCameraOrthographicFitRectTransform::Fit(::Camera& cam, const RectTransform& canvasRect,
                                                  const RectTransform& targetRect,
                                                  const Bounds& bounds, const Vec2& fitPivot) {
  namespace Ortho = ExtensionsCameraOrthographic;
  // Corners 0 and 2 lie opposite each other, so their difference is the size and half their sum
  // the centre.
  auto canvas = canvasRect.WorldCorners(), target = targetRect.WorldCorners();
  Vec2 canvasSize(canvas[2] - canvas[0]), targetSize(target[2] - target[0]);
  // These sizes are divisors below; a rectangle not laid out yet leaves the camera as it is.
  if (targetSize.x == 0 || targetSize.y == 0 || canvasSize.x == 0 || canvasSize.y == 0) return;
  Vec2 offCenter = (Vec2(target[0] + target[2]) - Vec2(canvas[0] + canvas[2])) * 0.5f;
  Vec2 boxSize(bounds.Size());

  // Fits the width first, then enlarges the view if the height needs more. For a 4 by 4 box, a
  // canvas of 16 by 8 and a target of 8 by 4, the width becomes 8 and the height, at an aspect of
  // 2, is 4. The box needs 4 * 8 / 4 = 8, so the view grows to 16 by 8.
  Ortho::SetWidth(cam, boxSize.x * canvasSize.x / targetSize.x);
  float height = boxSize.y * canvasSize.y / targetSize.y;
  if (Ortho::GetHeight(cam) < height) Ortho::SetHeight(cam, height);

  // Read back only now, since setting the height may have changed the width too.
  Vec2 view(Ortho::GetWidth(cam), Ortho::GetHeight(cam));
  Vec2 pivot = fitPivot - Vec2(0.5f);
  // The camera moves against the target's offset, scaled to world units: a target 2 to the right
  // on a canvas 10 wide, in a view 20 wide, shifts the camera 4 to the left. A pivot of (0.5, 0.5)
  // makes both pivot terms zero.
  Vec2 place = Vec2(bounds.center) - offCenter / canvasSize * view + pivot * boxSize -
               pivot * (targetSize.y / canvasSize.y) * view;
  cam.GetTransform().SetPosition({place, cam.GetTransform().Position().z});
}

void UtilsCameraOrthographicFitRectTransform::Fit(::Camera& cam, const RectTransform& canvasRect,
                                                  const RectTransform& targetRect,
                                                  const Bounds& bounds, const Vec2& fitPivot,
                                                  float duration, Ease ease) {
  // Must be read before the fit below overwrites them. During an earlier move they hold the pose
  // reached so far, so the new one goes on from there.
  float startSize = cam.OrthographicSize();
  Vec3 start = cam.GetTransform().Position();
  // Applies the final pose at once, just to read the end values for the tweens from the camera.
  Fit(cam, canvasRect, targetRect, bounds, fitPivot);
  // Two sequences must not move the same camera at once.
  _sequence.Kill();
  _sequence = Sequence::Make(this);
  _sequence
      .Append(Tween::Move(cam.GetTransform(), cam.GetTransform().Position(), duration)
                  .From(start)
                  .SetEase(ease))
      .Join(Tween::Property(&cam, &::Camera::OrthographicSize, &::Camera::SetOrthographicSize,
                            cam.OrthographicSize(), duration)
                .From(startSize)
                .SetEase(ease));
  // Starts from the old pose: the fitted one must not show for a frame.
  cam.SetOrthographicSize(startSize);
  cam.GetTransform().SetPosition(start);
}

void UtilsCameraPerspectiveFitView::Describe(Fields& fields) {
  fields("_callMethod", _callMethod);
  fields("_viewSize", _viewSize);
  fields("_distance", _distance);
}

Ref<::Camera> UtilsCameraPerspectiveFitView::Camera() {
  // Prefers a camera among its children, then the main one, and keeps what it found.
  if (!_camera) _camera = GetInChildren<::Camera>();
  if (!_camera) _camera = ::Camera::Main();
  return _camera;
}

void UtilsCameraPerspectiveFitView::FitView() {
  _askedSize = _viewSize;
  _askedDistance = _distance;
  Fit();
}

void UtilsCameraPerspectiveFitView::Fit() {
  // Noted even when there is no camera, so OnUpdate does not try again each frame but waits for
  // the next change of size.
  _fittedWindow = Window::Size();
  if (Ref<::Camera> camera = Camera())
    camera->SetFieldOfView(
        ExtensionsCameraPerspective::FOVFitRectAtDistance(*camera, _askedSize, _askedDistance));
}

// Fits again when the player has resized the window.
void UtilsCameraPerspectiveFitView::OnUpdate() {
  // While a tween plays the old window size stays noted, so a resize during it is caught up on
  // afterwards. With None, resizing is ignored.
  if (_callMethod != CallMethod::None && _fittedWindow != Window::Size() && !_tween.IsPlaying())
    Fit();
}

Tween UtilsCameraPerspectiveFitView::FitView(const Vec2& viewSize, float distance, float duration,
                                             Ease ease, std::function<void()> onStart,
                                             std::function<void()> onComplete) {
  Ref<::Camera> camera = Camera();
  if (!camera) return {};
  // Remembered so that a fit after a resize keeps this view and does not return to the configured
  // one. Without a camera the earlier request stays.
  _askedSize = viewSize;
  _askedDistance = distance;
  float target = ExtensionsCameraPerspective::FOVFitRectAtDistance(*camera, viewSize, distance);
  _tween =
      Tween::Property(camera, &::Camera::FieldOfView, &::Camera::SetFieldOfView, target, duration)
          .SetEase(ease)
          .OnStart(std::move(onStart))
          .OnComplete(std::move(onComplete));
  return _tween;
}

}  // namespace Parlex
