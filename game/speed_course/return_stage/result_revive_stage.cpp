#include "game/speed_course/return_stage/result_revive_stage.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/result/factory_result.h"
#include "game/character/result/result_revive_localize.h"
#include "game/economy/shop/factory_shop.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(Result_Revive_Stage, "Game.Result_Revive_Stage", MonoCached);
REGISTER_TYPE(Result_Revive_SkipCheckpoint, "Game.Result_Revive_SkipCheckpoint", MonoCached);

using Parlex::UINotificationText;

// ---- A stage of the course

void Result_Revive_Stage::Describe(Fields& fields) {
  RevivePopup::Describe(fields);
  fields("_txtCountdown", _txtCountdown);
  fields("_imgCountdown", _imgCountdown);
  fields("_btnTeleportEntrophy", _btnTeleportEntrophy);
  fields("_txtTeleportEntrophy", _txtTeleportEntrophy);
  fields("_delay", _delay);
  fields("_duration", _duration);
}

void Result_Revive_Stage::OnCreate() {
  OnlyResultPopup::OnCreate();
  if (!IsTheInstance()) return;
  if (_btnTeleportEntrophy)
    _btnTeleportEntrophy->clicked.Add(this, &Result_Revive_Stage::TeleportForCups);
  Data_Currency::Cup().OnValueChanged.Add(this, [this](const double&) { ShowPrice(); });
}

void Result_Revive_Stage::OnStart() {
  RevivePopup::OnStart();
  CountDown(_txtCountdown, _imgCountdown, _delay, _duration);
}

void Result_Revive_Stage::SetStage(int stage) {
  _stage = stage;
  _hasStageDescription = true;
  _teleportAsset = nullptr;
  if (const auto* teleports = Factory_Zoomtile::GetTeleports(ZTL_Static::WorldID().Value()))
    for (const Shared<ZTL_Teleport_Asset>& teleport : *teleports)
      if (!_teleportAsset && teleport && teleport->ID() == stage) _teleportAsset = teleport;
  Localize();
}

void Result_Revive_Stage::Localize() {
  RevivePopup::Localize();
  if (_hasStageDescription) {
    Question("RESULT_REVIVE_STAGE_QUESTION", {_stage});
    SetMessage(GameConstants::MsgResultReviveStageNotification(_stage));
  }
  ShowPrice();
}

void Result_Revive_Stage::ShowPrice() {
  if (!_txtTeleportEntrophy || !_teleportAsset) return;
  if (_defaultTeleportEntrophyColor == Color{0, 0, 0, 0})
    _defaultTeleportEntrophyColor = _txtTeleportEntrophy->GetColor();
  _txtTeleportEntrophy->SetContent(
      Factory_Localize_Number::CompactRounded(_teleportAsset->Price(), 0));
  _txtTeleportEntrophy->SetColor(Data_Currency::Cup().Value() >= _teleportAsset->Price()
                                     ? _defaultTeleportEntrophyColor
                                     : Color{1, 0, 0, 1});
}

void Result_Revive_Stage::TeleportForCups() {
  if (!_teleportAsset) return;
  if (!Factory_Shop::TryPayCups(_teleportAsset->Price())) return;
  CloseWith([checkpoint = _teleportAsset->ID() - 1] {
    Data_Checkpoint::Get().SetValue(checkpoint);
    ReturnToCheckpoint();
  });
}

// ---- One checkpoint further

void Result_Revive_SkipCheckpoint::Describe(Fields& fields) {
  fields("_btnSkipCheckpoint", _btnSkipCheckpoint);
  fields("_btnRevive", _btnRevive);
}

static void RevivePlayer() {
  if (GameStatic::Player()) GameStatic::Player()->Revive();
}

void Result_Revive_SkipCheckpoint::OnCreate() {
  OnlyResultPopup::OnCreate();
  if (!IsTheInstance()) return;
  if (_btnRevive) _btnRevive->clicked.Add(this, [this] { Close(); });
  if (_btnSkipCheckpoint)
    _btnSkipCheckpoint->clicked.Add(this, [this] {
      CloseForAd(AdsPlacement::Result_Revive_Checkpoint_Skip, [] {
        UINotificationText::Push(GameConstants::MsgReviveSkipCheckpoint());
        Checkpoint_Static::SkipToNextCheckpoint();
        RevivePlayer();
      });
    });
}

void Result_Revive_SkipCheckpoint::Localize() {
  ResultPopup::Localize();
  Result_Revive_Localize::ApplyByCurrentText(Owner(), "Do you want to skip this checkpoint?",
                                             "RESULT_SKIP_SAVE_POINT_QUESTION");
}

void Result_Revive_SkipCheckpoint::OnUnanswered() {
  RevivePlayer();
  AdsHelper::ShowInterstitial(AdsPlacement::Result_Revive_Popup_Close);
}

bool Result_Revive_SkipCheckpoint_Helper::IsAvaialble() {
  return !Result_Revive_SkipCheckpoint::HasInstance() && AdsHelper::IsInterstitialOKToShow() &&
         Data_Checkpoint::Get().Value() + 1 < Checkpoint_Static::CheckpointCount().Value();
}

void Result_Revive_SkipCheckpoint_Helper::TryShow() {
  if (IsAvaialble())
    Factory_Result::ShowReviveSkipCheckpoint();
  else
    RevivePlayer();
}

}  // namespace Game
