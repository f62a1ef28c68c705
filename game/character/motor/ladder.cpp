/*
 * Maps colliders to ladders, so that whoever hits a collider can ask whether it is a ladder. A
 * ladder enters the map when it is enabled and leaves it when it is disabled, and lookups in
 * between only read it. Navigation links take the ladder's height once, when they start.
 */
#include "game/character/motor/ladder.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Ladder, "Game.Ladder", MonoCached);
REGISTER_TYPE(Ladder_NavmeshLink, "Game.Ladder_NavmeshLink", Component);

static RunStatic<std::unordered_map<uint32_t, Ref<Ladder>>> s_ladders;  // by collider

void Ladder::Describe(Fields& fields) {
  fields("_collider", _collider);
  fields("_height", _height);
}
void Ladder::OnEnable() { LadderExtension::Subscribe(_collider, this); }
void Ladder::OnDisable() { LadderExtension::Unsubscribe(_collider); }

void LadderExtension::Subscribe(const Ref<Collider>& collider, const Ref<Ladder>& ladder) {
  // An entry that exists is kept, so a second ladder on the same collider changes nothing.
  if (collider && ladder) s_ladders->try_emplace(collider.Id(), ladder);
}
void LadderExtension::Unsubscribe(const Ref<Collider>& collider) {
  s_ladders->erase(collider.Id());
}

Ref<Ladder> LadderExtension::Find(const Ref<Collider>& collider) {
  auto found = s_ladders->find(collider.Id());
  return found == s_ladders->end() ? nullptr : found->second;
}

void Ladder_NavmeshLink::Describe(Fields& fields) {
  fields("_ladder", _ladder);
  fields("_end", _end);
}
void Ladder_NavmeshLink::OnStart() {
  if (!_ladder) _ladder = GetInParents<Ladder>();
  // With a height of 5 the end goes to (0, 5, 0). A later SetHeight doesn't move it.
  if (_ladder && _end) _end->SetLocalPosition({0, _ladder->Height(), 0});
}

}  // namespace Game
