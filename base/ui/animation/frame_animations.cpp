/*
 * Adds events and backward play to the image flip-book. The events hang on the built sequence as
 * callbacks, and _isJumping mutes the start and frame events while PlayReverse jumps to the end.
 */
#include "base/ui/animation/frame_animations.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(SpriteRendererAnimated, "Parlex.Utitlities.SpriteRendererAnimated", MonoBase);
REGISTER_TYPE(UIImageAnimated, "Parlex.Utilities.UI.UIImageAnimated", MonoBase)
    .Callable("PlayReverse", &UIImageAnimated::PlayReverse);
REGISTER_TYPE(UIRawImageAnimated, "Parlex.Utilities.UI.UIRawImageAnimated", MonoBase);
REGISTER_TYPE(SpriteRendererFitSize, "Parlex.Utilities.SpriteRendererFitSize");

void UIImageAnimated::OnSequenceBuilt(const Sequence& built, float secondsPerFrame) {
  // Each callback sits at the end of its frame: at 30 a second, number 3 comes after 0.1 seconds.
  for (int frame = 1; frame <= FrameCount() && secondsPerFrame > 0; ++frame)
    built.InsertCallback(static_cast<float>(frame) * secondsPerFrame, [this, frame] {
      if (!_isJumping) OnAnimated.Raise(frame, FrameCount());
    });
  built
      .OnStart([this] {
        if (!_isJumping) OnStart.Raise();
      })
      .OnComplete([this] { OnStop.Raise(); })
      .OnRewind([this] { OnRewind.Raise(); });
}

void UIImageAnimated::PlayReverse() {
  Owner().SetActive(true);
  OnRewind.Add(this, [this] { Owner().SetActive(false); });
  constexpr float kJustBeforeTheEnd = 0.0001f;
  Sequence pages = sequence();
  _isJumping = true;
  pages.Restart();
  // Stops short of the end, so that the sequence isn't completed and OnStop isn't raised.
  pages.Advance(std::max(0.0f, pages.Duration(false) - kJustBeforeTheEnd));
  _isJumping = false;
  pages.PlayBackwards();
}

void UIImageAnimated::OnDisable() {
  // Also drops the handler from PlayReverse, so a later rewind doesn't switch the object off.
  OnRewind.Clear();
  FrameAnimation::OnDisable();
}

}  // namespace Parlex
