/*
 * Turns camera settings into matrices and converts points between the world, the viewport and the
 * screen; it also finds the current sun and sky, the last entries of their lists. Components enter
 * the lists of RenderWorld in OnEnable and leave them in OnDisable, so lookups find enabled ones.
 * Screen functions scale by PixelSize and pass on to the viewport ones, which rest on ViewMatrix
 * and ProjectionMatrix.
 */
#include "engine/render/camera.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/render_world.h"
#include "engine/render/window.h"

REGISTER_TYPE(Camera, "Camera", Component);
REGISTER_TYPE(Sun, "Sun", Component);
REGISTER_TYPE(Sky, "Sky", Component);

Camera::~Camera() {
  // OnDisable leaves this list alone, so without this line a pointer to the dead camera would stay
  // in it.
  if (!_ownObjects.empty()) RenderWorld::Leave(RenderWorld::All().camerasWithOwnObjects, this);
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : RenderWorld::All().cameras)
    if (camera->_main) return camera;
  return {};
}

std::vector<Ref<Camera>> Camera::All() {
  const auto& cameras = RenderWorld::All().cameras;
  std::vector<Ref<Camera>> all(cameras.begin(), cameras.end());
  // Stable, so cameras of equal order keep the order of the list.
  std::ranges::stable_sort(all, {}, [](const Ref<Camera>& camera) { return camera->_order; });
  return all;
}

void Camera::SetOwnObjects(std::vector<Ref<SceneObject>> objects) {
  _ownObjects = std::move(objects);
  auto& cameras = RenderWorld::All().camerasWithOwnObjects;
  // Leaving first keeps a second call from listing the camera twice, and an empty list takes it
  // out.
  RenderWorld::Leave(cameras, this);
  if (!_ownObjects.empty()) cameras.push_back(this);
}

IVec2 Camera::PixelSize() const {
  return _target ? IVec2(_target->Width(), _target->Height()) : Window::Size();
}

float Camera::Aspect() const {
  IVec2 size = PixelSize();
  // A height of 0 would divide by zero.
  return static_cast<float>(size.x) / static_cast<float>(std::max(1, size.y));
}

Mat4 Camera::ViewMatrix() const {
  // Ignores the object's scale.
  const Transform& transform = GetTransform();
  // The conjugate of a unit rotation is its inverse. The translation is applied to a point first,
  // then the turn.
  Mat4 turn = glm::mat4_cast(glm::conjugate(transform.Rotation()));
  return glm::translate(turn, -transform.Position());
}

Mat4 Camera::ProjectionFor(float aspect) const {
  // Perspective needs a near distance above 0 and a far one beyond it; the orthographic branch
  // takes _near as it is, so there it may be 0 or less.
  float near = std::max(_near, 0.001f), far = std::max(_far, near + 0.01f);
  if (_orthographic) {
    float up = std::max(_orthographicSize, 0.0001f);
    return glm::orthoLH_NO(-up * aspect, up * aspect, -up, up, _near,
                           std::max(_far, _near + 0.01f));
  }
  float angle = std::clamp(_fieldOfView, 0.1f, 179.0f) * kDegreesToRadians;
  return glm::perspectiveLH_NO(angle, aspect, near, far);
}

Vec3 Camera::WorldToViewport(const Vec3& point) const {
  Vec3 local(ViewMatrix() * Vec4(point, 1));
  Mat4 projection = ProjectionMatrix();
  // A point behind the camera comes out mirrored; its z is below 0.
  float divisor = _orthographic ? 1 : local.z == 0 ? 1e-6f : local.z;
  // The projection is symmetric, so its diagonal is enough. With a field of view of 90 degrees, y
  // 1 at z 2 gives 1 / 2 * 0.5 + 0.5 = 0.75.
  return {projection[0][0] * local.x / divisor * 0.5f + 0.5f,
          projection[1][1] * local.y / divisor * 0.5f + 0.5f, local.z};
}

Vec3 Camera::WorldToScreen(const Vec3& point) const {
  Vec3 viewport = WorldToViewport(point);
  IVec2 size = PixelSize();
  return {viewport.x * static_cast<float>(size.x), viewport.y * static_cast<float>(size.y),
          viewport.z};
}

Vec3 Camera::ViewportToWorld(const Vec3& point) const {
  Mat4 projection = ProjectionMatrix();
  // Undoes the division by distance: with 90 degrees, 0.75 at z 2 becomes 0.5 * 2 = 1 again. In
  // perspective a z of 0 gives the camera's own position for any point.
  float spread = _orthographic ? 1 : point.z;
  Vec3 local((point.x * 2 - 1) * spread / projection[0][0],
             (point.y * 2 - 1) * spread / projection[1][1], point.z);
  return Vec3(glm::inverse(ViewMatrix()) * Vec4(local, 1));
}

Vec3 Camera::ScreenToWorld(const Vec3& point) const {
  IVec2 size = PixelSize();
  return ViewportToWorld(
      {point.x / static_cast<float>(size.x), point.y / static_cast<float>(size.y), point.z});
}

Ray Camera::ViewportToRay(const Vec2& point) const {
  // Two points one metre apart in depth give the direction, which fits both projections:
  // orthographic rays come out parallel, perspective ones spread.
  Vec3 origin = ViewportToWorld(Vec3(point, _near)),
       further = ViewportToWorld(Vec3(point, _near + 1));
  return {origin, Normalized(further - origin)};
}

Ray Camera::ScreenToRay(const Vec2& point) const {
  IVec2 size = PixelSize();
  return ViewportToRay(
      {point.x / static_cast<float>(size.x), point.y / static_cast<float>(size.y)});
}

// The target and the own objects are not among these fields; they come from SetTarget and
// SetOwnObjects.
void Camera::Describe(Fields& fields) {
  fields("isMain", _main);
  fields("orthographic", _orthographic);
  fields("fieldOfView", _fieldOfView);
  fields("orthographicSize", _orthographicSize);
  fields("near", _near);
  fields("far", _far);
  fields("order", _order);
  fields("layers", _layers);
  fields("clear", _clear);
  fields("background", _background);
  fields("postProcessing", _postProcessing);
  fields("depthTexture", _depthTexture);
  fields("rendererIndex", _rendererIndex);
}

void Camera::OnEnable() { RenderWorld::Join(RenderWorld::All().cameras, this); }
void Camera::OnDisable() { RenderWorld::Leave(RenderWorld::All().cameras, this); }

Ref<Sun> Sun::Current() {
  const auto& suns = RenderWorld::All().suns;
  return suns.empty() ? nullptr : suns.back();
}
void Sun::Describe(Fields& fields) {
  fields("color", _color);
  fields("intensity", _intensity);
  fields("shadowStrength", _shadowStrength);
}
void Sun::OnEnable() { RenderWorld::Join(RenderWorld::All().suns, this); }
void Sun::OnDisable() { RenderWorld::Leave(RenderWorld::All().suns, this); }

Ref<Sky> Sky::Current() {
  const auto& skies = RenderWorld::All().skies;
  return skies.empty() ? nullptr : skies.back();
}
void Sky::Describe(Fields& fields) {
  fields("top", _top);
  fields("horizon", _horizon);
  fields("ground", _ground);
  fields("ambient", _ambient);
  fields("haze", _haze);
  fields("hazeColor", _hazeColor);
  fields("hazeStart", _hazeStart);
  fields("hazeEnd", _hazeEnd);
}
void Sky::OnEnable() { RenderWorld::Join(RenderWorld::All().skies, this); }
void Sky::OnDisable() { RenderWorld::Leave(RenderWorld::All().skies, this); }
