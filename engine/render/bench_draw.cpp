// Measures what the engine itself needs per renderer: in the course with its 48 key fields, 24
// characters and 400 crates, and in one with eight times as many.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/render/detail_group.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

// Keeps the application running for as long as it lives: the constructor starts it and the
// destructor stops it. Draw divides its time by the count in renderers, and switches off what is
// in fields to count their calls.
struct Course {
  int renderers = 0;
  std::vector<Ref<MeshRenderer>> fields;

  explicit Course(int times) {
    StartOptions options;
    options.contentFolder = "/nowhere";
    options.screen = ScreenMode::OffScreen;
    Clock::Current().handTurnedRealTime = 0;
    Application::Start(options);
    Quality::Current()->multisampling = 1;
    Ref<SceneObject> camera = SceneObject::Create("Camera");
    camera->GetTransform().SetPositionAndRotation({0, 8, -10}, EulerDegrees({20, 0, 0}));
    camera->Add<Camera>();
    SceneObject::Create("Sun")->Add<Sun>();
    AddFields(48 * times);
    AddCharacters(24 * times);
    AddCrates(400 * times);
  }
  ~Course() { Application::Stop(); }

  void AddFields(int count) {
    std::vector<Mesh::Piece> keys;
    // A 16 x 16 grid of keys, 0.5 apart, becomes one mesh: key 17 lands at x 0.5, z 0.5.
    for (int i = 0; i < 256; ++i)
      keys.push_back(
          {Mesh::Builtin("keycap"), 0,
           ToMatrix({static_cast<float>(i % 16) * 0.5f, 0, static_cast<float>(i / 16) * 0.5f},
                    Quat(1, 0, 0, 0), Vec3(0.45f))});
    auto mesh = Shared<Mesh>::Make();
    mesh->Combine(keys);
    mesh->SetPacked(true);
    mesh->Upload(true);
    for (int i = 0; i < count; ++i) {
      Ref<SceneObject> field = SceneObject::Create("Field");
      // Three fields stand in a row, at x -14, -4 and 6, and rows are 12 apart, so 48 fields reach
      // z 180.
      field->GetTransform().SetPosition(
          {static_cast<float>(i % 3) * 10 - 14, 0, static_cast<float>(i / 3) * 12});
      auto renderer = field->Add<MeshRenderer>([&](MeshRenderer& made) {
        made.SetMesh(mesh);
        // A material of its own without instancing keeps a field from being merged with its
        // neighbours, which the call count in Draw relies on.
        auto material = Material::Make("Toon/Lit");
        material->SetInstancing(false);
        made.SetSharedMaterials({material});
        made.SetCastsShadow(false);
      });
      field->Add<DetailGroup>([&](DetailGroup& made) {
        made.SetLevels({{0.1f, {renderer}}});
        made.SetSize(10);
      });
      fields.push_back(renderer);
      ++renderers;
    }
  }

  void AddCharacters(int count) {
    auto mesh = Shared<Mesh>::Make();
    std::vector<Mesh::Piece> pieces;
    std::vector<Mesh::Part> parts;
    std::vector<uint8_t> partOfVertex;
    // The parts form a chain: part 0 has parent -1 and part i hangs on i - 1. A builtin box has 24
    // vertices, so 24 entries per part keep partOfVertex in step with the combined pieces; part 2
    // owns vertices 48 to 71.
    for (int i = 0; i < 12; ++i) {
      Mat4 rest = ToMatrix({0, static_cast<float>(i) * 0.15f, 0}, Quat(1, 0, 0, 0), Vec3(1));
      pieces.push_back(
          {Mesh::Builtin("box"), 0, rest * ToMatrix({}, Quat(1, 0, 0, 0), Vec3(0.14f))});
      parts.push_back({"Part" + std::to_string(i), rest, i - 1});
      partOfVertex.insert(partOfVertex.end(), 24, static_cast<uint8_t>(i));
    }
    mesh->Combine(pieces);
    mesh->SetParts(parts, partOfVertex);
    Shared<Material> material = Material::Make("Toon/Lit");
    for (int i = 0; i < count; ++i) {
      Ref<SceneObject> character = SceneObject::Create("Character");
      character->GetTransform().SetPosition(
          {static_cast<float>(i % 8) - 4, 0.5f, static_cast<float>(i / 8) * 3});
      character
          ->Add<BodyRenderer>([&](BodyRenderer& made) {
            made.SetMesh(mesh);
            made.SetSharedMaterials({material});
          })
          ->MakeParts();
      ++renderers;
    }
  }

