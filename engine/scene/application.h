#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/event.h"

enum class ScreenMode { Window, OffScreen, None };  // None: no graphics device at all

struct StartOptions {
  std::string contentFolder = "content";
  std::string dataFolder;  // empty: the user's own
  std::string scene;       // empty: the first of the project settings
  std::string deviceFile;
  std::optional<uint64_t> seed;
  bool developer = false;  // debug panel and test keys
  ScreenMode screen = ScreenMode::Window;
  int width = 1280, height = 720;
};

// The running game: start, pause, quit.
class Application {
 public:
  static bool Start(const StartOptions& options);  // false: the log says why
  static void Stop();       // OnQuit, then everything ends and static state is initial again
  static bool IsPlaying();  // false once quitting begins

  static void Quit();  // the loop ends after this frame
  static bool IsQuitting();

  static const StartOptions& Options();
  static bool IsDeveloper();

  static void SetPaused(bool paused);  // minimised or hidden: no frame runs, no sound
  static bool IsPaused();
  static void SetFocused(bool focused);
  static bool IsFocused();
  static Event<bool>& PausedEvent();
  static Event<bool>& FocusedEvent();

  static int TargetFrameRate();  // 60 unless set
  static void SetTargetFrameRate(int framesPerSecond);
  static bool VerticalSync();
  static void SetVerticalSync(bool on);

  // Opens an http, https or mailto address with the desktop's program; others are refused.
  static bool OpenAddress(const std::string& address);
  // Tests look at what would be opened instead.
  static void SetAddressOpener(std::function<bool(const std::string&)> opener);
};

// Engine modules start in this order and stop in the opposite one.
enum class StartOrder {
  Input,
  AnimationControllers,
  Tweens,
  Audio,
  Physics,
  Motors,
  Animators,
  Physics2D,
  Cameras,
  ColliderPointer,
  Http,
  NetworkWatch,
  Navigation,
  GraphicsDevice,
  Fonts,
  WorldTexts,
  Canvases,
  PointerEvents,
  DebugPanel,
};

// A part of the engine that is started and stopped with every run, the lowest order first.
// One static object in the module's .cpp adds it.
struct EngineModule {
  EngineModule(StartOrder order, const char* name, bool (*start)(), void (*stop)());

  StartOrder order;
  const char* name;
  bool (*start)();  // false: the game can't run; the log says why
  void (*stop)();
  EngineModule* next;
};

enum class StartMoment {
  BeforeAnything,
  BeforeFirstScene,
  AfterFirstScene,  // its objects were created and enabled, none has had OnStart
};

// Game code that runs once per run at one of these moments; no order within one.
//   static const StartHook hook(StartMoment::BeforeFirstScene, &ClearRegistry);
struct StartHook {
  StartHook(StartMoment moment, void (*run)());

  StartMoment moment;
  void (*run)();
  StartHook* next;
};

// Calls every hook of a moment. What one throws is logged and does not stop the others.
void RunStartHooks(StartMoment moment);
