#pragma once

#include <string>

#include "engine/core/task.h"
#include "sdk/analytics/log_values.h"

namespace Welkor {

// The outside analytics service, which also brings remote settings.
class AnalyticsServiceManager {
 public:
  static void Init();  // without an address the service stays off

  static void Log(const std::string& key);  // an event that says "success"
  static void LogEvent(const std::string& eventName, const LogPairs& parameters = {});
  static void LogAdImpression(const LogPairs& parameters) { LogEvent("ad_impression", parameters); }
  static void EventLogin() { LogEvent("login"); }

  // Settings by their keys, as the service has sent them.
  static std::string GetStringValueConfig(const std::string& key, const std::string& def);
  static int GetIntValueConfig(const std::string& key, int def);
  static bool GetBoolValueConfig(const std::string& key, bool def);
  static float GetFloatValueConfig(const std::string& key, float def);

 private:
  static Task<> InitRemoteConfig();
};

}  // namespace Welkor
