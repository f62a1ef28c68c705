#include "sdk/splash/splash_scene.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"
#include "engine/ui/image.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

REGISTER_TYPE(SplashScene, "Welkor.SplashScene", Component);

static RunStatic<void (*)()> s_preload;

void SplashScene::SetPreload(void (*preload)()) { *s_preload = preload; }

void SplashScene::Describe(Fields& fields) {
  fields("timeGameLoading", _timeGameLoading);
  fields("imgLoadingFill", _imgLoadingFill);
}

// stand-in: the studio's logo and the privacy question
void SplashScene::OnStart() {
  if (_imgLoadingFill) _imgLoadingFill->SetFillAmount(0);
  WelkorSdk::InitOnStartup();
  if (*s_preload) (*s_preload)();
}

void SplashScene::OnUpdate() {
  if (_isLeaving) return;
  _passed = std::min(_passed + Clock::Delta(), _timeGameLoading);
  if (_imgLoadingFill)
    _imgLoadingFill->SetFillAmount(_timeGameLoading > 0 ? _passed / _timeGameLoading : 1);
  if (_passed < _timeGameLoading) return;
  _isLeaving = true;
  Scenes::Load(1);
}

}  // namespace Welkor
