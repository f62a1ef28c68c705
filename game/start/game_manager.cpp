/*
 * Reacts to events that concern the whole game, and ticks what belongs to no scene. OnCreate
 * subscribes the one lasting instance to the buses; the handlers then mostly show the banner
 * again, and the return home also undoes what a minigame has changed. OnUpdate advances the day,
 * the shop, the pets and the warning about failed saves.
 */
#include "game/start/game_manager.h"

#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/pets/pet_updater.h"
#include "game/character/player/game_static.h"
#include "game/character/player/gameplay_ui.h"
#include "game/character/skin/factory_character.h"
#include "game/economy/daily/new_day.h"
#include "game/economy/shop/shop_updater.h"
#include "game/hub/factory_minigame.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/loading/loading_screen.h"
#include "game/shell/minigame/minigame_static.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(GameManager, "Game.GameManager", Parlex::MonoBase);
REGISTER_TYPE(GameSingleton, "Game.GameSingleton", Parlex::MonoBase);

void GameManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A further manager that comes with a scene must not subscribe, or each event would be handled
  // twice.
  if (!IsTheInstance()) return;
  TweenHandle::Reserve(2000, 500);

  using Parlex::StaticBus;
  StaticBus<Event_Minigame_Selection>::Subscribe(this, &GameManager::OnMinigameSelected);
  StaticBus<Event_Tower_Constructed>::Subscribe(this, &GameManager::OnTowerConstructed);
  StaticBus<Event_Home_Return>::Subscribe(this, &GameManager::OnHomeReturn);
  StaticBus<Event_Character_Dead>::Subscribe(this, &GameManager::OnCharacterDead);
  StaticBus<Event_Character_Revive_Checkpoint>::Subscribe(this, &GameManager::OnReviveCheckpoint);
  Welkor::RemoteConfig::EventLoadConfigComplete().Add(this, &GameManager::OnRemoteConfigLoaded);
  OnRemoteConfigLoaded();  // the settings may have come before
}

void GameManager::OnStart() {
  MonoBase::OnStart();
  AdsHelper::ShowBanner();
}

void GameManager::OnUpdate() {
  float seconds = Clock::Delta();
  New_Day::Tick();
  Shop_Updater::TickUpdate(seconds);
  Pet_Updater::TickUpdate(seconds);
  WarnIfNothingIsSaved(seconds);
}

// Shows the warning each minute, and sooner if another message or a new scene has cut it short.
void GameManager::WarnIfNothingIsSaved(float seconds) {
  constexpr float kPause = 60, kTimeToRead = 4;  // seconds
  if (!Commit::IsFailing()) {
    // With both at zero, the next failure is announced at once, without waiting for a pause to
    // end.
    _untilNextWarning = _leftToRead = 0;
    return;
  }
  // Both timers stand still during a load, so no reading time is lost behind the loading screen.
  if (LoadingScreen::IsBusy()) return;
  const std::string warning = GameConstants::MsgNothingIsSaved();
  const std::string shown = Parlex::UINotificationText::Shown();
  _untilNextWarning -= seconds;
  // Only time on screen counts as read. If the warning is cut off after 1 second, 3 are left and
  // it returns as soon as no message is shown. If it was read in full, about 56 seconds of the
  // pause remain.
  if (shown == warning) _leftToRead -= seconds;
  const bool isRead = _leftToRead <= 0 && _untilNextWarning > 0;
  if (isRead || !shown.empty() || !Parlex::PopupManager::Root()) return;
  _untilNextWarning = kPause;
  _leftToRead = kTimeToRead;
  Parlex::UINotificationText::Push(warning, kTimeToRead);
}

void GameManager::OnMinigameSelected(const Event_Minigame_Selection*) { AdsHelper::ShowBanner(); }

void GameManager::OnHomeReturn(const Event_Home_Return*) {
  AdsHelper::ShowBanner();
  // The type still names the game being left, as Minigame_Master sets it only when its scene is
  // created.
  LogHelper::ExitMiniGame(Minigame_Static::Type().Value());
  // Lifts the limits that Minigame_Master set for the game, so that the hub has every kind of skin
  // again.
  Factory_Character::SetAllowedSkinType(Character_Skin_Type::All);
  Gameplay_UI::SetForceHide(false);  // not every game has a Gameplay_UI that does this
  GameStatic::Reset();
  Parlex::Audio::AudioManager::ForceStopAll(Parlex::Audio::AudioType::Sound);
}

void GameManager::OnCharacterDead(const Event_Character_Dead* event) {
  // Bots die too, and their deaths leave the banner alone.
  if (event->character->IsPlayer()) AdsHelper::ShowBanner();
}

void GameManager::OnReviveCheckpoint(const Event_Character_Revive_Checkpoint* event) {
  if (event->character && event->character->IsPlayer()) AdsHelper::ShowBanner();
}

void GameManager::OnRemoteConfigLoaded() { Factory_Minigame::OnRemoteConfigLoaded(); }

}  // namespace Game
