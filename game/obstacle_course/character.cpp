/*
 * Ties the parts of a character together and owns its life and death. OnCreate finds the parts,
 * OnStart passes the events of controller and scale on as its own, and Die, Revive and Win switch
 * movement through SetEnabled. Many parts may be missing, hence the null checks.
 */
#include "game/obstacle_course/character.h"

#include "engine/core/type_registry.h"
#include "game/character/parts/character_fx.h"
#include "game/character/skin/character_renderer.h"
#include "game/obstacle_course/character_animator.h"
#include "game/obstacle_course/character_death.h"
#include "game/obstacle_course/character_scale.h"

namespace Obby {

REGISTER_TYPE(Character, "Obby.Character", Parlex::MonoCached);
REGISTER_TYPE(Character_Sfx_Obby, "Obby.Character_Sfx_Obby", Game::Character_Sfx);
REGISTER_TYPE(KB_SpeedSource_Obby, "Obby.KB_SpeedSource_Obby", Parlex::MonoCached);

void Character::Describe(Fields& fields) {
  fields("_motor", _motor);
  fields("_controller", _controller);
  fields("_animator", _animator);
  fields("_renderer", _renderer);
  fields("_fx", _fx);
  fields("_scale", _scale);
  fields("_fallDetector", _fallDetector);
  fields("_sfx", _sfx);
  fields("_isPlayer", _isPlayer);
}

void Character::OnCreate() {
  auto find = [this]<class T>(Ref<T>& part) {
    // A part that is already set wins over one that is found.
    if (!part) part = GetCached<T>();
  };
  find(_motor);
  find(_rigidbody);
  find(_controller);
  find(_animator);
  find(_renderer);
  find(_fx);
  find(_scale);
  find(_fallDetector);
  find(_sfx);
}

void Character::OnStart() {
  if (_controller) {
    _controller->EventJump.Add(this, &Character::OnJump);
    _controller->EventStateChanged.Add(this, &Character::OnStateChanged);
  }
  if (_scale) _scale->EventScaleChanged.Add(this, &Character::OnScaleChanged);
}

void Character::OnJump() {
  if (_sfx) _sfx->PlayJump();
}

// ---- Body

void Character::OnStateChanged(CharacterKC::State, CharacterKC::State now) {
  // Raised on each change of state, so listeners can hear false twice in a row when neither state
  // is Ground.
  _eventGroundedChanged.Raise(now == CharacterKC::State::Ground);
}

bool Character::IsGrounded() const {
  return _controller && _controller->StateCurrent() == CharacterKC::State::Ground;
}

float Character::CurrentScale() const { return _scale ? _scale->Current() : 1; }

// ---- What it touches

void Character::OnCollisionEnterFunc(Ref<ICharacterCollidable> other) {
  // Hands itself to the thing it touched, which decides what the touch does.
  other->OnCollisionEnterFunc(this);
}
void Character::OnTriggerEnterFunc(Ref<ICharacterCollidable> other) {
  other->OnTriggerEnterFunc(this);
}
void Character::OnTriggerExitFunc(Ref<ICharacterCollidable> other) {
  other->OnTriggerExitFunc(this);
}

// ---- Death and life

void Character::SetEnabled(bool enabled) {
  if (_motor) _motor->SetEnabled(enabled);
  if (_controller) _controller->SetEnabled(enabled);
  if (_rigidbody) _rigidbody->SetKinematic(!enabled);
}

void Character::Kill() {
  // The shield holds off Kill only; a direct call of Die still gets through.
  if (!_isShielded) Die();
}

void Character::SetShielded(bool on) {
  _isShielded = on;
  _bubble.Show(*_renderer->Renderer(), on);
}

void Character::Die() {
  // A switched-off motor also blocks death, so a character that has won can't die afterwards.
  if (_isDead || !_motor || !_motor->IsEnabled()) return;
  _isDead = true;
  if (_sfx) _sfx->PlayDead();
  SetEnabled(false);
  // Raised last, so a listener may revive the character at once without SetEnabled(false) undoing
  // it.
  _eventDead.Raise();
}

void Character::Revive(const Vec3& position, const Quat& rotation) {
  _isDead = false;
  // Place and speed are set while movement is still off, so the character doesn't start with the
  // speed of its fall. EventRevive comes last, when it can move again.
  if (_motor) {
    _motor->SetPositionAndRotation(position, rotation);
    _motor->SetBaseVelocity({0, 0, 0});
  }
  if (_controller) _controller->ForgetFlight();
  _eventMovedAway.Raise();
  SetEnabled(true);
  _eventRevive.Raise();
}

void Character::Win() {
  SetEnabled(false);
  if (_animator) _animator->PlayWin();
}

void Character::DisableDieByFalling() {
  // Stops only the detector; Kill and Die still work, and Revive doesn't switch it on again.
  if (_fallDetector) _fallDetector->SetEnabled(false);
}

}  // namespace Obby
