/*
 * Plays a warning as one tween sequence: slide in, blink or count down, slide out, End. Show and
 * ShowCountdown add their middle part between SlideIn, which starts a new sequence, and SlideOut,
 * which closes it; steps play in the order in which they are added. _isShowing stays true until
 * End, also during the fade-out, and that is what makes Show drop a message.
 */
#include "game/presentation/ui/ui_notification_warning.h"

#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"

namespace Game {

REGISTER_TYPE(UI_Notification_Warning, "Game.UI_Notification_Warning", Parlex::MonoBase);

void UI_Notification_Warning::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_top", _top);
  fields("_bottom", _bottom);
  fields("_canvasGroup", _canvasGroup);
  fields("_txtMessage", _txtMessage);
  fields("_fadeIn", _fadeIn);
  fields("_fadeInEase", _fadeInEase);
  fields("_blinkDuration", _blinkDuration);
  fields("_fadeOutDelay", _fadeOutDelay);
  fields("_fadeOut", _fadeOut);
  fields("_fadeOutEase", _fadeOutEase);
  fields("_sfx", _sfx);
}

void UI_Notification_Warning::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance()) return;
  Parlex::StaticBus<Event_Home_Return>::Subscribe(this, &UI_Notification_Warning::OnHomeReturn);
}

bool UI_Notification_Warning::IsShowing() { return HasInstance() && Instance()->_isShowing; }
// A countdown is known by its pattern alone, which End clears; one with an empty pattern would not
// count as a countdown.
bool UI_Notification_Warning::IsCountingDown() {
  return IsShowing() && !Instance()->_countdownPattern.empty();
}

void UI_Notification_Warning::Show(const std::string& msg, float duration) {
  Ref<UI_Notification_Warning> banner = Instance();
  if (!banner || banner->_isShowing) return;
  banner->SlideIn(msg);
  float blink = banner->_blinkDuration;
  // One blink is a fade to 0.25 and back. With a blink of 0.15 seconds and a duration of 1,
  // floor(6.67) gives 6 blinks, so 12 loops of 0.075 seconds, 0.9 in all. The even number of loops
  // ends at full alpha. A blink length of 0 would divide by zero, so it means no blinking.
  int blinks = blink > 0 ? ToInt(std::floor(duration / blink)) : 0;
  if (blinks > 0)
    banner->_sequence.Append(Tween::Fade(banner->_canvasGroup, 0.25f, blink / 2)
                                 .SetEase(Ease::InOutSine)
                                 .SetLoops(blinks * 2, TweenLoop::Yoyo));
  banner->SlideOut();
}

void UI_Notification_Warning::ShowCountdown(const std::string& pattern, int countdownSeconds) {
  Ref<UI_Notification_Warning> banner = Instance();
  if (!banner) return;
  // The old sequence still has its own End ahead, which would hide the new countdown halfway.
  banner->_sequence.Kill();
  banner->_countdownPattern = pattern;
  int seconds = std::max(countdownSeconds, 0);
  banner->SlideIn({});
  banner->SetCountdownText(seconds);
  // For 3 seconds the text starts at 3 and the callbacks set 2, 1 and 0, one second apart. The
  // first second begins after the slide-in, so with a fade-in of 0.25 the 3 stays for 1.25
  // seconds. For 0 the loop adds nothing.
  for (int left = seconds - 1; left >= 0; --left)
    banner->_sequence.AppendInterval(1).AppendCallback(
        [warning = banner.Get(), left] { warning->SetCountdownText(left); });
  banner->SlideOut();
}

void UI_Notification_Warning::Hide() {
  if (!IsShowing()) return;
  Ref<UI_Notification_Warning> banner = Instance();
  banner->_sequence.Kill();
  // Only fades: the bars stay where they are and no sound plays. SlideIn places them anew for the
  // next warning.
  banner->_sequence = Sequence::Make(banner.Get())
                          .Append(Tween::Fade(banner->_canvasGroup, 0, banner->_fadeOut))
                          .AppendCallback([warning = banner.Get()] { warning->End(); });
}

void UI_Notification_Warning::SetCountdownText(int seconds) {
  _txtMessage->SetContent(Locales::Fill(_countdownPattern, {seconds}));
}

void UI_Notification_Warning::SlideIn(const std::string& msg) {
  _isShowing = true;
  _txtMessage->SetContent(msg);
  // Transparent before the root is switched on, so nothing shows at full strength before the fade
  // begins.
  _canvasGroup->SetAlpha(0);
  _root->SetActive(true);
  float width = CanvasWidth();
  _sequence = Sequence::Make(this)
                  .Append(Slide(_top, width, 0, _fadeIn, _fadeInEase))
                  .Join(Slide(_bottom, -width, 0, _fadeIn, _fadeInEase))
                  .Join(Tween::Fade(_canvasGroup, 1, _fadeIn));
}

void UI_Notification_Warning::SlideOut() {
  // The width is read when the sequence is put together, not when the bars leave, so a canvas
  // resized in between is not followed.
  float width = CanvasWidth();
  _sequence.AppendInterval(_fadeOutDelay);
  _sequence.Append(Tween::Fade(_canvasGroup, 0, _fadeOut).SetEase(_fadeOutEase))
      .Join(Slide(_top, 0, width, _fadeOut, _fadeOutEase))
      .Join(Slide(_bottom, 0, -width, _fadeOut, _fadeOutEase))
      .AppendCallback([this] {
        End();
        Parlex::Audio::AudioManager::Play(_sfx);
      });
}

float UI_Notification_Warning::CanvasWidth() const {
  return GetInParents<Canvas>(true)->Root()->GetRect()->Size().x;
}

Tween UI_Notification_Warning::Slide(const Ref<RectTransform>& bar, float from, float to,
                                     float duration, Ease ease) {
  // Moves x only; y is read afresh at each step, so the authored height is kept.
  auto place = [bar](float x) { bar->SetAnchoredPosition({x, bar->AnchoredPosition().y}); };
  return Tween::Value(bar.Get(), from, to, duration, place).SetEase(ease);
}

void UI_Notification_Warning::End() {
  _isShowing = false;
  _countdownPattern.clear();
  _root->SetActive(false);
}

// Ends at once, without fade or sound. It also runs when no warning shows, and End then only
// repeats the idle state.
void UI_Notification_Warning::OnHomeReturn(const Event_Home_Return*) {
  _sequence.Kill();
  End();
}

}  // namespace Game
