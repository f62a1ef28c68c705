#pragma once

#include "engine/render/camera.h"

// Sizes in metres of what an orthographic camera shows.
namespace ExtensionsCameraOrthographic {

void SetWidth(Camera& camera, float width);
void SetHeight(Camera& camera, float height);
float GetOrthoSizeFromWidth(const Camera& camera, float width);
float GetOrthoSizeFromHeight(const Camera& camera, float height);
float GetWidth(const Camera& camera);
float GetHeight(const Camera& camera);

// The edges of the picture in the world, for a camera that is not rotated.
float Top(const Camera& camera);
float Bottom(const Camera& camera);
float Right(const Camera& camera);
float Left(const Camera& camera);

}  // namespace ExtensionsCameraOrthographic

// What a perspective camera shows at a distance. Fields of view are in degrees.
namespace ExtensionsCameraPerspective {

Vec2 SizeAtDistance(const Camera& camera, float distance);
float SizeWidthAtDistance(const Camera& camera, float distance);
float SizeHeightAtDistance(const Camera& camera, float distance);

float FOVFitHeightAtDistance(const Camera& camera, float height, float distance);
float FOVFitWidthAtDistance(const Camera& camera, float width, float distance);
float FOVFitRectAtDistance(const Camera& camera, const Vec2& rectSize, float distance);

Vec3 GetPointInViewDirection(const Camera& camera, float distance);

}  // namespace ExtensionsCameraPerspective
