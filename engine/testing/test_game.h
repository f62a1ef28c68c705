#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/scenes.h"

// Starts the real engine in the test's process, with a clock turned by hand, and stops it at the
// end. The test fails on every logged error that it did not announce, and on whatever is left
// after the stop.
//   TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Box"}]})"}}});
//   game.Frames(3);
class TestGame {
 public:
  struct Setup {
    // Content of this test; the first scene is a.scene.json.
    std::map<std::string, std::string> files = {};
    bool gameContent = false;  // the game's own content instead
    std::string scene = {};    // else the first one
    ScreenMode screen = ScreenMode::None;
    bool drawsOnlyKept = false;  // no frame but those that Keep wants
    int width = 1280, height = 720;
    std::optional<uint64_t> seed = 1;
    int64_t date = 1767225600000;  // UTC in milliseconds: 2026-01-01
    std::optional<DeviceFacts> device = {};
    bool developer = false;
    std::vector<std::string> expectedErrors = {};  // a part of each
    std::string dataFolder = {};                   // outlives the game; else it has one of its own
  };

  TestGame() : TestGame(Setup{}) {}
  explicit TestGame(Setup setup);
  ~TestGame();

  void Restart();  // quits and starts again on the same data folder
  void Restart(const std::function<void()>& betweenRuns);

  void Frame(double seconds = 1.0 / 60);
  void Frames(int count, double seconds = 1.0 / 60);
  void Seconds(double seconds);  // in frames of 1/60 s
  // Runs until the condition holds; false when the limit in seconds is reached first.
  bool Until(const std::function<bool()>& condition, double limit = 10);
  // The same for work on other threads: really waits a millisecond a frame.
  bool UntilReal(const std::function<bool()>& condition, double limit = 10);

  // Taps the middle of something in the interface, as a finger does.
  void Tap(const Ref<SceneObject>& target, double seconds = 0.6);
  void Tap(std::string_view path, double seconds = 0.6) { Tap(Find(path), seconds); }

  Ref<SceneObject> Find(std::string_view path) const { return Scenes::FindObject(path); }
  template <class T>
  Ref<T> Get(std::string_view path) const {
    Ref<SceneObject> object = Find(path);
    return object ? object->Get<T>() : Ref<T>();
  }

  // Saves a picture for people to look at, if KEYFIELD_PICTURES names a folder.
  void Keep(const std::string& name);

  void ExpectError(std::string part) { _setup.expectedErrors.push_back(std::move(part)); }
  const std::vector<LogLine>& Lines() const { return _lines; }
  int CountLines(std::string_view part) const;

  static std::string ProjectFolder();  // where content/ stands
  const std::string& DataFolder() const { return _dataFolder; }
  const std::string& ContentFolder() const { return _contentFolder; }
  void SetDate(int64_t utcMilliseconds);
  // Counts from the next start on.
  void SetDevice(std::optional<DeviceFacts> device) { _setup.device = std::move(device); }

 private:
  void Start();
  void Stop();

  Setup _setup;
  std::string _folder, _dataFolder, _contentFolder;
  std::vector<LogLine> _lines;
  int _objectsBefore = 0, _handlersBefore = 0;
  bool _running = false;
};
