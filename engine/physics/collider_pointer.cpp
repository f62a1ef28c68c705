/*
 * Turns the mouse position into enter, over, exit, down and up calls on the components of scene
 * objects. Update runs from the frame loop, finds the object under the mouse and compares it with
 * the one remembered from the update before. The pressed object is remembered apart from the
 * hovered one, so that its up arrives even after the mouse has left it.
 */
#include "engine/physics/collider_pointer.h"

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/physics/physics_2d.h"
#include "engine/render/camera.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

struct PointedAt {
  Ref<SceneObject> under;    // the mouse
  Ref<SceneObject> pressed;  // got the down and waits for its up
};
RunStatic<PointedAt> s_pointer;

void Tell(const Ref<SceneObject>& object, void (IColliderPointer::*call)()) {
  if (!object) return;
  // A handler may disable or destroy a receiver further down the list, so each one is checked
  // right before its own call.
  for (const Ref<IColliderPointer>& receiver : object->GetAll<IColliderPointer>())
    if (receiver && receiver.As<Component>()->IsActiveAndEnabled())
      Guarded(object.Get(), [&] { (receiver.Get()->*call)(); });
}

Ref<SceneObject> FindUnderMouse() {
  Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  Ray ray = camera->ScreenToRay(Input::MousePosition());
  // A 2D hit ends the search whatever its depth; the 3D ray is cast only without one.
  if (Ref<Collider2D> flat =
          Physics2D::RayIntersection(ray.origin, ray.direction, camera->Layers()))
    return &flat->Owner();
  auto hit = Physics::Raycast(ray.origin, ray.direction, camera->Far(), camera->Layers(),
                              Triggers::Include);
  return hit ? &hit->collider->Owner() : nullptr;
}

void Update() {
  Ref<SceneObject> before = s_pointer->under, now = FindUnderMouse();
  s_pointer->under = now;
  if (before != now) {
    Tell(before, &IColliderPointer::OnMouseExit);
    Tell(now, &IColliderPointer::OnMouseEnter);
  }
  Tell(now, &IColliderPointer::OnMouseOver);
  if (Input::WentDown(MouseButton::Left)) {
    s_pointer->pressed = now;
    Tell(now, &IColliderPointer::OnMouseDown);
  }
  if (Input::WentUp(MouseButton::Left)) {
    Ref<SceneObject> pressed = s_pointer->pressed;
    // Cleared before the call, hence the copy above.
    s_pointer->pressed = nullptr;
    Tell(pressed, &IColliderPointer::OnMouseUp);
  }
}

bool StartPointer() {
  FrameLoop::Add(FrameSlot::ColliderPointer, &Update);
  return true;
}
const EngineModule s_colliderPointer(StartOrder::ColliderPointer, "collider pointer", &StartPointer,
                                     [] {});

}  // namespace
