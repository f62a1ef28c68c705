// What one step of one character costs, measured against a single capsule sweep of the collision
// library over the same way in the same world.

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/motor/test_walker.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"
#include "engine/testing/count_allocations.h"

namespace {

// One round is 5,000 steps of 32 walkers, 160,000 character steps in all.
constexpr int kWalkers = 32, kBoxes = 4000, kWarmUp = 500, kSteps = 5000, kRounds = 7;
constexpr float kStep = 0.02f, kSpeed = 8;

// Every instance starts from the same state, so both calls of Measure lay out the same boxes and
// their times can be compared.
class Random {
 public:
  float Next(float from, float to) {
    _state = _state * 1664525u + 1013904223u;
    // The upper 24 bits divided by 2^24 give a fraction from 0 to just below 1, and a float holds
    // 24 bits exactly.
    return from + (to - from) * static_cast<float>(_state >> 8) / 16777216.0f;
  }

 private:
  uint32_t _state = 12345;
};

// Walks in a circle without end: the direction turns at a steady rate and keeps the length 1.
class Runner : public TestWalker {
 public:
  float angle = 0, turn = 0;
  void BeforeUpdate(float delta) override {
    angle += turn * delta;
    move = {std::cos(angle), 0, std::sin(angle)};
  }
};

struct Way {
  btVector3 from, to;
};

struct Result {
  double characterStep = 0, sweep = 0;  // microseconds
  double stable = 0;                    // percent
  long allocations = 0;
};

// The same boxes in the game and in a bare world of the collision library.
class TwoWorlds {
 public:
  // The world holds bare pointers to the objects. Members are destroyed in reverse order, so
  // shapes and objects would be gone before the world, whose destructor still visits what is left
  // in it.
  ~TwoWorlds() {
    for (auto& object : _objects) _world.removeCollisionObject(object.get());
  }

  void Add(const Vec3& center, const Vec3& size) {
    test_world::Box(center, size);
    // btBoxShape takes half the edge lengths. Bullet owns neither shape nor object, and the
    // unique_ptrs keep their addresses fixed while the vectors grow.
    _shapes.push_back(std::make_unique<btBoxShape>(btVector3(size.x, size.y, size.z) / 2));
    _objects.push_back(std::make_unique<btCollisionObject>());
    _objects.back()->setCollisionShape(_shapes.back().get());
    btTransform pose = btTransform::getIdentity();
    pose.setOrigin(btVector3(center.x, center.y, center.z));
    _objects.back()->setWorldTransform(pose);
    _world.addCollisionObject(_objects.back().get());
  }

  void Sweep(const btConvexShape& shape, const Way& way) const {
    btCollisionWorld::ClosestConvexResultCallback callback(way.from, way.to);
    btTransform start = btTransform::getIdentity(), end = start;
    start.setOrigin(way.from);
    end.setOrigin(way.to);
    // The hit is not read, since only the time of the search counts.
    _world.convexSweepTest(&shape, start, end, callback);
  }

