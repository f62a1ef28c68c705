#pragma once

#include "game/character/character_component.h"
#include "game/side/snake_tower/snt_floor.h"

namespace Game {

// A character in the snake tower: the nearer the snake on its floor, the more the player's screen
// turns red and shakes.
class Character_SNTTower : public Character_Component {
 public:
  void Focus() { SetFocused(true); }  // it is the one that the snake is after
  void Unfocus() { SetFocused(false); }
  void EnterFloor(const Ref<SNT_Tower_Floor>& floor) { _floor = floor; }
  bool ClearJumpScare();  // true for the player

  void OnCreate() override;
  void OnLateUpdate() override;
  void OnDestroy() override { ClearJumpScare(); }

 private:
  void SetFocused(bool on);
  void OnRevive();
  void Frighten(SNT_Snake& snake);

  bool _isFocused = false;
  Ref<SNT_Tower_Floor> _floor;  // the last one entered
};

}  // namespace Game
