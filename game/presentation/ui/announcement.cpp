/*
 * Shows a message by replaying three tweens that are made once in OnCreate. Each push goes through
 * Present, which resets the line and restarts the fade-out with a delay as long as the message
 * should stay. The fade-in or pulse is started after that, because Present stops both.
 */
#include "game/presentation/ui/announcement.h"

#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

namespace Game {

REGISTER_TYPE(Announcement, "Game.Announcement", MonoCached);

void Announcement::Describe(Fields& fields) {
  fields("_txtMain", _txtMain);
  fields("_tips", _tips);
  fields("_fadeInDuration", _fadeInDuration);
  fields("_fadeInEase", _fadeInEase);
  fields("_fadeOutDelay", _fadeOutDelay);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_fadeOutEase", _fadeOutEase);
  fields("_scaleDuration", _scaleDuration);
  fields("_scaleEase", _scaleEase);
  fields("_scaleValue", _scaleValue);
}

void Announcement::OnCreate() {
  _canvasGroup = Get<CanvasGroup>();
  _tweenFadeOut = Keep(Tween::Fade(_canvasGroup, 0, _fadeOutDuration)
                           .From(1.0f)
                           .SetEase(_fadeOutEase)
                           .OnComplete([this] { Owner().SetActive(false); }));
  _tweenFadeIn =
      Keep(Tween::Fade(_canvasGroup, 1, _fadeInDuration).From(0.0f).SetEase(_fadeInEase));
  Transform& pulsing = _tips ? _tips->GetTransform() : _txtMain->GetTransform();
  // Two loops of half the duration: by default 0.15 s up to 1.1 and 0.15 s back to 1.
  _tweenScale = Keep(Tween::Scale(pulsing, _scaleValue, _scaleDuration / 2)
                         .From(1.0f)
                         .SetEase(_scaleEase)
                         .SetLoops(2, TweenLoop::Yoyo));
}

Tween Announcement::Keep(const Tween& tween) {
  // Without this a finished tween would be discarded and could not be restarted.
  tween.SetAutoKill(false).SetOwner(*this).Pause();
  return tween;
}

void Announcement::OnStart() {
  // Hides the line at the start, unless a message was pushed before its first frame.
  if (!_tweenFadeOut.IsPlaying()) Owner().SetActive(false);
}

void Announcement::PushMessage(const std::string& msg, float extraDuration) {
  // With the default delay of 2 s, this gives 4 s plus the extra.
  Present(msg, 2 * _fadeOutDelay + extraDuration);
}

void Announcement::PushMessageFadeIn(const std::string& msg) {
  Present(msg, _fadeInDuration + _fadeOutDelay);
  _tweenFadeIn.Restart();
}

void Announcement::PushMessageScale(const std::string& msg) {
  Present(msg, _scaleDuration + _fadeOutDelay);
  _tweenScale.Restart();
}

void Announcement::Present(const std::string& msg, float seconds) {
  Owner().SetActive(true);
  if (_txtMain->Content() != msg) _txtMain->SetContent(msg);
  _tweenScale.Rewind();
  // Both fades write the same alpha, so they must not run together.
  _tweenFadeIn.Pause();
  _tweenFadeOut.SetDelay(seconds).Restart();  // fully visible until then
}

}  // namespace Game
