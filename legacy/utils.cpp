/*
 * Registers the self-destroying object type and, on each disable, lets the base class finish
 * before raising eventDestruct with the owner.
 */
#include "legacy/utils.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(GameObjectAutoDestruct, "Yarnkit.GameObjectAutoDestruct", Parlex::AutoDestructObject);

void GameObjectAutoDestruct::OnDisable() {
  AutoDestructObject::OnDisable();
  eventDestruct.Raise(&Owner());
}

}  // namespace Yarnkit
