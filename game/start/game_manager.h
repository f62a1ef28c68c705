#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/character/character_events.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/shell_events.h"

namespace Game {

// Lives as long as the game: decides when the banner shows, tidies up when the player goes home,
// and ticks everything that belongs to no scene.
class GameManager : public Parlex::MonoSingleton<GameManager> {
 public:
  bool PersistAcrossScenes() const override { return true; }
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnMinigameSelected(const Event_Minigame_Selection*);
  void OnTowerConstructed(const Event_Tower_Constructed*) {}
  void OnHomeReturn(const Event_Home_Return*);
  void OnCharacterDead(const Event_Character_Dead* event);
  void OnReviveCheckpoint(const Event_Character_Revive_Checkpoint* event);
  void OnRemoteConfigLoaded();
  void WarnIfNothingIsSaved(float seconds);

  float _untilNextWarning = 0, _leftToRead = 0;  // seconds
};

// Marks an object that outlives every scene.
class GameSingleton : public Parlex::MonoSingleton<GameSingleton> {
 public:
  bool PersistAcrossScenes() const override { return true; }
};

}  // namespace Game
