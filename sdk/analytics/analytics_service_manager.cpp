/*
 * Sends events to an analytics service and fetches remote settings from it, provided that
 * WelkorConfig holds an address. Init decides this and starts InitRemoteConfig, whose reply comes
 * later. Until then the value getters return the caller's defaults, because the stored object is
 * empty. A readable reply is kept in s_service and also passed on to RemoteConfig.
 */
#include "sdk/analytics/analytics_service_manager.h"

#include <nlohmann/json.hpp>

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/net/http_request.h"
#include "sdk/platform/outside_service.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

namespace {

constexpr double kFetchTimeOut = 10;  // seconds

struct Service {
  bool initialized = false;
  Json values = Json::object();
};
RunStatic<Service> s_service;

// Returns the given value when the service has no such key, or a value of another type.
template <class T>
T ValueOr(const std::string& key, T value) {
  // Describes a single field with the wanted key and lets the reader fill the local copy; the
  // other keys are skipped.
  auto describe = [&](Fields& fields) { fields(key, value); };
  JsonFields::Read(s_service->values, describe, JsonFields::Unknown::Skip);
  return value;
}

}  // namespace

void AnalyticsServiceManager::Init() {
  s_service->initialized = !WelkorConfig::CONFIG()->analyticsServiceAddress.empty();
  ::Log::Info(s_service->initialized ? "the analytics service starts"
                                     : "the analytics service stays off: it has no address");
  if (!s_service->initialized) return;
  EventLogin();
  InitRemoteConfig();
}

// This name hides the logger inside the class, which is why the logger is written as ::Log here.
void AnalyticsServiceManager::Log(const std::string& key) { LogEvent(key, {{"success", 1}}); }

void AnalyticsServiceManager::LogEvent(const std::string& eventName, const LogPairs& parameters) {
  // Events sent before Init, or without an address, are dropped and not queued.
  if (s_service->initialized)
    OutsideService::Tell(WelkorConfig::CONFIG()->analyticsServiceAddress, eventName, parameters);
}

Task<> AnalyticsServiceManager::InitRemoteConfig() {
  ::Log::Info("InitRemoteConfig");
  std::string url = WelkorConfig::CONFIG()->analyticsServiceAddress + "/config";
  HttpReply reply = co_await HttpRequest(url).TimeOut(kFetchTimeOut);
  ::Log::Info("LoadRemoteConfig");
  // After a failure or a time-out the earlier values stay in force.
  if (!reply.Succeeded()) co_return;
  std::string error;
  Json values = JsonFields::ParseSorted(reply.body, error);
  // A reply that is valid JSON but no object, such as a list, is refused too.
  if (!values.is_object()) co_return ::Log::Warning("the remote settings cannot be read: " + error);
  s_service->values = std::move(values);
  RemoteConfig::LoadServiceCopy(reply.body);
}

std::string AnalyticsServiceManager::GetStringValueConfig(const std::string& key,
                                                          const std::string& def) {
  std::string value = ValueOr(key, def);
  // An empty text counts as missing, so it cannot replace a default.
  return value.empty() ? def : value;
}
int AnalyticsServiceManager::GetIntValueConfig(const std::string& key, int def) {
  return ValueOr(key, def);
}
bool AnalyticsServiceManager::GetBoolValueConfig(const std::string& key, bool def) {
  return ValueOr(key, def);
}
float AnalyticsServiceManager::GetFloatValueConfig(const std::string& key, float def) {
  return ValueOr(key, def);
}

}  // namespace Welkor
