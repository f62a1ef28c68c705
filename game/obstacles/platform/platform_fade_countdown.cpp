/*
 * Runs a loop of countdown, fade and pause for one main platform and any extra ones. RunCycle
 * counts down, OnTimeUp sends the platforms away and plans the next RunCycle for when they should
 * be back. OnStart enters the loop through WaitForTurn, after the start delay, while StartLoop
 * begins it at once. An open popup returns the loop to WaitForTurn.
 */
#include "game/obstacles/platform/platform_fade_countdown.h"

#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/player/popup_shelter.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"

namespace Game {

REGISTER_TYPE(Platform_Fade_Countdown, "Game.Platform_Fade_Countdown", Component, IShowsOwnText)
    .Callable("StartLoop",
              static_cast<void (Platform_Fade_Countdown::*)()>(&Platform_Fade_Countdown::StartLoop))
    .Callable("StopLoop", &Platform_Fade_Countdown::StopLoop)
    .Callable("TriggerFade", static_cast<void (Platform_Fade_Countdown::*)()>(
                                 &Platform_Fade_Countdown::TriggerFade));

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
  // Without a main platform there is nothing to time, so the component switches itself off.
  if (!_platform) return SetEnabled(false);
  // From here on a touch no longer starts a fade, so the platforms go with the countdown.
  ForEachPlatform([](PlatformFade& platform) { platform.SetCollisionFadeEnabled(false); });
  if (_text) _normalColor = _text->GetColor();
  WaitForTurn();
}

template <class Call>
void Platform_Fade_Countdown::ForEachPlatform(Call&& call) {
  // The main platform is required: once it is gone, the extra ones aren't called either.
  if (!_platform) return;
  call(*_platform);
  for (const Ref<PlatformFade>& extra : _extraPlatforms)
    if (extra) call(*extra);
}

// ---- The loop

void Platform_Fade_Countdown::StartLoop(float fadeOutDuration, float appearDelay) {
  // A loop that is already running must end first, or its pending restart would start a second
  // countdown beside the new one.
  StopLoop();
  _isRunning = true;
  _loopFadeOut = fadeOutDuration;
  _loopKeepIn = appearDelay;
  RunCycle();
}

// This ends only the timing. A fade that the platforms have begun goes on to its end.
void Platform_Fade_Countdown::StopLoop() {
  _isRunning = false;
  _countdown.Stop();
  _restart.Stop();
}

// The times given to StartLoop are kept, so a loop that a popup interrupted goes on with them.
void Platform_Fade_Countdown::WaitForTurn() {
  StopLoop();
  _isRunning = true;
  _restart = TweenHandle::Delay(this, _startDelay, [this] { RunCycle(); });
}

void Platform_Fade_Countdown::OnUpdate() {
  if (!_isRunning || !PopupShelter::IsOn()) return;
  // A player behind a popup can't leave the platforms, so they stay and their time begins again.
  ForEachPlatform([](PlatformFade& platform) { platform.Restore(); });
  // The text shows the full time while the popup is open. The delay is restarted on each frame, so
  // the countdown follows one start delay after the popup closes.
  ShowTime(_countdownDuration);
  WaitForTurn();
}

void Platform_Fade_Countdown::RunCycle() {
  if (!_platform) return;
  float length = std::max(_countdownDuration, 0.01f);
  // The value falls from the length to 0 in as many seconds and at an even pace, so it is the time
  // left. The minimum of 0.01 keeps a duration of 0 or less from giving an empty countdown.
  _countdown = TweenHandle::Value(this, length, 0, length, [this](float left) { ShowTime(left); },
                                  {.ease = Ease::Linear})
                   .OnComplete([this] { OnTimeUp(); });
}

void Platform_Fade_Countdown::ShowTime(float seconds) {
  if (!_text) return;
  _text->SetContent(NumberText::Format(static_cast<double>(seconds), "0.00"));
  _text->SetColor(seconds <= 1 ? _warningColor : _normalColor);
}

void Platform_Fade_Countdown::OnTimeUp() {
  if (!_platform) return;
  if (_text) _text->SetContent(Factory_Localize::Get(LocalizeKey::PlatformWait));
  TriggerFade(_loopFadeOut, _loopKeepIn);
  // The pause adds up the same times that the platforms are given. With the defaults it is 0.2 + 1
  // + 0.2 = 1.4 seconds, so a round with its 3 seconds of countdown takes 4.4.
  float away = std::max(_loopFadeOut >= 0 ? _loopFadeOut : _fadeOutDuration, 0.0f) +
               std::max(_loopKeepIn >= 0 ? _loopKeepIn : _fadeKeepIn, 0.0f) +
               std::max(_fadeInDuration, 0.0f);
  _restart = TweenHandle::Delay(this, away, [this] { RunCycle(); });
}

void Platform_Fade_Countdown::TriggerFade(float fadeOutDuration, float appearDelay) {
  // Times below 0 are replaced by the countdown's own before the call, because TryFade would take
  // them to mean the platform's. A platform that is still busy refuses the call and sits this
  // round out.
  float fadeOut = fadeOutDuration >= 0 ? fadeOutDuration : _fadeOutDuration;
  float keepIn = appearDelay >= 0 ? appearDelay : _fadeKeepIn;
  ForEachPlatform(
      [&](PlatformFade& platform) { platform.TryFade(fadeOut, keepIn, _fadeInDuration); });
}

}  // namespace Game
