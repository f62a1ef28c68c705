// Measures how long key fields take to build, to press and to draw. Prints JSON with the median and
// the 99th percentile of many runs.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/detail_group.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/testing/count_allocations.h"
#include "game/key_field/keyboard.h"
#include "game/key_field/keyboard_manager.h"
#include "game/key_field/press_tracker.h"

namespace Game {
namespace {

using Json = nlohmann::ordered_json;

// 256 keys are the 16 x 16 of a default field; the loops over single keys rely on that. At 1/60 s
// a frame, 600 frames are ten seconds of game time.
constexpr int kRuns = 15, kFields = 48, kKeysPerField = 256, kFramesPerRun = 600;
constexpr float kFieldLength = 14.4f, kTopSpeed = 62.9f;  // metres, metres a second
constexpr double kFrame = 1.0 / 60;

class Samples {
 public:
  void Add(double value) { _values.push_back(value); }
  // Takes the value at the nearest rank. Of 15 values, 0.5 gives 7.5 and so index 7, the middle
  // one; 0.99 gives 14.36 and so index 14, the largest. There must be at least one value, because
  // the size less one would wrap around.
  double At(double share) const {
    std::vector<double> sorted = _values;
    std::ranges::sort(sorted);
    return sorted[static_cast<size_t>(share * static_cast<double>(sorted.size() - 1) + 0.5)];
  }
  double Median() const { return At(0.5); }
  Json ToJson() const { return {{"median", Median()}, {"p99", At(0.99)}}; }

 private:
  std::vector<double> _values;
};

double MicrosecondsOf(const std::function<void()>& work) {
  Stopwatch watch;
  work();
  return watch.Seconds() * 1e6;
}

// The game's content with a scene of its own.
class World {
 public:
  explicit World(const Json& objects) {
    namespace fs = std::filesystem;
    // mkdtemp writes the folder's real name over the six X, so the pattern has to be a string that
    // can be changed.
    std::string pattern = fs::temp_directory_path().string() + "/keyfield-XXXXXX";
    _folder = mkdtemp(pattern.data());
    // Links the content instead of copying it. The project file is left out because one that names
    // only the scene made here takes its place.
    for (const auto& entry : fs::directory_iterator(KEYFIELD_SOURCE "/content"))
      if (entry.path().filename() != "project.json")
        fs::create_symlink(entry.path(), _folder / entry.path().filename());
    Files::Write(_folder / "project.json",
                 R"({"type": "ProjectSettings", "scenes": ["a.scene.json"]})");
    Files::Write(_folder / "a.scene.json", Json{{"objects", objects}}.dump());

    StartOptions options;
    options.contentFolder = _folder;
    options.dataFolder = _folder / "data";
    // A fixed seed gives each run the same random numbers.
    options.seed = 1;
    options.screen = ScreenMode::OffScreen;
    Clock::Current().handTurnedRealTime = 0;
    if (!Application::Start(options)) std::exit(1);
    // Drawing stays off, so that building and pressing are timed without it; MeasureDraw turns it
    // on for itself.
    Window::SetDraws(false);
    while (!Scenes::Active()) FrameLoop::RunFrame(0);
  }
  // Reads the key's model and pictures, so that fields are timed without them.
  static double LoadKeyAssets() {
    return MicrosecondsOf([] { Keyboard_Key_Source::Get(false); });
  }
  ~World() {
    // Stops first, as the data folder lies inside the folder that is then deleted. Deleting
    // removes the links but not the content they point to.
    Application::Stop();
    std::filesystem::remove_all(_folder);
  }
  std::vector<Ref<Keyboard>> Fields() const { return Scenes::FindAll<Keyboard>(); }

