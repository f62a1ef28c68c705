/*
 * Holds the copies of the remote settings and answers questions about ads from the one in force.
 * Init takes the shipped copy, LoadServiceCopy the outside service's and ServerConfig::Set the
 * server's; CONFIG() chooses among them anew on each call. Values are put right when a copy is
 * taken over, so the getters read them unchecked. Test mode is kept beside the copies and
 * therefore outlasts a change of copy.
 */
#include "sdk/services/remote_config.h"

#include <nlohmann/json.hpp>

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "sdk/services/app_utils.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

REGISTER_TYPE(LocalRemoteConfig, "Welkor.LocalRemoteConfig", Asset);

namespace {

// The service and server objects exist from the start with their defaults, so CONFIG() has
// something to return before anything is loaded.
struct LoadedConfig {
  Shared<RemoteConfig> service = Shared<RemoteConfig>::Make();
  Shared<LocalRemoteConfig> local;
  bool isServiceLoaded = false;
  bool isTestMode = false;
  Event<> loadConfigComplete;

  Shared<ServerConfig> server = Shared<ServerConfig>::Make();
  Event<> loadServerConfigComplete;
};
RunStatic<LoadedConfig> s_state;

}  // namespace

Shared<ServerConfig> ServerConfig::CONFIG() { return s_state->server; }
// Raises no event: whoever sets the copy also has to raise EventLoadConfigComplete.
void ServerConfig::Set(Shared<ServerConfig> config) { s_state->server = std::move(config); }
Event<>& ServerConfig::EventLoadConfigComplete() { return s_state->loadServerConfigComplete; }

// ---- Which copy

Shared<RemoteConfig> RemoteConfig::CONFIG() {
  const LoadedConfig& state = *s_state;
  // A server object without remoteConfig, such as the initial one, does not count as a copy. The
  // returned pointer leads into the ServerConfig and shares its ownership, so it stays valid after
  // a later Set.
  if (state.server && state.server->remoteConfig)
    return Shared<RemoteConfig>({state.server.Pointer(), &*state.server->remoteConfig});
  // The shipped copy steps back for good once the service's has loaded.
  if (!state.isServiceLoaded && state.local)
    return Shared<RemoteConfig>({state.local.Pointer(), &state.local->config});
  return state.service;
}

Event<>& RemoteConfig::EventLoadConfigComplete() { return s_state->loadConfigComplete; }

// Without the shipped file local stays empty, and CONFIG() falls back on the built-in defaults.
void RemoteConfig::Init() {
  s_state->local = Resources::Load<LocalRemoteConfig>("WelkorSdk/Welkor.RemoteConfig");
  if (s_state->local) s_state->local->config.CheckNumbers();
}

void RemoteConfig::SetTestMode() { s_state->isTestMode = true; }

// ---- The service's copy

static void RemoveNulls(Json& json) {
  if (!json.is_structured()) return;
  // Erasing already yields the next element, so only the other branch steps on. Arrays lose their
  // nulls too, and the elements behind them move up.
  for (auto value = json.begin(); value != json.end();) {
    if (value->is_null()) {
      value = json.erase(value);
    } else {
      RemoveNulls(*value);
      ++value;
    }
  }
}

// A setting that is null keeps its default.
template <class Settings>
static std::vector<JsonFields::Problem> ReadSettings(const std::string& text, Settings& settings) {
  std::string error;
  Json json = JsonFields::ParseSorted(text, error);
  // A text that cannot be parsed is reported as a problem without a field name, so that callers
  // handle it like a wrong value.
  if (!error.empty()) return {{"", error}};
  RemoveNulls(json);
  return JsonFields::Read(json, JsonFields::Describing(settings), JsonFields::Unknown::Skip);
}

// Reads into a new object and puts it in place only if no problem came up, so a bad text leaves
// the earlier copy in force.
bool RemoteConfig::LoadServiceCopy(const std::string& json) {
  Shared<RemoteConfig> loaded = Shared<RemoteConfig>::Make();
  auto problems = ReadSettings(json, *loaded);
  for (const JsonFields::Problem& problem : problems)
    Log::Error("the remote settings are ignored: " + problem.field + " " + problem.message);
  if (!problems.empty()) return false;
  // Decoding comes first, because it replaces adsConfig and the new waiting times need the check
  // as well.
  loaded->DecodeData();
  loaded->CheckNumbers();
  s_state->service = loaded;
  s_state->isServiceLoaded = true;
  Log::Info("LoadRemoteConfig Complete: " +
            JsonFields::WriteText(JsonFields::Describing(*loaded), -1));
  // Raised last, so that listeners already find the new copy in the state.
  s_state->loadConfigComplete.Raise();
  return true;
}

