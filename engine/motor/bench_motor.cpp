// What one step of one character costs, measured against a single capsule sweep of the collision
// library over the same way in the same world.

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <new>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/motor/test_walker.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"

namespace {

constexpr int kWalkers = 32, kBoxes = 4000, kWarmUp = 500, kSteps = 5000, kRounds = 7;
constexpr float kStep = 0.02f, kSpeed = 8;

long allocations = 0;

class Random {
 public:
  float Next(float from, float to) {
    _state = _state * 1664525u + 1013904223u;
    return from + (to - from) * static_cast<float>(_state >> 8) / 16777216.0f;
  }

 private:
  uint32_t _state = 12345;
};

class Runner : public TestWalker {
 public:
  float angle = 0, turn = 0;
  void BeforeUpdate(float delta) override {
    angle += turn * delta;
    move = {std::cos(angle), 0, std::sin(angle)};
  }
};

struct Way {
  Vec3 from, to;
};

struct Result {
  double characterStep = 0, sweep = 0;  // microseconds
  double stable = 0;
  long allocations = 0;
};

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
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher(&configuration);
  btDbvtBroadphase broadphase;
  btCollisionWorld world(&dispatcher, &broadphase, &configuration);
  std::vector<std::unique_ptr<btCollisionObject>> objects;
  std::vector<std::unique_ptr<btBoxShape>> shapes;
  auto add = [&](const Vec3& center, const Vec3& size) {
    test_world::Box(center, size);
    shapes.push_back(std::make_unique<btBoxShape>(btVector3(size.x, size.y, size.z) / 2));
    objects.push_back(std::make_unique<btCollisionObject>());
    objects.back()->setCollisionShape(shapes.back().get());
    btTransform pose = btTransform::getIdentity();
    pose.setOrigin(btVector3(center.x, center.y, center.z));
    objects.back()->setWorldTransform(pose);
    world.addCollisionObject(objects.back().get());
  };
  add({0, -0.5f, 0}, {240, 1, 240});
  for (int i = 0; i < kBoxes; ++i) {
    float height = random.Next(0.1f, 0.3f), x = random.Next(-119, 119), z = random.Next(-119, 119);
    add({x, height / 2, z}, {1, height, 1});
  }
  if (hasTriggers)
    for (int i = 0; i < kBoxes; ++i)
      test_world::Box({random.Next(-119, 119), 5, random.Next(-119, 119)}, {1, 1, 1}, true);

  std::vector<Ref<Runner>> runners;
  for (int i = 0; i < kWalkers; ++i) {
    Ref<SceneObject> object = SceneObject::Create("Runner");
    object->GetTransform().SetPosition({random.Next(-80, 80), 0.5f, random.Next(-80, 80)});
    object->Add<Motor>();
    runners.push_back(object->Add<Runner>());
    runners.back()->speed = kSpeed;
    runners.back()->angle = random.Next(0, 6.28f);
    runners.back()->turn = kSpeed / random.Next(5, 30);
    runners.back()->bumped.reserve(1 << 16);
    runners.back()->parted.reserve(1 << 16);
  }
  for (int i = 0; i < kWarmUp; ++i) FrameLoop::RunFrame(kStep);

  // The best of several rounds: others use the machine, too.
  Result result;
  std::vector<Way> ways;
  ways.reserve(kWalkers * 200);
  result.characterStep = 1e9;
  for (int round = 0; round < kRounds; ++round) {
    for (auto& runner : runners) {
      runner->unstableSteps = 0;
      runner->bumped.clear();
      runner->parted.clear();
    }
    long before = allocations;
    Stopwatch watch;
    for (int i = 0; i < kSteps; ++i) FrameLoop::RunFrame(kStep);
    result.characterStep =
        std::min(result.characterStep, watch.Seconds() * 1e6 / (kSteps * kWalkers));
    result.allocations += allocations - before;
    int unstable = 0;
    for (auto& runner : runners) unstable += runner->unstableSteps;
    result.stable = 100 - 100.0 * unstable / (kSteps * kWalkers);
  }
  for (int i = 0; i < 200; ++i) {
    for (auto& runner : runners) ways.push_back({runner->Get<Motor>()->TransientPosition(), {}});
    FrameLoop::RunFrame(kStep);
    for (int k = 0; k < kWalkers; ++k)
      ways[ways.size() - kWalkers + static_cast<size_t>(k)].to =
          runners[static_cast<size_t>(k)]->Get<Motor>()->TransientPosition();
  }

  btCapsuleShape capsule(0.3f, 1.1f);
  result.sweep = 1e9;
  for (int round = 0; round < kRounds; ++round) {
    Stopwatch watch;
    for (const Way& way : ways) {
      btVector3 from(way.from.x, way.from.y + 0.85f, way.from.z);
      btVector3 to(way.to.x, way.to.y + 0.85f, way.to.z);
      btCollisionWorld::ClosestConvexResultCallback callback(from, to);
      btTransform start = btTransform::getIdentity(), end = start;
      start.setOrigin(from);
      end.setOrigin(to);
      world.convexSweepTest(&capsule, start, end, callback);
    }
    result.sweep = std::min(result.sweep, watch.Seconds() * 1e6 / static_cast<double>(ways.size()));
  }
  for (auto& object : objects) world.removeCollisionObject(object.get());
  Application::Stop();
  return result;
}

}  // namespace

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
  std::string pattern = std::filesystem::temp_directory_path().string() + "/keyfield-XXXXXX";
  std::string content = mkdtemp(pattern.data());
  Files::Write(content + "/project.json",
               R"({"type": "ProjectSettings", "scenes": ["empty.scene.json"]})");
  Files::Write(content + "/empty.scene.json", R"({"objects": []})");
  Result plain = Measure(content, false), crowded = Measure(content, true);
  std::filesystem::remove_all(content);
  std::printf("character step          %7.3f us   %.1f %% on stable ground, %ld allocations\n",
              plain.characterStep, plain.stable, plain.allocations);
  std::printf("one capsule sweep       %7.3f us\n", plain.sweep);
  std::printf("ratio                   %7.2f sweeps\n", plain.characterStep / plain.sweep);
  std::printf("with 4,000 triggers     %7.3f us   %.2f times as much\n", crowded.characterStep,
              crowded.characterStep / plain.characterStep);
}
