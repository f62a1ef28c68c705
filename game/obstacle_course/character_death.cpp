/*
 * Decides when a fall is deadly and shows the death on the figure. While the character is
 * grounded, Tick keeps storing its height; in the air that height stays fixed and the drop is
 * measured from it, until Die() is called. The second class listens to the death and revival
 * events of the character and switches its skin, so the two classes meet only through the
 * character.
 */
#include "game/obstacle_course/character_death.h"

#include "engine/core/type_registry.h"
#include "game/character/parts/character_fall_detector.h"
#include "game/character/parts/character_fx.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/obby_config.h"

namespace Obby {

REGISTER_TYPE(CharacterFallDetector, "Obby.CharacterFallDetector", Parlex::MonoBase);
REGISTER_TYPE(Character_Dead, "Obby.Character_Dead", Parlex::MonoCached);

// ---- By falling

void CharacterFallDetector::Describe(Fields& fields) {
  fields("_threshold", _threshold);
  fields("_raycastCheckGround", _raycastCheckGround);
  fields("_raycastCheckGroundDistance", _raycastCheckGroundDistance);
}

void CharacterFallDetector::OnCreate() {
  _character = Get<Character>();
  TakeHeight();
  // A revival may put the character far below its last ground. Without a new height the next Tick
  // in the air would count that difference as a fall.
  _character->EventRevive().Add(this, &CharacterFallDetector::TakeHeight);
}

void CharacterFallDetector::TakeHeight() { _groundY = GetTransform().Position().y; }

bool CharacterFallDetector::IsGrounded() const {
  // A ladder counts as ground, so a long climb down doesn't add up to a fall.
  return _character->Motor()->Ground().stable ||
         _character->Controller()->StateCurrent() == CharacterKC::State::Climb;
}

bool CharacterFallDetector::IsGroundBelow() const {
  return Game::CharacterFallDetector::IsGroundBelow(GetTransform().Position(),
                                                    _raycastCheckGroundDistance,
                                                    Factory_Config_Obby::LayerMaskDefault());
}

void CharacterFallDetector::Tick() {
  if (IsGrounded()) return TakeHeight();
  // With ground at 20 and a threshold of 10, the fall goes on down to 10 and has consequences only
  // below that.
  if (_groundY - GetTransform().Position().y <= _threshold) return;
  // Ground below restarts the measurement from here, so another full threshold must be fallen
  // before the next check.
  if (_raycastCheckGround && IsGroundBelow()) return TakeHeight();
  _character->Die();
}

// ---- How it looks

void Character_Dead::OnStart() {
  if (!Hub()) return;
  Hub()->EventDead().Add(this, &Character_Dead::OnDead);
  Hub()->EventRevive().Add(this, &Character_Dead::OnRevive);
}

void Character_Dead::OnDead() {
  if (Hub()->Fx()) Hub()->Fx()->PlayFxDead();
  const Ref<Game::Character_Skin>& skin = Hub()->Renderer()->Skin();
  if (!skin) return;
  if (Hub()->IsPlayer() && skin->Ragdoll())
    skin->ActiveRagdoll(true);
  else
    skin->Owner().SetActive(false);
}

void Character_Dead::OnRevive() {
  const Ref<Game::Character_Skin>& skin = Hub()->Renderer()->Skin();
  if (!skin) return;
  // Both ways of dying are undone without asking which one was used, as the skin may have changed
  // since the death.
  skin->ActiveRagdoll(false);
  skin->Owner().SetActive(true);
}

}  // namespace Obby