 private:
  // The order of these members matters: the dispatcher needs the configuration, and the world
  // needs all three before it.
  btDefaultCollisionConfiguration _configuration;
  btCollisionDispatcher _dispatcher{&_configuration};
  btDbvtBroadphase _broadphase;
  btCollisionWorld _world{&_dispatcher, &_broadphase, &_configuration};
  std::vector<std::unique_ptr<btCollisionObject>> _objects;
  std::vector<std::unique_ptr<btBoxShape>> _shapes;
};

using Runners = std::vector<Ref<Runner>>;

Runners MakeRunners(Random& random) {
  Runners runners;
  for (int i = 0; i < kWalkers; ++i) {
    Ref<SceneObject> object = SceneObject::Create("Runner");
    // Starts above the highest box, which reaches 0.3, and drops to the ground during the warm-up.
    object->GetTransform().SetPosition({random.Next(-80, 80), 0.5f, random.Next(-80, 80)});
    object->Add<Motor>();
    runners.push_back(object->Add<Runner>());
    runners.back()->speed = kSpeed;
    runners.back()->angle = random.Next(0, 6.28f);
    // Speed divided by radius is the turn in radians per second, so the circles have radii from 5
    // to 30. A radius of 8 gives one radian per second.
    runners.back()->turn = kSpeed / random.Next(5, 30);
    // Room made in advance, so that recording contacts doesn't have to grow these vectors in the
    // measured steps and count as allocations. Clearing them before each round keeps the room.
    runners.back()->bumped.reserve(1 << 16);
    runners.back()->parted.reserve(1 << 16);
  }
  return runners;
}

// Times whole frames and divides by steps and walkers, so a round of 0.16 seconds means 1
// microsecond per character step. The time is the best of all rounds, the allocations are their
// sum, and the stable share is that of the last round.
void MeasureSteps(const Runners& runners, Result& result) {
  result.characterStep = 1e9;
  for (int round = 0; round < kRounds; ++round) {
    for (auto& runner : runners) {
      runner->unstableSteps = 0;
      runner->bumped.clear();
      runner->parted.clear();
    }
    long before = allocationCount;
    Stopwatch watch;
    for (int i = 0; i < kSteps; ++i) FrameLoop::RunFrame(kStep);
    result.characterStep =
        std::min(result.characterStep, watch.Seconds() * 1e6 / (kSteps * kWalkers));
    result.allocations += allocationCount - before;
    int unstable = 0;
    for (auto& runner : runners) unstable += runner->unstableSteps;
    // 1,600 unstable steps out of 160,000 would give 99 percent.
    result.stable = 100 - 100.0 * unstable / (kSteps * kWalkers);
  }
}

// The runners' ways through the next steps, for the middle of a capsule.
std::vector<Way> RecordWays(const Runners& runners) {
  auto middleOf = [](const Ref<Runner>& runner) {
    Vec3 feet = runner->Get<Motor>()->TransientPosition();
    // Half the height of the capsule in MeasureSweeps: 1.1 between the centres of its caps plus
    // twice the radius of 0.3 makes 1.7.
    return btVector3(feet.x, feet.y + 0.85f, feet.z);
  };
  std::vector<Way> ways;
  for (int i = 0; i < 200; ++i) {
    // Stores where each runner starts, with the end still open. After the frame the loop below
    // fills in the ends of these newest entries, in the same order. 200 frames give 6,400 ways.
    for (auto& runner : runners) ways.push_back({middleOf(runner), {}});
    FrameLoop::RunFrame(kStep);
    for (size_t k = 0; k < runners.size(); ++k)
      ways[ways.size() - runners.size() + k].to = middleOf(runners[k]);
  }
  return ways;
}

void MeasureSweeps(const TwoWorlds& worlds, const std::vector<Way>& ways, Result& result) {
  btCapsuleShape capsule(0.3f, 1.1f);
  result.sweep = 1e9;
  for (int round = 0; round < kRounds; ++round) {
    Stopwatch watch;
    for (const Way& way : ways) worlds.Sweep(capsule, way);
    result.sweep = std::min(result.sweep, watch.Seconds() * 1e6 / static_cast<double>(ways.size()));
  }
}

Result Measure(const std::string& content, bool hasTriggers) {
  StartOptions options;
  options.contentFolder = content;
  options.dataFolder = content + "/data";
  options.seed = 1;
  options.screen = ScreenMode::None;
  Clock::Current().handTurnedRealTime = 0;
  if (!Application::Start(options)) std::exit(1);
  while (!Scenes::Active()) FrameLoop::RunFrame(0.001);

  Random random;
  TwoWorlds worlds;
  // The floor is 1 thick and centred at -0.5, so its top lies at 0.
  worlds.Add({0, -0.5f, 0}, {240, 1, 240});
  for (int i = 0; i < kBoxes; ++i) {
    float height = random.Next(0.1f, 0.3f), x = random.Next(-119, 119), z = random.Next(-119, 119);
    // Centred at half its height, so each box stands on the floor as a low step.
    worlds.Add({x, height / 2, z}, {1, height, 1});
  }
  // The triggers span heights from 4.5 to 5.5, far above the runners' heads. What they add is the
  // cost of having them in the world, not of touching them.
  if (hasTriggers)
    for (int i = 0; i < kBoxes; ++i)
      test_world::Box({random.Next(-119, 119), 5, random.Next(-119, 119)}, {1, 1, 1}, true);
  Runners runners = MakeRunners(random);
  // 500 steps of 0.02 are ten seconds of play, in which the runners land and reach their usual
  // pace.
  for (int i = 0; i < kWarmUp; ++i) FrameLoop::RunFrame(kStep);

  // The best of several rounds: others use the machine, too.
  Result result;
  // The steps are measured first, because RecordWays moves the runners on by another 200 frames.
  MeasureSteps(runners, result);
  MeasureSweeps(worlds, RecordWays(runners), result);
  Application::Stop();
  return result;
}

}  // namespace

int main() {
  // mkdtemp replaces the six X in place, so it needs a buffer it can write to.
  std::string pattern = std::filesystem::temp_directory_path().string() + "/keyfield-XXXXXX";
  std::string content = mkdtemp(pattern.data());
  // The smallest project that starts: one scene without objects, so the frames hold little besides
  // what Measure adds.
  Files::Write(content + "/project.json",
               R"({"type": "ProjectSettings", "scenes": ["empty.scene.json"]})");
  Files::Write(content + "/empty.scene.json", R"({"objects": []})");
  Result plain = Measure(content, false), crowded = Measure(content, true);
  std::filesystem::remove_all(content);
  std::printf("character step          %7.3f us   %.1f %% on stable ground, %ld allocations\n",
              plain.characterStep, plain.stable, plain.allocations);
  std::printf("one capsule sweep       %7.3f us\n", plain.sweep);
  std::printf("ratio                   %7.2f sweeps\n", plain.characterStep / plain.sweep);
  // Only the character step of the crowded run is shown, as a multiple of the plain one.
  std::printf("with 4,000 triggers     %7.3f us   %.2f times as much\n", crowded.characterStep,
              crowded.characterStep / plain.characterStep);
}
