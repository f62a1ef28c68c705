#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/tween/tween.h"

class CanvasGroup;
class Image;
class Text;

namespace Game {

// A line on the screen that stays for a while and fades out. The next message takes its place
// and restarts the time, so a line can be kept up by pushing it in every frame.
class Announcement : public MonoCached {
 public:
  void PushMessage(const std::string& msg, float extraDuration = 0);  // for twice the usual time
  void PushMessageFadeIn(const std::string& msg);
  void PushMessageScale(const std::string& msg);  // with a pulse

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  Tween Keep(const Tween& tween);
  void Present(const std::string& msg, float seconds);

  Ref<Text> _txtMain;
  Ref<Image> _tips;  // optional; it pulses in place of the text
  float _fadeInDuration = 0.3f;
  Ease _fadeInEase = Ease::OutSine;
  float _fadeOutDelay = 2, _fadeOutDuration = 0.3f;
  Ease _fadeOutEase = Ease::OutSine;
  float _scaleDuration = 0.3f;
  Ease _scaleEase = Ease::OutSine;
  float _scaleValue = 1.1f;

  Ref<CanvasGroup> _canvasGroup;
  // Made once and played again for every message. The fade-out waits as long as the message stays.
  Tween _tweenFadeIn, _tweenFadeOut, _tweenScale;
};

}  // namespace Game
