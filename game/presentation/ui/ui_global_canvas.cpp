/*
 * Gives static access to the canvas that is kept across scenes, and turns world points into places
 * on a canvas. The accessors ask HasInstance before they touch the instance, so a caller has to
 * test the result, not the singleton. PointOf only finds the canvas and leaves the projection to
 * WorldToCanvas.
 */
#include "game/presentation/ui/ui_global_canvas.h"

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "sdk/ads/native_ad_container.h"

namespace Game {

REGISTER_TYPE(UIGlobalCanvas, "Game.UIGlobalCanvas", Parlex::MonoBase);

void UIGlobalCanvas::Describe(Fields& fields) {
  fields("_canvas", _canvas);
  fields("_containerOverlay", _containerOverlay);
  fields("_nativeAdsContainer", _nativeAdsContainer);
}

Ref<::Canvas> UIGlobalCanvas::Canvas() { return HasInstance() ? Instance()->_canvas : nullptr; }

Ref<RectTransform> UIGlobalCanvas::CanvasRectTrans() {
  Ref<::Canvas> canvas = Canvas();
  return canvas ? canvas->GetRect() : nullptr;
}

// An instance without its own container is treated like a missing instance: CanvasRectTrans then
// decides between the whole canvas and null.
Ref<RectTransform> UIGlobalCanvas::ContainerOverlay() {
  bool isAuthored = HasInstance() && Instance()->_containerOverlay;
  return isAuthored ? Instance()->_containerOverlay : CanvasRectTrans();
}

Ref<Welkor::WelkorNativeAdContainer> UIGlobalCanvas::NativeAdsContainer() {
  return HasInstance() ? Instance()->_nativeAdsContainer : nullptr;
}

std::optional<Vec2> UIGlobalCanvas::PointOf(const Vec3& worldPoint) {
  Ref<::Canvas> canvas = Canvas();
  return canvas ? WorldToCanvas(*canvas, worldPoint) : std::nullopt;
}

std::optional<Vec2> WorldToCanvas(const Canvas& canvas, const Vec3& worldPoint) {
  Ref<Camera> camera = Camera::Main();
  if (!camera || !canvas.GetRect()) return std::nullopt;
  Vec3 screen = camera->WorldToScreen(worldPoint);
  // A point behind the camera would still project to a plausible x and y, so the depth has to be
  // tested before they are used.
  if (screen.z < 0) return std::nullopt;
  return ScreenToLocalPoint(*canvas.GetRect(), Vec2(screen), canvas.PointerCamera());
}

}  // namespace Game
