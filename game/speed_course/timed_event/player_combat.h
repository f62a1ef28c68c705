#pragma once

#include "engine/core/task.h"
#include "game/character/character_component.h"
#include "game/speed_course/course_events.h"

namespace Game {

class Character_Skin;
class ZTL_Character;

// Arms the player for the timed event. The weapon gets better with the mini-bosses beaten.
class ZTL_MinigameEvent_PlayerCombat : public Character_Component {
 public:
  void OnCreate() override;
  void OnStart() override;

 private:
  Task<> EnterCombat();
  void ExitCombat();
  void EquipEventWeapon(int level);
  void OnKillCount(const int&);
  void OnSkinLoaded(Ref<Character_Skin>);
  void OnEventEnd(const Event_ZTL_MinigameEvent_End*) { ExitCombat(); }

  Ref<ZTL_Character> _ztlCharacter;
  bool _isArmed = false;  // for the event that runs
  int _currentEvolutionLevel = 0;
};

}  // namespace Game
