/*
 * Hides the exchange of two views behind an image: its alpha rises to 1, the old view is switched
 * off and the new one on, and the alpha falls to 0 again.
 */
#include "sdk/splash/fade_view.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/ui/image.h"

namespace Welkor {

REGISTER_TYPE(FadeView, "Welkor.FadeView", Component);

void FadeView::Describe(Fields& fields) {
  fields("fadeImage", _fadeImage);
  fields("fadeDuration", _fadeDuration);
}

Task<> FadeView::FadeToView(Ref<SceneObject> currentView, Ref<SceneObject> nextView) {
  Owner().SetActive(true);
  co_await Fade(1);
  if (currentView) currentView->SetActive(false);
  if (nextView) nextView->SetActive(true);
  co_await Fade(0);
}

Task<> FadeView::Fade(float target) {
  float start = _fadeImage->Alpha();
  for (float time = 0; time < _fadeDuration;) {
    time += Clock::Delta();
    SetAlpha(Lerp(start, target, std::min(time / _fadeDuration, 1.0f)));
    co_await WaitNextFrame();
  }
  // With a duration of 0 the loop is skipped, and this line alone sets the target.
  SetAlpha(target);
}

void FadeView::SetAlpha(float alpha) { _fadeImage->SetAlpha(alpha); }

}  // namespace Welkor
