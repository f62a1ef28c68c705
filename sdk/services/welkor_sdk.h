#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Welkor {

using EventPairs = std::vector<std::pair<std::string, std::string>>;

// The door to the maker's services.
class WelkorSdk {
 public:
  static void InitOnStartup();
  static bool IsInitialized();

  // Lost before the start.
  static void LogEvent(const std::string& name, const EventPairs& pairs);
};

}  // namespace Welkor
