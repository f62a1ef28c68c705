#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/core/task.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Game {

class ZTL_MinigameEvent_Config;

// Runs the timed event of its scene: the boss loses health with time, which also sets the phases.
// Others follow by events and by the session's values. The event's own rules apply to racers as
// long as this exists, even after the win.
class ZTL_MinigameEvent_SceneManager
    : public Parlex::MonoSingleton<ZTL_MinigameEvent_SceneManager> {
 public:
  const Shared<ZTL_MinigameEvent_Config>& Config() const { return _config; }

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void EnsureEquipStep();
  void StartOwnEvent();
  Task<> DrainLoop();
  void SetBossPhase(int phase, float health);
  Task<> OnBossDead();
  void EndCurrentEvent();
  void ReturnToLobby();  // when the win popup closes, for any reason
  static void ApplyPlayerAttackRange(float multiplier);

  Shared<ZTL_MinigameEvent_Config> _config;  // the scene's own, unless the player comes from a gate
  std::string _returnSceneName;              // when no world is known
  Ref<SceneObject> _winPopupPrefab;
};

// Shows what the player has won, and leads back.
class ZTL_MinigameEvent_WinPopup : public Parlex::MonoSingleton<ZTL_MinigameEvent_WinPopup> {
 public:
  void Show();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void ButtonContinue_OnClick();

  Ref<Image> _imgSkin;
  Ref<::Text> _txtTotalCollected;
  Ref<Button> _btnContinue;
};

}  // namespace Game
