#pragma once

#include "engine/core/ref.h"

namespace Game {

class Character;

// A thing in the world that reacts to the characters that touch it:
//   class Checkpoint : public Parlex::OptCollisionRegister<ICharacterCollidable> { ... };
// A thing that is switched off or destroyed reports no exit.
class ICharacterCollidable {
 public:
  virtual ~ICharacterCollidable() = default;
  virtual bool Strikes() const { return false; }  // it passes through anybody who is safe
  virtual void OnCollisionEnterFunc(Ref<Character>) {}
  virtual void OnCollisionExitFunc(Ref<Character>) {}
  virtual void OnTriggerEnterFunc(Ref<Character>) {}
  virtual void OnTriggerExitFunc(Ref<Character>) {}
};

}  // namespace Game
