/*
 * Reports events and ad revenue to the attribution service. Init looks for an app token in the
 * config and notes the outcome for the run; until it has found one, both Track methods end in Tell
 * without sending anything. Tell adds the token and hands the pairs to OutsideService.
 * AdvertisingId stands apart and works without Init.
 */
#include "sdk/analytics/attribution_manager.h"

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/random.h"
#include "engine/core/run_static.h"
#include "sdk/platform/outside_service.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

static RunStatic<bool> s_isStarted;

void AttributionManager::Init() {
  Log::Info("the attribution service starts");
  *s_isStarted = !WelkorConfig::CONFIG()->attributionAppToken.empty();
  if (!*s_isStarted)
    Log::Error(
        "set attributionAppToken in WelkorSdk/Welkor.WelkorConfig.json: without it the "
        "attribution service stays off");
}

// The pairs of the calling method go first, then the app token, then the extra ones: token w1 with
// the parameter level=5 gives token, app, level.
static void Tell(const std::string& event, LogPairs pairs, const LogPairs& more) {
  if (!*s_isStarted) return;
  Shared<WelkorConfig> config = WelkorConfig::CONFIG();
  pairs.emplace_back("app", config->attributionAppToken);
  pairs.insert(pairs.end(), more.begin(), more.end());
  OutsideService::Tell(config->attributionAddress, event, pairs);
}

void AttributionManager::TrackEvent(const std::string& token, const LogPairs& parameters) {
  Tell("event", {{"token", token}}, parameters);
}

void AttributionManager::TrackAdRevenue(const std::string& source, double revenue,
                                        const std::string& currency, const std::string& adUnit,
                                        const std::string& networkName,
                                        const std::string& placement, const LogPairs& parameters) {
  LogPairs pairs = {{"source", source}, {"revenue", revenue}, {"currency", currency}};
  if (!networkName.empty()) pairs.emplace_back("network", networkName);
  if (!adUnit.empty()) pairs.emplace_back("unit", adUnit);
  if (!placement.empty()) pairs.emplace_back("placement", placement);
  Tell("ad_revenue", std::move(pairs), parameters);
}

std::string AttributionManager::AdvertisingId() {
  constexpr char kKey[] = "advertisingId";
  // The id is a new GUID kept in the preferences, so later runs read the same one as long as that
  // entry stays.
  if (!Preferences::Has(kKey)) Preferences::SetText(kKey, NewGuid());
  return Preferences::GetText(kKey);
}

}  // namespace Welkor
