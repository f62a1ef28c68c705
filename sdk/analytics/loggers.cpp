/*
 * Spreads each event from one surviving WelkorLogger to the ILogger components on its object and
 * to those added later. AttributionLogger and AnalyticsServiceLogger are such receivers and pass
 * events on to their services' static managers. Callers reach the hub through Instance, which is
 * null until a WelkorLogger has been created.
 */
#include "sdk/analytics/loggers.h"

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "sdk/analytics/analytics_service_manager.h"
#include "sdk/analytics/attribution_manager.h"

namespace Welkor {

REGISTER_TYPE(WelkorLogger, "Welkor.WelkorLogger", Component);
REGISTER_TYPE(AttributionLogger, "Welkor.AttributionLogger", Component);
REGISTER_TYPE(AnalyticsServiceLogger, "Welkor.AnalyticsServiceLogger", Component);

static RunStatic<Ref<WelkorLogger>> s_logger;

Ref<WelkorLogger> WelkorLogger::Instance() { return *s_logger; }

void WelkorLogger::OnCreate() {
  // The first one stays; a later one, for example from a scene loaded again, removes its whole
  // object, including the loggers on it.
  if (*s_logger) return Destroy(Ref<SceneObject>(&Owner()));
  *s_logger = this;
  Owner().SurviveSceneChanges();
  _loggers = Owner().GetAll<ILogger>();
}

void WelkorLogger::Log(const std::string& eventName, const LogPairs& parameters) {
  ::Log::Info("WelkorLogger: eventName=" + eventName +
              ", params=" + LogValues::JsonText(parameters));
  // A logger may be destroyed while its entry stays in the list, so the reference is checked at
  // each call.
  for (const Ref<ILogger>& logger : _loggers)
    if (logger) logger->Log(eventName, parameters);
}

void WelkorLogger::LogAdRevenue(const std::string& source, double revenue,
                                const std::string& currencyCode, const LogPairs& otherParameters) {
  for (const Ref<ILogger>& logger : _loggers)
    if (logger) logger->LogAdRevenue(source, revenue, currencyCode, otherParameters);
}

void AttributionLogger::Log(const std::string& eventName, const LogPairs& parameters) {
  // Events without an entry in the map are dropped here without a message.
  auto token = _eventToTokens.find(eventName);
  if (token != _eventToTokens.end()) AttributionManager::TrackEvent(token->second, parameters);
}

void AttributionLogger::LogAdRevenue(const std::string& source, double revenue,
                                     const std::string& currencyCode,
                                     const LogPairs& otherParameters) {
  // Unit, network and placement are unknown here; as empty texts they are left out of the report.
  AttributionManager::TrackAdRevenue(source, revenue, currencyCode, "", "", "", otherParameters);
}

void AnalyticsServiceLogger::Log(const std::string& eventName, const LogPairs& parameters) {
  AnalyticsServiceManager::LogEvent(eventName, parameters);
}

}  // namespace Welkor
