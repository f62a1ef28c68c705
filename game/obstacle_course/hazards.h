#pragma once

#include "engine/core/authored_event.h"
#include "game/obstacle_course/i_character_collidable.h"
#include "game/obstacles/platform/platform_fade.h"

namespace Obby {

// A wind that blows forward: it pushes the character that came in last, until any character leaves.
class AreaForce : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnUpdate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override { _character = character; }
  void OnTriggerExitFunc(Ref<Character>) override { _character = nullptr; }

 private:
  float _magnitude = 10;  // metres a second, each second
  bool _applyWhenCharacterOnAir = false;
  bool _forceUnground = false;       // lifts it off the floor
  bool _multipleByDistance = false;  // weaker further away, down to nothing
  float _maxDistance = 10;
  Ref<Character> _character;
};

// Raises authored events when a character touches it, enters it or leaves it.
class CharacterCollidable : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnCollisionEnterFunc(Ref<Character>) override { _onCollisionEnterEvent.Raise(); }
  void OnTriggerEnterFunc(Ref<Character>) override { _onTriggerEnterEvent.Raise(); }
  void OnTriggerExitFunc(Ref<Character>) override { _onTriggerExitEvent.Raise(); }

 private:
  AuthoredEvent<> _onCollisionEnterEvent, _onTriggerEnterEvent, _onTriggerExitEvent;
};

// A floor that fades away under the runner that touches it, and is back after a while.
class PlatformFade : public Game::PlatformFade, public ICharacterCollidable {
 public:
  PlatformFade() { _fadeInDuration = 0; }  // it comes back without a fade
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnCollisionEnterFunc(Ref<Character>) override { TryFade(); }

 protected:
  SceneObject& Body() override { return Owner(); }
};

// Kills the characters that touch it.
class PlatformKill : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  bool Strikes() const override { return true; }
  void OnCollisionEnterFunc(Ref<Character> character) override;
  void OnTriggerEnterFunc(Ref<Character> character) override { OnCollisionEnterFunc(character); }
};

}  // namespace Obby
