#pragma once

#include "game/character/result/result_popup.h"
#include "game/speed_course/course_assets.h"

namespace Game {

// Goes on at the stage of the course that the player has reached, for an ad or for cups.
class Result_Revive_Stage : public OnlyResultPopup<Result_Revive_Stage, TimedRevivePopup> {
 public:
  Result_Revive_Stage() { _duration = 5; }
  void SetStage(int stage);  // the next one, unless said otherwise

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Localize() override;

 private:
  void TeleportForCups();
  void ShowPrice();

  Ref<::Text> _txtTeleportEntrophy;
  Ref<::Button> _btnTeleportEntrophy;

  int _stage = 0;
  bool _hasStageDescription = false;
  Shared<ZTL_Teleport_Asset> _teleportAsset;
  Color _defaultTeleportEntrophyColor{0, 0, 0, 0};
};

}  // namespace Game
