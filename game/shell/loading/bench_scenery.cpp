// Measures what merging scenery costs and saves, and what labels cost that are switched off far
// away.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/window.h"
#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/layers.h"
#include "game/presentation/render/distance_cull_manager.h"
#include "game/shell/loading/mesh_scene_combiner.h"

namespace Game {
namespace {

// The merge benchmarks make a new one in each iteration, so each merge finds scenery that has not
// been merged yet. The camera is made the main one because CulledLabels fetches it through
// Camera::Main().
struct Run : BenchRun {
  explicit Run(ScreenMode screen) : BenchRun(screen) {
    Layers::Set({"Default", "Decoration"}, {});
    SceneObject::Create("Camera")->Add<Camera>([](Camera& made) { made.SetMain(true); });
  }
};

// 1000 things of 20 materials and 5 shapes; returns the number of their vertices.
int64_t AddScenery() {
  int64_t vertices = 0;
  std::vector<Shared<Material>> materials;
  for (int i = 0; i < 20; ++i) materials.push_back(Material::Make("Toon/Lit"));
  const char* shapes[] = {"rounded_box", "sphere", "cylinder", "cone", "keycap"};
  for (int i = 0; i < 1000; ++i) {
    Ref<SceneObject> thing = SceneObject::Create("Thing");
    // Integer division lays out 25 columns, 8 rows and 5 layers. The last thing, i = 999, is in
    // column 24, row 39 % 8 = 7 and layer 4, which puts it at (23, 6, 32).
    thing->GetTransform().SetPosition({i % 25 * 2 - 25, i / 25 % 8 * 2 - 8, 20 + i / 200 * 3});
    thing->GetTransform().SetEulerAngles({i * 7 % 360, i * 13 % 360, 0});
    thing->Add<MeshRenderer>([&](MeshRenderer& made) {
      made.SetMesh(Mesh::Builtin(shapes[i % 5]));
      // The shape changes with each thing and the material with every fifth, so 100 things in a
      // row cover all 100 pairs once, and each material ends up on 50 things.
      made.SetSharedMaterials({materials[static_cast<size_t>(i / 5 % 20)]});
      vertices += made.GetMesh()->VertexCount();
    });
  }
  return vertices;
}

// A combiner that does not start by itself.
Ref<MeshSceneCombiner> AddIdleCombiner() {
  Ref<SceneObject> object = SceneObject::Create("Combiner");
  // This comes before the component is added, so that its OnStart, which would begin merging, does
  // not run. The benchmarks start the merge themselves.
  object->SetActive(false);
  return object->Add<MeshSceneCombiner>();
}

// The best of several runs counts, since the others may have waited for the machine.
constexpr int kRuns = 10;

void MergeAtOnce(benchmark::State& state) {
  double best = 1e9;
  for (auto _ : state) {
    Run run(ScreenMode::None);
    int64_t vertices = AddScenery();
    Ref<MeshSceneCombiner> combiner = AddIdleCombiner();
    Stopwatch watch;
    combiner->Combine();
    // The stopwatch covers only Combine, not the building of the scene. Dividing by the vertices
    // makes the result independent of the shapes' detail: 6 ms for 300,000 vertices are reported
    // as 2 ms per 100,000.
    best = std::min(best, watch.Milliseconds() / static_cast<double>(vertices));
  }
  state.counters["ms_per_100k_vertices"] = best * 1e5;
}
BENCHMARK(MergeAtOnce)->Iterations(kRuns)->Unit(benchmark::kMillisecond);

void MergeInSlices(benchmark::State& state) {
  double best = 1e9;
  int slices = 0;
  for (auto _ : state) {
    Run run(ScreenMode::None);
    for (int i = 0; i < 4; ++i) AddScenery();
    // The work that new objects cause in their first frame is done here, so it does not count
    // towards a slice.
    FrameLoop::RunFrame(1.0 / 60);
    Ref<MeshSceneCombiner> combiner = AddIdleCombiner();
    Stopwatch watch;
    Task<> merge = combiner->CombineAsync();
    // CombineAsync runs up to its first wait before it returns, so this first slice includes
    // collecting the scene. The later ones are whole frames.
    double longest = watch.Milliseconds();
    // Counting starts at 1 for the slice that CombineAsync has done already. The counter reports
    // the last run's number, while the time is that of the best run.
    for (slices = 1; merge.IsRunning(); ++slices) {
      watch.Restart();
      FrameLoop::RunFrame(1.0 / 60);
      longest = std::max(longest, watch.Milliseconds());
    }
    best = std::min(best, longest);
  }
  state.counters["longest_slice_ms"] = best;
  state.counters["slices"] = slices;
}
BENCHMARK(MergeInSlices)->Iterations(kRuns)->Unit(benchmark::kMillisecond);

void DrawCalls(benchmark::State& state) {
  Run run(ScreenMode::OffScreen);
  Quality::Current()->multisampling = 1;
  AddScenery();
  FrameLoop::RunFrame(1.0 / 60);
  // The statistics describe the last frame drawn, so a frame has to run before each of the two
  // readings.
  state.counters["calls_before"] = DrawStatistics::Last().drawCalls;
  AddIdleCombiner()->Combine();
  for (auto _ : state) FrameLoop::RunFrame(1.0 / 60);
  state.counters["calls_after"] = DrawStatistics::Last().drawCalls;
}
BENCHMARK(DrawCalls)->Iterations(1)->Unit(benchmark::kMillisecond);

// A whole frame of a game in which only the camera moves and no label changes.
void CulledLabels(benchmark::State& state) {
  Run run(ScreenMode::None);
  Ref<SceneObject> street = SceneObject::Create("Street");
  for (int64_t i = 0; i < state.range(0); ++i) {
    Ref<SceneObject> label = SceneObject::CreateRect("Label", &street->GetTransform());
    label->GetTransform().SetPosition({static_cast<float>(i % 100), 0, 100});
    label->Add<WorldText>()->SetContent("100");
  }
  auto manager = SceneObject::Create("Cull")->Add<DistanceCullManager>();
  manager->SetTargetPrefabs({street});
  // The labels have to exist by now, since the manager gathers renderers from below the street at
  // this moment.
  manager->FetchRenderersFromPrefabs();
  FrameLoop::RunFrame(1.0 / 60);
  Transform& camera = Camera::Main()->GetTransform();
  Stopwatch watch;
  for (auto _ : state) {
    camera.Translate({0, 0, 0.0001f});
    FrameLoop::RunFrame(1.0 / 60);
  }
  state.counters["us_per_frame"] = watch.Seconds() * 1e6 / static_cast<double>(state.iterations());
}
// The run without labels gives the cost of the bare frame. What the run with 10000 takes beyond
// that is the labels' share.
BENCHMARK(CulledLabels)->Arg(0)->Arg(10000);

}  // namespace
}  // namespace Game

BENCHMARK_MAIN();
