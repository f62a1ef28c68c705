/*
 * Keeps billboards facing the camera. A billboard lists itself with the single manager while it is
 * enabled, and the manager turns the listed ones in its late update. The camera's transform is
 * shared and is looked up again only while none is held; without one, nothing turns.
 */
#include "base/ui/widgets/billboard.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"

namespace Parlex {

REGISTER_TYPE(Billboard, "Parlex.Utilities.Billboard.Billboard", MonoBase);
REGISTER_TYPE(BillboardManager, "Parlex.Utilities.Billboard.BillboardManager", MonoBase);

static RunStatic<Ref<Transform>> s_cameraTrans;

void Billboard::Describe(Fields& fields) { fields("_direction", _direction); }

void Billboard::OnEnable() {
  MonoBase::OnEnable();
  BillboardManager::Register(this);
}

void Billboard::OnDisable() {
  MonoBase::OnDisable();
  BillboardManager::Unregister(this);
}

void Billboard::OnDestroy() { BillboardManager::Unregister(this); }

void Billboard::LookAt(const Transform& camera) {
  Vec3 way = camera.Position() - GetTransform().Position();
  // Leaving out a component limits the turn: with Y, a way of (3, 4, 0) becomes (3, 0, 0), so the
  // object stays upright.
  if (_direction == Direction::Y) way.y = 0;
  if (_direction == Direction::XY) way.z = 0;
  if (_direction == Direction::YZ) way.x = 0;
  // With the camera less than 0.01 units away along the remaining axes there is no usable
  // direction to normalize, so the old rotation stays.
  if (SquaredLength(way) < 0.0001f) return;
  GetTransform().SetRotation(LookRotation(-Normalized(way)));
}

void BillboardManager::Register(const Ref<Billboard>& billboard) {
  if (!billboard || IsDestroyed()) return;
  Ref<BillboardManager> manager = SafeInstance();
  if (!manager) return;
  auto& listed = manager->_billboards;
  // Enabling twice must not list a billboard twice.
  if (std::ranges::find(listed, billboard) == listed.end()) listed.push_back(billboard);
}

void BillboardManager::Unregister(const Ref<Billboard>& billboard) {
  if (billboard && HasInstance()) std::erase(Instance()->_billboards, billboard);
}

Ref<Transform> BillboardManager::CameraTrans() {
  if (!*s_cameraTrans)
    if (Ref<Camera> camera = Camera::Main()) *s_cameraTrans = &camera->GetTransform();
  return *s_cameraTrans;
}

void BillboardManager::OnLateUpdate() {
  Ref<Transform> camera = CameraTrans();
  if (!camera) return;
  // Drops billboards that are gone or that threw, so one failure does not warn again every frame;
  // enabling it again lists it again. LookAt must not change the list while this runs.
  std::erase_if(_billboards, [&](const Ref<Billboard>& billboard) {
    if (!billboard) return true;
    try {
      billboard->LookAt(*camera);
      return false;
    } catch (const std::exception& error) {
      Log::Warning(std::string("[LookAtCameraManager] Exception when LookAt: ") + error.what(),
                   billboard.Get());
      return true;
    }
  });
}

}  // namespace Parlex
