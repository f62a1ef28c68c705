/*
 * Tracks the floors a character is in and turns the nearness of the present floor's snake into the
 * player's tint, camera shake and heartbeat, or into a bot's run for shelter. Floor detectors feed
 * the list of floors, whose last entry counts as the present one. A late update first corrects the
 * arrival time, then frightens the player or clears the fright. Snake events and revival steer the
 * bot's AI, which can hide only after its extra state has been added.
 */
#include "game/towers/snake_tower/character_snt_tower.h"

#include "base/core/data/data_settings.h"
#include "base/core/events/static_bus.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_shaker.h"
#include "game/character/character.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/presentation/ui/ui_overlay_screen_color.h"
#include "game/towers/snake_tower/factory_snt_tower.h"
#include "game/towers/snake_tower/snt_hide_state.h"
#include "game/towers/snake_tower/snt_snake.h"
#include "game/towers/tower_events.h"

namespace Game {

REGISTER_TYPE(Character_SNTTower, "Game.Character_SNTTower", MonoCached);

constexpr int kNearPlayer = 2;  // checkpoints in which a bot comes back to life
constexpr int kFramesBeforeHiding = 10;
constexpr double kLongAgo = -1e9;

void Character_SNTTower::OnCreate() {
  if (Ref<Game::Character> character = Character()) {
    character->EventDead().Add(this, [this] { ClearJumpScare(); });
    character->EventRevive().Add(this, &Character_SNTTower::OnRevive);
    // A skin may load after the focus was set, so it is given the focus that holds by then.
    character->Renderer()->EventSkinLoaded.Add(
        this, [this](const Ref<Character_Skin>& skin) { skin->SetFocus(_isFocused); });
  }
  using Parlex::StaticBus;
  StaticBus<Event_SNT_Snake_Appear>::Subscribe(this, &Character_SNTTower::OnSnakeAppear);
  StaticBus<Event_SNT_Snake_Leave>::Subscribe(this, &Character_SNTTower::OnSnakeLeave);
}

void Character_SNTTower::OnRevive() {
  // ClearJumpScare returns true for the player, so only bots go on to the chance of hiding.
  if (!ClearJumpScare()) HideAfterRevival();
  Unfocus();
}

// By the next physics step its AI has chosen a way, and it has entered the floor where it stands.
Task<> Character_SNTTower::HideAfterRevival() {
  co_await WaitPhysicsStep();
  // Passing this roll only asks for the hide state, whose own start rolls the same rate again.
  if (SnakeHere() &&
      Random::Global().Unit() < static_cast<double>(Factory_SNTTower::AIHideToSafeZoneRate()))
    Hide();
}

// ---- Floors

void Character_SNTTower::EnterFloor(const Ref<SNT_Tower_Floor>& floor) {
  // The newest floor goes to the back, so leaving it makes the one entered before current again:
  // after A then B, erasing B leaves A.
  _floors.push_back(floor);
  _arrival = Clock::Time();
}

void Character_SNTTower::WatchArrival() {
  constexpr float kBelow = 0.3f;  // metres
  const bool isOnTheSteps =       // whose end lies in the floor's room
      !_floors.empty() &&
      GetTransform().Position().y < _floors.back()->GetTransform().Position().y - kBelow;
  // Restarts the clock while on the steps, so the time to hide begins at the top. With a floor at
  // height 10, standing at 9.5 restarts it and 9.8 does not.
  if (isOnTheSteps) _arrival = Clock::Time();
  // Comes last so that a shelter wins over the steps. It ends the time to hide at once, and
  // stepping out again does not bring it back.
  if (Character()->IsInSafeZone().Value()) _arrival = kLongAgo;
}

bool Character_SNTTower::HasJustArrived() const {
  constexpr double kTimeToHide = 5;  // seconds
  return Clock::Time() - _arrival < kTimeToHide;
}

Ref<SNT_Snake> Character_SNTTower::SnakeHere() const {
  return _floors.empty() ? nullptr : _floors.back()->Snake();
}

bool Character_SNTTower::IsOutOfReach() const {
  // A character in no room at all counts as within reach.
  return !_floors.empty() && !_floors.back()->HasPit();
}

bool Character_SNTTower::StandsOn(const Ref<SNT_Tower_Floor>& floor) const {
  constexpr float kOnTheSteps = 1.5f;  // metres above or below
  return floor && !_floors.empty() && _floors.back() == floor &&
         std::abs(GetTransform().Position().y - floor->GetTransform().Position().y) <= kOnTheSteps;
}

// ---- Bots

void Character_SNTTower::OnStart() {
  _AI = GetInParents<AI>(true);
  // Without the hide state _canHide stays false, which also keeps Hide from touching a missing AI.
  if (!_AI || IsPlayer()) return;
  _AI->SetCheckpointAroundPlayerRange(kNearPlayer);
  LearnToHide();
}

// Waits some frames until its AI has its states, then adds one.
Task<> Character_SNTTower::LearnToHide() {
  for (int frame = 0; frame < kFramesBeforeHiding; ++frame) co_await WaitNextFrame();
  _AI->StateMachine()->AddState(AI_State::HideToSafeZone,
                                std::make_shared<SNT_Snake_State_HideToSafeZone>(_AI));
  // Set last, so a snake that appears during the first frames cannot ask for a state that is not
  // there yet.
  _canHide = true;
}

// A bot on a carpet has nowhere to stand, so it does not hide.
void Character_SNTTower::Hide() {
  if (_canHide && !_AI->IsModeCarpet()) _AI->SetState(AI_State::HideToSafeZone);
}

void Character_SNTTower::OnSnakeLeave(const Event_SNT_Snake_Leave*) {
  Unfocus();
  // Nothing in the hide state ends it once it has a shelter, so the bot is sent back to Idle from
  // here.
  if (_AI && !_AI->IsModeCarpet()) _AI->SetState(AI_State::Idle);
}

// ---- The snake is near

void Character_SNTTower::OnLateUpdate() {
  WatchArrival();
  Ref<SNT_Snake> snake = SnakeHere();
  if (!snake || Character()->IsDead()) {
    ClearJumpScare();
    return;
  }
  if (IsPlayer()) Frighten(*snake);
  // A detector may report a character who is already in the shelter, so the snake is told again
  // each frame.
  if (Character()->IsInSafeZone().Value()) snake->OnCharacterExitVisible(Character());
}

void Character_SNTTower::Frighten(SNT_Snake& snake) {
  _isFrightened = true;
  float reach = Factory_SNTTower::PlayerJumpScareDistance();
  float distance = glm::distance(GetTransform().Position(), snake.HeadPosition());
  // Grows evenly towards the head: with a reach of 10, a distance of 8 gives 0.2 and 2 gives 0.8.
  // A reach of 0 gives no fright instead of a division by zero.
  float intensity = reach > 0 ? Clamp01(1 - distance / reach) : 0;
  UI_Overlay_ScreenColor::SetTintStatic(Factory_SNTTower::PlayerJumpScareColor(), intensity);
  CameraShaker::SetLerpedShake(Factory_SNTTower::PlayerJumpScareShakeAmplitude(),
                               Factory_SNTTower::PlayerJumpScareShakeFrequency(), intensity);
  _heartbeat = snake.AudioInsideJumpscare();
  if (_heartbeat)
    _heartbeat->SetVolume(intensity * Parlex::Settings::DataSettings::SoundVolume().Value());
}

bool Character_SNTTower::ClearJumpScare() {
  // The screen and camera are the player's, so a bot's death must not clear them.
  if (!IsPlayer()) return false;
  UI_Overlay_ScreenColor::SetTintStatic(Color::Clear, 0);
  // This runs in every frame without a snake, so the flag lets the shake be stopped just once
  // after a fright.
  if (std::exchange(_isFrightened, false)) CameraShaker::StopShake();  // other shakes go on
  if (_heartbeat) _heartbeat->SetVolume(0);
  return true;
}

void Character_SNTTower::SetFocused(bool on) {
  if (_isFocused == on) return;
  _isFocused = on;
  Ref<Character_Renderer> renderer = Character() ? Character()->Renderer() : nullptr;
  // Without a skin the flag alone is kept, and the skin handler from OnCreate applies it later.
  if (renderer && renderer->Skin()) renderer->Skin()->SetFocus(on);
}

}  // namespace Game
