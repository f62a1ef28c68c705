#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A gate that asks a player who runs into it where to go, and asks again only after the player has
// left.
class PopupGate : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void OnCollisionEnterFunc(Ref<Character> character) override;

 protected:
  virtual void OpenPopup() = 0;

 private:
  static constexpr float kLeft = 2;  // metres; further away the player has left

  bool IsLeftBy(const Ref<Character>& character) const;
  Task<> Ask(Ref<Character> character);

  Task<> _asking;
};

}  // namespace Game
