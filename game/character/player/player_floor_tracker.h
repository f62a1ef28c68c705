#pragma once

#include "engine/core/task.h"
#include "game/character/character_events.h"
#include "game/character/player/player_component.h"

namespace Game {

class Tower_Floor;

// Offers the way back up to a player who has fallen down a tower and landed far below.
class Player_Floor_Tracker : public Player_Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override { _cancelToken.Cancel(); }

 private:
  void OnFloorChanged(Ref<Tower_Floor> previous, Ref<Tower_Floor> current);
  void OnRevive();
  void OnReviveAtCheckpoint(const Event_Character_Revive_Checkpoint* event);
  Task<> OfferWhenLanded(Ref<Tower_Floor> fellFrom, CancelToken token);

  float _fallThreshold = 15;
  float _reviveGuardDuration = 2;  // seconds after a revival in which a fall doesn't count
  CancelToken _cancelToken;
  double _lastReviveTime = -999;
};

}  // namespace Game
