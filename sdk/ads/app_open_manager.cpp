/*
 * Asks for an app-open ad whenever the game resumes, and at most once when the first ad has loaded
 * during the splash. The manager survives scene changes and is reached through Instance.
 */
#include "sdk/ads/app_open_manager.h"

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/scene_object.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"
#include "sdk/splash/splash_scene.h"

namespace Welkor {

static RunStatic<Ref<WelkorAppOpenManager>> s_appOpenManager;
static RunStatic<bool> s_needShowAppOpenFirst{[] { return true; }};

Ref<WelkorAppOpenManager> WelkorAppOpenManager::Instance() { return *s_appOpenManager; }

void WelkorAppOpenManager::OnCreate() {
  *s_appOpenManager = this;
  Owner().SurviveSceneChanges();
}

void WelkorAppOpenManager::OnPause(bool isPaused) {
  if (!isPaused) WelkorAdsSdk::ShowAppOpen();
}

void WelkorAppOpenManager::CheckShowAppOpenFirst() {
  Log::Info("CheckShowAppOpenFirst");
  // The first call uses up the only chance, even if the setting is off or the splash has gone.
  if (!std::exchange(*s_needShowAppOpenFirst, false)) return;
  if (RemoteConfig::CONFIG()->IsShowAppOpenFirst() && SplashScene::InSplash())
    WelkorAdsSdk::ShowAppOpen();
}

}  // namespace Welkor
