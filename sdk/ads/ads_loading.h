#pragma once

#include <functional>

#include "engine/core/task.h"
#include "engine/scene/scene_object.h"

namespace Welkor {

// Shows for a moment that an ad is coming.
class AdsLoading : public Component {
 public:
  static void Show(std::function<void()> onComplete);  // at once when there is no such overlay

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Task<> Run(std::function<void()> onComplete);

  float _displayDuration = 2;  // seconds
  Ref<SceneObject> _fullRect, _smallRect;
};

}  // namespace Welkor
