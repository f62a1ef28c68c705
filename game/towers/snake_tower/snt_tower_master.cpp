/*
 * Runs the rhythm of the tower: a countdown that switches between waiting for the snake and having
 * it out. It starts when a cut scene completes and advances once per frame, updating the
 * announcement and then, at zero, changing the state and posting an event. The handlers for these
 * events create the snake at a pit near the player, or remove it in smoke, and change the music
 * accordingly. A player out of reach sees no countdown and hears no horror music until back in
 * reach, but the time runs on.
 */
#include "game/towers/snake_tower/snt_tower_master.h"

#include "base/core/events/static_bus.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/view/view_container.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/audio/bgm_helper.h"
#include "game/presentation/fx/global_fx.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/ui_overlay_cut_scene_focus.h"
#include "game/shell/ads/ads_break.h"
#include "game/towers/snake_tower/character_snt_tower.h"
#include "game/towers/snake_tower/factory_snt_tower.h"
#include "game/towers/snake_tower/snt_tower.h"

namespace Game {

REGISTER_TYPE(SNT_Tower_GUI, "Game.SNT_Tower_GUI", Component);
REGISTER_TYPE(SNT_Tower_Master, "Game.SNT_Tower_Master", Component);

using Parlex::StaticBus;

// ---- The interface

void SNT_Tower_GUI::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_announcement", _announcement);
  fields("_view", _view);
}

Ref<Parlex::View> SNT_Tower_GUI::View() {
  if (!_view) _view = Get<Parlex::View>();
  return _view;
}

// ---- The snake comes and goes

void SNT_Tower_Master::Describe(Fields& fields) {
  fields("_viewGUI", _viewGUI);
  fields("_bgmHorror", _bgmHorror);
}

void SNT_Tower_Master::OnCreate() {
  BGMHelper::Prepare(_bgmHorror);
  StaticBus<Event_SNT_Snake_Appear>::Subscribe(this, &SNT_Tower_Master::OnSnakeAppear);
  StaticBus<Event_SNT_Snake_Leave>::Subscribe(this, &SNT_Tower_Master::OnSnakeLeave);
  StaticBus<Event_CutScene_Complete>::Subscribe(this, &SNT_Tower_Master::OnCutSceneComplete);
  AdsBreak_Static::EventAsked().Add(this, &SNT_Tower_Master::OnAdsBreakAsked);
}

void SNT_Tower_Master::OnDestroy() {
  if (_GUI && _GUI->View()) _GUI->View()->Close();
}

void SNT_Tower_Master::OnCutSceneComplete(const Event_CutScene_Complete*) { _loop = Run(); }

// No ad break while the snake is out, or if there would be no time to reach a shelter afterwards.
void SNT_Tower_Master::OnAdsBreakAsked(bool& isOK) {
  constexpr float kToShelter = 15;  // seconds
  // Only ever refuses, so a refusal by another listener isn't overruled.
  if (State() == SNT_Tower_State::SnakeActive || TimeLeft() <= kToShelter) isOK = false;
}

float SNT_Tower_Master::TimeLeft() const {
  float whole = State() == SNT_Tower_State::SnakeActive
                    ? Factory_SNTTower::SnakeLivesTimeInSeconds()
                    : Factory_SNTTower::SnakeSpawnEverySeconds();
  // Never negative, even if a long frame overshoots the end.
  return std::max(whole - _elapsedTime, 0.0f);
}

Task<> SNT_Tower_Master::Run() {
  // The view is loaded once and kept. The countdown begins after it has arrived, so loading takes
  // no time from the player.
  if (!_GUI) {
    Ref<Parlex::View> view = co_await Parlex::ParlexViewHelper::PushAsync(_viewGUI);
    if (view) _GUI = view->Get<SNT_Tower_GUI>();
  }
  if (Ref<Character> character = GameStatic::PlayersCharacter())
    if (!character->Get<Character_SNTTower>()) character->Owner().Add<Character_SNTTower>();
  while (true) {
    CountDown();
    co_await WaitNextFrame();
  }
}

static Ref<Character_SNTTower> PlayersGuest() {
  const Ref<Character> character = GameStatic::PlayersCharacter();
  return character ? character->Get<Character_SNTTower>() : nullptr;
}
// A missing player or component counts as within reach, so the countdown is still shown.
static bool IsPlayerOutOfReach() {
  const Ref<Character_SNTTower> guest = PlayersGuest();
  return guest && guest->IsOutOfReach();
}

