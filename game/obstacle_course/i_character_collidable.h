#pragma once

#include "engine/core/ref.h"

namespace Obby {

class Character;

// A thing on the course that reacts to the characters that touch it:
//   class PlatformKill : public Parlex::OptCollisionRegister<ICharacterCollidable> { ... };
// A thing that is switched off or destroyed reports no exit.
class ICharacterCollidable {
 public:
  virtual ~ICharacterCollidable() = default;
  virtual bool Strikes() const { return false; }  // it passes through anybody who is safe
  virtual void OnCollisionEnterFunc(Ref<Character>) {}
  virtual void OnTriggerEnterFunc(Ref<Character>) {}
  virtual void OnTriggerExitFunc(Ref<Character>) {}
};

}  // namespace Obby
