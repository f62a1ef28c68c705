/*
 * Runs a timed event inside its scene, from the start message to the way back. OnStart settles
 * which config counts, then DrainLoop turns elapsed time into the boss's health and reports each
 * change of phase. When the time is up, OnBossDead ends the event and opens the win popup, whose
 * closing calls ReturnToLobby. Progress is kept in the session's values, while messages on the
 * StaticBus tell other objects when something changes.
 */
#include "game/speed_course/timed_event/event_manager.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/popup_shelter.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/loading/scene_change.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_SceneManager, "Game.ZTL_MinigameEvent_SceneManager",
              Parlex::MonoBase);
REGISTER_TYPE(ZTL_MinigameEvent_WinPopup, "Game.ZTL_MinigameEvent_WinPopup", Parlex::MonoBase);

using Parlex::StaticBus;

void ZTL_MinigameEvent_SceneManager::Describe(Fields& fields) {
  fields("_config", _config);
  fields("_returnSceneName", _returnSceneName);
  fields("_winPopupPrefab", _winPopupPrefab);
}

void ZTL_MinigameEvent_SceneManager::OnStart() {
  MonoSingleton::OnStart();
  EnsureEquipStep();
  // An event brought from a gate replaces the scene's own config. With none running, the scene
  // starts its own, so it also works when loaded directly. With neither, no event runs.
  if (Shared<ZTL_MinigameEvent_Config> running = ZTL_Static::Now().ActiveMinigameEvent.Value())
    _config = running;
  else if (_config)
    StartOwnEvent();
  if (_config) DrainLoop();
}

// Ends the event's effects for a player who leaves before the win.
void ZTL_MinigameEvent_SceneManager::OnDestroy() {
  // A surplus copy of this component must not end the event that the real instance runs.
  if (IsTheInstance()) ZTL_Static::ClearMinigameEvent();
  MonoSingleton::OnDestroy();
}

// Applies the rules of the world that the player has come from.
void ZTL_MinigameEvent_SceneManager::EnsureEquipStep() {
  Shared<ZTL_World_Asset> world =
      Factory_Zoomtile::GetWorld(ZTL_MinigameEvent_DataSave::GetWorldID());
  // Without a known world, the session's world and the step bonus stay as they are.
  if (!world) return;
  ZTL_Static::Now().WorldID.SetValue(world->WorldID());
  auto bonus = world->GetBestStepBonus(Data_Currency::Cup().Value());
  StaticBus<Event_ZTL_StepBonus_AutoEquip>::Post({.asset = bonus});
  if (Ref<ZTL_Character> racer = ZTL_Character::Players()) racer->SetStepBonus(bonus);
}

void ZTL_MinigameEvent_SceneManager::StartOwnEvent() {
  // Clearing keeps the number of cups won, so that is set to 0 separately. Otherwise the popup
  // would add the cups of the event before.
  ZTL_Static::ClearMinigameEvent();
  ZTL_Static::Now().ActiveMinigameEvent.SetValue(_config);
  ZTL_Static::Now().MinigameEventCupGained.SetValue(0);
  ZTL_Static::Now().MinigameEventBaseTrophy.SetValue(
      Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy());
}

// A multiplier of 1 restores the normal range, which EndCurrentEvent uses.
void ZTL_MinigameEvent_SceneManager::ApplyPlayerAttackRange(float multiplier) {
  Ref<Character> character = GameStatic::PlayersCharacter();
  if (character && character->Attack()) character->Attack()->SetAttackRangeMultiplier(multiplier);
}

// ---- The event

Task<> ZTL_MinigameEvent_SceneManager::DrainLoop() {
  float elapsed = 0;
  // -1 matches no phase, so a phase that starts at 0 is reported in the first pass. The boss
  // starts at 0 because that phase is posted just below.
  int speedPhase = -1, bossPhase = 0;
  StaticBus<Event_ZTL_MinigameEvent_Start>::Post({.config = _config});
  StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Post({.phase = 0, .hpPercent = 1});
  ApplyPlayerAttackRange(_config->PlayerAttackRangeMultiplier);
  // A duration of 0 skips the loop, and with it the division by the duration.
  while (elapsed < _config->DurationSeconds) {
    co_await WaitNextFrame();
    elapsed += Clock::Delta();
    // The last frame can overshoot the duration, hence the clamp. With 180 seconds, second 90
    // gives 0.5, which is phase 1 by default.
    const float health = Clamp01(1 - elapsed / _config->DurationSeconds);
    ZTL_Static::Now().MinigameEventBossHpPercent.SetValue(health);
    // Compares with the last phase, so each change is posted once. A long frame can lead from 0
    // straight to 2.
    if (int phase = _config->GetBossPhase(health); phase != bossPhase) {
      bossPhase = phase;
      SetBossPhase(phase, health);
    }
    // Compares indexes rather than multipliers, so two phases of equal speed are still reported
    // one by one.
    if (int index = _config->GetSpeedPhaseIndex(elapsed); index != speedPhase) {
      speedPhase = index;
      const float multiplier = _config->GetSpeedMultiplierAtTime(elapsed);
      ZTL_Static::Now().MinigameEventSpeedMultiplier.SetValue(multiplier);
      StaticBus<Event_ZTL_MinigameEvent_SpeedPhaseChange>::Post(
          {.speedMultiplier = multiplier, .phaseIndex = index});
    }
  }
  // Needed for a duration of 0, where no pass has written the health.
  ZTL_Static::Now().MinigameEventBossHpPercent.SetValue(0);
  OnBossDead();
}

