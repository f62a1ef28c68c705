#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Game {

// The argument for a haptics provider: none, an index in a list, a name, or milliseconds.
using HapticArgument = std::variant<std::monostate, int32_t, std::string_view, int64_t>;

struct HapticMethod {
  std::string provider;
  std::string name;
  int argumentCount;
  std::function<bool(const HapticArgument&)> call;  // false: not with such an argument
};

// What can be felt on this device, as a table: the game pad's own pulses are in it from the start.
class HapticMethods {
 public:
  static std::vector<HapticMethod>& All();

  // Calls the first of the names that the provider has with as many arguments and that works.
  static bool Call(std::span<const std::string_view> names, const HapticArgument& argument);

 private:
  static std::string_view Provider();  // whose methods count; empty without any
};

}  // namespace Game