// A text in adsConfigStr replaces adsConfig as a whole. If it has a problem, the ad settings
// become the defaults, not what adsConfig held before; only the first problem is logged.
void RemoteConfig::DecodeData() {
  if (adsConfigStr.empty()) return;
  AdsConfig decoded;
  auto problems = ReadSettings(adsConfigStr, decoded);
  if (!problems.empty())
    Log::Error("the remote ad settings are ignored: " + problems[0].field + " " +
               problems[0].message);
  adsConfig = problems.empty() ? decoded : AdsConfig();
}

// ---- Numbers from outside

namespace {

// The waiting times among the ad settings: these are exactly the float fields.
class WaitingTimes : public Fields {
 public:
  // Collects pointers into the settings by letting them describe themselves, so the settings must
  // outlive this object.
  template <class Settings>
  explicit WaitingTimes(Settings& settings) {
    settings.Describe(*this);
  }
  void Visit(std::string_view name, const FieldType& type, void* value) override {
    if (type.kind == FieldKind::Float) times.emplace_back(name, static_cast<float*>(value));
  }

  std::vector<std::pair<std::string, float*>> times;
};

// Two objects of the same type describe their fields in the same order, so the time at index i and
// the default at index i belong to the same field. 0 is allowed and means at once; negative,
// infinite and NaN values are replaced. A timeStartToShowInter of -1, for instance, becomes 60.
template <class Settings>
void CheckWaitingTimes(Settings& settings, const std::string& path) {
  Settings defaults;
  WaitingTimes checked(settings), otherwise(defaults);
  for (size_t i = 0; i < checked.times.size(); ++i) {
    auto& [name, time] = checked.times[i];
    if (*time >= 0 && IsFinite(*time)) continue;
    RemoteConfig::WarnOfDefault(path + name, "takes a number of seconds");
    *time = *otherwise.times[i].second;
  }
}

}  // namespace

void RemoteConfig::WarnOfDefault(const std::string& field, const std::string& problem) {
  Log::Warning("the remote setting " + field + " keeps its default: it " + problem);
}

// The break intervals must be above 0, while a waiting time may be 0. A breakAdsInterval of 0
// becomes 60.
void RemoteConfig::CheckNumbers() {
  auto checkPeriod = [](const char* name, int& period, int otherwise) {
    if (period > 0) return;
    WarnOfDefault(name, "takes a number of seconds above 0");
    period = otherwise;
  };
  const RemoteConfig defaults;
  checkPeriod("breakAdsInterval", breakAdsInterval, defaults.breakAdsInterval);
  checkPeriod("zoomtileBreakAdsInterval", zoomtileBreakAdsInterval,
              defaults.zoomtileBreakAdsInterval);
  checkPeriod("paintKeyboardBreakAdsInterval", paintKeyboardBreakAdsInterval,
              defaults.paintKeyboardBreakAdsInterval);
  if (!adsConfig) return;
  CheckWaitingTimes(*adsConfig, "adsConfig.");
  // The list is no float field, so the check above passes over it and each placement needs its
  // own. Its name goes into the warning, as in "adsConfig.listInterConfig Death timeBetween".
  for (InterstitialConfig& placement : adsConfig->listInterConfig)
    CheckWaitingTimes(placement, "adsConfig.listInterConfig " + placement.placement + " ");
}

// ---- Reading the ad settings

// Returns a waiting time, which is 0 in test mode.
static float Seconds(const std::optional<AdsConfig>& ads, float AdsConfig::*time, float otherwise) {
  // The value passed as otherwise counts only when there are no ad settings at all; a field merely
  // left out of them already has the default of AdsConfig.
  if (s_state->isTestMode) return 0;
  return ads ? (*ads).*time : otherwise;
}

