/*
 * Keeps the checkpoint a character has reached and brings the character back to it after death.
 * Checkpoint events from the static bus pass a filter; SetCheckpointCurrent then stores the pad
 * with its successor and raises EventCheckpointChanged. A death starts a delayed Revive, which
 * reads the stored pad, so one must be set before that.
 */
#include "game/obstacle_course/easy_obby_character.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/obby_checkpoint.h"

namespace Obby {

REGISTER_TYPE(EasyObby_Character, "Obby.EasyObby_Character", Parlex::MonoCached);

void EasyObby_Character::OnCreate() {
  Parlex::StaticBus<Event_EasyObby_Checkpoint>::Subscribe(this, &EasyObby_Character::OnCheckpoint);
}

void EasyObby_Character::OnStart() {
  Character()->EventDead().Add(this, &EasyObby_Character::OnDead);
}

const Ref<Character>& EasyObby_Character::Character() {
  if (!_character) _character = Get<Obby::Character>();
  return _character;
}

void EasyObby_Character::SetCheckpointCurrent(const Ref<Obby_Checkpoint>& checkpoint) {
  _checkpointCurrent = checkpoint;
  // The manager clamps the index, so at the last pad the next checkpoint is that same pad.
  _checkpointNext = EasyObby_StageManager::Checkpoint(checkpoint->Index() + 1);
  EventCheckpointChanged.Raise();
}

// Bots may fall back to an earlier checkpoint; the player never does.
void EasyObby_Character::OnCheckpoint(const Event_EasyObby_Checkpoint* event) {
  if (event->character != Character()) return;
  // A player at checkpoint 3 who touches 2 or 3 changes nothing and raises no event; a bot takes
  // either.
  if (!Character()->IsPlayer() || !_checkpointCurrent ||
      event->checkpoint->Index() > _checkpointCurrent->Index())
    SetCheckpointCurrent(event->checkpoint);
}

void EasyObby_Character::OnDead() {
  _tween.Stop();
  _tween = TweenHandle::Delay(this, REVIVE_DELAY, [this] { Revive(); });
}

// Bots come back ahead of the middle, or they and the player would throw each other up.
void EasyObby_Character::Revive() {
  // A direct call, as after a skip, also cancels a revival still pending from a death, which would
  // move the character a second time.
  _tween.Stop();
  const Transform& pad = _checkpointCurrent->GetTransform();
  Random& random = Random::Global();
  const Vec3 place =
      Character()->IsPlayer()
          ? pad.Position() + kUp
          : pad.PointToWorld({random.Range(-2.5f, 2.5f), 0, random.Range(1.0f, 3.0f)});
  Character()->Revive(place, pad.Rotation());
}

}  // namespace Obby
