/*
 * Holds a table of haptic functions and finds one by provider, name and number of arguments. Call
 * asks Provider whose functions to use, then tries the names in order until one accepts the
 * argument. The type held by the variant matters: an int32_t is an index, an int64_t is
 * milliseconds, and each built-in function refuses what it can't use.
 */
#include "game/presentation/haptics/haptic_methods.h"

#include <algorithm>

#include "engine/core/run_static.h"
#include "engine/core/utf8.h"
#include "engine/input/haptics.h"

namespace Game {

namespace {

// In lower case, like all comparisons here.
constexpr std::string_view kProvider = "haptics";
constexpr std::string_view kProviders[] = {"haptics",       "hapticsmanager", "hapticsfeedback",
                                           "hapticsengine", "hapticsplugin",  "hapticsmanagerv2"};

// Turns an index into a kind counted from First. Impact with 2 plays Heavy, while 3 would pass
// Last and returns false, as do negative numbers and other argument types.
template <HapticKind First, HapticKind Last>
bool PlayOne(const HapticArgument& argument) {
  const int32_t* number = std::get_if<int32_t>(&argument);
  int kind = static_cast<int>(First) + (number ? *number : 0);
  if (!number || *number < 0 || kind > static_cast<int>(Last)) return false;
  Haptics::Play(static_cast<HapticKind>(kind));
  return true;
}

bool PlaySelection(const HapticArgument&) {
  Haptics::Play(HapticKind::Selection);
  return true;
}

bool PlayLength(const HapticArgument& argument) {
  const int64_t* milliseconds = std::get_if<int64_t>(&argument);
  if (!milliseconds) return false;
  // Limited before the cast, so that a large 64-bit number can't wrap: 15000 becomes 10000 and -5
  // becomes 0.
  Haptics::Vibrate(static_cast<int>(std::clamp<int64_t>(*milliseconds, 0, 10000)));
  return true;
}

RunStatic<std::vector<HapticMethod>> s_methods{[] {
  return std::vector<HapticMethod>{
      {"Haptics", "Impact", 1, &PlayOne<HapticKind::Light, HapticKind::Heavy>},
      {"Haptics", "Notification", 1, &PlayOne<HapticKind::Success, HapticKind::Failure>},
      {"Haptics", "Selection", 0, &PlaySelection},
      {"Haptics", "Vibrate", 1, &PlayLength}};
}};

}  // namespace

std::vector<HapticMethod>& HapticMethods::All() { return *s_methods; }

// Exact names win, in the order of kProviders and not of the table. Only then does the first
// provider with "haptics" anywhere in its name count, such as "MyHapticsThing".
std::string_view HapticMethods::Provider() {
  for (std::string_view provider : kProviders)
    for (const HapticMethod& method : All())
      if (Utf8::ToLower(method.provider) == provider) return method.provider;
  for (const HapticMethod& method : All())
    if (Utf8::ToLower(method.provider).find(kProvider) != std::string::npos) return method.provider;
  return {};
}

bool HapticMethods::Call(std::span<const std::string_view> names, const HapticArgument& argument) {
  // Copied, because Provider returns a view into an entry of All().
  std::string provider(Provider());
  int count = std::holds_alternative<std::monostate>(argument) ? 0 : 1;
  for (std::string_view name : names) {
    // The provider must match exactly, the name in any case. Only the first match for a name is
    // tried.
    auto method = std::ranges::find_if(All(), [&](const HapticMethod& m) {
      return m.provider == provider && m.argumentCount == count &&
             Utf8::ToLower(m.name) == Utf8::ToLower(name);
    });
    if (method != All().end() && method->call(argument)) return true;
  }
  return false;
}

}  // namespace Game
