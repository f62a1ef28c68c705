/*
 * Leads from the studio's mark to the game. Run shows the mark, lets the privacy popup come
 * between if it is needed, and fades to the loading view. OnUpdate fills the bar by time alone and
 * loads scene 1 once the bar is full and GameInit has run; these two flags are where both paths
 * meet.
 */
#include "sdk/splash/splash_scene.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/scene/scenes.h"
#include "engine/ui/image.h"
#include "sdk/popups/popup_privacy.h"
#include "sdk/services/welkor_config.h"
#include "sdk/services/welkor_sdk.h"
#include "sdk/splash/fade_view.h"

namespace Welkor {

REGISTER_TYPE(SplashScene, "Welkor.SplashScene", Component);

static RunStatic<void (*)()> s_preload;
// Starts as true, so InSplash already holds before the scene's OnCreate.
static RunStatic<bool> s_inSplash{[] { return true; }};

void SplashScene::SetPreload(void (*preload)()) { *s_preload = preload; }
bool SplashScene::InSplash() { return *s_inSplash; }

void SplashScene::Describe(Fields& fields) {
  fields("timeStudioLoading", _timeStudioLoading);
  fields("timeGameLoading", _timeGameLoading);
  fields("viewStudioLoading", _viewStudioLoading);
  fields("viewGameLoading", _viewGameLoading);
  fields("viewPrivacy", _viewPrivacy);
  fields("imgLoadingFill", _imgLoadingFill);
  fields("fadeView", _fadeView);
  fields("iconStudio", _iconStudio);
  fields("firstStudio", _firstStudio);
  fields("secondStudio", _secondStudio);
}

void SplashScene::OnCreate() { *s_inSplash = true; }
void SplashScene::OnDestroy() { *s_inSplash = false; }

void SplashScene::OnStart() {
  Shared<WelkorConfig> config = WelkorConfig::CONFIG();
  // Without a config the second studio's sprite is taken.
  bool isFirst = config && config->studio == GameStudio::Orvane;
  _iconStudio->SetSprite(isFirst ? _firstStudio : _secondStudio);
  _iconStudio->SetNativeSize();
  _imgLoadingFill->SetFillAmount(0);
  Run();
  DevInitConfig();
}

Task<> SplashScene::Run() {
  _viewStudioLoading->SetActive(true);
  _viewGameLoading->SetActive(false);
  bool asksPrivacy = _viewPrivacy && _viewPrivacy->CheckNeedShow();
  // If the popup has to be shown, the services are not started here: goOn does it, and the popup
  // receives goOn.
  if (!asksPrivacy) GameInit();
  co_await WaitSeconds(_timeStudioLoading);
  // Copies asksPrivacy, because Run may have ended by the time the popup calls this.
  auto goOn = [this, asksPrivacy] {
    if (asksPrivacy) GameInit();
    _fadeView->FadeToView(_viewStudioLoading, _viewGameLoading);
  };
  if (asksPrivacy)
    _viewPrivacy->Show(goOn);
  else
    goOn();
}

void SplashScene::GameInit() {
  WelkorSdk::InitOnStartup();
  _initComplete = true;
}

void SplashScene::DevInitConfig() {
  if (*s_preload) (*s_preload)();
}

void SplashScene::OnUpdate() {
  // The time counts only from the middle of the fade, when the view is switched on. With the
  // default times and no popup, the next scene is due after about 2 + 0.5 + 5 = 7.5 s.
  if (_viewGameLoading->ActiveInHierarchy()) {
    _passed += Clock::Delta();
    if (_passed > _timeGameLoading) {
      _passed = _timeGameLoading;
      _loadingComplete = true;
    }
    _imgLoadingFill->SetFillAmount(_passed / _timeGameLoading);
  }
  if (!_loadingComplete || !_initComplete) return;
  // If this scene lives on for some frames, the full bar sets _loadingComplete again, but
  // _initComplete stays false, so the load is not repeated.
  _loadingComplete = _initComplete = false;
  Scenes::Load(1);
}

}  // namespace Welkor
