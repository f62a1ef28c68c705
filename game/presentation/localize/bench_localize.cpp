// Measures texts and amounts that the HUD writes again and again.
#include <benchmark/benchmark.h>

#include "engine/core/files.h"
#include "engine/scene/bench_run.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/localize_key.h"

namespace {

using Game::Factory_Localize;
using Game::LocalizeKey;

void Get(benchmark::State& state, const char* locale) {
  // Set outside the loop, so that the time to change the locale is not measured.
  Factory_Localize::SetLocale(locale);
  for (auto _ : state) benchmark::DoNotOptimize(Factory_Localize::Get(LocalizeKey::SettingsTitle));
}
BENCHMARK_CAPTURE(Get, english, "en");
BENCHMARK_CAPTURE(Get, egyptian_by_way_of_its_fallback, "ar-EG");

// Differs from Get by the two values handed over with the key, so comparing both shows what
// filling them in costs.
void GetWithValues(benchmark::State& state) {
  Factory_Localize::SetLocale("en");
  for (auto _ : state)
    benchmark::DoNotOptimize(Factory_Localize::Get(LocalizeKey::ZtlRebirthProgress, {7, 25}));
}
BENCHMARK(GetWithValues);

void CompactRounded(benchmark::State& state) {
  // Amounts from 7 up to 1e33, taken in turn so that no single size decides the result. The 6 in
  // the loop must match their number.
  constexpr double amounts[] = {7, 998.9, 1234, 123456789, 4.2e15, 1e33};
  Factory_Localize::SetLocale("en");
  size_t i = 0;
  for (auto _ : state)
    benchmark::DoNotOptimize(Game::Factory_Localize_Number::CompactRounded(amounts[i++ % 6], 2));
}
BENCHMARK(CompactRounded);

}  // namespace

int main(int count, char** arguments) {
  BenchRun run;
  // The folder has to be set before the benchmarks run, as they choose their locale and read texts
  // only then.
  Files::SetContentFolder(std::string(KEYFIELD_SOURCE) + "/content");
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
