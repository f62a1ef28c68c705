/*
 * Starts and ends a run of the game and keeps its session state. Modules and start hooks link
 * themselves into lists as they are constructed. Start sets folders, device facts and settings,
 * then starts the modules in order, runs the hooks and loads the first scene. Stop ends the scenes
 * first, then finishes saving, and stops the modules backwards. Pause and focus changes go to all
 * components before the event is raised.
 */
#include "engine/scene/application.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <limits>
#include <thread>
#include <vector>

#include <spawn.h>
#include <sys/wait.h>

#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/layers.h"
#include "engine/scene/project_settings.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

extern char** environ;

namespace {

struct Session {
  StartOptions options;
  bool started = false;
  bool quitting = false;
  bool paused = false;
  bool focused = true;
  int targetFrameRate = 60;
  bool verticalSync = true;
  Event<bool> pausedEvent, focusedEvent;
  std::function<bool(const std::string&)> opener;
  std::vector<EngineModule*> running;
};
RunStatic<Session> s_application;

// Both are null before any constructor runs, so objects in other files can link themselves in
// whatever order the files are initialized. They lie outside the Session because the modules must
// still be found when the game starts again in the same process.
EngineModule* firstModule = nullptr;
StartHook* firstHook = nullptr;

std::string NameForLog(const Object& object) {
  if (auto* component = dynamic_cast<const Component*>(&object)) {
    const TypeInfo* type = TypeRegistry::Of(object);
    return component->Owner().PathInScene() + (type ? " " + type->FullName() : "");
  }
  if (auto* sceneObject = dynamic_cast<const SceneObject*>(&object))
    return sceneObject->PathInScene();
  if (auto* asset = dynamic_cast<const Asset*>(&object))
    return asset->Path().empty() ? asset->Name() : asset->Path();
  return "";
}

// "pt_BR.UTF-8" is "pt-BR". The first variable that is set decides, as for other programs.
std::string LanguageOfTheUser() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    // A variable that is set but empty counts as not set.
    if (!value || !*value) continue;
    std::string language(value);
    // Without a "." or "@" the search gives npos, and the minimum keeps the whole string.
    // "sr_RS@latin" becomes "sr_RS".
    language.resize(std::min(language.find_first_of(".@"), language.size()));
    std::ranges::replace(language, '_', '-');
    // "C" and "C.UTF-8" are both "C" by now, too short for a language, and so become "en".
    return language.size() < 2 || language == "POSIX" ? "en" : language;
  }
  return "en";
}

void FindDeviceFacts() {
  DeviceFacts& facts = DeviceInfo::Change();
  facts.language = LanguageOfTheUser();
  std::error_code error;
  // The link's target ends in the zone's name: "/usr/share/zoneinfo/Europe/Berlin" gives
  // "Europe/Berlin", as "zoneinfo/" has 9 letters. With the error code nothing is thrown; a
  // missing link leaves an empty string and so "UTC".
  std::string zone = std::filesystem::read_symlink("/etc/localtime", error).string();
  size_t name = zone.find("zoneinfo/");
  facts.timeZone = name == std::string::npos ? "UTC" : zone.substr(name + 9);
  std::ifstream memory("/proc/meminfo");
  std::string word;
  long kilobytes = 0;
  // The first line reads like "MemTotal: 16384000 kB", which gives 16000 megabytes.
  if (memory >> word >> kilobytes) facts.systemMemory = static_cast<int>(kilobytes / 1024);
}

// True on the main thread while it reads input or draws. Only then is the screen used, and no trade
// is half done.
thread_local bool t_usesScreen = false;

// If the screen goes before the game, as at a logout, Xlib calls exit() from within. Static objects
// that were made after the game's start have ended by now; saving needs none of them.
void SaveAtExit() {
  // The flag belongs to each thread, so an exit() on another thread finds it false and leaves the
  // saving alone.
  if (t_usesScreen) Commit::Finish();
}

void PrepareForExit() {
  using Order = std::numeric_limits<int>;
  // The lowest and highest order put the two changes around everything else in the slot.
  for (FrameSlot slot : {FrameSlot::Input, FrameSlot::Draw}) {
    FrameLoop::Add(
        slot, [] { t_usesScreen = true; }, Order::min());
    FrameLoop::Add(
        slot, [] { t_usesScreen = false; }, Order::max());
  }
  // A static is initialized once, so several runs in one process register the handler only once.
  static const int registered = std::atexit(&SaveAtExit);
  static_cast<void>(registered);
}

}  // namespace

EngineModule::EngineModule(StartOrder moduleOrder, const char* moduleName, bool (*startModule)(),
                           void (*stopModule)())
    : order(moduleOrder),
      name(moduleName),
      start(startModule),
      stop(stopModule),
      next(firstModule) {
  // Nothing unlinks a module, so it has to live as long as the process.
  firstModule = this;
}

StartHook::StartHook(StartMoment hookMoment, void (*runHook)())
    : moment(hookMoment), run(runHook), next(firstHook) {
  firstHook = this;
}

void RunStartHooks(StartMoment moment) {
  // The list is not sorted: hooks of the same moment run from the last constructed to the first,
  // so one must not count on another.
  for (StartHook* hook = firstHook; hook; hook = hook->next) {
    if (hook->moment != moment) continue;
    // A hook that throws is logged, and the rest still run.
    try {
      hook->run();
    } catch (const std::exception& error) {
      Log::Error(std::string("start-up code failed: ") + error.what());
    }
  }
}

