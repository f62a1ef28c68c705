#pragma once

#include "engine/render/camera.h"
#include "engine/ui/canvas.h"

// The scene's main canvas and camera, looked up at every change of the active scene, and
// conversions between world, screen and canvas. Where a canvas or camera is left out, these are
// used; without any the result is zero.
namespace Parlex::Utilities::Utils::UtilsGUI {

Ref<Camera> MainCamera();
Ref<RectTransform> Canvas();
Ref<::Canvas> CanvasComponent();

Vec2 WorldToScreen(const Vec3& worldPos, Ref<Camera> cam = nullptr);

// Converts to a point of the canvas, relative to its pivot.
Vec2 WorldToAnchored(const Vec3& worldPos, Ref<RectTransform> canvas = nullptr,
                     Ref<Camera> cam = nullptr);
Vec2 ScreenToAnchored(const Vec2& screenPos, Ref<RectTransform> canvas = nullptr,
                      Ref<Camera> cam = nullptr);
Vec2 RectTransformToAnchored(const RectTransform& rect, Ref<RectTransform> canvas = nullptr,
                             Ref<Camera> cam = nullptr);
Ray RectTransformToRay(const RectTransform& rect, Ref<Camera> cam = nullptr);

// Keeps a target inside the canvas.
Vec2 ClampAnchoredToCanvas(const Vec2& anchored, const RectTransform& target,
                           Ref<RectTransform> canvas = nullptr);
bool IsWorldOnScreen(const Vec3& worldPos, Ref<Camera> cam = nullptr, float margin = 0);

}  // namespace Parlex::Utilities::Utils::UtilsGUI
