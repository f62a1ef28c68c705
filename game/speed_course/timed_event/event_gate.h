/*
 * Declares the scene component behind an event gate, whose tasks share _currentConfig and two
 * flags about the player. One flag follows contact, the other a load in progress, and the load
 * begins when the first is set while the gate is open.
 */
#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "engine/text/text.h"
#include "game/character/i_character_collidable.h"
#include "game/speed_course/course_events.h"

namespace Game {

// The gate to the timed event. Its sign says when it opens or closes.
class ZTL_MinigameEvent_TeleportGate : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  static std::string FormatTime(float seconds);  // "03:05"

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;
  void OnCollisionEnterFunc(Ref<Character> character) override;
  void OnCollisionExitFunc(Ref<Character> character) override;

 private:
  Task<> ScheduleLoop();
  Task<> CountdownAsync(float seconds, Shared<ZTL_MinigameEvent_Config> next);
  Task<> WaitGateOpenOrTimeout();
  void OpenGate(const Shared<ZTL_MinigameEvent_Config>& config);
  Task<> Announce(Shared<ZTL_MinigameEvent_Config> config);
  void CloseGate();
  void TeleportToEvent();
  void SetInfoText(const std::string& text);
  bool IsPlayerTooCloseToRead() const;
  // Closes the gate whichever event has ended, as the message isn't looked at.
  void OnEventEnd(const Event_ZTL_MinigameEvent_End*) { CloseGate(); }

  Ref<::Text> _txtInfo;
  Ref<SceneObject> _effectGateOpen;
  std::vector<Shared<ZTL_MinigameEvent_Config>> _configs;
  Shared<ZTL_MinigameEvent_Config> _currentConfig;  // none while it is closed
  bool _playerLeansOn = false;
  // Set from the start of a load until the loading screen is gone. Meanwhile it stops the gate's
  // time and blocks CloseGate.
  bool _isEntered = false;
};

}  // namespace Game
