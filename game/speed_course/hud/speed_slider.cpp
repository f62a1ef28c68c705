/*
 * Ties a slider from 0 to 1 to the speed limit of the player's character and shows the resulting
 * speed in the course's units. Each frame first matches slider and character, then advances the
 * fading. Moving the slider writes the limit and makes the readout appear, which stays for a while
 * and then fades out. Without a slider the component does nothing useful, but its updates still
 * run.
 */
#include "game/speed_course/hud/speed_slider.h"

#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/motor/character_kc.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/game_constants.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(Player_SpeedSliderFeedback, "Game.Player_SpeedSliderFeedback", Component);

void Player_SpeedSliderFeedback::Describe(Fields& fields) {
  fields("_slider", _slider);
  fields("_canvasGroup", _canvasGroup);
  fields("_txtValue", _txtValue);
  fields("_txtMaxSpeed", _txtMaxSpeed);
  fields("_visibleDuration", _visibleDuration);
  fields("_fadeDuration", _fadeDuration);
}

void Player_SpeedSliderFeedback::OnCreate() {
  if (!_slider) _slider = Get<Slider>();
  if (!_slider) return;
  _slider->SetWhole(false);
  _slider->SetRange(0, 1);
  // Set silently and before the listener is added, so that the setup neither counts as a player's
  // change nor shows the readout.
  _slider->SetValueSilently(1);
  _slider->valueChanged.Add(this, &Player_SpeedSliderFeedback::OnSliderChanged);
  // Placed on the slider's own object, so that it receives the pointer events there.
  _pointerState = _slider->Owner().Add<SliderPointerState>();
  HideInstant();
}

void Player_SpeedSliderFeedback::OnUpdate() {
  Sync();
  Fade();
}

// ---- The limit

// A new character starts without a limit, and others may change it, too.
void Player_SpeedSliderFeedback::Sync() {
  Ref<Character> character = GameStatic::PlayersCharacter();
  Ref<CharacterKC> controller = character ? character->Controller() : nullptr;
  if (!controller || !_slider) return;
  if (controller != _lastController) {
    _lastController = controller;
    controller->SetSpeedLimitFactor(1);
    _slider->SetValueSilently(1);
  } else if (!_pointerState->IsPressed) {
    // While the slider is held, it leads and the character follows; otherwise it takes over limits
    // set elsewhere. The silent call keeps that from showing the readout.
    _slider->SetValueSilently(controller->SpeedLimitFactor());
  }
  ShowTexts();
}

void Player_SpeedSliderFeedback::OnSliderChanged(float value) {
  // No character has been matched yet, so there is nothing to limit.
  if (!_lastController) return;
  _lastController->SetSpeedLimitFactor(value);
  ShowTexts();
  Show();
}

// ---- Its numbers

static std::string Short(float speed) {
  return NumberText::Format(static_cast<double>(speed), "0.#");
}

// Rounds the speed down to half units, which makes steps of 2.5 on display, then reverses
// DisplaySpeedToReal. 10.3 becomes 10, and 10 * 5 - 14.5 is 35.5. Results below 1 show as 1.
float Player_SpeedSliderFeedback::ToDisplaySpeed(float speed) {
  return std::max(std::floor(2 * speed) * 0.5f * 5 - 14.5f, 1.0f);
}

std::string Player_SpeedSliderFeedback::FormatMaxSpeed(const CharacterKC& controller) {
  const float cap = Factory_Zoomtile::GetMaxDisplaySpeed(ZTL_Static::Now().WorldID.Value());
  // At the cap the cap itself is shown, because rounding down could fall short of it: a cap of 100
  // is a real speed of 22.9, which would show as 98. The small margin absorbs float errors.
  const bool isCapped =
      cap > 0 && controller.SpeedMax() >= Factory_Zoomtile::DisplaySpeedToReal(cap) - 0.01f;
  return Short(isCapped ? cap : ToDisplaySpeed(controller.SpeedMax()));
}

// Needs _lastController; both callers make sure of it first.
void Player_SpeedSliderFeedback::ShowTexts() {
  const CharacterKC& controller = *_lastController;
  // The limit runs between the slowest and the fastest speed, so a slider at 0 still shows the
  // slowest one, not 0.
  if (_txtValue)
    _txtValue->SetContent(Short(ToDisplaySpeed(
        Lerp(controller.SpeedMin(), controller.SpeedMax(), controller.SpeedLimitFactor()))));
  if (_txtMaxSpeed)
    _txtMaxSpeed->SetContent(GameConstants::MsgZtlMaxSpeed(FormatMaxSpeed(controller)));
}

// ---- Fading in and out

void Player_SpeedSliderFeedback::Show() {
  _isFading = false;
  _visibleTimer = _visibleDuration;
  if (_canvasGroup) _canvasGroup->SetAlpha(1);
}

void Player_SpeedSliderFeedback::HideInstant() {
  _isFading = false;
  _visibleTimer = _fadeTimer = 0;
  if (_canvasGroup) _canvasGroup->SetAlpha(0);
}

void Player_SpeedSliderFeedback::StartFadeOut() {
  _isFading = true;
  _fadeTimer = 0;
  // Fades from the current alpha, so a start halfway causes no jump. It needs a canvas group,
  // which Fade has checked.
  _fadeStartAlpha = _canvasGroup->Alpha();
}

void Player_SpeedSliderFeedback::Fade() {
  if (!_canvasGroup) return;
  // Uses unscaled time, so the readout also goes away while the game is slowed or paused. The fade
  // starts once, in the frame in which the timer runs out.
  if (_visibleTimer > 0 && (_visibleTimer -= Clock::UnscaledDelta()) <= 0) StartFadeOut();
  if (!_isFading) return;
  _fadeTimer += Clock::UnscaledDelta();
  const float share = _fadeDuration > 0 ? Clamp01(_fadeTimer / _fadeDuration) : 1;
  _canvasGroup->SetAlpha(_fadeStartAlpha * (1 - share));
  _isFading = share < 1;
}

}  // namespace Game
