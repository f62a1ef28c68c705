/*
 * Runs one task for each character it catches and keeps the two together in _caught. The task
 * moves the character along a spiral frame by frame, throws it outwards, waits and lets it get up.
 * Disabling the tornado breaks off the running tasks, lets their characters get up and clears the
 * list for the next use.
 */
#include "game/character/item/tornado.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/parts/character_effect.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Tornado, "Game.Tornado", MonoCached);

void Tornado::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_effect", _effect);
  fields("_pullDuration", _pullDuration);
  fields("_spinSpeed", _spinSpeed);
  fields("_startRadius", _startRadius);
  fields("_endRadius", _endRadius);
  fields("_upwardHeight", _upwardHeight);
  fields("_launchForce", _launchForce);
  fields("_ragdollPostLaunchDuration", _ragdollPostLaunchDuration);
}

// A shield keeps only the player from being caught here; NPCs are caught in spite of theirs.
void Tornado::OnTriggerEnterFunc(Ref<Game::Character> character) {
  if (!character || character == _owner || character->IsDead() || character->IsHitImmune ||
      (character->IsPlayer() && character->IsShielded()))
    return;
  using Caught = std::pair<Ref<Game::Character>, Task<>>;
  // Entries stay after their pull has ended, so nobody is caught twice until the tornado has been
  // disabled.
  if (std::ranges::find(_caught, character, &Caught::first) == _caught.end())
    _caught.emplace_back(character, Pull(character));
}

// Leaves characters that have died meanwhile on the ground.
static void GetUp(const Ref<Character>& character) {
  if (character && !character->IsDead()) character->EscapseFromRagdoll();
}

// A fallen figure consists of loose limbs, which are pulled along at its middle.
static void DrawLimbs(const Ref<Character>& character, const Vec3& place) {
  constexpr float kGrip = 20;  // a second
  Ref<RigidBody> middle = Character_Extensions::IsSkinAvailable(character)
                              ? character->Renderer()->Skin()->MainBody()
                              : nullptr;
  // The speed follows the gap, so a limb 0.1 away moves at 2 a second and slows down as it
  // arrives.
  if (middle) middle->SetVelocity((place + kUp * 0.5f - middle->GetTransform().Position()) * kGrip);
}

Task<> Tornado::Pull(Ref<Game::Character> character) {
  if (_effect != Effect_Type::None && character->Effect()) character->Effect()->AddEffect(_effect);
  character->AttackByTornado();

  const Vec3 center = GetTransform().Position();
  const float startHeight = character->GetTransform().Position().y;
  // With the defaults, after 1 of 2 seconds the share is 0.5, the radius 1.75 and the angle 720
  // degrees, two full turns. A duration of 0 skips the spiral and leads straight to the throw.
  for (float elapsed = 0; elapsed < _pullDuration;) {
    elapsed += Clock::Delta();
    float share = Clamp01(elapsed / _pullDuration);
    float radius = Lerp(_startRadius, _endRadius, share);
    float angle = elapsed * _spinSpeed * kDegreesToRadians;
    const Vec3 place{center.x + radius * std::cos(angle),
                     Lerp(startHeight, center.y + _upwardHeight, share),
                     center.z + radius * std::sin(angle)};
    character->SetPosition(place);
    DrawLimbs(character, place);
    co_await WaitNextFrame();
    // The character may have gone or died during the wait, so this is checked before it is used
    // again.
    if (!character || character->IsDead()) co_return;
    // A permanent shield gained on the way frees it without a throw.
    if (character->IsPermanentShieldEnabled()) co_return GetUp(character);
  }
  Launch(character, center);
  character->MarkRagdoll(_ragdollPostLaunchDuration);  // so it gets up where its limbs land
  co_await WaitSeconds(std::max(_ragdollPostLaunchDuration, 0.0f));
  GetUp(character);
}

void Tornado::Launch(const Ref<Game::Character>& character, const Vec3& center) const {
  const Vec3 place = character->GetTransform().Position();
  Vec3 away = place - center;
  // At the very centre there is no direction outwards, so one is chosen.
  away = SquaredLength(away) > 0.0001f ? Normalized(away) : kForward;
  // Normalized after the lift is added, so the strength stays _launchForce whatever the angle.
  const Vec3 force = Normalized(away + kUp * 0.5f) * _launchForce;
  Ref<Character_Ragdoll> ragdoll = Character_Extensions::IsSkinAvailable(character)
                                       ? character->Renderer()->Skin()->Ragdoll()
                                       : nullptr;
  if (ragdoll)
    ragdoll->AddForce(force, place);
  else if (character->Rigidbody())
    character->Rigidbody()->AddForceAt(force, place, ForceMode::Impulse);
}

void Tornado::OnDisable() {
  OptCollisionRegister::OnDisable();
  // The list is emptied before anybody gets up, so whatever that triggers can't change the list
  // being walked.
  for (auto& [character, pull] : std::exchange(_caught, {})) {
    pull.Stop();
    GetUp(character);
  }
  // The former owner can be caught as well until SetOwner is called again.
  _owner = nullptr;
}

}  // namespace Game
