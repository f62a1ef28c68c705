/*
 * Takes the game from one scene to another behind a cover with a progress bar. Load and LoadAsync
 * go through Begin, which refuses while a change is under way; Run then fades in, loads the scene,
 * runs the tasks that were registered meanwhile and fades out. A Session holds the busy flag, the
 * back key and the silence for as long as Run lasts. The bar has two values: the steps of the load
 * raise _target, and OnUpdate lets _display follow, which Run waits for before it uncovers the new
 * scene.
 */
#include "game/shell/loading/loading_screen.h"

#include <stdexcept>

#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/back_key.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/scene_picture.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/loading/scene_loader_plus.h"

namespace Game {

REGISTER_TYPE(LoadingScreen, "Game.LoadingScreen", Parlex::MonoBase);

void LoadingScreen::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_canvasGroup", _canvasGroup);
  fields("_background", _background);
  fields("_progressFill", _progressFill);
  fields("_progressText", _progressText);
  fields("_defaultBackground", _defaultBackground);
  fields("_backgroundFitter", _backgroundFitter);
  fields("_fadeDuration", _fadeDuration);
  fields("_displayFollowSpeed", _displayFollowSpeed);
  fields("_finalizeDuration", _finalizeDuration);
  fields("_holdAtFull", _holdAtFull);
  fields("_framesWaitForRegister", _framesWaitForRegister);
}

void LoadingScreen::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance()) return;
  // Kept as the last fallback for ApplyBackground, since a load may replace the sprite.
  if (_background) _initialBackground = _background->GetSprite();
  ApplyVisible(false);
}

bool LoadingScreen::IsBusy() { return HasInstance() && Instance()->_busy; }

void LoadingScreen::RegisterLoadTask(LoadTask task) {
  if (task && HasInstance()) Instance()->_pendingTasks.push_back(std::move(task));
}

Task<> LoadingScreen::Begin(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
                            Shared<Sprite> background) {
  Ref<LoadingScreen> screen = Instance();
  if (!screen) {
    Log::Error("[LoadingScreen] Instance is missing!");
    return {};
  }
  // SceneLoaderPlus is asked as well, because a scene change can be under way there while this
  // screen is idle.
  if (screen->_busy || SceneLoaderPlus::IsBusy()) return {};
  return screen->Run(std::move(sceneName), std::move(onComplete), std::move(onBeforeLoad),
                     std::move(background));
}

bool LoadingScreen::Load(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
                         Shared<Sprite> background) {
  // A refusal gives an empty task, which is not running, while an accepted load is still in its
  // first waits when Begin returns. That difference is the return value.
  return Begin(std::move(sceneName), std::move(onComplete), std::move(onBeforeLoad),
               std::move(background))
      .IsRunning();
}

Task<> LoadingScreen::LoadAsync(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
                                Shared<Sprite> background) {
  Task<> load = Begin(sceneName, onComplete, onBeforeLoad, background);
  // A refused load counts as a normal end here: nothing is awaited and nothing is thrown.
  if (load.IsRunning()) co_await load;
}

// Everything that holds during a load, however the load ends. The master gain is separate from the
// player's own volumes, which are never touched.
class LoadingScreen::Session {
 public:
  explicit Session(LoadingScreen& screen) : _screen(&screen) {
    screen._busy = true;
    // Drops tasks that were handed in while no load was running. The destructor drops this load's
    // own, so none reaches a later one.
    screen._pendingTasks.clear();
    Parlex::BackKey::Take(screen);
    Parlex::Audio::AudioManager::SetMasterGain(0);
  }
  ~Session() {
    ScenePicture::SetCovered(false);
    NativeAdHelper::Hide();
    Parlex::Audio::AudioManager::SetMasterGain(1);
    // The screen may have been destroyed during a wait. Cover, ad and gain do not belong to the
    // object and are restored before this check; the rest needs it.
    if (!_screen) return;
    _screen->_pendingTasks.clear();
    Parlex::BackKey::Leave(*_screen);
    _screen->_busy = false;
  }
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;

 private:
  SceneLoaderPlus::Hold _hold;  // whoever waits for a scene change hears of this one, too
  Ref<LoadingScreen> _screen;
};

Task<> LoadingScreen::Run(std::string sceneName, Callback onComplete, Callback onBeforeLoad,
                          Shared<Sprite> background) {
  // Lives in the coroutine's frame, so its destructor runs on every way out, also when the failure
  // is thrown again at the end.
  Session session(*this);
  ApplyBackground(background);
  ResetProgress();
  ApplyVisible(true);
  co_await FadeCanvas(1);
  // Without both of them nothing hides the scene, so its picture has to go on being drawn during
  // the load.
  const bool covers = _canvasGroup && _background;
  ScenePicture::SetCovered(covers);
  NativeAdHelper::Show(0.35f, AdCorner::TopLeft);
  co_await WaitFrames(2);
  // A handler must not contain co_await, so the exception is kept here until the fade-out is done
  // and then makes the task fail.
  std::exception_ptr failure;
  try {
    if (onBeforeLoad) onBeforeLoad();
    std::shared_ptr<SceneLoad> load = Scenes::Load(sceneName);
    SceneLoad* operation = load.get();
    co_await WaitUntil([operation] { return operation->IsDone(); });
    if (load->HasFailed()) throw std::runtime_error(load->Error());
    // Even with a setting of 0 one frame passes, so that the new scene's objects can register
    // their tasks before the list is looked at.
    co_await WaitFrames(std::max(1, _framesWaitForRegister));
    if (_pendingTasks.empty())
      co_await FillTo(1, _finalizeDuration);
    else
      co_await RunPendingTasks();
    SetTarget(1);
    if (onComplete) onComplete();
    // A scene's first picture takes the longest, so it is drawn while the bar is still running.
    ScenePicture::SetCovered(false);
    co_await WaitNextFrame();
    ScenePicture::SetCovered(covers);
    // Only OnUpdate raises _display, and only while _busy is set, so this wait depends on the
    // Session. At the default speed of 0.6 per second, a bar that stands at 0.4 needs another
    // second.
    co_await WaitUntil([this] { return _display >= 0.999f; });
    if (_holdAtFull > 0)
      co_await WaitSeconds(static_cast<double>(_holdAtFull), TaskClock::Unscaled);
  } catch (const std::exception&) {
    failure = std::current_exception();  // first the player gets the screen back
  }
  // The Session would do both as well, but only after the fade-out, which needs the scene to be
  // drawn already in order to reveal it.
  NativeAdHelper::Hide();
  ScenePicture::SetCovered(false);
  co_await FadeCanvas(0);
  ApplyVisible(false);
  if (failure) std::rethrow_exception(failure);
}

