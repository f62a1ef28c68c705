#include "game/speed_course/zoomtile_spawner.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"

namespace Game {

REGISTER_TYPE(ZTL_Spawner, "Game.ZTL_Spawner", Parlex::MonoBase);

void ZTL_Spawner::Respawn(const Ref<Character>& character) {
  if (!HasInstance() || !character) return;
  const Vec3& size = Instance()->_size;
  Vec3 shift{Random::Global().Range(-size.x, size.x), 0, Random::Global().Range(-size.z, size.z)};
  if (character->Checkpoint()) character->Checkpoint()->Now().SetValue(0);
  const Transform& place = Instance()->GetTransform();
  character->Revive(place.Position() + shift, place.Rotation());
}

}  // namespace Game
