#include <benchmark/benchmark.h>

#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/tween/tween.h"

namespace {

// The cost of one running tween in one frame; it should not depend on how many there are.
void GrowthTween(benchmark::State& state) {
  BenchRun run;
  float sum = 0;
  for (int64_t i = 0; i < state.range(0); ++i)
    Tween::Value(nullptr, 0.f, 1, 1, [&sum](float share) {
      sum += share;
    }).SetLoops(-1, TweenLoop::Yoyo);
  for (auto _ : state) FrameLoop::RunFrame(1.0 / 60);
  benchmark::DoNotOptimize(sum);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(GrowthTween)->Arg(1000)->Arg(10000);

// The cost of starting and finishing a tween.
void GrowthTweenStart(benchmark::State& state) {
  BenchRun run;
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(0); ++i) Tween::Call(nullptr, 0, [] {});
    FrameLoop::RunFrame(1.0 / 60);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(GrowthTweenStart)->Arg(1000)->Arg(10000);

}  // namespace

BENCHMARK_MAIN();
