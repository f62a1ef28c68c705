#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"
#include "game/paint/ink/ink_can.h"

namespace Game {

// Fills up by itself, and fills the can of the player who stands at it.
class PKB_Ink_Tank : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  float Capacity() const;  // grows by as much as the player's can
  float RegenPerSecond() const;
  float CurrentAmount() const { return _current; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnCollisionEnterFunc(Ref<Character> character) override { OnTriggerEnterFunc(character); }
  void OnCollisionExitFunc(Ref<Character> character) override { OnTriggerExitFunc(character); }
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  static float PlayerCanCapacityGain();
  bool FillCan();  // false when nothing flowed
  void OnInkEquipped(const std::string&) { RefreshColor(); }
  void RefreshColor();

  Ref<PKB_Paint_Can> _visual;
  float _pumpVisualLevel = 0.5f;  // how full it looks while it gives ink
  float _current = 0, _displayRatio = 1;
  Ref<PKB_Ink_Can> _can;  // of the player, while it stands here
  PKB_Fill_Display _display;
};

}  // namespace Game
