/*
 * Sorts the device into a performance tier by the name of its graphics chip, with the amount of
 * memory as the fallback. The name is first brought into one plain form and then matched against a
 * table, where a line can also hand the decision to memory. The result is kept in one record with
 * the facts it came from, and the accessors read that record. TierOf runs the same rule on given
 * values without touching the record.
 */
#include "game/presentation/device/device.h"

#include <charconv>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"
#include "engine/render/pipeline_settings.h"
#include "engine/scene/device_info.h"

namespace Game {

namespace {

using enum DeviceTier;
// Marks a table line that knows the chip family but leaves the tier to memory.
constexpr DeviceTier kByMemory = Unset;
// Equals what NumberBehind returns for no number, so such a line also fits names without one.
constexpr int kAny = -1;

struct Line {
  std::string_view words, furtherWords;  // the name contains one of each
  int from;                              // the least number behind the word
  DeviceTier tier;
};

// Read from the top: the first line that fits decides.
constexpr Line kTiers[] = {
    {"adreno", "", 691, High},
    {"adreno", "", 690, Medium},
    {"adreno", "", 650, High},
    {"adreno", "", 612, Medium},
    {"adreno", "", 1, Low},
    {"adreno", "", kAny, kByMemory},
    {"immortalis", "", kAny, High},
    {"mali-4|mali-t", "", kAny, Low},
    {"mali-g", "", 700, High},
    {"mali-g", "", 500, Medium},
    {"mali-g", "", 100, Low},
    {"mali-g", "", 77, Medium},
    {"mali-g", "", 69, Low},
    {"mali-g", "", 68, Medium},
    {"mali-g", "", 1, Low},
    {"mali", "", kAny, kByMemory},
    {"xclipse", "", kAny, High},
    {"powervr|img", "sgx|g6", kAny, Low},
    {"powervr|img", "ge8|gm9|bxm|bxe|cxt|dxt", kAny, Medium},
    {"powervr|img", "", kAny, Low},
    {"tegra|nvidia", "", kAny, Medium},
    {"intel|hd graphics|vivante|videocore", "", kAny, Low},
};

void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
  // Continues behind the inserted text, so a replacement that contains the searched text can't
  // loop forever.
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
    text.replace(at, what.size(), with);
}

// Lower case comes first because the marks are listed in lower case, and spaces come after the
// marks because removing one can leave two: "Adreno (TM) 650" becomes "adreno  650", then "adreno
// 650".
std::string Normalised(std::string_view graphicsName) {
  std::string name = Utf8::ToLower(graphicsName);
  for (const char* mark : {"(tm)", "(r)", "™", "®"}) ReplaceAll(name, mark, "");
  ReplaceAll(name, "  ", " ");
  return std::string(Utf8::Trimmed(name));
}

// Returns the first of "this|that" that the name contains, or none.
std::optional<std::string_view> FindWord(std::string_view name, std::string_view words) {
  for (std::string_view word : Utf8::Split(words, '|'))
    if (name.find(word) != std::string_view::npos) return word;
  return {};
}

// Returns -1 when there is none, or none of a usable size.
int NumberBehind(std::string_view name, std::string_view word) {
  // The word must occur in the name. The digits needn't follow it directly, so "adreno 650" gives
  // 650.
  size_t digit = name.find_first_of("0123456789", name.find(word) + word.size());
  if (digit == std::string_view::npos) return -1;
  int number = -1;
  // A number too large for an int leaves the -1 in place.
  std::from_chars(name.data() + digit, name.data() + name.size(), number);
  return number;
}

DeviceTier TierByMemory(int memory) { return memory < 3000 ? Low : memory < 8000 ? Medium : High; }

DeviceTier TierOfNormalised(std::string_view name, int memory) {
  // The order carries meaning, since ranges are given by their lower ends. "mali-g78" fails 700,
  // 500 and 100 and stops at 77, which is Medium, while "mali-g76" falls through to 69, which is
  // Low.
  for (const Line& line : kTiers) {
    std::optional<std::string_view> word = FindWord(name, line.words);
    // The test for a missing word must stay first, because the last test dereferences it.
    if (!word || !FindWord(name, line.furtherWords) || NumberBehind(name, *word) < line.from)
      continue;
    return line.tier == kByMemory ? TierByMemory(memory) : line.tier;
  }
  return TierByMemory(memory);
}

struct Findings {
  std::string gpuName;
  int ram;
  bool compute, instancing;
  DeviceTier tier;
};

RunStatic<Findings> s_device{[] {
  const DeviceFacts& facts = DeviceInfo::Facts();
  // The values follow the member order of Findings; the tier is filled in afterwards from the
  // normalised name.
  Findings found{Normalised(facts.graphicsName), facts.systemMemory, facts.hasCompute,
                 facts.hasInstancing, Unset};
  found.tier = TierOfNormalised(found.gpuName, found.ram);
  auto truth = [](bool value) { return value ? "True" : "False"; };
  std::string tier(EnumText(found.tier));
  Log::Info("[Device]\nGPU: " + facts.graphicsName + "\nRAM: " + std::to_string(found.ram) +
            " MB\nCompute: " + truth(found.compute) + "\nInstancing: " + truth(found.instancing) +
            "\nDetected Tier: " + tier + "\nEffective Tier: " + tier +
            "  | IsLowEnd=" + truth(found.tier == Low));
  return found;
}};

}  // namespace

const std::string& Device::GPUName() { return s_device->gpuName; }
int Device::RAM_MB() { return s_device->ram; }
bool Device::SupportsCompute() { return s_device->compute; }
bool Device::SupportsInstancing() { return s_device->instancing; }
DeviceTier Device::Tier() { return s_device->tier; }

DeviceTier Device::TierOf(std::string_view graphicsName, int memory) {
  return TierOfNormalised(Normalised(graphicsName), memory);
}

int Device::GetTextureLimit() { return IsHighEnd() ? 0 : IsMidEnd() ? 1 : 2; }

// Medium and Unset share 2, and index 1 is not used.
int Device::GetQualityIndex(DeviceTier tier) { return tier == Low ? 0 : tier == High ? 3 : 2; }

void Device::ApplyQualityLevel() {
  int level = GetQualityIndex(Tier());
  if (level != Quality::Level()) Quality::SetLevel(level);
  Log::Info("[Device] Applied Quality: " + Quality::LevelName(level));
}

}  // namespace Game
