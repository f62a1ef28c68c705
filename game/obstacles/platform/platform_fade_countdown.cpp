#include "game/obstacles/platform/platform_fade_countdown.h"

#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"

namespace Game {

REGISTER_TYPE(Platform_Fade_Countdown, "Game.Platform_Fade_Countdown", Component, IShowsOwnText);

void Platform_Fade_Countdown::Describe(Fields& fields) {
  fields("_text", _text);
  fields("_startDelay", _startDelay);
  fields("_platform", _platform);
  fields("_extraPlatforms", _extraPlatforms);
  fields("_countdownDuration", _countdownDuration);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_fadeKeepIn", _fadeKeepIn);
  fields("_fadeInDuration", _fadeInDuration);
  fields("_warningColor", _warningColor);
}

void Platform_Fade_Countdown::OnStart() {
  if (!_platform) return SetEnabled(false);
  _platform->SetCollisionFadeEnabled(false);
  for (const auto& extra : _extraPlatforms)
    if (extra) extra->SetCollisionFadeEnabled(false);
  if (_text) _normalColor = _text->GetColor();
  _restart = TweenHandle::Delay(this, _startDelay, [this] { StartLoop(); });
}

void Platform_Fade_Countdown::StartLoop(float fadeOutDuration, float appearDelay) {
  StopLoop();
  _isRunning = true;
  RunCycle(fadeOutDuration, appearDelay);
}

void Platform_Fade_Countdown::StopLoop() {
  _isRunning = false;
  _countdown.Stop();
  _restart.Stop();
}

void Platform_Fade_Countdown::RunCycle(float fadeOut, float keepIn) {
  if (!_isRunning || !_platform) return;
  float length = std::max(_countdownDuration, 0.01f);
  _countdown = TweenHandle::Value(this, length, 0, length, [this](float left) { ShowTime(left); },
                                  {.ease = Ease::Linear})
                   .OnComplete([this, fadeOut, keepIn] { OnTimeUp(fadeOut, keepIn); });
}

void Platform_Fade_Countdown::ShowTime(float seconds) {
  if (!_text) return;
  _text->SetContent(NumberText::Format(static_cast<double>(seconds), "0.00"));
  _text->SetColor(seconds <= 1 ? _warningColor : _normalColor);
}

void Platform_Fade_Countdown::OnTimeUp(float fadeOut, float keepIn) {
  if (!_isRunning || !_platform) return;
  if (_text) _text->SetContent(Factory_Localize::Get(LocalizeKey::PlatformWait));
  TriggerFade(fadeOut, keepIn);
  float away = std::max(fadeOut >= 0 ? fadeOut : _fadeOutDuration, 0.0f) +
               std::max(keepIn >= 0 ? keepIn : _fadeKeepIn, 0.0f) + std::max(_fadeInDuration, 0.0f);
  _restart = TweenHandle::Delay(this, away, [this, fadeOut, keepIn] { RunCycle(fadeOut, keepIn); });
}

void Platform_Fade_Countdown::TriggerFade(float fadeOutDuration, float appearDelay) {
  if (!_platform) return;
  float fadeOut = fadeOutDuration >= 0 ? fadeOutDuration : _fadeOutDuration;
  float keepIn = appearDelay >= 0 ? appearDelay : _fadeKeepIn;
  _platform->TryFade(fadeOut, keepIn, _fadeInDuration);
  for (const auto& extra : _extraPlatforms)
    if (extra) extra->TryFade(fadeOut, keepIn, _fadeInDuration);
}

}  // namespace Game
