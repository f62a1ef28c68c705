/*
 * Gives the game one place to reach the current player and a few values and actions that belong to
 * no single object. SetPlayer stores the player, and the calls that need one go through that
 * reference, so before it is set they return null or do nothing.
 */
#include "game/character/player/game_static.h"

#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "game/character/character.h"
#include "game/character/player/player.h"
#include "game/character/result/result_revive_checkpoint.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

namespace {

constexpr float kRagdollDuration = 2.5f;
RunStatic<Ref<Player>> s_player;
RunStatic<float> s_ragdollDuration{[] { return kRagdollDuration; }};
RunStatic<Parlex::DataValue<float>> s_aiAttackRangeMultiplier{
    [] { return Parlex::DataValue<float>(1); }};

}  // namespace

Ref<Player> GameStatic::Player() { return *s_player; }
void GameStatic::SetPlayer(const Ref<Game::Player>& player) { *s_player = player; }
Ref<Character> GameStatic::PlayersCharacter() {
  return *s_player ? (*s_player)->Character() : nullptr;
}
void GameStatic::RevivePlayer() {
  if (*s_player) (*s_player)->Revive();
}
float GameStatic::RagdollDuration() { return *s_ragdollDuration; }
// Returned by reference, so that callers can change the shared value itself.
Parlex::DataValue<float>& GameStatic::AIAttackRangeMultiplier() {
  return *s_aiAttackRangeMultiplier;
}

void GameStatic::Reset() {
  *s_ragdollDuration = kRagdollDuration;
  s_aiAttackRangeMultiplier->SetValue(0.5f);
}

// Home is the scene with build index 1, so reordering the scenes of the build changes the answer.
// With no active scene it is false.
bool GameStatic::IsSceneHome() { return Scenes::Active() && Scenes::Active()->BuildIndex() == 1; }
bool GameStatic::AnyResultPopupActive() {
  return Result_Revive_Checkpoint::HasInstance() || Result_Revive_Killed::HasInstance();
}
// Pauses aren't counted: after two calls, one Resume sets the clock going again, and at normal
// speed whatever the scale was before.
void GameStatic::Pause() { Clock::SetTimeScale(0); }
void GameStatic::Resume() { Clock::SetTimeScale(1); }

void GameStatic::OnPurchaseSuccess() {
  Parlex::UINotificationText::Push(GameConstants::MsgPurchaseSuccess());
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxPurchased());
}

}  // namespace Game
