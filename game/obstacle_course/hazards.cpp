/*
 * Holds the things on the course that act on characters touching them: a wind, a raiser of
 * authored events, a floor that fades and one that kills. Their work starts in the
 * ICharacterCollidable callbacks; the wind's callbacks only store or clear a character, which
 * OnUpdate then pushes.
 */
#include "game/obstacle_course/hazards.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/obstacle_course/character.h"

namespace Obby {

REGISTER_TYPE(AreaForce, "Obby.AreaForce", Parlex::MonoCached);
REGISTER_TYPE(CharacterCollidable, "Obby.CharacterCollidable", Parlex::MonoCached);
REGISTER_TYPE(PlatformFade, "Obby.PlatformFade", Parlex::MonoCached);
REGISTER_TYPE(PlatformKill, "Obby.PlatformKill", Parlex::MonoCached);

using Parlex::OptCollisionLookup;

// ---- AreaForce

void AreaForce::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_magnitude", _magnitude);
  fields("_applyWhenCharacterOnAir", _applyWhenCharacterOnAir);
  fields("_forceUnground", _forceUnground);
  fields("_multipleByDistance", _multipleByDistance);
  fields("_maxDistance", _maxDistance);
}

void AreaForce::OnUpdate() {
  // A dead character is forgotten and has to enter again to be pushed. A shielded one is kept, and
  // the wind takes hold again when the shield ends.
  if (_character && _character->IsDead()) _character = nullptr;
  if (!_character || _character->IsShielded()) return;
  // The magnitude is an acceleration: 10 over a frame of 0.02 seconds adds 0.2 metres a second.
  Vec3 push = GetTransform().Forward() * _magnitude * Clock::Delta();
  if (_multipleByDistance && _maxDistance > 0) {
    float distance =
        glm::distance(_character->GetTransform().Position(), GetTransform().Position());
    // With a _maxDistance of 10, a character 2.5 away gets 0.75 of the push, and one at 10 or
    // beyond gets none.
    push *= 1 - Clamp01(distance / _maxDistance);
  }
  _character->Controller()->AddVelocity(push, _applyWhenCharacterOnAir, _forceUnground);
}

// ---- CharacterCollidable

void CharacterCollidable::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_onCollisionEnterEvent", _onCollisionEnterEvent);
  fields("_onTriggerEnterEvent", _onTriggerEnterEvent);
  fields("_onTriggerExitEvent", _onTriggerExitEvent);
}

// ---- Platforms

void PlatformFade::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_fadeDuration", _fadeOutDuration);
  fields("_appearDelay", _appearDelay);
  fields("_sfxTrigger", _sfxTrigger);
}

void PlatformFade::OnEnable() {
  Game::PlatformFade::OnEnable();
  // Registered by hand as an ICharacterCollidable; OnDisable has to undo it with the same object
  // and colliders.
  OptCollisionLookup::Register(Ref<Obby::ICharacterCollidable>(this), Colliders());
}
void PlatformFade::OnDisable() {
  Game::PlatformFade::OnDisable();
  OptCollisionLookup::Unregister(Ref<Obby::ICharacterCollidable>(this), Colliders());
}

void PlatformKill::OnCollisionEnterFunc(Ref<Character> character) { character->Kill(); }

}  // namespace Obby
