#include "game/character/checkpoint/checkpoint.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Checkpoint, "Game.Checkpoint", MonoCached);

void Checkpoint::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_index", _index);
}

// stand-in: its sparks, sound and report
void Checkpoint::OnTriggerEnterFunc(Ref<Character> character) {
  Parlex::StaticBus<Event_Checkpoint_Enter>::Post({.checkpoint = this, .character = character});
  if (character->IsPlayer() && Data_Checkpoint::Get().Value() < _index)
    Data_Checkpoint::Get().SetValue(_index);
}

}  // namespace Game
