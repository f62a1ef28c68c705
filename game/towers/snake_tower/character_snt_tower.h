#pragma once

#include "engine/audio/audio_source.h"
#include "engine/core/task.h"
#include "game/character/character_component.h"
#include "game/towers/snake_tower/snt_floor.h"

namespace Game {

class AI;
struct Event_SNT_Snake_Appear;
struct Event_SNT_Snake_Leave;

// A character in the snake tower: the nearer the snake on its floor, the more the player's screen
// turns red and shakes, to the beat of a heart. Bots may hide from it.
class Character_SNTTower : public Character_Component {
 public:
  void Focus() { SetFocused(true); }  // the snake is after this character
  void Unfocus() { SetFocused(false); }
  void EnterFloor(const Ref<SNT_Tower_Floor>& floor);
  void LeaveFloor(const Ref<SNT_Tower_Floor>& floor) { std::erase(_floors, floor); }
  Ref<SNT_Snake> SnakeHere() const;                        // on its floor
  bool StandsOn(const Ref<SNT_Tower_Floor>& floor) const;  // not on the steps above or below it
  bool IsOutOfReach() const;                               // no snake comes to its floor
  bool HasJustArrived() const;  // and still has time to reach the floor's shelter
  bool ClearJumpScare();        // returns whether this is the player

  void OnCreate() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDestroy() override { ClearJumpScare(); }

 private:
  void SetFocused(bool on);
  void WatchArrival();
  void OnRevive();
  Task<> HideAfterRevival();
  void OnSnakeAppear(const Event_SNT_Snake_Appear*) { Hide(); }
  void OnSnakeLeave(const Event_SNT_Snake_Leave*);
  Task<> LearnToHide();
  void Hide();
  void Frighten(SNT_Snake& snake);

  bool _isFocused = false, _isFrightened = false;
  Ref<AI> _AI;  // none for the player
  bool _canHide = false;
  std::vector<Ref<SNT_Tower_Floor>> _floors;  // whose rooms it is in, in the order of entering
  double _arrival = 0;                        // on the newest of them
  Ref<AudioSource> _heartbeat;                // of the snake that was here last
};

}  // namespace Game