 private:
  std::filesystem::path _folder;
};

// Two columns of fields, as on the course.
Json MakeFields(int count, const Json& size = {16, 16}) {
  Json fields = Json::array();
  // Even numbers go left and odd ones right, two to a row. Field 3 lies at x = 0.5 * 14.4 = 7.2
  // and z = 1.5 * 14.4 = 21.6.
  for (int i = 0; i < count; ++i)
    fields.push_back({{"name", "Field " + std::to_string(i + 1)},
                      {"template", "course/field.template.json"},
                      {"position",
                       {(static_cast<float>(i % 2) - 0.5f) * kFieldLength, 0,
                        (static_cast<float>(i / 2) + 0.5f) * kFieldLength}},
                      {"components",
                       {{{"type", "Game.Keyboard"},
                         {"_bakeSeed", i},
                         {"_layoutGrid", {{"_fieldSize", size}}}}}}});
  return fields;
}

// With a manager, which builds nothing until it is asked to.
Json MakeManagedFields(int count, const Json& size = {16, 16}) {
  Json objects = MakeFields(count, size), names = Json::array();
  // The manager refers to its fields by name, so each field needs a name of its own.
  for (const Json& field : objects) names.push_back(field["name"]);
  objects.push_back({{"name", "Keys"},
                     {"components",
                      {{{"type", "Game.Keyboard_Manager"},
                        {"_autoLoadOnStart", false},
                        {"_keyboards", names}}}}});
  return objects;
}

// ---- Building

Json MeasureBuild(int count, const Json& size) {
  Samples assets, total, perKeys, perVertex, bytes;
  for (int run = 0; run < kRuns; ++run) {
    // Each run gets a new world, so that it starts with fields that are not built yet.
    World world(MakeManagedFields(count, size));
    assets.Add(World::LoadKeyAssets() / 1000);
    // The statistics are those of the last frame. One frame before the build and one after it are
    // needed for the difference in bytes to show what the build added.
    FrameLoop::RunFrame(kFrame);
    int64_t bytesBefore = DrawStatistics::Last().gpuBytes;
    double time = MicrosecondsOf([&] {
      for (const Ref<Keyboard>& field : world.Fields()) field->TryBuildRuntime();
      // Letting go of the shared buffers is part of the timed work.
      Keyboard::ReleaseMeshBuildBuffers();
    });
    FrameLoop::RunFrame(kFrame);
    double keys = count * size[0].get<double>() * size[1].get<double>();
    total.Add(time / 1000);
    // 48 fields have 12288 keys; if they took 48 ms, this would be 48 / 12288 * 256 = 1 ms.
    perKeys.Add(time / 1000 / keys * kKeysPerField);
    perVertex.Add(time * 1000 / keys /
                  static_cast<double>(Keyboard_Key_Source::Get(false)->triangles.size()));
    bytes.Add(static_cast<double>(DrawStatistics::Last().gpuBytes - bytesBefore) / keys);
  }
  return {{"ms", total.ToJson()},
          {"ms_per_256_keys", perKeys.ToJson()},
          {"ns_per_vertex", perVertex.ToJson()},
          {"gpu_bytes_per_key", bytes.Median()},
          {"ms_for_assets_before", assets.ToJson()}};
}

// The parts of building a field of 256 keys.
Json MeasureBuildParts() {
  World world(MakeManagedFields(1));
  const Keyboard_Key_Source& source = *Keyboard_Key_Source::Get(false);
  // Made once outside the loop, so that only the copying of the template for each key is timed.
  const auto key = Keyboard_Mesh_Math::BuildGridKeyTemplate(source, source.baseLocalFromKey);
  Samples append, upload, textures;
  Keyboard_Mesh_Buffers buffers;
  // Within a run the order matters: MakeMesh works on what the appending has just put into the
  // buffers. With 60 samples the 99th percentile is the second largest, at index 58, and not the
  // largest as with 15.
  for (int run = 0; run < kRuns * 4; ++run) {
    append.Add(MicrosecondsOf([&] {
      buffers.Begin(kKeysPerField * key.size());
      // Lays the keys out in rows of 16: key 37 gets column 5 and row 2. The last value given for
      // a key rises from 0 to 1 over the field.
      for (int i = 0; i < kKeysPerField; ++i)
        Keyboard_Mesh_Math::AppendKeyFromTemplate(
            key, Vec3(i % 16, 0, i / 16), {i % 26, Color::White, static_cast<float>(i) / 255},
            buffers);
    }));
    upload.Add(MicrosecondsOf([&] { buffers.MakeMesh(); }));
    textures.Add(MicrosecondsOf(
        [&] { Keyboard_Index_Texture<uint8_t>().CreateOrResizeAndClear(kKeysPerField); }));
  }
  return {{"append_us", append.ToJson()},
          {"upload_us", upload.ToJson()},
          {"textures_us", textures.ToJson()}};
}

// The longest time that a manager takes out of one frame while it builds the course.
Json MeasureLongestSlice(float budgetMs) {
  Samples longest, frames;
  for (int run = 0; run < kRuns; ++run) {
    World world(MakeManagedFields(kFields));
    // Read beforehand, so that loading the assets does not count as part of the longest slice.
    World::LoadKeyAssets();
    Ref<Keyboard_Manager> manager = Scenes::FindFirst<Keyboard_Manager>();
    Task<> pass;
    // The call itself already works until the task first waits, so it counts as the first slice.
    // If the task ends there, the result is one frame and the loop does not run.
    double slice = MicrosecondsOf([&] { pass = manager->LoadKeyboardsAsync({}, budgetMs); });
    int count = 1;
    // Later slices are timed as whole frames, so they include whatever else a frame does.
    for (; pass.IsRunning(); ++count)
      slice = std::max(slice, MicrosecondsOf([] { FrameLoop::RunFrame(kFrame); }));
    longest.Add(slice / 1000);
    frames.Add(count);
  }
  return {{"longest_ms", longest.ToJson()}, {"frames", frames.Median()}};
}

// ---- Pressing

// Runs back and forth along z.
class RailRunner : public Component, public IKB_SpeedSource {
 public:
  float speed = 0, from = 0, to = 0;

