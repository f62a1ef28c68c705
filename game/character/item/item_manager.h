#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/character/character_events.h"
#include "game/presentation/ui/ui_events.h"

namespace Game {

// Takes lent items back: after a life, and after a minigame.
class Item_Manager : public Parlex::MonoSingleton<Item_Manager> {
 public:
  bool PersistAcrossScenes() const override { return false; }
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnCharacterDead(const Event_Character_Dead* event);
  void OnHomeReturn(const Event_Home_Return*) { Restore(); }
  static void Restore();
};

}  // namespace Game
