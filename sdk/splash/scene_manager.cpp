/*
 * Loads scenes by name and keeps the names of the current and the previous one. ChangeScene shifts
 * the names, raises the flag and starts Load, which looks once per physics step whether the scene
 * is there and then lowers the flag. The manager created last is the one Instance returns.
 */
#include "sdk/splash/scene_manager.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"

namespace Welkor {

REGISTER_TYPE(SceneManager, "Welkor.SceneManager", Component);
REGISTER_TYPE(PersistentSceneObject, "Welkor.PersistentSceneObject", Component);

static RunStatic<Ref<SceneManager>> s_manager;

Ref<SceneManager> SceneManager::Instance() { return *s_manager; }
void SceneManager::OnCreate() { *s_manager = this; }

void SceneManager::ChangeScene(std::string name) {
  _isChangeScene = true;
  _oldScene = std::exchange(_currentScene, name);
  Load(std::move(name));
}

void SceneManager::BackScene() {
  // The names are equal at the start and after a change to the scene already shown. Otherwise
  // going back swaps them: after A and then B it leads to A, and the next time to B.
  if (_oldScene == _currentScene) _oldScene = "Splash";
  ChangeScene(_oldScene);
}

void SceneManager::ReloadScene() { Scenes::Load(_currentScene); }

Task<> SceneManager::Load(std::string name) {
  std::shared_ptr<SceneLoad> load = Scenes::Load(std::move(name));
  while (!load->IsDone()) co_await WaitPhysicsStep();
  _isChangeScene = false;
}

void PersistentSceneObject::OnCreate() { Owner().SurviveSceneChanges(); }

}  // namespace Welkor
