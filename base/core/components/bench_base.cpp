// Measures what a component costs the hub, and a pooled object compared with a new one. The cost
// per item should not grow with the number of items.
#include <benchmark/benchmark.h>

#include "base/core/components/mono_callback.h"
#include "base/core/pool/object_pool.h"
#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"

namespace {

// Reports the cost of one item, and how it has changed since the run with the fewest.
template <class Work>
void Measure(benchmark::State& state, double& costOfFew, Work work) {
  Stopwatch watch;
  for (auto _ : state) work();
  // Seconds become nanoseconds, shared out over the items of all iterations: 0.5 s for 100
  // iterations of 1000 items gives 5e8 / 1e5 = 5000 ns.
  double cost = watch.Seconds() * 1e9 / static_cast<double>(state.iterations() * state.range(0));
  // The run with 1000 items sets the yardstick, so its own ratio is 1. It has to come before the
  // larger run that divides by it, which is why Arg(1000) is registered first.
  if (state.range(0) == 1000) costOfFew = cost;
  state.counters["ns_per_item"] = cost;
  state.counters["ratio"] = cost / costOfFew;
}

class Member : public Parlex::MonoBase {};

std::vector<Ref<Member>> MakeMembers(int64_t count) {
  std::vector<Ref<Member>> members;
  for (int64_t i = 0; i < count; ++i)
    members.push_back(SceneObject::Create("Member")->Add<Member>());
  // Members join the hub only at their first frame. Without it HubTick would raise an event none
  // of them hears, and SetEnabled would not touch the hub.
  FrameLoop::RunFrame(0.001);
  return members;
}

void HubTick(benchmark::State& state) {
  BenchRun run;
  std::vector<Ref<Member>> members = MakeMembers(state.range(0));
  Ref<Parlex::MonoCallback> hub = Parlex::MonoCallback::Instance();
  // Static, because the run with 10000 items is another call of this function and needs the result
  // of the smaller one.
  static double costOfFew;
  Measure(state, costOfFew, [&] { hub->EventUpdate.Raise(); });
}
BENCHMARK(HubTick)->Arg(1000)->Arg(10000);

void HubLeaveAndJoin(benchmark::State& state) {
  BenchRun run;
  std::vector<Ref<Member>> members = MakeMembers(state.range(0));
  static double costOfFew;
  Measure(state, costOfFew, [&] {
    for (const Ref<Member>& member : members) {
      // Leaving takes three handlers off the hub, and joining adds them again at the end.
      member->SetEnabled(false);
      member->SetEnabled(true);
    }
  });
}
BENCHMARK(HubLeaveAndJoin)->Arg(1000)->Arg(10000);

void TakenAndReturned(benchmark::State& state) {
  BenchRun run;
  Ref<SceneObject> original = SceneObject::Create("Original");
  Parlex::ObjectPool<SceneObject> pool([&] { return Clone(original); }, 10000);
  static double costOfFew;
  Measure(state, costOfFew, [&] {
    std::vector<Ref<SceneObject>> taken;
    for (int64_t i = 0; i < state.range(0); ++i) taken.push_back(pool.Get());
    for (const Ref<SceneObject>& object : taken) pool.Release(object);
    FrameLoop::RunFrame(0.001);
  });
}
BENCHMARK(TakenAndReturned)->Arg(1000);

void ClonedAndDestroyed(benchmark::State& state) {
  BenchRun run;
  Ref<SceneObject> original = SceneObject::Create("Original");
  static double costOfFew;
  Measure(state, costOfFew, [&] {
    std::vector<Ref<SceneObject>> made;
    for (int64_t i = 0; i < state.range(0); ++i) made.push_back(Clone(original));
    for (const Ref<SceneObject>& object : made) Destroy(object);
    // Measured here as in TakenAndReturned, so that both costs include a frame, and this one
    // whatever Destroy leaves for it.
    FrameLoop::RunFrame(0.001);
  });
}
BENCHMARK(ClonedAndDestroyed)->Arg(1000);

}  // namespace

BENCHMARK_MAIN();
