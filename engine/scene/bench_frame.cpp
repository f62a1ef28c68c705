// What a frame costs per component, against a plain loop of virtual calls.
#include <benchmark/benchmark.h>

#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/testing/count_allocations.h"

namespace {

constexpr int kComponents = 10000;

class Counter : public Component {
 public:
  int count = 0;
  void OnUpdate() override { ++count; }
};

void PlainVirtualCalls(benchmark::State& state) {
  std::vector<std::unique_ptr<Component>> components;
  for (int i = 0; i < kComponents; ++i) components.push_back(std::make_unique<Counter>());
  for (auto _ : state)
    for (auto& component : components) component->OnUpdate();
  // The rate is components times iterations divided by time, and inverting it gives the time for
  // one component: a pass of 50 microseconds over 10000 components shows as 5 ns.
  state.counters["ns_per_component"] = benchmark::Counter(
      kComponents, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(PlainVirtualCalls);

void Frame(benchmark::State& state) {
  BenchRun run;
  for (int i = 0; i < kComponents; ++i) SceneObject::Create("Counter")->Add<Counter>();
  // Pending OnStart calls and other one-time work happen in these frames, which keeps them out of
  // the timed loop and the allocation count.
  for (int i = 0; i < 3; ++i) FrameLoop::RunFrame(0.01);
  long before = allocationCount;
  for (auto _ : state) FrameLoop::RunFrame(0.0001);
  // This is the sum over all timed iterations, not a figure per frame, so a single allocation in
  // each frame shows up as the iteration count.
  state.counters["allocations"] = static_cast<double>(allocationCount - before);
  state.counters["ns_per_component"] = benchmark::Counter(
      kComponents, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(Frame);

}  // namespace

BENCHMARK_MAIN();
