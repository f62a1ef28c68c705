#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"

class Image;
class Sprite;

namespace Welkor {

class FadeView;
class PopupPrivacy;

// The first scene: shows who made the game, starts the services, loads what is stored, and goes on
// to the next scene when its bar is full.
class SplashScene : public Component {
 public:
  // Set by the game: loads everything that is needed before the game can begin.
  static void SetPreload(void (*preload)());
  static bool InSplash();  // from the start of the game to the end of this scene

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  Task<> Run();
  void GameInit();
  static void DevInitConfig();

  float _timeStudioLoading = 2;  // seconds the studio's mark stays
  float _timeGameLoading = 5;    // seconds until the bar is full
  Ref<SceneObject> _viewStudioLoading, _viewGameLoading;
  Ref<PopupPrivacy> _viewPrivacy;
  Ref<Image> _imgLoadingFill;
  Ref<FadeView> _fadeView;
  Ref<Image> _iconStudio;
  Shared<Sprite> _firstStudio, _secondStudio;

  bool _loadingComplete = false, _initComplete = false;
  float _passed = 0;  // of the bar's seconds
};

}  // namespace Welkor
