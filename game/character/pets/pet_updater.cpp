/*
 * Keeps the list of enabled pets and ticks each once per TickUpdate. Pets enter and leave it
 * through their own OnEnable and OnDisable.
 */
#include "game/character/pets/pet_updater.h"

#include <algorithm>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "game/character/pets/pet.h"

namespace Game {

static RunStatic<std::vector<Ref<Pet>>> s_pets;

static bool IsRegistered(const Ref<Pet>& pet) {
  return std::ranges::find(*s_pets, pet) != s_pets->end();
}

void Pet_Updater::Register(const Ref<Pet>& pet) {
  // A pet listed twice would tick twice and walk at double speed.
  if (pet && !IsRegistered(pet)) s_pets->push_back(pet);
}
void Pet_Updater::Unregister(const Ref<Pet>& pet) { std::erase(*s_pets, pet); }
int Pet_Updater::Count() { return static_cast<int>(s_pets->size()); }
void Pet_Updater::Clear() { s_pets->clear(); }

void Pet_Updater::TickUpdate(float) {
  std::erase_if(*s_pets, [](const Ref<Pet>& pet) { return !pet; });
  // Goes through a copy, as a tick may add or remove pets. One removed during the pass is skipped
  // by the check below, and one added waits for the next pass.
  for (const Ref<Pet>& pet : std::vector(*s_pets)) {
    if (!pet || !IsRegistered(pet)) continue;
    try {
      pet->ManualTick();
    } catch (const std::exception& error) {
      Log::Warning(std::string("[Pet_Updater] Pet.Tick() threw: ") + error.what());
    }
  }
}

}  // namespace Game
