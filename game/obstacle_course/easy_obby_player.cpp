/*
 * Takes the player through the course, from the first look at the finish to the result. Nothing
 * begins until Event_EasyObby_Constructed arrives; OnConstructed then adds an EasyObby_Character
 * to the player, restores the stored checkpoint and listens for deaths, revivals and skips. After
 * that, checkpoint changes drive saving, effects, ads and the result, while deaths add up to the
 * offer of a skip. The index stored in EasyObby_Static decides which changes are new progress.
 */
#include "game/obstacle_course/easy_obby_player.h"

#include "engine/core/type_registry.h"
#include "game/character/player/popup_shelter.h"
#include "game/obstacle_course/camera_transition.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/easy_obby_character.h"
#include "game/obstacle_course/easy_obby_master.h"
#include "game/obstacle_course/obby_checkpoint.h"
#include "game/obstacle_course/obby_config.h"
#include "game/obstacle_course/obby_data.h"
#include "game/obstacle_course/player_gui_obby.h"
#include "game/obstacle_course/player_obby.h"
#include "game/obstacle_course/result_win.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/minigame_helper.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/loading/scene_change.h"
#include "game/shell/minigame/minigame_static.h"

namespace Obby {

REGISTER_TYPE(EasyObby_Player, "Obby.EasyObby_Player", Component);

using Game::AdsHelper, Game::Minigame_Helper;

constexpr double kFirstLook = 0.7;  // seconds before the flight to the finish

void EasyObby_Player::Describe(Fields& fields) {
  fields("_tutorialIndicator", _tutorialIndicator);
  fields("_cameraTransition", _cameraTransition);
  fields("_finishView", _finishView);
}

void EasyObby_Player::OnCreate() {
  _master = Get<EasyObby_Master>();
  Parlex::StaticBus<Event_EasyObby_Constructed>::Subscribe(this, &EasyObby_Player::OnConstructed);
}

void EasyObby_Player::OnConstructed(const Event_EasyObby_Constructed*) {
  _character = Player_Obby::Character()->Owner().Add<EasyObby_Character>();
  // Subscribed before the first SetCheckpointCurrent, so that a checkpoint above the stored index
  // is saved and logged, while a restored one that equals it is ignored.
  _character->EventCheckpointChanged.Add(this, &EasyObby_Player::OnCheckpointChanged);
  const int stored = EasyObby_Static::CheckpointIndex().Value();
  // A player who left between the last checkpoint and the result starts over.
  if (stored >= EasyObby_Static::CheckpointCount() - 1) EasyObby_Static::Data().ResetProgress(0);
  // Tests the value read before the reset above, so a player sent back from the end is not treated
  // as a newcomer. The call is not awaited: the setup below goes on without the flight.
  if (stored == Game::ObbyData::kNotStarted && !EasyObby_Static::Data().IsCompleted()) ShowFinish();
  // The index is read again here because the reset may have changed it, and a negative one is
  // clamped to the first checkpoint.
  _character->SetCheckpointCurrent(
      EasyObby_StageManager::Checkpoint(EasyObby_Static::CheckpointIndex().Value()));
  _character->Revive();
  _character->Character()->EventDead().Add(this, &EasyObby_Player::OnDead);
  _character->Character()->EventRevive().Add(this, &EasyObby_Player::OnRevive);
  _master->GUI()->EventSkip.Add(this, &EasyObby_Player::OnSkip);
  UpdateTutorialIndicator();
}

Task<> EasyObby_Player::ShowFinish() {
  if (!_cameraTransition || !_finishView) co_return;
  // The controls go off before the waits, so the player cannot set out before the flight; its
  // completion brings them back.
  ShowControls(false);
  while (Game::SceneLoaderPlus::IsBusy()) co_await WaitNextFrame();
  co_await WaitSeconds(kFirstLook);
  _cameraTransition->Play(*_finishView, true).OnComplete([player = Ref(this)] {
    if (player) player->ShowControls(true);
  });
}

void EasyObby_Player::ShowControls(bool on) {
  Player_Obby::Instance()->Control()->SetEnabled(on);
  Player_Obby::Instance()->GUI()->Owner().SetActive(on);
  _master->GUI()->Owner().SetActive(on);
}

void EasyObby_Player::OnDead() {
  ++_deaths;
  if (Game::IsSceneChanging()) return;  // no ad may follow the player home
  AdsHelper::ShowInterstitial(Minigame_Helper::ToDeath(Game::Minigame_Static::Type().Value()));
}

void EasyObby_Player::OnRevive() {
  const int index = EasyObby_Static::CheckpointIndex().Value();
  // With 10 checkpoints, indices 0 to 8 have a next one; at 9 there is nothing to skip to.
  const bool hasNext = index >= 0 && index < EasyObby_Static::CheckpointCount() - 1;
  // With a limit of 3, the first two revivals on a stage end here and the third makes the offer.
  if (!hasNext || _deaths < Factory_Config_Obby::CheckpointSkipDeathCount()) return;
  // The count is reset below this test, so an offer that cannot open now is tried again at the
  // next revival.
  if (!Game::PopupShelter::MayInterrupt()) return;  // later it would open in mid-jump
  _deaths = 0;
  Factory_Prefab_Obby::ShowCheckpointSkip([player = Ref(this)](bool isSkip) {
    if (player && isSkip) player->OnSkip();
  });
  _character->Character()->Controller()->SetHangs(false);  // above its pad, where it lands
}

void EasyObby_Player::OnSkip() {
  int next = EasyObby_Static::CheckpointIndex().Value() + 1;
  // The checkpoint must change first: Revive places the character at the current one, and a new
  // one also clears _deaths before OnRevive looks at them.
  _character->SetCheckpointCurrent(EasyObby_StageManager::Checkpoint(next));
  _character->Revive();
}

// Only a checkpoint that is new in this run counts.
void EasyObby_Player::OnCheckpointChanged() {
  const Ref<Obby_Checkpoint>& checkpoint = _character->CheckpointCurrent();
  int index = checkpoint->Index();
  if (EasyObby_Static::CheckpointIndex().Value() >= index) return;
  EasyObby_Static::CheckpointIndex().SetValue(index);
  _deaths = 0;
  // The start is saved and logged like the others, but gets neither effect nor ad.
  if (index > 0) checkpoint->PlayFX();
  UpdateTutorialIndicator();
  Game::LogHelper::LogCheckpoint(index);
  if (index <= 0) return;
  if (index >= EasyObby_Static::CheckpointCount() - 1) {
    // Stopping the earlier wait keeps a single Complete pending. The code then runs on, so the
    // last checkpoint asks for its ad too.
    _tween.Stop();
    _tween = TweenHandle::Delay(this, 1, [this] { Complete(); });
  }
  AdsHelper::ShowInterstitial(Minigame_Helper::ToCheckpoint(Game::Minigame_Static::Type().Value()));
}

Task<> EasyObby_Player::Complete() {
  // Completion is recorded before the wait, so it does not depend on the result opening.
  EasyObby_Static::Data().Complete();
  co_await WaitUntil(&Game::PopupShelter::MayInterrupt);
  // The first callback resets the progress and puts the player back at the start; the second
  // resets the progress alone and needs no player.
  ResultSos::ShowWin([player = Ref(this)] { player->ContinueFromStart(); },
                     [] { EasyObby_Static::Data().ResetProgress(0); });
}

void EasyObby_Player::ContinueFromStart() {
  EasyObby_Static::Data().ResetProgress(0);
  Parlex::StaticBus<Event_Obby_Restart>::Post();
  Ref<Obby_Checkpoint> start = EasyObby_StageManager::Checkpoint(0);
  if (!_character || !start) return;
  _character->SetCheckpointCurrent(start);
  _character->Revive();
  // OnCheckpointChanged returns early if the stored index is already 0, so the indicator is
  // updated here as well.
  UpdateTutorialIndicator();
}

void EasyObby_Player::UpdateTutorialIndicator() {
  if (!_tutorialIndicator) return;
  const Ref<Obby_Checkpoint>& current = _character->CheckpointCurrent();
  // Counts the pads in the scene, not the configured number. The last pad's next checkpoint is
  // itself, so the indicator is hidden there.
  bool hasNext =
      current->Index() < static_cast<int>(EasyObby_StageManager::Checkpoints().size()) - 1;
  _tutorialIndicator->SetActive(hasNext);
  if (!hasNext) return;
  Vec3 from = current->GetTransform().Position();
  Vec3 to = _character->CheckpointNext()->GetTransform().Position();
  Transform& indicator = _tutorialIndicator->GetTransform();
  indicator.SetPosition(to);
  // Two pads in the same place give no direction to look in, and the old rotation stays.
  if (!NearlyEqual(from, to)) indicator.SetRotation(LookRotation(to - from));
}

}  // namespace Obby
