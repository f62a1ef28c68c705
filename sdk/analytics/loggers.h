/*
 * Defines the receiver interface for events and ad revenue, the component that fans them out, and
 * two receivers for outside services. WelkorLogger fills its list when it is created and takes
 * more through AddLogger; the receivers need not know of it.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "sdk/analytics/log_values.h"

namespace Welkor {

// A receiver of events.
class ILogger {
 public:
  virtual ~ILogger() = default;
  virtual void Log(const std::string& eventName, const LogPairs& parameters) = 0;
  virtual void LogAdRevenue(const std::string& source, double revenue,
                            const std::string& currencyCode, const LogPairs& otherParameters) = 0;
};

// Passes events to every logger on its object.
class WelkorLogger : public Component {
 public:
  static Ref<WelkorLogger> Instance();

  // Duplicates are not filtered: a logger added twice gets each event twice.
  void AddLogger(const Ref<ILogger>& logger) { _loggers.push_back(logger); }
  void Log(const std::string& eventName, const LogPairs& parameters);
  void LogAdRevenue(const std::string& source, double revenue, const std::string& currencyCode,
                    const LogPairs& otherParameters);

  void OnCreate() override;

 private:
  // Entries are not removed when a logger is destroyed; the loops that call them skip empty
  // references.
  std::vector<Ref<ILogger>> _loggers;
};

// Reports events to the attribution service, if they have a token there.
class AttributionLogger : public Component, public ILogger {
 public:
  void Log(const std::string& eventName, const LogPairs& parameters) override;
  void LogAdRevenue(const std::string& source, double revenue, const std::string& currencyCode,
                    const LogPairs& otherParameters) override;

  void Describe(Fields& fields) override { fields("eventToTokens", _eventToTokens); }

 private:
  // From event name to the service's token, read from the component's fields in the scene.
  std::map<std::string, std::string> _eventToTokens;
};

class AnalyticsServiceLogger : public Component, public ILogger {
 public:
  void Log(const std::string& eventName, const LogPairs& parameters) override;
  // Ad revenue is deliberately not passed on to this service.
  void LogAdRevenue(const std::string&, double, const std::string&, const LogPairs&) override {}
};

}  // namespace Welkor
