/*
 * Draws the player to the jackpot: the button shakes while a free spin waits and, in gameplay
 * mode, pulses slowly when there is none. Refresh works out both from the current state and stops
 * whichever doesn't apply, so it can be called at any time. It runs when the jackpot data changes
 * and when the machine appears or goes away.
 */
#include "game/economy/jackpot/ui_jackpot_button.h"

#include "engine/core/type_registry.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/jackpot/jackpot_result.h"
#include "game/economy/jackpot/jackpot_spin_ui.h"

namespace Game {

REGISTER_TYPE(UI_Jackpot_Button, "Game.UI_Jackpot_Button", Component);

void UI_Jackpot_Button::Describe(Fields& fields) {
  InvitingButton::Describe(fields);
  fields("_gameplayMode", _gameplayMode);
  fields("_noFreeScale", _noFreeScale);
  fields("_noFreeScaleDuration", _noFreeScaleDuration);
}

void UI_Jackpot_Button::OnCreate() {
  InvitingButton::OnCreate();
  // Taken before a pulse can change it, as StopNoFreeScale returns to this scale.
  if (ShakeTarget()) _baseScale = ShakeTarget()->LocalScale();
}

// The last run may have ended before the machine had paid.
void UI_Jackpot_Button::OnStart() {
  // A machine that exists still settles its own win.
  if (!Jackpot_Spin_UI::HasInstance()) Jackpot_Result::PayRest();
}

void UI_Jackpot_Button::OnEnable() {
  Data_Jackpot::StateChanged().Add(this, &UI_Jackpot_Button::Refresh);
  Refresh();
}

void UI_Jackpot_Button::OnDisable() {
  InvitingButton::OnDisable();
  StopNoFreeScale();
  Data_Jackpot::StateChanged().Remove(this, &UI_Jackpot_Button::Refresh);
}

void UI_Jackpot_Button::OnUpdate() {
  // Refresh stores the new visibility, so this runs once per change and not in each frame.
  if (Jackpot_Spin_UI::IsVisible() != _lastPopupVisible) Refresh();
}

void UI_Jackpot_Button::Refresh() {
  bool hasSpins = Data_Jackpot::FreeSpinRemaining() > 0;
  _lastPopupVisible = Jackpot_Spin_UI::IsVisible();
  ShowDot(hasSpins);
  // In gameplay mode a rest of 1 second becomes 3, the minimum, and one of 2 seconds becomes 5.
  if (!_lastPopupVisible && hasSpins)
    PlayShake(_gameplayMode ? std::max(RestDuration() * 2.5f, 3.0f) : RestDuration());
  else
    StopShake();
  if (!_lastPopupVisible && !hasSpins && _gameplayMode)
    PlayNoFreeScale();
  else
    StopNoFreeScale();
}

void UI_Jackpot_Button::PlayNoFreeScale() {
  // A pulse that already runs goes on, so repeated refreshes don't restart it.
  if (!ShakeTarget() || _noFreeTween.IsAlive()) return;
  _noFreeTween = Tween::Scale(ShakeTarget(), _baseScale * _noFreeScale, _noFreeScaleDuration)
                     .SetEase(Ease::InOutSine)
                     .SetLoops(-1, TweenLoop::Yoyo);
}

void UI_Jackpot_Button::StopNoFreeScale() {
  _noFreeTween.Kill();
  if (ShakeTarget()) ShakeTarget()->SetLocalScale(_baseScale);
}

}  // namespace Game
