#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/render/capture.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"

namespace {

constexpr char kHelp[] = R"(keyfield [OPTIONS]

  --scene NAME      start in this scene
  --frames N        quit after N frames
  --shot FILE.png   save a picture of the last frame
  --data FOLDER     keep saves and preferences here
  --seed N          make chance repeatable
  --device FILE     read the facts about the device from a file
  --content FOLDER  play another copy of content/
  --developer       F1 opens a debug panel; allows test keys and developer scenes
  --help            show this text
)";

struct Arguments {
  StartOptions start;
  int64_t frames = -1;  // below 0: until the player quits
  std::string shot;
};

// Returns what is wrong with the arguments, or an empty text.
std::string Read(int count, char** words, Arguments& arguments) {
  for (int i = 1; i < count; ++i) {
    const std::string option = words[i];
    if (option == "--developer") {
      arguments.start.developer = true;
      continue;
    }
    const bool hasValue = i + 1 < count;
    const std::string value = hasValue ? words[++i] : "";
    if (option == "--scene") {
      arguments.start.scene = value;
    } else if (option == "--shot") {
      arguments.shot = value;
    } else if (option == "--data") {
      arguments.start.dataFolder = value;
    } else if (option == "--content") {
      arguments.start.contentFolder = value;
    } else if (option == "--device") {
      arguments.start.deviceFile = value;
    } else if (option == "--frames" || option == "--seed") {
      std::optional<int64_t> number = NumberText::ParseWhole(value);
      if (!number || *number < 0) return option + " needs a whole number";
      if (option == "--frames")
        arguments.frames = *number;
      else
        arguments.start.seed = static_cast<uint64_t>(*number);
    } else {
      return "there is no option " + option;
    }
    if (!hasValue) return option + " needs a value";
  }
  // The game's own scenes are given by name, developers' scenes by file.
  if (arguments.start.scene.ends_with(".scene.json") && !arguments.start.developer)
    return "scenes given by their file need --developer";
  return {};
}

// Searches upwards from the program's own folder, whatever the current folder is.
std::string FindContent() {
  std::error_code error;
  std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error);
  while (folder.has_relative_path()) {
    folder = folder.parent_path();
    if (Files::Exists(folder / "content/project.json")) return folder / "content";
  }
  return "content";
}

bool HasScreen() { return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"); }

// Returns the most frames per second. If vertical sync keeps the rate by itself, the limit lies a
// little higher: an equal one drifts against the screen, and now and then a frame comes too late.
double FrameLimit() {
  const double rate = Application::TargetFrameRate();
  const double higher = 1.03 * rate;
  const bool isScreenFaster = DeviceInfo::Facts().refreshRate > higher;
  return Application::VerticalSync() && !isScreenFaster ? higher : rate;
}

// Returns false when the first scene cannot be loaded. With --frames and no screen every frame
// lasts exactly 1/60 s, so each run is the same.
bool Play(const Arguments& arguments) {
  bool steady = arguments.frames >= 0 && arguments.start.screen == ScreenMode::OffScreen;
  if (steady) Clock::Current().handTurnedRealTime = 0;
  while (Scenes::IsLoading() && !Application::IsQuitting()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    FrameLoop::RunFrame(0);
  }
  if (!Scenes::Active()) return Application::IsQuitting();
  bool hasSwitched = false;
  Scenes::LoadedEvent().Add(nullptr, [&hasSwitched](Ref<Scene>) { hasSwitched = true; });
  Stopwatch watch;
  for (int64_t frame = 0; frame != arguments.frames && !Application::IsQuitting(); ++frame) {
    if (Application::IsPaused()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      FrameLoop::RunFrame(0);  // only checks whether the window is back
      watch.Restart();
      continue;
    }
    double passed = watch.Seconds();
    const double limit = FrameLimit();
    if (!steady && limit > 0 && passed < 1 / limit) {
      std::this_thread::sleep_for(std::chrono::duration<double>(1 / limit - passed));
      passed = watch.Seconds();
    }
    watch.Restart();
    FrameLoop::RunFrame(steady ? 1.0 / 60 : passed);
    // The time of a scene switch is left out of the next frame: fades and bars must not jump.
    if (std::exchange(hasSwitched, false)) watch.Restart();
  }
  return true;
}

// Reports the reason in the terminal, and in a message box for players who started without one.
int GiveUp(const std::string& reason) {
  std::fputs((reason + "\n").c_str(), stderr);
  if (HasScreen()) Window::ShowMessage(reason);
  return 1;
}

}  // namespace

int main(int count, char** words) {
  if (std::find(words, words + count, std::string_view("--help")) != words + count)
    return std::fputs(kHelp, stdout) < 0;
  Arguments arguments;
  arguments.start.contentFolder = FindContent();
  if (std::string error = Read(count, words, arguments); !error.empty()) {
    std::fputs((error + "; keyfield --help lists all options\n").c_str(), stderr);
    return 2;
  }
  std::signal(SIGPIPE, SIG_IGN);  // keep running when nobody reads the output any more
  if (!Files::Exists(arguments.start.contentFolder + "/project.json"))
    return GiveUp("Keyfield finds no content in " + arguments.start.contentFolder);
  Files::SetPersistentFolder(arguments.start.dataFolder);
  if (FileResult rights = Commit::CheckRights(); !rights)
    return GiveUp("Keyfield can't write its saves in " + Files::PersistentFolder() + ":\n" +
                  rights.error);
  // Two games on one folder would overwrite each other's progress.
  if (!Files::LockPersistentFolder())
    return GiveUp("Keyfield is open already with the saves in " + Files::PersistentFolder());
  if (!HasScreen()) arguments.start.screen = ScreenMode::OffScreen;
  if (!Application::Start(arguments.start)) return 1;
  bool played = Play(arguments);
  bool saved = arguments.shot.empty() || Capture::Frame().SavePng(arguments.shot);
  Application::Stop();
  return played && saved ? 0 : 1;
}
