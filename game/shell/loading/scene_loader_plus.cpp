/*
 * Covers the screen, loads a scene and uncovers it again, in coroutines of the one loader that
 * survives scene changes. Loads and fades first pass Usable, which turns them away while there is
 * no loader or it is busy; a Run method then does the work. Each of these keeps a Hold in its
 * coroutine, so the busy count falls again however the coroutine ends, also by an exception. Step
 * moves the curtain and waits for it. The instance, the count and the event are shared through
 * s_loader.
 */
#include "game/shell/loading/scene_loader_plus.h"

#include <stdexcept>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/shell/loading/loading_screen.h"

namespace Game {

REGISTER_TYPE(SceneLoaderPlus, "Game.SceneLoaderPlus", Component);

namespace {

struct Loads {
  Ref<SceneLoaderPlus> instance;
  int holders = 0;  // loads, transitions and monitors that keep it busy
  Event<bool> busyChanged;
};
RunStatic<Loads> s_loader;

// Callbacks run in the middle of a load. An exception that got out of one would end the coroutine
// before its last Step and leave the screen covered.
void CallSafely(const SceneLoaderPlus::Callback& callback) {
  if (!callback) return;
  try {
    callback();
  } catch (const std::exception& error) {
    Log::Error(std::string("[SceneLoaderPlus] a callback failed: ") + error.what());
  }
}

}  // namespace

SceneLoaderPlus::Hold::Hold() {
  // Only the step from 0 to 1 is announced. If a monitor begins during a load, listeners hear true
  // once, and false once when the later of the two ends.
  if (++s_loader->holders == 1) CallSafely([] { s_loader->busyChanged.Raise(true); });
}
SceneLoaderPlus::Hold::~Hold() {
  // A destructor must not let an exception out, as that would terminate the program; CallSafely
  // catches what a listener throws.
  if (--s_loader->holders == 0) CallSafely([] { s_loader->busyChanged.Raise(false); });
}

// Holds count here only while there is a loader, whereas BusyChanged follows the count alone.
bool SceneLoaderPlus::IsBusy() { return s_loader->instance && s_loader->holders > 0; }
Event<bool>& SceneLoaderPlus::BusyChanged() { return s_loader->busyChanged; }

void SceneLoaderPlus::Describe(Fields& fields) {
  fields("_transitionAnimator", _transitionAnimator);
  fields("_fadeNaming", _fadeNaming);
}

void SceneLoaderPlus::OnCreate() {
  // A further loader, such as one that comes with a newly loaded scene, removes its whole object
  // and not just this component. The first one stays.
  if (s_loader->instance) {
    Destroy(Ref<SceneObject>(&Owner()));
    return;
  }
  s_loader->instance = this;
  Owner().SurviveSceneChanges();
  // Has to come after the instance is set, because ForceClearScreen finds the animator through it.
  if (_transitionAnimator) ForceClearScreen();
}

TransitionDirection SceneLoaderPlus::FadeInDirection() const {
  return _fadeNaming == FadeNaming::Overlay ? TransitionDirection::Cover
                                            : TransitionDirection::Uncover;
}
TransitionDirection SceneLoaderPlus::FadeOutDirection() const {
  // The opposite of FadeInDirection under either naming, so the two have to be changed together.
  return _fadeNaming == FadeNaming::Overlay ? TransitionDirection::Uncover
                                            : TransitionDirection::Cover;
}

// Returns the loader, or none while it can't start anything new.
Ref<SceneLoaderPlus> SceneLoaderPlus::Usable(bool needsAnimator) {
  Ref<SceneLoaderPlus> loader = s_loader->instance;
  if (!loader) {
    Log::Error("[SceneLoaderPlus] Instance is missing!");
    return {};
  }
  if (needsAnimator && !loader->_transitionAnimator) {
    Log::Error("[SceneLoaderPlus] TransitionAnimator missing!");
    return {};
  }
  // Being busy is an ordinary refusal and isn't logged, unlike the two cases above.
  return IsBusy() ? Ref<SceneLoaderPlus>() : loader;
}

bool SceneLoaderPlus::Begin(StartLoad startLoad, Callback onComplete, Callback onBeforeLoad) {
  Ref<SceneLoaderPlus> loader = Usable(false);
  // Scene loads also give way to the loading screen; the fades don't ask about it. No animator is
  // needed here: without one, Step returns at once and the scene changes uncovered.
  if (!loader || LoadingScreen::IsBusy()) return false;
  loader->RunLoad(std::move(startLoad), std::move(onComplete), std::move(onBeforeLoad));
  return true;
}

bool SceneLoaderPlus::Load(std::string sceneName, Callback onComplete, Callback onBeforeLoad) {
  return Begin([sceneName] { return Scenes::Load(sceneName); }, std::move(onComplete),
               std::move(onBeforeLoad));
}
bool SceneLoaderPlus::Load(int sceneIndex, Callback onComplete, Callback onBeforeLoad) {
  return Begin([sceneIndex] { return Scenes::Load(sceneIndex); }, std::move(onComplete),
               std::move(onBeforeLoad));
}
bool SceneLoaderPlus::Reload(Callback onComplete, Callback onBeforeLoad) {
  return Load(Scenes::Active()->BuildIndex(), std::move(onComplete), std::move(onBeforeLoad));
}

Task<> SceneLoaderPlus::Step(TransitionDirection direction) {
  if (!_transitionAnimator) co_return;
  _transitionAnimator->SetDirection(direction);
  // The wait below takes a progress of 1 as finished, and ShowAtOnce leaves it at just that.
  // Without the reset, a fade could count as done before it had begun.
  _transitionAnimator->SetProgress(0);
  co_await WaitNextFrame();
  // The animator may be destroyed during any wait, so it is checked again after each. A missing
  // one counts as finished, which keeps the load from hanging.
  if (!_transitionAnimator) co_return;
  _transitionAnimator->Play();
  co_await WaitUntil(
      [this] { return !_transitionAnimator || _transitionAnimator->Progress() >= 1; });
}

// A load that fails leaves the old scene, and the screen is uncovered all the same.
Task<> SceneLoaderPlus::RunLoad(StartLoad startLoad, Callback onComplete, Callback onBeforeLoad) {
  // Taken before the first wait, so a second request in the same frame is already refused.
  Hold busy;
  co_await Step(FadeInDirection());
  CallSafely(onBeforeLoad);
  std::shared_ptr<SceneLoad> load = startLoad();
  // The condition holds a bare pointer; `load` stays in the coroutine and keeps the operation
  // alive until the wait is over.
  SceneLoad* operation = load.get();
  co_await WaitUntil([operation] { return operation->IsDone(); });
  // Load has long since returned true, so a caller learns of a failure only by onComplete not
  // being called.
  if (!load->HasFailed()) CallSafely(onComplete);
  co_await Step(FadeOutDirection());
}

Task<> SceneLoaderPlus::RunTransition(TransitionDirection direction, float holdAfter) {
  Hold busy;
  co_await Step(direction);
  // The loader stays busy during this time too. Unscaled time goes on while the game's time is
  // stopped, so a paused game doesn't prolong it.
  if (holdAfter > 0) co_await WaitSeconds(static_cast<double>(holdAfter), TaskClock::Unscaled);
}

Task<> SceneLoaderPlus::Transition(TransitionDirection direction, float holdAfter) {
  // A refused fade ends at once and without an error, so whoever awaits it goes on although the
  // curtain hasn't moved.
  Ref<SceneLoaderPlus> loader = Usable(true);
  if (loader) co_await loader->RunTransition(direction, holdAfter);
}

Task<> SceneLoaderPlus::FadeIn(float holdAfter) {
  // The naming is needed before Usable has looked for the loader. Without one Overlay is assumed,
  // which has no effect, since Transition then logs the missing instance and stops.
  bool isOverlay = !s_loader->instance || s_loader->instance->_fadeNaming == FadeNaming::Overlay;
  return isOverlay ? FadeToBlack(holdAfter) : FadeToClear(holdAfter);
}
Task<> SceneLoaderPlus::FadeOut(float holdAfter) {
  bool isOverlay = !s_loader->instance || s_loader->instance->_fadeNaming == FadeNaming::Overlay;
  return isOverlay ? FadeToClear(holdAfter) : FadeToBlack(holdAfter);
}
Task<> SceneLoaderPlus::FadeToBlack(float holdAfter) {
  return Transition(TransitionDirection::Cover, holdAfter);
}
Task<> SceneLoaderPlus::FadeToClear(float holdAfter) {
  return Transition(TransitionDirection::Uncover, holdAfter);
}

// Jumps to the end state without asking whether the loader is busy. A Step that is already waiting
// for its progress finds 1 and finishes.
static void ShowAtOnce(const Ref<ScreenTransition>& transition, TransitionDirection direction) {
  if (!transition) return;
  transition->SetDirection(direction);
  transition->SetProgress(1);
}
void SceneLoaderPlus::ForceBlackScreen() {
  if (s_loader->instance)
    ShowAtOnce(s_loader->instance->_transitionAnimator, TransitionDirection::Cover);
}
void SceneLoaderPlus::ForceClearScreen() {
  if (s_loader->instance)
    ShowAtOnce(s_loader->instance->_transitionAnimator, TransitionDirection::Uncover);
}

Task<> SceneLoaderPlus::LoadScene_FadeInOnly(std::string sceneName, SceneLoadMode mode,
                                             Callback onBeforeLoad,
                                             std::function<Task<>()> workAfterLoad) {
  // A refused request ends the task normally without loading anything; only a load that fails
  // makes it throw.
  Ref<SceneLoaderPlus> loader = Usable(true);
  if (loader) co_await loader->RunLoadFadeInOnly(sceneName, mode, onBeforeLoad, workAfterLoad);
}

Task<> SceneLoaderPlus::RunLoadFadeInOnly(std::string sceneName, SceneLoadMode mode,
                                          Callback onBeforeLoad,
                                          std::function<Task<>()> workAfterLoad) {
  Hold busy;
  co_await Step(FadeInDirection());
  CallSafely(onBeforeLoad);
  std::shared_ptr<SceneLoad> load = Scenes::Load(sceneName, mode);
  SceneLoad* operation = load.get();
  co_await WaitUntil([operation] { return operation->IsDone(); });
  if (load->HasFailed()) {
    // The curtain goes back before the throw, because nothing after it in this coroutine would
    // run.
    co_await Step(FadeOutDirection());
    throw std::runtime_error(load->Error());
  }
  // Still under the Hold, so the loader is busy until this work is done. Its exceptions reach the
  // caller, as it doesn't go through CallSafely.
  if (workAfterLoad) co_await workAfterLoad();
}

void SceneLoaderPlus::MonitorAsyncOperation(std::shared_ptr<SceneLoad> operation,
                                            bool shouldSetBusy) {
  if (!s_loader->instance) return Log::Error("[SceneLoaderPlus] Instance is missing!");
  // Doesn't ask whether the loader is busy: a monitor may overlap with a load or with other
  // monitors, and the count keeps them apart.
  if (operation && shouldSetBusy) s_loader->instance->Monitor(std::move(operation));
}

Task<> SceneLoaderPlus::Monitor(std::shared_ptr<SceneLoad> operation) {
  Hold busy;
  SceneLoad* watched = operation.get();
  co_await WaitUntil([watched] { return watched->IsDone(); });
  // Stays busy for one frame beyond the end of the load.
  co_await WaitNextFrame();
}

}  // namespace Game
