#include <benchmark/benchmark.h>

#include <map>

#include "engine/core/json_fields.h"

namespace {

// Measures reading what a server sends into a map, and writing it for the log. The cost per name
// must not grow with the number of names.
void GrowthNames(benchmark::State& state) {
  std::map<std::string, int> sent, read;
  for (int i = 0; i < state.range(0); ++i) sent[std::to_string(i * 7919 % 1000003)] = i % 10;
  std::string text = JsonFields::WriteText([&](Fields& fields) { fields("names", sent); }, -1);
  auto describe = [&](Fields& fields) { fields("names", read); };
  for (auto _ : state) {
    JsonFields::ReadText(text, describe, JsonFields::Unknown::Skip);
    benchmark::DoNotOptimize(JsonFields::WriteText(describe, -1));
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(GrowthNames)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