bool Application::Start(const StartOptions& options) {
  s_application->options = options;
  // Set before anything can fail, so that Stop also cleans up after a Start that returned false.
  s_application->started = true;
  Log::SetNamer(&NameForLog);
  Files::SetContentFolder(options.contentFolder);
  if (!options.dataFolder.empty()) Files::SetPersistentFolder(options.dataFolder);
  Commit::Recover();
  Random::ResetGlobal(options.seed ? *options.seed : StrongRandomSeed());
  if (!DeviceInfo::IsSupplied()) FindDeviceFacts();
  if (!options.deviceFile.empty()) {
    if (!DeviceInfo::Read(options.deviceFile)) return false;
    // Once the facts count as supplied, the graphics module no longer replaces them with those of
    // this machine.
    DeviceInfo::Supply(DeviceInfo::Facts());
  }

  Template::AddKind();
  std::vector<EngineModule*> modules;
  for (EngineModule* module = firstModule; module; module = module->next) modules.push_back(module);
  // Modules with the same order may start in any sequence, as this sort is not stable.
  std::ranges::sort(modules, {}, &EngineModule::order);
  const ProjectSettings& settings = ProjectSettings::Get();
  // Only fills a gap; a version that came with the device's facts stays.
  if (DeviceInfo::Facts().version.empty()) DeviceInfo::Change().version = settings.version;
  Layers::Set(settings.layers, settings.ignoringLayers);
  for (EngineModule* module : modules) {
    if (module->start && !module->start()) {
      Log::Error(std::string("the game cannot run without ") + module->name);
      return false;
    }
    // Reached only after a successful start, so Stop never ends a module that did not start.
    s_application->running.push_back(module);
  }
  // By now all modules run, so even the earliest hooks can use them.
  RunStartHooks(StartMoment::BeforeAnything);
  RunStartHooks(StartMoment::BeforeFirstScene);
  if (!options.scene.empty())
    Scenes::Load(options.scene);
  else if (Scenes::Count() > 0)
    Scenes::Load(0);
  PrepareForExit();
  return true;
}

void Application::Stop() {
  if (!s_application->started) return;
  // Comes before OnQuit, so that components which ask already learn that the game is quitting.
  s_application->quitting = true;
  s_application->started = false;
  World::ForEachComponent(
      [](Component& component) { Guarded(&component, [&component] { component.OnQuit(); }); });
  Scenes::EndAll();
  World::RunDestructions();
  TaskSchedule::StopAll();
  Commit::Finish();  // including what the scenes have saved as they ended
  MainThread::DropPosted();
  auto& running = s_application->running;
  // Backwards, so a module ends before those that started ahead of it. The test comes before the
  // decrement, which keeps the unsigned index from wrapping when nothing runs.
  for (size_t i = running.size(); i-- > 0;)
    if (running[i]->stop) running[i]->stop();
  // Resources may outlive the window's context; GpuObject::Id is 0 by then, so freeing them calls
  // no OpenGL.
  Resources::Clear();
  // Has to be last, since the session and its list of modules are used up to here.
  RunStaticBase::ResetAll();
}

bool Application::IsPlaying() { return s_application->started && !s_application->quitting; }
// Only raises the flag; scenes and modules end in Stop.
void Application::Quit() { s_application->quitting = true; }
bool Application::IsQuitting() { return s_application->quitting; }
const StartOptions& Application::Options() { return s_application->options; }
bool Application::IsDeveloper() { return s_application->options.developer; }

void Application::SetPaused(bool paused) {
  if (s_application->paused == paused) return;
  // Changed before the components are told, so IsPaused already gives the new answer inside
  // OnPause.
  s_application->paused = paused;
  World::ForEachComponent([paused](Component& component) {
    Guarded(&component, [&component, paused] { component.OnPause(paused); });
  });
  World::Raise(s_application->pausedEvent, paused);
  // Follows the callbacks, so that what they save on a pause is finished, too.
  if (paused) Commit::Finish();
}
bool Application::IsPaused() { return s_application->paused; }

void Application::SetFocused(bool focused) {
  if (s_application->focused == focused) return;
  s_application->focused = focused;
  World::ForEachComponent([focused](Component& component) {
    Guarded(&component, [&component, focused] { component.OnFocus(focused); });
  });
  World::Raise(s_application->focusedEvent, focused);
}
bool Application::IsFocused() { return s_application->focused; }
Event<bool>& Application::PausedEvent() { return s_application->pausedEvent; }
Event<bool>& Application::FocusedEvent() { return s_application->focusedEvent; }

int Application::TargetFrameRate() { return s_application->targetFrameRate; }
void Application::SetTargetFrameRate(int framesPerSecond) {
  s_application->targetFrameRate = framesPerSecond;
}
bool Application::VerticalSync() { return s_application->verticalSync; }
void Application::SetVerticalSync(bool on) { s_application->verticalSync = on; }

void Application::SetAddressOpener(std::function<bool(const std::string&)> opener) {
  s_application->opener = std::move(opener);
}

bool Application::OpenAddress(const std::string& address) {
  bool isKnown = address.starts_with("http://") || address.starts_with("https://") ||
                 address.starts_with("mailto:");
  if (!isKnown) {
    Log::Warning("only web and mail addresses are opened, not '" + address + "'");
    return false;
  }
  if (s_application->opener) return s_application->opener(address);
  // The address is one argument of the program; no shell ever reads it.
  std::string copy = address;
  // The arguments must be writable characters, hence an array and a copy instead of constants.
  char program[] = "xdg-open";
  char* arguments[] = {program, copy.data(), nullptr};
  pid_t child;
  if (posix_spawnp(&child, program, nullptr, nullptr, arguments, environ) != 0) {
    Log::Warning("no program opens '" + address + "'");
    return false;
  }
  // Someone has to wait for the child, or it would stay as a zombie after its end. A thread does
  // it so that the game does not stand still.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}
