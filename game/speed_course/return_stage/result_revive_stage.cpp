/*
 * Asks the dead player whether to go on at the next stage, for an ad or for cups. OnCreate
 * connects the button and the cup balance, then SetStage finds the teleport whose price applies.
 * Localize and ShowPrice fill in the texts from that state. TeleportForCups takes the payment,
 * closes the popup and returns the player to the checkpoint.
 */
#include "game/speed_course/return_stage/result_revive_stage.h"

#include "engine/core/type_registry.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(Result_Revive_Stage, "Game.Result_Revive_Stage", MonoCached);

void Result_Revive_Stage::Describe(Fields& fields) {
  TimedRevivePopup::Describe(fields);
  fields("_txtDescription", _txtQuestion);
  fields("_msgNotificationWhenAds", _msgRevived);
  fields("_btnTeleportEntrophy", _btnTeleportEntrophy);
  fields("_txtTeleportEntrophy", _txtTeleportEntrophy);
}

void Result_Revive_Stage::OnCreate() {
  OnlyResultPopup::OnCreate();
  // A popup that isn't the one instance must not register any handlers.
  if (!IsTheInstance()) return;
  if (_btnTeleportEntrophy)
    _btnTeleportEntrophy->clicked.Add(this, &Result_Revive_Stage::TeleportForCups);
  Data_Currency::Cup().OnValueChanged.Add(this, [this](const double&) { ShowPrice(); });
  // Stage and checkpoint differ by one: checkpoint 2 offers stage 3, and TeleportForCups turns ID
  // 3 back into checkpoint 2.
  SetStage(Data_Checkpoint::Get().Value() + 1);
}

void Result_Revive_Stage::SetStage(int stage) {
  _stage = stage;
  // Until then _stage is 0, and Localize must not put that number into the question.
  _hasStageDescription = true;
  _teleportAsset = nullptr;
  // The first teleport with this ID counts. If there is none, no price is written and the cups
  // button does nothing.
  if (const auto* teleports = Factory_Zoomtile::GetTeleports(ZTL_Static::Now().WorldID.Value()))
    for (const Shared<ZTL_Teleport_Asset>& teleport : *teleports)
      if (!_teleportAsset && teleport && teleport->ID() == stage) _teleportAsset = teleport;
  Localize();
}

void Result_Revive_Stage::Localize() {
  TimedRevivePopup::Localize();
  if (_hasStageDescription) {
    Question(LocalizeKey::ResultReviveStageQuestion, {_stage});
    _msgRevived = GameConstants::MsgResultReviveStageNotification(_stage);
  }
  ShowPrice();
}

void Result_Revive_Stage::ShowPrice() {
  if (!_txtTeleportEntrophy || !_teleportAsset) return;
  // All zeros mean "not read yet". The colour has to be kept before the first red is set, or red
  // would become the normal one.
  if (_defaultTeleportEntrophyColor == Color{0, 0, 0, 0})
    _defaultTeleportEntrophyColor = _txtTeleportEntrophy->GetColor();
  _txtTeleportEntrophy->SetContent(_teleportAsset->PriceStr());
  _txtTeleportEntrophy->SetColor(Data_Currency::Cup().Value() >= _teleportAsset->Price()
                                     ? _defaultTeleportEntrophyColor
                                     : Color{1, 0, 0, 1});
}

void Result_Revive_Stage::TeleportForCups() {
  if (!_teleportAsset) return;
  // If the payment fails, the popup stays open and nothing is saved.
  if (!Factory_Currency::TryPayCups(_teleportAsset->Price())) return;
  // Captures the number instead of the popup, which is closing when this runs.
  CloseWith([checkpoint = _teleportAsset->ID() - 1] {
    Data_Checkpoint::Get().SetValue(checkpoint);
    ReturnToCheckpoint();
  });
}

}  // namespace Game
