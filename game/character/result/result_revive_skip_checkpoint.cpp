/*
 * Offers a dead player the next checkpoint for an ad, and otherwise revives it at the last one.
 * TryShow is the way in: it opens the popup when the offer makes sense and revives at once when it
 * does not. Both ways out of the popup end in GameStatic::RevivePlayer, so the player is not left
 * dead.
 */
#include "game/character/result/result_revive_skip_checkpoint.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/player/game_static.h"
#include "game/character/result/factory_result.h"
#include "game/character/result/result_revive_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Result_Revive_SkipCheckpoint, "Game.Result_Revive_SkipCheckpoint", MonoCached);

void Result_Revive_SkipCheckpoint::Describe(Fields& fields) {
  fields("_btnSkipCheckpoint", _btnSkipCheckpoint);
  fields("_btnRevive", _btnRevive);
}

void Result_Revive_SkipCheckpoint::OnCreate() {
  OnlyResultPopup::OnCreate();
  // A second copy stops here, with its buttons unconnected and no question asked.
  if (!IsTheInstance()) return;
  // Declining closes without an answer, so the revival and the interstitial come from
  // OnUnanswered.
  if (_btnRevive) _btnRevive->clicked.Add(this, [this] { Close(); });
  if (_btnSkipCheckpoint)
    _btnSkipCheckpoint->clicked.Add(this, [this] {
      CloseForAd(AdsPlacement::Result_Revive_Checkpoint_Skip, [] {
        Parlex::UINotificationText::Push(GameConstants::MsgReviveSkipCheckpoint());
        // The checkpoint moves on before the revival, so that the player comes back at the new
        // one.
        Checkpoint_Static::SkipToNextCheckpoint();
        GameStatic::RevivePlayer();
      });
    });
  Open();
}

void Result_Revive_SkipCheckpoint::Localize() {
  ResultPopup::Localize();
  Result_Revive_Localize::ApplyByCurrentText(Owner(), "Do you want to skip this checkpoint?",
                                             LocalizeKey::ResultSkipSavePointQuestion);
}

void Result_Revive_SkipCheckpoint::OnUnanswered() {
  GameStatic::RevivePlayer();
  AdsHelper::ShowInterstitial(AdsPlacement::Result_Revive_Popup_Close);
}

bool Result_Revive_SkipCheckpoint_Helper::IsAvaialble() {
  // The last checkpoint has no next one. Of 5 checkpoints, a stored 3 gives 4 < 5 and allows the
  // offer, while a stored 4 gives 5 < 5 and does not.
  return !Result_Revive_SkipCheckpoint::HasInstance() && AdsHelper::IsInterstitialOKToShow() &&
         Data_Checkpoint::Get().Value() + 1 < Checkpoint_Static::CheckpointCount().Value();
}

void Result_Revive_SkipCheckpoint_Helper::TryShow() {
  if (IsAvaialble())
    Factory_Result::ShowReviveSkipCheckpoint();
  else
    GameStatic::RevivePlayer();
}

}  // namespace Game
