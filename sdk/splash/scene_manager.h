#pragma once

#include <string>

#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace Welkor {

// Changes scenes by name and remembers the previous one.
class SceneManager : public Component {
 public:
  static Ref<SceneManager> Instance();

  void ChangeScene(std::string name);
  void BackScene();
  void ReloadScene();

  const std::string& CurrentScene() const { return _currentScene; }
  bool IsChangeScene() const { return _isChangeScene; }

  void OnCreate() override;

 private:
  Task<> Load(std::string name);

  std::string _oldScene = "Splash", _currentScene = "Splash";
  bool _isChangeScene = false;
};

// Its object outlives the scenes.
class PersistentSceneObject : public Component {
 public:
  void OnCreate() override;
};

}  // namespace Welkor
