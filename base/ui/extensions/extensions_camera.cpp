/*
 * Converts between the size of the visible area and the camera setting that shows it. The
 * orthographic half works from one fact, that the orthographic size is half the visible height,
 * and gets widths through the aspect ratio. The perspective half uses the triangle between the
 * view axis and the upper edge of the picture, and its fitting functions solve the same formula
 * for the angle.
 */
#include "base/ui/extensions/extensions_camera.h"

namespace ExtensionsCameraOrthographic {

void SetWidth(Camera& camera, float width) {
  camera.SetOrthographicSize(GetOrthoSizeFromWidth(camera, width));
}
void SetHeight(Camera& camera, float height) {
  camera.SetOrthographicSize(GetOrthoSizeFromHeight(camera, height));
}
float GetOrthoSizeFromWidth(const Camera& camera, float width) {
  // A width of 16 at an aspect of 2 means a height of 8, so the size is 4.
  return width / camera.Aspect() * 0.5f;
}
float GetOrthoSizeFromHeight(const Camera&, float height) { return height * 0.5f; }
float GetWidth(const Camera& camera) { return GetHeight(camera) * camera.Aspect(); }
float GetHeight(const Camera& camera) { return 2 * camera.OrthographicSize(); }

float Top(const Camera& camera) {
  return camera.GetTransform().Position().y + GetHeight(camera) * 0.5f;
}
float Bottom(const Camera& camera) {
  return camera.GetTransform().Position().y - GetHeight(camera) * 0.5f;
}
float Right(const Camera& camera) {
  return camera.GetTransform().Position().x + GetWidth(camera) * 0.5f;
}
float Left(const Camera& camera) {
  return camera.GetTransform().Position().x - GetWidth(camera) * 0.5f;
}

}  // namespace ExtensionsCameraOrthographic

namespace ExtensionsCameraPerspective {
namespace {

// Half the height is the distance times the tangent of half the angle: 90 degrees at distance 5
// show 10. The sign of the distance doesn't matter.
float HeightSeen(float fieldOfView, float distance) {
  return 2 * std::abs(distance) * std::tan(fieldOfView * kDegreesToRadians / 2);
}

}  // namespace

Vec2 SizeAtDistance(const Camera& camera, float distance) {
  float height = HeightSeen(camera.FieldOfView(), distance);
  return {height * camera.Aspect(), height};
}
float SizeWidthAtDistance(const Camera& camera, float distance) {
  return SizeAtDistance(camera, distance).x;
}
float SizeHeightAtDistance(const Camera& camera, float distance) {
  return SizeAtDistance(camera, distance).y;
}

// The inverse of HeightSeen: a height of 10 at distance 5 gives twice atan(1), which is 90
// degrees.
float FOVFitHeightAtDistance(const Camera&, float height, float distance) {
  return 2 * std::atan(height / (2 * std::abs(distance))) * kRadiansToDegrees;
}
float FOVFitWidthAtDistance(const Camera& camera, float width, float distance) {
  return FOVFitHeightAtDistance(camera, width / camera.Aspect(), distance);
}

float FOVFitRectAtDistance(const Camera& camera, const Vec2& rectSize, float distance) {
  float heightFit = FOVFitHeightAtDistance(camera, rectSize.y, distance);
  if (rectSize.x < rectSize.y) return heightFit;
  float widthFit = FOVFitWidthAtDistance(camera, rectSize.x, distance);
  // Checks whether the angle that fits the width also shows the full height. For a rect of 4 by 3
  // at an aspect of 2, the width needs a visible height of only 2, less than 3, so the height
  // decides.
  return rectSize.y > HeightSeen(widthFit, distance) ? heightFit : widthFit;
}

Vec3 GetPointInViewDirection(const Camera& camera, float distance) {
  const Transform& transform = camera.GetTransform();
  return transform.Position() + transform.Forward() * distance;
}

}  // namespace ExtensionsCameraPerspective
