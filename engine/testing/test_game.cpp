/*
 * Runs the engine inside a test. The constructor lays out a temporary content folder, and Start
 * sets the clock, listens to the log and launches the application. From then on time moves only
 * through Frame, which the waiting and tapping methods call as well. Stop compares the numbers of
 * live objects and handlers with those that Start noted, and Restart is a Stop and a Start on the
 * same folders.
 */
#include "engine/testing/test_game.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/task.h"
#include "engine/input/input_script.h"
#include "engine/render/capture.h"
#include "engine/render/window.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/rect_transform.h"

// What the graphics driver keeps for itself is no leak of ours. Newer versions of Mesa have all
// drivers in libgallium.
extern "C" const char* __lsan_default_suppressions();
// The leak sanitizer looks this function up by its name; a build without it has no caller.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:swrast_dri.so\nleak:libgallium\n";
}
// The leak check would guess where the driver keeps what belongs to a thread, and once in some
// thousand runs it guesses wrong and crashes.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

std::string TestGame::ProjectFolder() { return KEYFIELD_SOURCE; }

TestGame::TestGame(Setup setup) : _setup(std::move(setup)) {
  std::string pattern = std::filesystem::temp_directory_path().string() + "/keyfield-XXXXXX";
  // Fills in the six X in place, so each game has a folder of its own.
  _folder = mkdtemp(pattern.data());
  _dataFolder = _setup.dataFolder.empty() ? _folder + "/data" : _setup.dataFolder;
  _contentFolder = _setup.gameContent ? ProjectFolder() + "/content" : _folder + "/content";
  for (const auto& [path, text] : _setup.files) Files::Write(_contentFolder + "/" + path, text);
  if (!_setup.gameContent) {
    // Small scenes can use the game's art, unless the test brings a folder of the same name.
    std::error_code exists;
    std::filesystem::create_directories(_contentFolder);
    for (const char* folder : {"fonts", "images", "shaders", "text"})
      std::filesystem::create_directory_symlink(ProjectFolder() + "/content/" + folder,
                                                _contentFolder + "/" + folder, exists);
  }
  if (!_setup.gameContent && !_setup.files.contains("project.json")) {
    std::string scenes;
    // The map is sorted by path, so a.scene.json comes before b.scene.json in the list, whatever
    // order the test wrote them in.
    for (const auto& [path, text] : _setup.files)
      if (path.ends_with(".scene.json")) scenes += (scenes.empty() ? "\"" : ", \"") + path + "\"";
    if (scenes.empty()) {
      scenes = "\"empty.scene.json\"";
      Files::Write(_contentFolder + "/empty.scene.json", R"({"objects": []})");
    }
    Files::Write(_contentFolder + "/project.json",
                 R"({"type": "ProjectSettings", "version": "1.1", "scenes": [)" + scenes + "]}");
  }
  Start();
}

TestGame::~TestGame() {
  // The engine ends before the folder it works in is removed.
  Stop();
  std::error_code error;
  // Deletes the links to the game's art, not the art, since remove_all does not follow symbolic
  // links.
  std::filesystem::remove_all(_folder, error);
}

static const char* PictureFolder() { return std::getenv("KEYFIELD_PICTURES"); }

void TestGame::Keep(const std::string& name) {
  if (!PictureFolder()) return;
  // Nothing has been drawn so far in this mode, so one frame is drawn for the picture. It moves
  // the game on by 1/60 s.
  if (_setup.drawsOnlyKept) {
    Window::SetDraws(true);
    Frame();
    Window::SetDraws(false);
  }
  Capture::Frame().SavePng(std::string(PictureFolder()) + "/" + name + ".png");
}

