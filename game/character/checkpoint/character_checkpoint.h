#pragma once

#include "base/core/data/data_value.h"
#include "game/character/character_component.h"
#include "game/character/character_events.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// Remembers the last checkpoint of a character and takes the character back there.
class Character_Checkpoint : public Character_Component {
 public:
  Parlex::DataValue<int>& Now() { return _now; }  // the last checkpoint it entered

  void OnCreate() override;
  void OnStart() override;

 private:
  void OnEntered(const Event_Checkpoint_Enter* event);
  void OnMoveBack(const Event_Character_Revive_Checkpoint* event);
  void OnStoredChanged(const int&);
  bool MoveToCheckpoint();

  Parlex::DataValue<int> _now{0};
};

}  // namespace Game
