#include "sdk/services/welkor_sdk.h"

#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace Welkor {

static RunStatic<bool> s_isInitialized;

// stand-in: the services behind it
void WelkorSdk::InitOnStartup() { *s_isInitialized = true; }
bool WelkorSdk::IsInitialized() { return *s_isInitialized; }

// stand-in: the analytics service
void WelkorSdk::LogEvent(const std::string& name, const EventPairs& pairs) {
  if (!IsInitialized()) return;
  std::string line = "event " + name;
  for (const auto& [key, value] : pairs) line += " " + key + "=" + value;
  Log::Info(line);
}

}  // namespace Welkor
