/*
 * Keeps a registry, shared by all tags, that leads from a collider's id to its tag. Enabled tags
 * enter their colliders and disabled ones take them out, so a lookup needs no search through the
 * scene.
 */
#include "game/obstacles/tag.h"

#include <unordered_map>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"

namespace Game {

REGISTER_TYPE(Tag, "Game.Tag", Component);

static RunStatic<std::unordered_map<uint32_t, Ref<Tag>>> s_registry;  // by collider

void Tag::Describe(Fields& fields) {
  fields("_tagType", _tagType);
  fields("_colliders", _colliders);
}

void Tag::OnCreate() {
  if (_colliders.empty()) _colliders = Owner().GetAllInChildren<Collider>(true);
}

void Tag::OnEnable() {
  for (const Ref<Collider>& collider : _colliders)
    if (collider) (*s_registry)[collider.Id()] = this;
}

void Tag::OnDisable() {
  for (const Ref<Collider>& collider : _colliders) s_registry->erase(collider.Id());
}

bool Tag_Extensions::HasTag(const Ref<Collider>& collider, Tag_Type* type) {
  auto found = s_registry->find(collider.Id());
  // An entry whose tag no longer exists counts as no tag.
  bool isTagged = found != s_registry->end() && found->second;
  *type = isTagged ? found->second->TagType() : Tag_Type::None;
  return isTagged;
}

// An untagged collider matches nothing, so asking it for None gives false too.
bool Tag_Extensions::HasTag(const Ref<Collider>& collider, Tag_Type type) {
  Tag_Type found;
  return HasTag(collider, &found) && found == type;
}

}  // namespace Game
