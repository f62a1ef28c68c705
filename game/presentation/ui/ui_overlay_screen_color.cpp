/*
 * Eases a full-screen image towards a wanted colour. SetTint and Clear only set _target, and
 * OnUpdate moves _current closer in each frame, so a new request goes on from the colour on
 * screen.
 */
#include "game/presentation/ui/ui_overlay_screen_color.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(UI_Overlay_ScreenColor, "Game.UI_Overlay_ScreenColor", Parlex::MonoBase);

void UI_Overlay_ScreenColor::Describe(Fields& fields) {
  fields("_overlayImage", _overlayImage);
  fields("_maxAlpha", _maxAlpha);
  fields("_lerpSpeed", _lerpSpeed);
}

void UI_Overlay_ScreenColor::OnCreate() {
  MonoSingleton::OnCreate();
  if (!_overlayImage) _overlayImage = GetInChildren<Image>(true);
  if (_overlayImage) _current = _overlayImage->GetColor();
}

void UI_Overlay_ScreenColor::OnUpdate() {
  if (!_overlayImage) return;
  // The exponential makes the pace independent of the frame rate: at speed 8 a frame of 1/60
  // second covers 12.5% of the way, and two of them cover the same 23.4% as one of 1/30.
  _current = _current + (_target - _current) * Clamp01(1 - std::exp(-_lerpSpeed * Clock::Delta()));
  _overlayImage->SetColor(_current);
}

void UI_Overlay_ScreenColor::SetTint(const Color& color, float intensity) {
  _target = color.WithAlpha(Clamp01(Clamp01(intensity) * _maxAlpha));
  if (_overlayImage) _overlayImage->Owner().SetActive(true);
}

void UI_Overlay_ScreenColor::SetTintStatic(const Color& color, float intensity) {
  if (HasInstance()) Instance()->SetTint(color, intensity);
}

void UI_Overlay_ScreenColor::ClearStatic() {
  if (HasInstance()) Instance()->Clear();
}

}  // namespace Game