float RemoteConfig::GetTimeStartToShowBanner() const {
  return Seconds(adsConfig, &AdsConfig::timeStartToShowBanner, 0);
}
float RemoteConfig::GetTimeStartToShowMREC() const {
  return Seconds(adsConfig, &AdsConfig::timeStartToShowMREC, 0);
}
float RemoteConfig::GetTimeStartToShowAppOpen() const {
  return Seconds(adsConfig, &AdsConfig::timeStartToShowAppOpen, 0);
}
float RemoteConfig::GetTimeStartToShowNative() const {
  return Seconds(adsConfig, &AdsConfig::timeStartToShowNative, 60);
}
float RemoteConfig::GetTimeBetweenShowBannerCollapsible() const {
  return Seconds(adsConfig, &AdsConfig::timeBetweenShowBannerCollapsible, 30);
}

// Points into adsConfig, so the result must not be kept beyond the settings object.
const InterstitialConfig* RemoteConfig::OwnOf(const std::string& placement) const {
  return adsConfig ? adsConfig->GetInterstitialConfig(placement) : nullptr;
}

float RemoteConfig::GetTimeStartToShowInterstitial(const std::string& placement) const {
  // Test mode passes over the placement's own time, so that Seconds can answer 0. Otherwise the
  // placement's own time goes before the general one, even when it is 0.
  const InterstitialConfig* own = s_state->isTestMode ? nullptr : OwnOf(placement);
  return own ? own->timeStartShow : Seconds(adsConfig, &AdsConfig::timeStartToShowInter, 60);
}
float RemoteConfig::GetTimeBetweenShowInterstitial(const std::string& placement) const {
  const InterstitialConfig* own = s_state->isTestMode ? nullptr : OwnOf(placement);
  return own ? own->timeBetween : Seconds(adsConfig, &AdsConfig::timeBetweenShowInter, 40);
}

bool RemoteConfig::CheckInterstitialAvaiableInThisSession(const std::string& placement) const {
  const InterstitialConfig* own = OwnOf(placement);
  // A sessionToShow of 3 holds the placement back in sessions 1 and 2. A placement without an
  // entry of its own is never held back.
  return s_state->isTestMode || !own || WelkorSdk::Session() >= own->sessionToShow;
}
// Test mode does not lift this block. Only a placement with its own entry can be blocked.
bool RemoteConfig::IsBlockInterstitial(const std::string& placement) const {
  const InterstitialConfig* own = OwnOf(placement);
  return own && !own->enable;
}
bool RemoteConfig::IsAdsBreakEnable(const std::string& placement) const {
  // Without ad settings the ads break counts as enabled.
  return s_state->isTestMode || !adsConfig || adsConfig->IsAdsBreakEnable(placement);
}
bool RemoteConfig::IsAdsBreakSmallRect() const {
  return !s_state->isTestMode && adsConfig && adsConfig->isAdsBreakSmallRect;
}
bool RemoteConfig::IsShowAppOpenFirst() const {
  return !s_state->isTestMode && adsConfig && !IsUpAppVersion() && adsConfig->showAppOpenFirst;
}
bool RemoteConfig::IsUpAppVersion() const {
  // Outside an A/B test version 1.25 counts as 25, so it is reached by a setting of 25 but not by
  // 26.
  return upAppVersion > 0 && AppUtils::GetAppVersion() >= upAppVersion;
}

// Serves reading, writing and the log line alike. The names are the JSON keys, and unknown keys
// are skipped when the service's copy is read, so a renamed field silently falls back to its
// default.
void RemoteConfig::Describe(Fields& fields) {
  fields("testInt", testInt);
  fields("testStr", testStr);
  fields("breakAdsInterval", breakAdsInterval);
  fields("minigameSortOrder", minigameSortOrder);
  fields("zoomtileBreakAdsInterval", zoomtileBreakAdsInterval);
  fields("paintKeyboardBreakAdsInterval", paintKeyboardBreakAdsInterval);
  fields("isNativeAdsEnabled", isNativeAdsEnabled);
  fields("isInternetRequiredEnabled", isInternetRequiredEnabled);
  fields("upAppVersion", upAppVersion);
  fields("adsConfigStr", adsConfigStr);
  fields("logEnable", logEnable);
  fields("adsConfig", adsConfig);
}

}  // namespace Welkor