// One after another, each with an equal share of the bar. A task may add further ones. One whose
// owner has ended is over, too.
Task<> LoadingScreen::RunPendingTasks() {
  for (size_t i = 0; i < _pendingTasks.size(); ++i) {
    auto share = [this, i](float own) {
      // Read anew for each report, since the list may have grown. With 4 tasks, the second one (i
      // = 1) at half its way gives (1 + 0.5) / 4 = 0.375. If a fifth joins, the same point is only
      // 0.3, and SetTarget keeps the bar where it was.
      auto count = static_cast<float>(_pendingTasks.size());
      return (static_cast<float>(i) + Clamp01(own)) / count;
    };
    // A copy, because a task that registers another one may make the vector move its elements
    // while this one runs.
    LoadTask task = _pendingTasks[i];
    Progress report = [this, share](float own) { SetTarget(share(own)); };
    Task<> work = task(report);
    auto isOver = [&work] { return !work.IsRunning(); };
    if (!isOver()) co_await WaitUntil(isOver);
    // Awaiting the failed task throws its exception here, which skips the remaining tasks and ends
    // in Run's handler.
    if (work.HasFailed()) co_await work;
    SetTarget(share(1));
  }
}

// Raises the target evenly in unscaled time, so a stopped game clock does not hold it up: from 0
// to 1 in 1.5 seconds, it is at 0.2 after 0.3. With a duration of 0 the loop is skipped and the
// last line jumps to the end.
Task<> LoadingScreen::FillTo(float target, float duration) {
  float from = _target;
  for (float passed = 0; duration > 0 && target > from && passed < duration;) {
    co_await WaitNextFrame();
    passed += Clock::UnscaledDelta();
    SetTarget(from + (target - from) * Clamp01(passed / duration));
  }
  SetTarget(target);
}

Task<> LoadingScreen::FadeCanvas(float target) {
  if (!_canvasGroup) co_return;
  float from = _canvasGroup->Alpha();
  for (float passed = 0; passed < _fadeDuration;) {
    co_await WaitNextFrame();
    // The group may have been destroyed during the wait.
    if (!_canvasGroup) co_return;
    passed += Clock::UnscaledDelta();
    _canvasGroup->SetAlpha(from + (target - from) * Clamp01(passed / _fadeDuration));
  }
  _canvasGroup->SetAlpha(target);
}

void LoadingScreen::ApplyVisible(bool visible) {
  if (_root) _root->SetActive(visible);
  if (_canvasGroup) {
    _canvasGroup->SetTakesHits(visible);
    _canvasGroup->SetInteractable(visible);
    // Showing leaves the alpha alone: it is still 0 from the last hiding, and FadeCanvas(1) raises
    // it from there.
    if (!visible) _canvasGroup->SetAlpha(0);
  }
  if (!visible) ResetProgress();
}

void LoadingScreen::ApplyBackground(Shared<Sprite> sprite) {
  if (!_background) return;
  // The caller's sprite comes first, then the configured default, then the one the image had at
  // creation. Setting it for each load keeps one load's special background from staying for the
  // next.
  if (!sprite) sprite = _defaultBackground ? _defaultBackground : _initialBackground;
  _background->SetSprite(sprite);
  if (!_backgroundFitter || !sprite) return;
  _background->SetKeepsAspect(false);
  Vec2 size = sprite->Size();
  // Width by height, so 1920 by 1080 gives about 1.78. A height of 0 would divide by zero and
  // leaves the ratio as it was.
  if (size.y > 0) _backgroundFitter->SetRatio(size.x / size.y);
}

void LoadingScreen::SetTarget(float value) { _target = Clamp01(std::max(_target, value)); }

void LoadingScreen::ResetProgress() {
  _target = _display = 0;
  ShowProgress(0);
}

void LoadingScreen::ShowProgress(float value) {
  if (_progressFill) _progressFill->SetFillAmount(value);
  if (_progressText)
    _progressText->SetContent(
        Factory_Localize::Get(LocalizeKey::LoadingProgress, {ToInt(RoundToEven(value * 100))}));
}

void LoadingScreen::OnUpdate() {
  if (!_busy || _target <= _display) return;
  // With a speed of 0 the bar follows at once, since it has to arrive in any case.
  _display = _displayFollowSpeed > 0
                 ? MoveTowards(_display, _target, _displayFollowSpeed * Clock::UnscaledDelta())
                 : _target;
  ShowProgress(_display);
}

}  // namespace Game