void TestGame::Start() {
  // Taken before the engine makes anything, as the measure for Stop.
  _objectsBefore = Object::LiveCount();
  _handlersBefore = HandlerList::LiveCount();
  Log::SetListener([this](const LogLine& line) {
    _lines.push_back(line);
    if (line.level != LogLevel::Error) return;
    // A part may stand anywhere in the text and covers any number of errors. An announced error
    // that never comes is no failure.
    for (const std::string& expected : _setup.expectedErrors)
      if (line.text.find(expected) != std::string::npos) return;
    ADD_FAILURE() << "unannounced error: " << line.text << " (" << line.context << ")";
  });
  Clock::Current().handTurnedRealTime = 0;
  // Every start goes back to the date of the setup, even after SetDate.
  Clock::Current().handTurnedUtc = _setup.date;
  StartOptions options;
  options.contentFolder = _contentFolder;
  options.dataFolder = _dataFolder;
  options.scene = _setup.scene;
  options.seed = _setup.seed;
  options.developer = _setup.developer;
  // Kept pictures need a screen to draw on, but only when there is a folder to save them in.
  options.screen = _setup.drawsOnlyKept && PictureFolder() ? ScreenMode::OffScreen : _setup.screen;
  options.width = _setup.width;
  options.height = _setup.height;
  if (_setup.device) DeviceInfo::Supply(*_setup.device);
  _running = Application::Start(options);
  EXPECT_TRUE(_running);
  Window::SetDraws(!_setup.drawsOnlyKept);
  // The first scene is read by another thread.
  if (_running) UntilReal([] { return static_cast<bool>(Scenes::Active()); });
}

// The assertion returns at once when the target is missing or inactive, so no click goes to a
// wrong place. The frames afterwards, 36 for the default 0.6 s, let the interface react.
void TestGame::Tap(const Ref<SceneObject>& target, double seconds) {
  ASSERT_TRUE(target && target->ActiveInHierarchy());
  const RectTransform& rect = *target->GetRect();
  InputScript::Click(Vec2(rect.PointToWorld(Vec3(rect.LocalRect().Center(), 0))));
  Seconds(seconds);
}

// Does nothing when the game is not running, so the destructor may call it in any state. The
// number of objects must match exactly, while handlers may have become fewer. The listener goes
// last, so errors logged during the stop count too.
void TestGame::Stop() {
  if (!_running) return;
  _running = false;
  Application::Stop();
  EXPECT_EQ(Object::LiveCount(), _objectsBefore) << "objects left after the stop";
  EXPECT_LE(HandlerList::LiveCount(), _handlersBefore) << "subscriptions left after the stop";
  EXPECT_EQ(TaskCore::RunningCount(), 0) << "tasks left after the stop";
  Log::SetListener(nullptr);
}

void TestGame::Restart() {
  Restart([] {});
}

// The function runs while the engine is stopped and the folders still stand, which is the time to
// change files or the device.
void TestGame::Restart(const std::function<void()>& betweenRuns) {
  Stop();
  betweenRuns();
  Start();
}

void TestGame::Frame(double seconds) {
  Clock::State& clock = Clock::Current();
  // Whole milliseconds: a frame of 1/60 s adds 16. A negative date means that the clock is not
  // turned by hand, and it is left alone.
  if (clock.handTurnedUtc >= 0) clock.handTurnedUtc += static_cast<int64_t>(seconds * 1000);
  FrameLoop::RunFrame(seconds);
}

void TestGame::Frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) Frame(seconds);
}

// Rounds to the nearest frame: 0.6 s gives 36 frames, 0.01 s gives one.
void TestGame::Seconds(double seconds) { Frames(static_cast<int>(seconds * 60 + 0.5)); }

// The limit is game time: 10 seconds are at most 600 frames, however fast they run. The condition
// is checked before each frame and once after the last.
bool TestGame::Until(const std::function<bool()>& condition, double limit) {
  for (int frame = 0; frame < static_cast<int>(limit * 60); ++frame) {
    if (condition()) return true;
    Frame();
  }
  return condition();
}

// Here the limit is real time. The frames have length 0, so the engine can take up finished work
// while the game's time stands still.
bool TestGame::UntilReal(const std::function<bool()>& condition, double limit) {
  Stopwatch watch;
  while (!condition()) {
    if (watch.Seconds() > limit) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Frame(0);
  }
  return true;
}

// Counts lines, not occurrences, over all runs since the constructor, as a restart does not clear
// them.
int TestGame::CountLines(std::string_view part) const {
  int count = 0;
  for (const LogLine& line : _lines) count += line.text.find(part) != std::string::npos;
  return count;
}

void TestGame::SetDate(int64_t utcMilliseconds) {
  Clock::Current().handTurnedUtc = utcMilliseconds;
}
