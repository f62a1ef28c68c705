/*
 * Remembers one canvas and one camera per change of the active scene and converts positions with
 * them. LookUp fills the cache, and the conversions replace an empty canvas or camera argument
 * with the cached one through Or. World positions go to the screen first and from there to the
 * canvas, so both steps must use the same camera. When neither an argument nor the cache supplies
 * what is needed, the functions return zero, false or a default ray.
 */
#include "base/ui/utils/utils_gui.h"

#include "engine/core/run_static.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"

namespace Parlex::Utilities::Utils::UtilsGUI {
namespace {

struct Cache {
  Ref<RectTransform> canvas;
  Ref<::Canvas> component;
  Ref<Camera> camera;
};
RunStatic<Cache> s_cache;

void LookUp(Ref<Scene>, Ref<Scene>) {
  std::vector<Ref<::Canvas>> canvases = ::Canvas::All();
  // A scene may bring a second copy of a surviving canvas, which destroys itself at once.
  std::erase_if(canvases, [](const auto& canvas) { return canvas->Owner().IsDestroyPending(); });
  if (!canvases.empty()) {
    // The first canvas is only the fallback; the first one in Overlay mode replaces it.
    Ref<::Canvas> found = canvases[0];
    for (const Ref<::Canvas>& canvas : canvases) {
      if (canvas->Mode() != CanvasMode::Overlay) continue;
      found = canvas;
      break;
    }
    // Both references are set from the same canvas, because ScreenToAnchored takes the mode from
    // one and the rectangle from the other.
    s_cache->component = found;
    s_cache->canvas = found->GetRect();
  }
  s_cache->camera = Camera::Main();
  // A scene without a main camera still gets one to convert with, if it has a camera at all.
  if (!s_cache->camera) s_cache->camera = Scenes::FindFirst<Camera>();
}

// The handler is added after the first scene, so that scene causes no lookup; the next change of
// the active scene does.
const StartHook s_looksUpCanvas(StartMoment::AfterFirstScene,
                                [] { Scenes::ActiveChanged().Add(&LookUp); });

Ref<Camera> Or(const Ref<Camera>& given) { return given ? given : s_cache->camera; }
Ref<RectTransform> Or(const Ref<RectTransform>& given) { return given ? given : s_cache->canvas; }

}  // namespace

Ref<Camera> MainCamera() { return s_cache->camera; }
Ref<RectTransform> Canvas() { return s_cache->canvas; }
Ref<::Canvas> CanvasComponent() { return s_cache->component; }

// Drops the depth, so the result does not tell whether the point lies behind the camera.
// IsWorldOnScreen checks that.
Vec2 WorldToScreen(const Vec3& worldPos, Ref<Camera> cam) {
  cam = Or(cam);
  return cam ? Vec2(cam->WorldToScreen(worldPos)) : Vec2(0);
}

Vec2 WorldToAnchored(const Vec3& worldPos, Ref<RectTransform> canvas, Ref<Camera> cam) {
  return Or(cam) ? ScreenToAnchored(WorldToScreen(worldPos, cam), canvas, cam) : Vec2(0);
}

Vec2 ScreenToAnchored(const Vec2& screenPos, Ref<RectTransform> canvas, Ref<Camera> cam) {
  canvas = Or(canvas);
  cam = Or(cam);
  if (!canvas || !cam) return {0, 0};
  const Ref<::Canvas>& component = s_cache->component;
  bool isOverlay = !component || component->Mode() == CanvasMode::Overlay;
  // An overlay canvas lies in screen space and is converted without a camera. A screen point that
  // has no counterpart on the canvas gives zero.
  return ScreenToLocalPoint(*canvas, screenPos, isOverlay ? nullptr : cam.Get()).value_or(Vec2(0));
}

Vec2 RectTransformToAnchored(const RectTransform& rect, Ref<RectTransform> canvas,
                             Ref<Camera> cam) {
  return WorldToAnchored(rect.Position(), canvas, cam);
}

// Projects the rectangle's position to a pixel and sends the ray through that pixel, so the ray
// starts from the camera's view and not from the rectangle.
Ray RectTransformToRay(const RectTransform& rect, Ref<Camera> cam) {
  cam = Or(cam);
  return cam ? cam->ScreenToRay(WorldToScreen(rect.Position(), cam)) : Ray();
}

// Keeps half of the target's scaled size free at each edge, so the position is taken as the
// target's centre. On a canvas from -500 to 500 a target 100 wide stays between -450 and 450.
Vec2 ClampAnchoredToCanvas(const Vec2& anchored, const RectTransform& target,
                           Ref<RectTransform> canvas) {
  canvas = Or(canvas);
  if (!canvas) return {0, 0};
  Rect room = canvas->LocalRect();
  Vec2 half = target.Size() * Vec2(target.WorldScale()) * 0.5f;
  // A target wider than the canvas keeps to its lower edge.
  return glm::max(glm::min(anchored, room.Max() - half), room.Min() + half);
}

bool IsWorldOnScreen(const Vec3& worldPos, Ref<Camera> cam, float margin) {
  cam = Or(cam);
  if (!cam) return false;
  // A point behind the camera has a negative depth but can still project to a pixel inside the
  // window, so z is tested as well.
  Vec3 seen = cam->WorldToScreen(worldPos);
  // The margin widens the window on all four sides: here it moves the upper limits, below the
  // lower ones.
  Vec2 size = Vec2(Window::Size()) + margin;
  return seen.z >= 0 && seen.x >= -margin && seen.x <= size.x && seen.y >= -margin &&
         seen.y <= size.y;
}

}  // namespace Parlex::Utilities::Utils::UtilsGUI
