/*
 * Measures how long formatting and parsing compact amounts take and relates both to a bare
 * std::to_chars. The reporter needs the baseline's time before the others, so WriteBare is
 * registered first.
 */
#include <benchmark/benchmark.h>

#include <charconv>
#include <ostream>

#include "base/ui/numbers/utils_number.h"

namespace {

// Both arrays need six entries, since the loops wrap their index with % 6.
constexpr double kAmounts[] = {7, 998.9, 1234, 123456789, 4.2e15, 1e33};
constexpr std::string_view kTexts[] = {"250", "1.5K", "12M", "3aa", "123.46M", "7"};

// The baseline for the two others.
void WriteBare(benchmark::State& state) {
  size_t i = 0;
  char text[32];
  for (auto _ : state)
    benchmark::DoNotOptimize(std::to_chars(text, text + sizeof text, kAmounts[i++ % 6]).ptr);
}
BENCHMARK(WriteBare);

void Format(benchmark::State& state) {
  size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(UtilsNumber::Format(kAmounts[i++ % 6]));
}
BENCHMARK(Format);

void ParseCompactNumber(benchmark::State& state) {
  size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(UtilsNumber::ParseCompactNumber(kTexts[i++ % 6]));
}
BENCHMARK(ParseCompactNumber);

// Prints the cost of each as a multiple of the baseline.
class Ratios : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    // The usual table comes first, then a ratio for each run that isn't the baseline, once the
    // baseline's time is known.
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) {
      double time = run.GetAdjustedRealTime();
      if (run.benchmark_name() == "WriteBare")
        _bare = time;
      else if (_bare > 0)
        GetOutputStream() << "  = " << time / _bare << " x std::to_chars\n";
    }
  }

 private:
  // Stays 0 when a filter leaves out WriteBare, and then no ratios are printed.
  double _bare = 0;
};

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  Ratios reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
}
