// Measures what one billboard among many costs per frame.
#include <benchmark/benchmark.h>

#include "base/ui/widgets/billboard.h"
#include "engine/render/camera.h"
#include "engine/scene/bench_run.h"

namespace {

void TurnAll(benchmark::State& state) {
  BenchRun run;
  SceneObject::Create("Camera")->Add<Camera>([](Camera& made) { made.SetMain(true); });
  for (int64_t i = 0; i < state.range(0); ++i) {
    Ref<SceneObject> object = SceneObject::Create("Sign");
    // Spreads the signs over a grid of 30 by 30: number 31 stands at (1, 1), and number 900 shares
    // (0, 0) with the first.
    object->GetTransform().SetPosition({i % 30, i / 30 % 30, 10});
    object->Add<Parlex::Billboard>();
  }
  Ref<Parlex::BillboardManager> manager = Parlex::BillboardManager::Instance();
  Stopwatch watch;
  // Calls the manager directly, so that its loop over the signs is timed and not a whole engine
  // frame.
  for (auto _ : state) manager->OnLateUpdate();
  state.counters["ns_per_billboard"] =
      watch.Seconds() * 1e9 / static_cast<double>(state.iterations() * state.range(0));
}
BENCHMARK(TurnAll)->Arg(1000);

}  // namespace

BENCHMARK_MAIN();
