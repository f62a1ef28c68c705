#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_singleton.h"
#include "engine/tween/tween.h"
#include "game/presentation/ui/ui_events.h"

class CanvasGroup;
class Text;

namespace Game {

// A warning across the whole screen between two bars that slide in and out. While one shows, only a
// countdown replaces it; other new warnings are dropped.
//   UI_Notification_Warning::ShowCountdown(Factory_Localize::Get(LocalizeKey::BossIncoming), 5);
class UI_Notification_Warning : public Parlex::MonoSingleton<UI_Notification_Warning> {
 public:
  static void Show(const std::string& msg, float duration);  // blinks for so many seconds
  // The pattern has a {0} for the seconds that are left.
  static void ShowCountdown(const std::string& pattern, int countdownSeconds);
  static void Hide();  // ends the warning early
  static bool IsShowing();
  static bool IsCountingDown();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void SlideIn(const std::string& msg);
  void SlideOut();
  float CanvasWidth() const;
  Tween Slide(const Ref<RectTransform>& bar, float from, float to, float duration, Ease ease);
  void SetCountdownText(int seconds);
  void End();
  void OnHomeReturn(const Event_Home_Return*);

  Ref<SceneObject> _root;  // active only while a warning shows
  Ref<RectTransform> _top, _bottom;
  Ref<CanvasGroup> _canvasGroup;
  Ref<Text> _txtMessage;
  float _fadeIn = 0.25f;
  Ease _fadeInEase = Ease::OutBack;
  float _blinkDuration = 0.15f;
  float _fadeOutDelay = 0.4f, _fadeOut = 0.35f;
  Ease _fadeOutEase = Ease::InSine;
  Shared<Parlex::Audio::AudioConfig> _sfx;  // played when the warning has ended

  Sequence _sequence;
  std::string _countdownPattern;
  bool _isShowing = false;
};

}  // namespace Game
