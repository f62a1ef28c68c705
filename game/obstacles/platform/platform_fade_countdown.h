#pragma once

#include "engine/text/text.h"
#include "game/obstacles/platform/platform_fade.h"
#include "game/presentation/render/distance_cull_manager.h"

namespace Game {

// Fades platforms out at the end of a visible countdown, again and again.
class Platform_Fade_Countdown : public Component, public IShowsOwnText {
 public:
  // Times below 0 stand for its own.
  void StartLoop() { StartLoop(-1, -1); }
  void StartLoop(float fadeOutDuration, float appearDelay);
  void StopLoop();
  void TriggerFade() { TriggerFade(-1, -1); }  // once, beside the loop
  void TriggerFade(float fadeOutDuration, float appearDelay);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override { StopLoop(); }

 private:
  void WaitForTurn();
  void RunCycle();
  void ShowTime(float seconds);
  void OnTimeUp();
  template <class Call>
  void ForEachPlatform(Call&& call);

  Ref<::Text> _text;
  float _startDelay = 0;  // so that neighbours can go in turn
  Ref<PlatformFade> _platform;
  std::vector<Ref<PlatformFade>> _extraPlatforms;
  float _countdownDuration = 3, _fadeOutDuration = 0.2f, _fadeKeepIn = 1, _fadeInDuration = 0.2f;
  Color _warningColor = Color::Red;  // in the last second

  Color _normalColor = Color::White;
  bool _isRunning = false;
  float _loopFadeOut = -1, _loopKeepIn = -1;  // as given to the loop
  TweenHandle _countdown, _restart;
};

}  // namespace Game
