/*
 * Ties a pet's parts together and passes them the beat of the game. While enabled, a pet is listed
 * in Pet_Updater, whose calls reach Tick and go on through OnTick to parts such as Pet_Movement.
 * Its collider is registered for longer, from OnCreate to OnDestroy, so a disabled pet can still
 * be looked up by it.
 */
#include "game/character/pets/pet.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/pets/pet_parts.h"
#include "game/character/pets/pet_updater.h"

namespace Game {

REGISTER_TYPE(Pet, "Game.Pet", MonoCached).Callable("Validate", &Pet::Validate);

void Pet::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_thumbnail", _thumbnail);
  fields("_collider", _collider);
  fields("_renderer", _renderer);
  fields("_movement", _movement);
  fields("_animator", _animator);
  fields("_highlightEffect", _highlightEffect);
}

void Pet::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_highlightEffect) _highlightEffect = GetInChildren<Highlight>(true);
  SetHighlightEffectActive(false);
  Parlex::OptScriptLookup::Register(this, _collider);
}
void Pet::OnEnable() {
  OptCollisionRegister::OnEnable();
  Pet_Updater::Register(this);
}
void Pet::OnDisable() {
  OptCollisionRegister::OnDisable();
  // Otherwise a pet disabled while highlighted would still be lit when it comes back.
  SetHighlightEffectActive(false);
  Pet_Updater::Unregister(this);
}
void Pet::OnDestroy() { Parlex::OptScriptLookup::Unregister(this, _collider); }

// The length comes from the clock and not from the updater's argument, so a paused game gives the
// parts 0 seconds.
void Pet::Tick() { OnTick.Raise(Clock::Delta()); }

void Pet::SetHighlightEffectActive(bool on) {
  if (!_highlightEffect) return;
  _highlightEffect->SetEnabled(on);
  _highlightEffect->SetHighlighted(on);
}

void Pet::Validate() {
  if (!_renderer || _renderer->Renderer()->ChildCount() == 0) return;
  Transform& model = _renderer->Renderer()->Child(0);
  model.SetLocalEulerAngles({0, 90, 0});
  // Called for its side effect: the part looks for its animator now and keeps it.
  if (_animator) _animator->Animator();
  model.Owner().SetName("Pet_" + model.Owner().Name());
}

}  // namespace Game
