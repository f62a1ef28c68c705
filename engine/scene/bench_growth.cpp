// What one more subscription, waiting task or clone costs when there are many already.
#include <benchmark/benchmark.h>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"

namespace {

// Divides the time of one iteration by the number of items. Similar figures for 1000 and 10000
// items mean linear growth; a figure ten times as high means quadratic growth.
void PerItem(benchmark::State& state) {
  state.counters["ns_per_item"] = benchmark::Counter(
      static_cast<double>(state.range(0)),
      benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

struct Listener : Object {
  void On() {}
};

void Subscription(benchmark::State& state) {
  std::vector<std::unique_ptr<Listener>> listeners;
  for (int64_t i = 0; i < state.range(0); ++i) listeners.push_back(std::make_unique<Listener>());
  for (auto _ : state) {
    // The event is built and destroyed inside the timed loop, so each pass starts from an empty
    // one; the listeners are made beforehand and cost nothing here.
    Event<> event;
    for (auto& listener : listeners) event.Add(listener.get(), &Listener::On);
    event.Raise();
    for (auto& listener : listeners) event.Remove(listener.get(), &Listener::On);
  }
  PerItem(state);
}
BENCHMARK(Subscription)->Arg(1000)->Arg(10000);

// A wait this long does not end during the benchmark, so every timed frame meets the full number
// of waiting tasks.
Task<> WaitLong() { co_await WaitSeconds(1e9); }

void WaitingTask(benchmark::State& state) {
  BenchRun run;
  for (int64_t i = 0; i < state.range(0); ++i) WaitLong();
  for (auto _ : state) FrameLoop::RunFrame(0.0001);
  PerItem(state);
}
BENCHMARK(WaitingTask)->Arg(1000)->Arg(10000);

void ClonedObject(benchmark::State& state) {
  BenchRun run;
  Ref<SceneObject> original = SceneObject::Create("Original");
  // With the child, each clone copies a tree of two objects, and the figure per item covers both.
  SceneObject::Create("Child", &original->GetTransform());
  for (auto _ : state) {
    std::vector<Ref<SceneObject>> copies;
    for (int64_t i = 0; i < state.range(0); ++i) copies.push_back(Clone(original));
    for (auto& copy : copies) Destroy(copy);
    // Destroyed copies are cleared away by the frame's destruction phase. Without this frame they
    // would pile up from one iteration to the next.
    FrameLoop::RunFrame(0.0001);
  }
  PerItem(state);
}
BENCHMARK(ClonedObject)->Arg(1000)->Arg(10000);

}  // namespace

BENCHMARK_MAIN();
