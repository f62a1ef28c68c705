/*
 * Draws chosen 3D objects with a camera of its own into a render target and shows that as a box on
 * the canvas. The camera stands in the world as a separate object, made in OnCreate and destroyed
 * with this one. Changes to the objects run into Refresh, which also runs in each late update: it
 * decides whether anything shows, keeps the target's size right and aims the camera. Fill then
 * uses the result.
 */
#include "engine/ui/world_image.h"

#include <algorithm>
#include <cmath>

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic_mesh.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(WorldImage, "WorldImage", Graphic);

namespace {

constexpr int kFiner = 2;  // drawn at twice the size, edges come out smooth
constexpr int kLargest = 2048;

}  // namespace

struct WorldImage::View {
  Ref<Camera> camera;
  Shared<RenderTarget> target;
};

WorldImage::WorldImage() : _view(std::make_unique<View>()) {}
WorldImage::~WorldImage() = default;

void WorldImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("eye", _eye);
  fields("target", _target);
  fields("fieldOfView", _fieldOfView);
}

void WorldImage::Add(const Ref<SceneObject>& object) {
  if (!object || std::ranges::find(_objects, object) != _objects.end()) return;
  _objects.push_back(object);
  Refresh();
}

void WorldImage::Remove(const Ref<SceneObject>& object) {
  std::erase(_objects, object);
  Refresh();
}

void WorldImage::Follow(const Ref<SceneObject>& object) {
  _followed = object;
  Refresh();
}

void WorldImage::OnCreate() {
  // The camera stands in the world, not on the canvas.
  Ref<SceneObject> eye = SceneObject::Create("View of " + Owner().Name());
  // It starts disabled; Refresh switches it on when there is something to show.
  _view->camera = eye->Add<Camera>([](Camera& camera) {
    camera.SetClear(ClearMode::Color);
    camera.SetBackground(Color::Clear);
    camera.SetPostProcessing(false);
    camera.SetDepthTexture(false);
    camera.SetOrder(-100);
    camera.SetEnabled(false);
  });
}

void WorldImage::OnEnable() {
  Graphic::OnEnable();
  Refresh();
}

void WorldImage::OnDisable() {
  Graphic::OnDisable();
  if (_view->camera) _view->camera->SetEnabled(false);
}

void WorldImage::OnDestroy() {
  if (_view->camera) Destroy(Ref<SceneObject>(&_view->camera->Owner()));
}

void WorldImage::OnLateUpdate() { Refresh(); }

// As many pixels as the image covers on the screen.
IVec2 WorldImage::PixelSize() const {
  if (!GetRect()) return {0, 0};
  auto corners = GetRect()->WorldCorners();
  float width = glm::length(corners[3] - corners[0]), height = glm::length(corners[1] - corners[0]);
  Ref<Canvas> canvas = GetInParents<Canvas>();
  if (canvas && canvas->PointerCamera()) {  // on a board in the world its units are the measure
    width = GetRect()->Size().x;
    height = GetRect()->Size().y;
  }
  // A width of 150.2 rounds up to 151 and becomes 302; one of 1100 would be 2200 and stops at
  // 2048.
  return {std::clamp(static_cast<int>(std::ceil(width)) * kFiner, 0, kLargest),
          std::clamp(static_cast<int>(std::ceil(height)) * kFiner, 0, kLargest)};
}

void WorldImage::Refresh() {
  Ref<Camera> camera = _view->camera;
  if (!camera) return;
  std::erase_if(_objects, [](const Ref<SceneObject>& object) { return !object; });
  if (camera->OwnObjects() != _objects) camera->SetOwnObjects(_objects);
  IVec2 size = PixelSize();
  bool shows = IsActiveAndEnabled() && !_objects.empty() && size.x > 0 && size.y > 0;
  camera->SetEnabled(shows);
  if (!shows) {
    if (_isShowing) MarkChanged();
    _isShowing = false;
    return;
  }
  if (!_isShowing) MarkChanged();
  _isShowing = true;
  if (!_view->target) {
    // The mesh names the target, so a new one has to be marked as a change; a resize keeps the
    // same object and marks nothing.
    _view->target = Shared<RenderTarget>::Make(size.x, size.y);
    camera->SetTarget(_view->target);
    MarkChanged();
  } else if (_view->target->Width() != size.x || _view->target->Height() != size.y) {
    _view->target->Resize(size.x, size.y);
  }
  camera->SetFieldOfView(_fieldOfView);
  // The followed object comes first. Without one, the first in the list places the camera if
  // nothing has placed it yet; after that it stands still, even if the object walks away.
  Ref<SceneObject> middle = _followed   ? _followed
                            : _isPlaced ? Ref<SceneObject>()
                                        : _objects.front();
  if (!middle) return;
  _isPlaced = true;
  Vec3 position = middle->GetTransform().Position();
  camera->GetTransform().SetPosition(position + _eye);
  // With the default values and an object at (2, 0, 0), the eye stands at (2, 1.2, 4) and looks at
  // (2, 1, 0).
  camera->GetTransform().LookAt(position + _target);
}

void WorldImage::Fill(GraphicMesh& mesh) {
  if (!_isShowing || !_view->target || !GetRect()) return;
  mesh.Use(_view->target, _material);
  mesh.AddBox(GetRect()->LocalRect(), {0, 0, 1, 1}, PackColor(_color));
}
