/*
 * Brings a character back at a random point around the spawner, turned like the spawner and with
 * its checkpoint value at 0.
 */
#include "game/speed_course/zoomtile_spawner.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/free_place.h"

namespace Game {

REGISTER_TYPE(ZTL_Spawner, "Game.ZTL_Spawner", Parlex::MonoBase);

void ZTL_Spawner::Respawn(const Ref<Character>& character) {
  if (!HasInstance() || !character) return;
  const Vec3& size = Instance()->_size;
  if (character->Checkpoint()) character->Checkpoint()->Now().SetValue(0);
  const Transform& place = Instance()->GetTransform();
  const auto draw = [&] {
    return place.Position() + Vec3(Random::Global().Range(-size.x, size.x), 0,
                                   Random::Global().Range(-size.z, size.z));
  };
  // The argument of value_or is evaluated even when a free place was found, so the global random
  // numbers advance here each time.
  character->Revive(FreePlace::Find(draw).value_or(draw()), place.Rotation());
}

}  // namespace Game
