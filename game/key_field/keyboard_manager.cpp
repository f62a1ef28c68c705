/*
 * A manager counts itself as live when created, then either hands its loading to a busy loading
 * screen or starts it in OnStart. Both ways lead to LoadKeyboardsAsync with different budgets,
 * which builds the fields in list order and gives up the frame when its time is spent. The
 * profiler stands apart and only polls the fields until they are baked.
 */
#include "game/key_field/keyboard_manager.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/pipeline_settings.h"
#include "engine/scene/scenes.h"
#include "game/key_field/keyboard.h"
#include "game/presentation/device/device.h"
#include "game/shell/device/device_policy.h"
#include "game/shell/loading/loading_screen.h"

namespace Game {

REGISTER_TYPE(Keyboard_Manager, "Game.Keyboard_Manager", Component);
REGISTER_TYPE(ZTL_Keyboard_Vertex_BatchProfiler, "Game.ZTL_Keyboard_Vertex_BatchProfiler",
              Component);

// A count, not a flag: if two managers overlap and one is destroyed, the fields still count as
// managed.
static RunStatic<int> s_liveManagers;

bool Keyboard_Manager::AreFieldsManaged() { return *s_liveManagers > 0; }

void Keyboard_Manager::Describe(Fields& fields) {
  fields("_autoLoadOnStart", _autoLoadOnStart);
  fields("_yieldTiming", _yieldTiming);
  fields("_budgetMs", _budgetMs);
  fields("_budgetMsViaLoader", _budgetMsViaLoader);
  fields("_keyboards", _keyboards);
}

void Keyboard_Manager::OnCreate() {
  ++*s_liveManagers;
  if (!LoadingScreen::IsBusy()) return;
  _registeredToLoader = true;
  Ref<Keyboard_Manager> self = this;
  LoadingScreen::RegisterLoadTask([self](LoadingScreen::Progress report) -> Task<> {
    // The loading screen may call this after the manager is gone.
    if (!self) return Task<>();
    return self->LoadKeyboardsAsync(report, self->_budgetMsViaLoader);
  });
}

void Keyboard_Manager::OnStart() {
  if (!_registeredToLoader && _autoLoadOnStart) LoadKeyboardsAsync({}, _budgetMs);
}

void Keyboard_Manager::OnDestroy() { --*s_liveManagers; }

void Keyboard_Manager::ApplyLowEndGraphics() {
  // Marked as done even if the device turns out not to be low-end, so the check runs once per
  // manager.
  if (std::exchange(_lowEndGraphicsApplied, true)) return;
  if (DevicePolicy::EnableLodBias() && Device::IsLowEnd())
    Quality::SetDetailBias(std::max(0.01f, DevicePolicy::LowEndLodBias()));
}

Task<> Keyboard_Manager::LoadKeyboardsAsync(Progress report, float budgetMs) {
  ApplyLowEndGraphics();
  auto tell = [&report](float progress) {
    if (report) report(progress);
  };
  float built = 0;
  Stopwatch watch;
  for (size_t i = 0; i < _keyboards.size(); ++i) {
    if (_keyboards[i]) {
      _keyboards[i]->TryBuildRuntime();
      ++built;
    }
    // Empty entries add nothing: with one of four empty, this ends at 0.75, and the call after the
    // loop reports the full 1.
    tell(built / static_cast<float>(_keyboards.size()));
    // Checked after a field is built, so each frame finishes at least one and may run over: with 6
    // ms allowed and 4 ms per field, two are built in 8 ms.
    if (budgetMs > 0 && watch.Seconds() * 1000 >= static_cast<double>(budgetMs)) {
      co_await WaitNextFrame().At(_yieldTiming);
      watch.Restart();
    }
  }
  // Waits for the last field, since all of them build in these buffers.
  Keyboard::ReleaseMeshBuildBuffers();
  tell(1);
}

void ZTL_Keyboard_Vertex_BatchProfiler::OnStart() {
  if (_logOnStart) Measure();
}

Task<> ZTL_Keyboard_Vertex_BatchProfiler::Measure() {
  Stopwatch watch;
  co_await WaitNextFrame();
  std::vector<Ref<Keyboard>> fields = Scenes::FindAll<Keyboard>(true);
  if (fields.empty()) {
    Log::Info("[ZTL_VertexBatch] No ZTL_Keyboard_Vertex found.");
    co_return;
  }
  // A field destroyed during the wait no longer counts as pending, so it can't hold up the result.
  auto isPending = [](const Ref<Keyboard>& field) { return field && !field->IsRuntimeBaked(); };
  while (std::ranges::any_of(fields, isPending)) co_await WaitNextFrame();
  char line[96];
  std::snprintf(line, sizeof line, "[ZTL_VertexBatch] All keyboards baked: %zu | total %.3fs",
                fields.size(), watch.Seconds());
  Log::Info(line);
}

}  // namespace Game
