#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/core/components/mono_singleton.h"
#include "engine/core/task.h"
#include "engine/render/sprite.h"

class AspectFitter;
class CanvasGroup;
class Image;
class Text;

namespace Game {

// The screen for heavy scene changes: covers everything, silences the game, loads the scene and
// runs the work that the new scene's objects hand in, with a bar that never goes back.
class LoadingScreen : public Parlex::MonoSingleton<LoadingScreen> {
 public:
  using Callback = std::function<void()>;
  using Progress = std::function<void(float)>;  // a task's own, 0 to 1
  using LoadTask = std::function<Task<>(Progress)>;

  static bool IsBusy();
  // Only has an effect during a load, until its last task has ended.
  static void RegisterLoadTask(LoadTask task);

  // Returns false while it is busy or missing: then no callback runs. The caller's scene is gone
  // when onComplete runs.
  static bool Load(std::string sceneName, Callback onComplete = {}, Callback onBeforeLoad = {},
                   Shared<Sprite> background = {});
  // The same as a task, which fails if the load does.
  static Task<> LoadAsync(std::string sceneName, Callback onComplete = {},
                          Callback onBeforeLoad = {}, Shared<Sprite> background = {});

  float ShownProgress() const { return _display; }
  bool PersistAcrossScenes() const override { return true; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  class Session;

  static Task<> Begin(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
                      Shared<Sprite> background);  // an empty task while it is busy or missing
  Task<> Run(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
             Shared<Sprite> background);
  Task<> RunPendingTasks();
  Task<> FillTo(float target, float duration);
  Task<> FadeCanvas(float target);
  void ApplyVisible(bool visible);
  void ApplyBackground(Shared<Sprite> sprite);
  void SetTarget(float value);
  void ResetProgress();
  void ShowProgress(float value);

  Ref<SceneObject> _root;
  Ref<::CanvasGroup> _canvasGroup;
  Ref<::Image> _background, _progressFill;
  Ref<::Text> _progressText;
  Ref<::AspectFitter> _backgroundFitter;
  Shared<Sprite> _defaultBackground, _initialBackground;
  float _fadeDuration = 0.25f;       // seconds
  float _displayFollowSpeed = 0.6f;  // of the bar, per second
  float _finalizeDuration = 1.5f;    // the bar's way when there is no work to show
  float _holdAtFull = 0.15f;
  int _framesWaitForRegister = 2;

  bool _busy = false;
  float _target = 0, _display = 0;
  std::vector<LoadTask> _pendingTasks;
};

}  // namespace Game
