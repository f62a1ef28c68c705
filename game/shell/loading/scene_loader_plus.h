#pragma once

#include <functional>
#include <string>

#include "base/core/components/mono_cached.h"
#include "engine/core/task.h"
#include "engine/scene/scenes.h"
#include "engine/ui/screen_transition.h"

namespace Game {

// Which way "fade in" goes: over the picture, or the picture itself.
enum class FadeNaming { Overlay = 0, Classic = 1 };
ENUM_NAMES(FadeNaming, Overlay, Classic)

// Loads scenes behind a curtain. Only one load or transition runs at a time; further requests are
// dropped meanwhile, and their callbacks never run.
class SceneLoaderPlus : public Component {
 public:
  using Callback = std::function<void()>;

  // Busy as long as one of these exists, also for loads that run elsewhere.
  class Hold {
   public:
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
  };
  static bool IsBusy();
  static Event<bool>& BusyChanged();

  // onBeforeLoad runs while the old scene is covered, onComplete while the new one still is. The
  // caller's scene is gone by then: callbacks hold only what survives it. False: refused.
  static bool Load(std::string sceneName, Callback onComplete = {}, Callback onBeforeLoad = {});
  static bool Load(int sceneIndex, Callback onComplete = {}, Callback onBeforeLoad = {});
  static bool Reload(Callback onComplete = {}, Callback onBeforeLoad = {});

  // The curtain alone, held for some seconds of unscaled time.
  static Task<> FadeIn(float holdAfter = 0);
  static Task<> FadeOut(float holdAfter = 0);
  static Task<> FadeToBlack(float holdAfter = 0);
  static Task<> FadeToClear(float holdAfter = 0);
  static void ForceBlackScreen();
  static void ForceClearScreen();

  // Leaves the screen as the fade-in left it. If the load fails, so does the task, and the old
  // scene is shown again.
  static Task<> LoadScene_FadeInOnly(std::string sceneName, SceneLoadMode mode,
                                     Callback onBeforeLoad = {},
                                     std::function<Task<>()> workAfterLoad = {});
  // Stays busy until a load that somebody else has started is done.
  static void MonitorAsyncOperation(std::shared_ptr<SceneLoad> operation, bool shouldSetBusy);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  using StartLoad = std::function<std::shared_ptr<SceneLoad>()>;

  static Ref<SceneLoaderPlus> Usable(bool needsAnimator);
  static bool Begin(StartLoad startLoad, Callback onComplete, Callback onBeforeLoad);
  static Task<> Transition(TransitionDirection direction, float holdAfter);

  Task<> RunLoad(StartLoad startLoad, Callback onComplete, Callback onBeforeLoad);
  Task<> RunTransition(TransitionDirection direction, float holdAfter);
  Task<> RunLoadFadeInOnly(std::string sceneName, SceneLoadMode mode, Callback onBeforeLoad,
                           std::function<Task<>()> workAfterLoad);
  Task<> Monitor(std::shared_ptr<SceneLoad> operation);
  Task<> Step(TransitionDirection direction);

  TransitionDirection FadeInDirection() const;
  TransitionDirection FadeOutDirection() const;

  Ref<ScreenTransition> _transitionAnimator;
  FadeNaming _fadeNaming = FadeNaming::Overlay;
};

}  // namespace Game
