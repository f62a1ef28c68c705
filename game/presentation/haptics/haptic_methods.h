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
  std::function<bool(const HapticArgument&)> call;  // false: it takes no such argument
};

// The haptic functions of this device, by name. The game pad's own are there from the start.
class HapticMethods {
 public:
  static std::vector<HapticMethod>& All();

  // Calls the first of these functions that the provider has and that accepts the argument.
  static bool Call(std::span<const std::string_view> names, const HapticArgument& argument);

 private:
  static std::string_view Provider();  // the provider whose methods are used; empty without one
};

}  // namespace Game