  void AddCrates(int count) {
    std::vector<Shared<Material>> materials;
    for (int i = 0; i < 4; ++i) materials.push_back(Material::Make("Toon/Lit"));
    // Crate 21 takes material 1 and stands at x -13.5, z 4; neighbours in a row differ in
    // material.
    for (int i = 0; i < count; ++i) {
      Ref<SceneObject> crate = SceneObject::Create("Crate");
      crate->GetTransform().SetPosition(
          {static_cast<float>(i % 20) * 1.5f - 15, 1, static_cast<float>(i / 20) * 4});
      crate->Add<MeshRenderer>([&](MeshRenderer& made) {
        made.SetMesh(Mesh::Builtin("box"));
        made.SetSharedMaterials({materials[static_cast<size_t>(i % 4)]});
      });
      ++renderers;
    }
  }
};

// Carries a failure to main, which returns 1 for it.
bool s_failed = false;
void Fail(benchmark::State& state, const char* why) {
  state.SkipWithError(why);
  s_failed = true;
}

void Draw(benchmark::State& state) {
  static double once = 0;
  Course course(static_cast<int>(state.range(0)));
  // Frames before the timed loop keep first-time work out of the numbers.
  for (int i = 0; i < 3; ++i) FrameLoop::RunFrame(1.0 / 60);
  double best = 1e9;
  for (auto _ : state) {
    FrameLoop::RunFrame(1.0 / 60);
    // The smallest time counts, because disturbances from outside only add to it.
    best = std::min(best, DrawStatistics::Last().engineMilliseconds);
  }
  const DrawStatistics& last = DrawStatistics::Last();
  state.counters["calls"] = last.drawCalls;
  state.counters["shadow_calls"] = last.shadowCalls;
  state.counters["vertices"] = static_cast<double>(last.vertices);
  // With range 1 there are 48 + 24 + 400 = 472 renderers, so 0.472 ms make 1000 ns.
  state.counters["ns_per_renderer"] = best * 1e6 / course.renderers;

  // Without the fields that are seen, there is one call less for each.
  auto visible =
      std::ranges::count_if(course.fields, [](const auto& field) { return field->IsSeen(); });
  // Must be read before the next frame replaces the statistics. With 60 calls and 20 fields in
  // view, the frame without fields has to come out at 40.
  int calls = last.drawCalls;
  for (auto& field : course.fields) field->SetEnabled(false);
  FrameLoop::RunFrame(1.0 / 60);
  if (calls - DrawStatistics::Last().drawCalls != visible)
    Fail(state, "a field took more than one call");
  // With none or all of the fields in view, nothing would show that hidden ones are left out.
  if (visible == 0 || visible == std::ssize(course.fields)) Fail(state, "hidden fields were sent");
  if (state.range(0) == 1)
    once = best;
  else if (best > once * 10)
    Fail(state, "eight times the renderers took more than ten times the time");
}
// The order matters: the run with 1 stores the time against which the run with 8 is judged.
BENCHMARK(Draw)->Arg(1)->Arg(8)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int count, char** words) {
  benchmark::Initialize(&count, words);
  benchmark::RunSpecifiedBenchmarks();
  return s_failed ? 1 : 0;
}
