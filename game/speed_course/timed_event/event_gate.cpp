/*
 * Runs the endless cycle of an event gate: a pause with a countdown, an opening with a time limit,
 * then the next pause. ScheduleLoop drives it, and its two waiting tasks rewrite the sign each
 * frame. Collisions just set a flag, which the open gate polls to load the event's scene. A set
 * _currentConfig means open; clearing it, from wherever, ends the wait. The session's
 * ActiveMinigameEvent carries the chosen event into the scene behind the gate.
 */
#include "game/speed_course/timed_event/event_gate.h"

#include "base/ui/extensions/extensions_list.h"
#include "base/ui/extensions/extensions_vector.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/shell/loading/loading_screen.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_TeleportGate, "Game.ZTL_MinigameEvent_TeleportGate", MonoCached);

constexpr double kRetrySeconds = 5;
constexpr float kAnnouncementSeconds = 2.5f;

static RunStatic<bool> s_firstEventScheduled;  // shared by all gates

void ZTL_MinigameEvent_TeleportGate::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_txtInfo", _txtInfo);
  fields("_effectGateOpen", _effectGateOpen);
  fields("_configs", _configs);
}

// The loop is started, not awaited, and goes on across frames by itself.
void ZTL_MinigameEvent_TeleportGate::OnStart() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_End>::Subscribe(
      this, &ZTL_MinigameEvent_TeleportGate::OnEventEnd);
  if (_effectGateOpen) _effectGateOpen->SetActive(false);
  ScheduleLoop();
}

// The text belongs to the session and would outlast the gate. CloseGate leaves an entered event
// active, as the scene that is loading needs it.
void ZTL_MinigameEvent_TeleportGate::OnDestroy() {
  ZTL_Static::Now().EventGateText.SetValue("");
  CloseGate();
}

// Drops the fraction: 185.4 becomes 185 and shows as "03:05".
std::string ZTL_MinigameEvent_TeleportGate::FormatTime(float seconds) {
  return ZTL_Static::FormatDuration(static_cast<int64_t>(seconds));
}

// Runs each frame while there is text, so the session's copy vanishes as soon as the player steps
// away or the sign can be read.
void ZTL_MinigameEvent_TeleportGate::SetInfoText(const std::string& text) {
  if (_txtInfo) _txtInfo->SetContent(text);
  ZTL_Static::Now().EventGateText.SetValue(IsPlayerTooCloseToRead() ? text : "");
}

// Whether the player waits at the gate, where the sign is often beside the picture or behind a bar.
bool ZTL_MinigameEvent_TeleportGate::IsPlayerTooCloseToRead() const {
  constexpr float kHalfWidth = 3.5f, kReach = 6;  // metres: the floor in front of it
  const Ref<Character> player = GameStatic::PlayersCharacter();
  // A sign that is at least half visible needs no second copy of its text.
  if (!player || (_txtInfo && _txtInfo->IsEnabled() && _txtInfo->Alpha() > 0.5f)) return false;
  // In the gate's own space the test holds however the gate is turned. The absolute z counts both
  // sides alike.
  const Vec3 place = GetTransform().PointToLocal(player->GetTransform().Position());
  return std::abs(place.x) < kHalfWidth && std::abs(place.z) < kReach;
}

// ---- Opening and closing

Task<> ZTL_MinigameEvent_TeleportGate::ScheduleLoop() {
  for (;;) {
    Shared<ZTL_MinigameEvent_Config> config =
        _configs.empty() ? nullptr : ExtensionsList::GetRandom(_configs);
    // Also reached if an empty entry is drawn. Without the wait, this endless loop would never
    // give the frame back.
    if (!config) {
      co_await WaitSeconds(kRetrySeconds);
      continue;
    }
    // Reads and sets the flag in one step, before the pause. A second gate that starts during the
    // first one's countdown therefore already takes Interval. A gate without a config doesn't use
    // up the first cooldown.
    bool isLater = std::exchange(*s_firstEventScheduled, true);
    float pause =
        ExtensionsVector2::RandomWithin(isLater ? config->Interval : config->FirstSessionCooldown);
    co_await CountdownAsync(pause, config);
    OpenGate(config);
    co_await WaitGateOpenOrTimeout();
    // With a pause and an opening of 0 seconds neither task waits, and this line alone lets the
    // game go on.
    co_await WaitNextFrame();
  }
}

Task<> ZTL_MinigameEvent_TeleportGate::CountdownAsync(float seconds,
                                                      Shared<ZTL_MinigameEvent_Config> next) {
  for (; seconds > 0; seconds -= Clock::Delta()) {
    SetInfoText(GameConstants::MsgZtlMinigameEventStartingIn(Factory_Localize::Get(next->ModeName),
                                                             FormatTime(seconds)));
    co_await WaitNextFrame();
  }
  SetInfoText("");
}