  void OnUpdate() override {
    Vec3 place = GetTransform().Position();
    place.z += speed * _direction * Clock::Delta();
    // The direction follows from the end that was passed and is not simply flipped. A runner still
    // outside in the next frame therefore keeps heading back instead of turning around again.
    if (place.z > to || place.z < from) _direction = place.z > to ? -1.0f : 1.0f;
    GetTransform().SetPosition(place);
  }
  // The trackers can read the speed here: at the top speed of 62.9 it is about 14 times the base
  // of 4.5.
  float CurrentSpeedMax() override { return speed; }
  float BaseSpeedMax() override { return 4.5f; }
  bool IsPlayer() override { return true; }

 private:
  float _direction = 1;
};

template <class Tracker>
void AddRunner(float x, float speed, float from, float to) {
  Ref<SceneObject> runner = SceneObject::Create("Runner");
  // With its centre at 0.3 and a radius of 0.5, the foot reaches 0.2 below the height at which the
  // fields are placed.
  runner->GetTransform().SetPosition({x, 0.3f, from});
  // Kinematic, so that RailRunner alone moves it and no force or gravity does.
  runner->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  runner->Add<SphereCollider>([](SphereCollider& foot) {
    foot.SetTrigger(true);
    foot.SetRadius(0.5f);
  });
  runner->Add<RailRunner>([&](RailRunner& rail) {
    rail.speed = speed;
    rail.from = from;
    rail.to = to;
  });
  // Added last, so that the body, the collider and the speed source are there when the tracker is
  // created.
  runner->Add<Tracker>();
}

struct PressLoad {
  int fields = kFields;
  // How far the runners go, apart from how many fields there are. The default covers the course:
  // 48 fields in two columns are 24 rows of 14.4 m, or 345.6 m.
  float length = kFieldLength * kFields / 2;
  int props = 0;
  bool presses = true;
};

// A frame sample is the mean of one run; the other numbers are means per frame over a single
// counting pass.
struct PressCost {
  Samples frame;  // microseconds
  double activeKeys = 0, uploads = 0, allocations = 0;
};

PressCost MeasurePressing(const PressLoad& load) {
  World world(MakeFields(load.fields));
  float end = load.length - 1;
  // Without presses the same runner moves with a plain component in the tracker's place. Taking
  // its time away from the others leaves the cost of pressing.
  if (load.presses)
    AddRunner<Keyboard_Vertex_CharacterPressTracker>(-3, kTopSpeed, 1, end);
  else
    AddRunner<MonoCached>(-3, kTopSpeed, 1, end);
  // The fixed seed gives the props the same places and speeds each time.
  Random random(7);
  for (int i = 0; i < load.props; ++i)
    AddRunner<ZTL_Keyboard_Vertex_ObjectPressTracker>(random.Range(-13.0f, -1.0f),
                                                      random.Range(2.0f, 9.0f), 1, end);
  // Twenty seconds of game time pass first, so that work done only at the start is not measured.
  for (int i = 0; i < kFramesPerRun * 2; ++i) FrameLoop::RunFrame(kFrame);

  PressCost cost;
  const std::vector<Ref<Keyboard>> fields = world.Fields();
  // Counting has a loop of its own, since looking at every key takes time that must stay out of
  // the timing below.
  for (int i = 0; i < kFramesPerRun; ++i) {
    long before = allocationCount;
    FrameLoop::RunFrame(kFrame);
    cost.allocations += static_cast<double>(allocationCount - before) / kFramesPerRun;
    cost.uploads += static_cast<double>(DrawStatistics::Last().textureUploads) / kFramesPerRun;
    for (const Ref<Keyboard>& field : fields)
      for (int key = 0; key < kKeysPerField; ++key)
        cost.activeKeys += field->GetKeyPressAmount01(key) > 0 ? 1.0 / kFramesPerRun : 0;
  }
  // Each sample is the mean of 600 frames, so the 99th percentile compares whole runs and hardly
  // shows a single slow frame.
  for (int run = 0; run < kRuns; ++run)
    cost.frame.Add(MicrosecondsOf([] {
                     for (int i = 0; i < kFramesPerRun; ++i) FrameLoop::RunFrame(kFrame);
                   }) /
                   kFramesPerRun);
  return cost;
}

// The cost of a key is what a frame takes beyond the idle one, shared among the pressed keys: 130
// against 100 microseconds with 60 keys down gives 500 ns.
Json ToJson(const PressCost& cost, const PressCost& idle) {
  return {
      {"us_per_frame", cost.frame.ToJson()},
      {"active_keys", cost.activeKeys},
      {"ns_per_active_key", (cost.frame.Median() - idle.frame.Median()) * 1000 / cost.activeKeys},
      {"uploads_per_frame", cost.uploads},
      {"allocations_per_frame", cost.allocations}};
}

Json MeasurePress() {
  PressCost idle = MeasurePressing({.presses = false});
  PressCost runner = MeasurePressing({}), crowd = MeasurePressing({.props = 20});
  // Both runners stay on the length of one field, and only the number of fields around them
  // differs. A ratio near 1 means that fields nobody steps on cost little.
  PressCost onOne = MeasurePressing({.fields = 1, .length = kFieldLength});
  PressCost amongMany = MeasurePressing({.length = kFieldLength});
  return {{"without_pressing_us_per_frame", idle.frame.ToJson()},
          {"runner", ToJson(runner, idle)},
          {"runner_and_20_props", ToJson(crowd, idle)},
          {"48_fields_over_1_field", amongMany.frame.Median() / onOne.frame.Median()}};
}

// ---- Drawing

Json MeasureDrawing() {
  Samples time;
  for (int run = 0; run < kRuns + 2; ++run) {
    double frame = MicrosecondsOf([] { FrameLoop::RunFrame(kFrame); }) / 1000;
    if (run >= 2) time.Add(frame);  // the first ones prepare shaders
  }
  // The draw calls are those of the last frame, while the time covers all the runs kept.
  return {{"ms", time.ToJson()}, {"draw_calls", DrawStatistics::Last().drawCalls}};
}

Json MeasureDraw() {
  Json objects = MakeFields(kFields);
  objects.push_back(
      {{"name", "Camera"},
       {"position", {0, 3, 0}},
       {"rotation", {12, 0, 0}},
       {"components",
        {{{"type", "Camera"}, {"isMain", true}, {"fieldOfView", 40}, {"far", 400}}}}});
  objects.push_back(
      {{"name", "Sun"}, {"rotation", {42, -48, 0}}, {"components", {{{"type", "Sun"}}}}});
  World world(objects);
  FrameLoop::RunFrame(kFrame);
  Window::SetDraws(true);
  Json result;
  result["culled"] = MeasureDrawing();
  // The same world is used for all three measurements and nothing is turned on again, so their
  // order matters.
  for (const Ref<Keyboard>& field : world.Fields()) field->Get<DetailGroup>()->SetEnabled(false);
  result["not_culled"] = MeasureDrawing();

  Ref<ZTL_Key> original = Template::Load("course/key.template.json")->Get<ZTL_Key>();
  // Replaces each field by a separate object for each key, 12288 in all. The places are read from
  // the field before it is switched off, and switching it off keeps its keys from being drawn
  // twice.
  for (const Ref<Keyboard>& field : world.Fields()) {
    for (int key = 0; key < kKeysPerField; ++key) {
      Vec3 place;
      Quat rotation;
      field->TryGetKeyWorldPose(key, place, rotation);
      Clone(original, {.position = place})->Bake("k", Color::White);
    }
    field->Owner().SetActive(false);
  }
  result["one_object_per_key"] = MeasureDrawing();
  return result;
}

}  // namespace
}  // namespace Game

// Measures one thing after another, each in worlds of its own, and prints only at the end. If the
// application cannot start, the program exits with 1 and prints no partial JSON.
int main() {
  using namespace Game;
  Json result;
  result["build"] = {{"course_of_48_fields", MeasureBuild(kFields, {16, 16})},
                     {"grid_of_100_x_100", MeasureBuild(1, {100, 100})},
                     {"256_keys", MeasureBuildParts()},
                     {"budget_6_ms", MeasureLongestSlice(6)},
                     {"budget_200_ms", MeasureLongestSlice(200)}};
  result["press"] = MeasurePress();
  result["draw"] = MeasureDraw();
  std::puts(result.dump(2).c_str());
}