const char* SNT_Tower_Master::CountdownKey() const {
  if (State() == SNT_Tower_State::WaitToSpawnSnake) return LocalizeKey::SnakeAppearCountdown;
  const Ref<Character_SNTTower> guest = PlayersGuest();
  return guest && guest->SnakeHere() ? LocalizeKey::SnakeDisappearCountdown
                                     : LocalizeKey::SnakeElsewhereCountdown;
}

void SNT_Tower_Master::Announce() {
  constexpr float kAnnounced = 1;  // second before it comes
  const bool isSnakeHere = State() == SNT_Tower_State::SnakeActive;
  const bool isOutOfReach = IsPlayerOutOfReach();
  // Set back while the snake is out, so that the next wait can show its warning again.
  if (isSnakeHere) _isCutSceneShow = false;
  if (_GUI) _GUI->SetShown(!isOutOfReach);
  if (isOutOfReach) return;
  if (_GUI && _GUI->Announcement())
    _GUI->Announcement()->PushMessage(
        Factory_Localize::Get(CountdownKey(), {static_cast<int>(std::ceil(TimeLeft()))}));
  // The exchange has to be the last test, because it marks the warning as shown. Placed earlier,
  // it would use it up long before the final second. A player who comes into reach within that
  // second still gets it.
  if (isSnakeHere || TimeLeft() > kAnnounced || std::exchange(_isCutSceneShow, true)) return;
  UI_Overlay_CutSceneFocus::Show(0.4f, 0.6f, 0.2f, Ease::OutSine);
}

void SNT_Tower_Master::CountDown() {
  _elapsedTime += Clock::Delta();
  // Comes before the check for zero, so the announcement still belongs to the old state.
  Announce();
  if (TimeLeft() > 0) return;
  // Read before the change below, as it decides which event goes out.
  const bool isSnakeHere = State() == SNT_Tower_State::SnakeActive;
  // Time and state are both new before the event is posted, so a handler that asks for TimeLeft
  // gets the full span of the new state.
  _elapsedTime = 0;
  _state.SetValue(isSnakeHere ? SNT_Tower_State::WaitToSpawnSnake : SNT_Tower_State::SnakeActive);
  if (isSnakeHere)
    StaticBus<Event_SNT_Snake_Leave>::Post();
  else
    StaticBus<Event_SNT_Snake_Appear>::Post();
}

void SNT_Tower_Master::OnSnakeAppear(const Event_SNT_Snake_Appear*) {
  Ref<SNT_Snake_Pit> pit = SNT_Tower::GetNearestSnakePitToPlayer();
  // Without a pit no snake is made, but the music and the countdown go on as usual.
  Ref<SceneObject> made =
      pit ? ExtensionsGameObject::Create(Factory_SNTTower::SnakePrefab()) : nullptr;
  _snake = made ? made->Get<SNT_Snake>() : nullptr;
  if (_snake) _snake->Init(pit);
  // The task is kept because the player may be out of reach for the whole visit, and OnSnakeLeave
  // then has to end the wait.
  _music = PlayHorrorInReach();
}

Task<> SNT_Tower_Master::PlayHorrorInReach() {
  while (IsPlayerOutOfReach()) co_await WaitNextFrame();
  BGMHelper::Play(_bgmHorror, BGMHelper::DEFAULT_FADE_TIME);
}

static void VanishInSmoke(const SNT_Snake& snake) {
  constexpr int kSmoke = 8;
  // The smoke needs the places of head and segments, so the snake is destroyed after it.
  GlobalFx::Play(kSmoke, snake.HeadPosition(), snake.GetTransform().Rotation());
  for (const Ref<Transform>& segment : snake.Bodies())
    if (segment) GlobalFx::Play(kSmoke, segment->Position(), segment->Rotation());
  Destroy(Ref<SceneObject>(&snake.Owner()));
}

void SNT_Tower_Master::OnSnakeLeave(const Event_SNT_Snake_Leave*) {
  if (_snake) VanishInSmoke(*_snake);
  // Stopped before the fallback. A task that was still waiting could otherwise start the horror
  // music after the snake is gone.
  _music.Stop();
  BGMHelper::Fallback();
}

}  // namespace Game
