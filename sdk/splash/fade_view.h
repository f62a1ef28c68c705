#pragma once

#include "engine/core/task.h"
#include "engine/scene/scene_object.h"

class Image;

namespace Welkor {

// Covers the screen with a colour while one view takes the place of another.
class FadeView : public Component {
 public:
  Task<> FadeToView(Ref<SceneObject> currentView, Ref<SceneObject> nextView);  // either may be none
  void SetAlpha(float alpha);

  void Describe(Fields& fields) override;
  void OnCreate() override { SetAlpha(0); }

 private:
  Task<> Fade(float target);

  Ref<Image> _fadeImage;
  float _fadeDuration = 0.5f;  // seconds, there and back each
};

}  // namespace Welkor
