/*
 * Reports each character that enters a checkpoint on the bus, then, for the player alone, raises
 * the saved index, plays the effects and logs it. The saved index never drops here, so walking
 * back changes nothing.
 */
#include "game/character/checkpoint/checkpoint.h"

#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/physics/physics.h"
#include "game/character/character.h"
#include "game/character/character_events.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Checkpoint, "Game.Checkpoint", MonoCached);

void Checkpoint::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_fxUnlock", _fxUnlock);
  fields("_sfx", _sfx);
  fields("_index", _index);
}

void Checkpoint::Construct(int index) {
  _index = index;
  SetCollisionEnabled(true);
}

void Checkpoint::SetCollisionEnabled(bool enabled) {
  for (const Ref<Collider>& collider : _colliders)
    if (collider) collider->SetEnabled(enabled);
}

void Checkpoint::OnTriggerEnterFunc(Ref<Character> character) {
  // Posted before the filter below, because listeners also need other characters and repeated
  // entries.
  Parlex::StaticBus<Event_Checkpoint_Enter>::Post({.checkpoint = this, .character = character});
  // With 4 saved, entering 4 or 2 stops here, while 6 is saved even if 5 was missed.
  if (!character->IsPlayer() || Data_Checkpoint::Get().Value() >= _index) return;
  Data_Checkpoint::Get().SetValue(_index);
  PlayFx();
  LogHelper::LogCheckpoint(_index);
}

void Checkpoint::PlayFx() {
  if (_fxUnlock) _fxUnlock->Play();
  Parlex::Audio::AudioManager::Play(_sfx);
  Haptics::Play(HapticKind::Success);
}

void Checkpoint::SnapToGround(float up) {
  std::array<RayHit, 32> buffer;
  std::span<RayHit> hits =
      Physics::RaycastAll(GetTransform().Position() + kUp * up, -kUp, 100, buffer);
  for (const RayHit& hit : hits) {
    // Skips colliders under its own root, or it would land on itself. Without another hit it stays
    // where it is.
    if (&hit.collider->GetTransform().Root() == &GetTransform().Root()) continue;
    GetTransform().SetPosition(hit.point);
    return;
  }
}

}  // namespace Game