Task<> ZTL_MinigameEvent_TeleportGate::WaitGateOpenOrTimeout() {
  float left = _currentConfig->GateOpenDurationSeconds;
  // The config can be cleared during the wait below, so it is checked again before each pass uses
  // it. Time stands still while the player is entering: with 20 seconds left, a load that fails
  // after 8 still leaves 20.
  for (; left > 0 && _currentConfig; left -= _isEntered ? 0 : Clock::Delta()) {
    // After a failed load the player has to step back first, or it would fail again at once.
    if (_isEntered && !LoadingScreen::IsBusy()) _isEntered = _playerLeansOn = false;
    SetInfoText(GameConstants::MsgZtlMinigameEventOpenCountdown(
        Factory_Localize::Get(_currentConfig->ModeName), FormatTime(left)));
    // An open popup only delays the entry, since the flag stays set. Once a load has begun,
    // _isEntered keeps it from being started again.
    if (_playerLeansOn && !_isEntered && Parlex::PopupManager::Count() == 0) TeleportToEvent();
    co_await WaitNextFrame();
  }
  CloseGate();
}

// _currentConfig has to be set before Announce, which gives up when it finds another one there.
// Announce isn't awaited, so the gate's time runs on while a popup holds the message back.
void ZTL_MinigameEvent_TeleportGate::OpenGate(const Shared<ZTL_MinigameEvent_Config>& config) {
  _currentConfig = config;
  ZTL_Static::Now().ActiveMinigameEvent.SetValue(config);
  ZTL_Static::Now().MinigameEventBaseTrophy.SetValue(
      Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy());
  if (_effectGateOpen) _effectGateOpen->SetActive(true);
  Announce(config);
}

// The announcement covers the middle of the screen, so it waits until all popups and lessons are
// closed and no other warning shows. If a boss's warning takes its place too soon, or a lesson
// covers it, it comes again.
Task<> ZTL_MinigameEvent_TeleportGate::Announce(Shared<ZTL_MinigameEvent_Config> config) {
  constexpr double kTimeToRead = 1.5;
  do {
    co_await WaitUntil([] {
      return Parlex::PopupManager::Count() == 0 && !Quest_Focus_Msg::IsFocusing() &&
             !UI_Notification_Warning::IsShowing();
    });
    // The gate may have closed during the wait, and then the news is out of date.
    if (_currentConfig != config) co_return;
    UI_Notification_Warning::Show(
        GameConstants::MsgZtlMinigameEventAppeared(Factory_Localize::Get(config->ModeName)),
        kAnnouncementSeconds);
    // Checks after 1.5 of the 2.5 seconds. A countdown on show by then has taken the
    // announcement's place.
    co_await WaitSeconds(kTimeToRead);
  } while (UI_Notification_Warning::IsCountingDown() || Quest_Focus_Msg::IsFocusing());
}

// Leaves two events alone: that of another gate, and the one that the player is on the way to.
void ZTL_MinigameEvent_TeleportGate::CloseGate() {
  if (_isEntered) return;
  if (_currentConfig && ZTL_Static::Now().ActiveMinigameEvent.Value() == _currentConfig)
    ZTL_Static::Now().ActiveMinigameEvent.SetValue({});
  // This also ends the loop in WaitGateOpenOrTimeout at its next check. The call that follows
  // there finds nothing left to undo.
  _currentConfig = nullptr;
  if (_effectGateOpen) _effectGateOpen->SetActive(false);
}

// ---- Going through it

void ZTL_MinigameEvent_TeleportGate::OnCollisionEnterFunc(Ref<Character> character) {
  // Contact counts while the gate is closed, too: a player who already leans on it is let in when
  // it opens.
  if (character->IsPlayer()) _playerLeansOn = true;
}

void ZTL_MinigameEvent_TeleportGate::OnCollisionExitFunc(Ref<Character> character) {
  // Racers touch the gate as well, and one that runs past must not clear the player's flag.
  if (character->IsPlayer()) _playerLeansOn = false;
}

void ZTL_MinigameEvent_TeleportGate::TeleportToEvent() {
  if (_currentConfig->EventSceneName.empty()) return;
  // Stored before the load, because the event's scene reads it on its start to apply that world's
  // rules.
  ZTL_MinigameEvent_DataSave::SetWorldID(ZTL_Static::Now().WorldID.Value());
  // If the load is refused, the flag stays false and the open gate tries again in the next frame.
  if (LoadingScreen::Load(_currentConfig->EventSceneName)) _isEntered = true;
}

}  // namespace Game
