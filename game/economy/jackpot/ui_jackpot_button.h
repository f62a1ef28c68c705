#pragma once

#include "game/economy/inviting_button.h"

namespace Game {

// On the button that leads to the jackpot machine.
class UI_Jackpot_Button : public InvitingButton {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 protected:
  void Refresh() override;

 private:
  void PlayNoFreeScale();
  void StopNoFreeScale();

  bool _gameplayMode = false;  // longer rests, and a slow pulse without spins
  float _noFreeScale = 1.04f, _noFreeScaleDuration = 0.8f;
  Tween _noFreeTween;
  Vec3 _baseScale{1, 1, 1};
  bool _lastPopupVisible = false;
};

}  // namespace Game
