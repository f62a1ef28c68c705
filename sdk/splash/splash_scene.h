#pragma once

#include "engine/scene/component.h"

class Image;

namespace Welkor {

// The first picture: starts the services, loads what is stored, and goes on to the next scene.
class SplashScene : public Component {
 public:
  // The game hands down what has to be loaded before it can begin.
  static void SetPreload(void (*preload)());

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  float _timeGameLoading = 1;  // seconds until the bar is full
  Ref<Image> _imgLoadingFill;
  float _passed = 0;
  bool _isLeaving = false;
};

}  // namespace Welkor