void ZTL_MinigameEvent_SceneManager::SetBossPhase(int phase, float health) {
  // Set before the message goes out, so listeners that read the session find the new phase.
  ZTL_Static::Now().MinigameEventBossPhase.SetValue(phase);
  StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Post({.phase = phase, .hpPercent = health});
}

// The popup leads out of the scene, so it waits for a player who is in a shop or at the jackpot.
Task<> ZTL_MinigameEvent_SceneManager::OnBossDead() {
  Parlex::UINotificationText::Push(GameConstants::MsgZtlBossDefeated());
  // Comes before the wait, so the event's effects stop at once even if the popup has to wait for
  // long.
  EndCurrentEvent();
  co_await WaitUntil(&PopupShelter::MayInterrupt);
  Ref<Parlex::Popup> popup =
      _winPopupPrefab ? Parlex::PopupManager::Create(_winPopupPrefab) : nullptr;
  if (!popup) co_return;
  // Listens to the popup, not to its button, so the back key leads out as well.
  popup->OnCloseStart.Add(this, &ZTL_MinigameEvent_SceneManager::ReturnToLobby);
  if (auto win = popup->GetInChildren<ZTL_MinigameEvent_WinPopup>(true)) win->Show();
}

// Keeps the number of cups won, which the popup still shows.
void ZTL_MinigameEvent_SceneManager::EndCurrentEvent() {
  // Taken before the clearing, because the end message still has to name the event. If none is
  // active, no second end is posted.
  Shared<ZTL_MinigameEvent_Config> ended = ZTL_Static::Now().ActiveMinigameEvent.Value();
  if (!ended) return;
  ZTL_Static::ClearMinigameEvent();
  ApplyPlayerAttackRange(1);
  StaticBus<Event_ZTL_MinigameEvent_End>::Post({.config = ended});
}

void ZTL_MinigameEvent_SceneManager::ReturnToLobby() {
  if (IsSceneChanging()) return;  // the player is leaving already
  // The player returns to the same world, where cups stay doubled.
  auto keepCupMultiplier = [multiplier = ZTL_Static::Now().EntrophyMultiplier.Value()] {
    ZTL_Static::Now().EntrophyMultiplier.SetValue(multiplier);
  };
  // Tries the known world first, then the scene named here, and at last the event's own scene
  // again.
  if (Shared<ZTL_World_Asset> world = ZTL_Static::World())
    world->Switch(keepCupMultiplier);
  else if (!_returnSceneName.empty())
    LoadingScreen::Load(_returnSceneName);
  else if (_config && !_config->EventSceneName.empty())
    LoadingScreen::Load(_config->EventSceneName);
}

// ---- The win

void ZTL_MinigameEvent_WinPopup::Describe(Fields& fields) {
  fields("_imgSkin", _imgSkin);
  fields("_txtTotalCollected", _txtTotalCollected);
  fields("_btnContinue", _btnContinue);
}

void ZTL_MinigameEvent_WinPopup::OnCreate() {
  MonoSingleton::OnCreate();
  // Only the true instance listens, so a surplus copy doesn't react to its button.
  if (IsTheInstance())
    _btnContinue->clicked.Add(this, &ZTL_MinigameEvent_WinPopup::ButtonContinue_OnClick);
}

void ZTL_MinigameEvent_WinPopup::Show() {
  if (_imgSkin) {
    Shared<Character_Skin_Asset> skin = Factory_Character::GetEquipped();
    _imgSkin->SetSprite(skin ? skin->Thumbnail() : nullptr);
    // Without a thumbnail the image is switched off, as it would have nothing to show.
    _imgSkin->SetEnabled(_imgSkin->GetSprite() != nullptr);
  }
  _txtTotalCollected->SetContent(GameConstants::MsgZtlMinigameEventTotalCollected(
      Factory_Localize_Number::CompactRounded(ZTL_Static::Now().MinigameEventCupGained.Value(), 2) +
      " <style=\"cup\">"));
}

// Closing is enough: the manager listens to the popup's close and takes care of the way back.
void ZTL_MinigameEvent_WinPopup::ButtonContinue_OnClick() {
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) popup->Close();
}

}  // namespace Game
