#pragma once

#include "sdk/splash/scene_manager.h"
#include "sdk/toolbox/singletons.h"

namespace WelkorCommon {

// The services' scene switcher for scenes that have none: it is made at its first use.
class SceneManager : public BaseInstance<SceneManager, Welkor::SceneManager> {
 public:
  void OnCreate() override { Owner().SurviveSceneChanges(); }
};

}  // namespace WelkorCommon
