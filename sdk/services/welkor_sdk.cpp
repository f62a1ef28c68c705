/*
 * Starts the services after the first scene and is the game's way to them afterwards.
 * InitOnStartup reads the stored first opening and session, then starts the services in order;
 * until it is done, log calls are dropped and the server counts as absent. Events and ad reports
 * go to WelkorLog, some ad reports to analytics as well. Questions to the game server are queued
 * with a test that recognizes their answer, and then sent.
 */
#include "sdk/services/welkor_sdk.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/preferences.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/analytics/analytics_service_manager.h"
#include "sdk/analytics/attribution_manager.h"
#include "sdk/popups/popup_rating.h"
#include "sdk/server/remote_pref.h"
#include "sdk/server/server_logger.h"
#include "sdk/services/app_utils.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

static const StartHook s_start(StartMoment::AfterFirstScene, &WelkorSdk::InitOnStartup);

namespace {

constexpr char kTimeFirstOpen[] = "pref_time_first_open";
constexpr char kSession[] = "pref_session";
constexpr double kAdsLogGap = 0.3;  // seconds

// The values before the start: -1 stands for no A/B test, and the session counts as the first.
struct Services {
  int64_t timeFirstOpen = 0;
  bool isInitialized = false;
  int abTestId = -1;
  int session = 1;
  double lastTimeLogAds = 0;
};
RunStatic<Services> s_sdk;

// Reads the settings in force on each call, so a newly loaded copy can switch logging on or off
// during the game.
bool LogsEvents() { return s_sdk->isInitialized && RemoteConfig::CONFIG()->logEnable; }

}  // namespace

bool WelkorSdk::IsInitialized() { return s_sdk->isInitialized; }
int64_t WelkorSdk::TimeFirstOpen() { return s_sdk->timeFirstOpen; }
int WelkorSdk::Session() { return s_sdk->session; }
int WelkorSdk::AbTestId() { return s_sdk->abTestId; }
void WelkorSdk::SetAbTestId(int abTestId) { s_sdk->abTestId = abTestId; }

void WelkorSdk::InitOnStartup() {
  Services& sdk = *s_sdk;
  // Without a WelkorConfig nothing starts and isInitialized stays false, which keeps the methods
  // below quiet.
  if (sdk.isInitialized || !WelkorConfig::CONFIG()) return;
  Log::Info("Welkor SDK RuntimeInit");
  // A missing or unreadable time gives 0 and is treated as a first opening.
  sdk.timeFirstOpen = NumberText::ParseWhole(Preferences::GetText(kTimeFirstOpen)).value_or(0);
  if (sdk.timeFirstOpen == 0) {
    sdk.timeFirstOpen = AppUtils::CurrentTimeSeconds();
    Preferences::SetText(kTimeFirstOpen, std::to_string(sdk.timeFirstOpen));
  }
  sdk.session = Preferences::GetInt(kSession) + 1;
  Preferences::SetInt(kSession, sdk.session);
  Log::Info("Game Start Session " + std::to_string(sdk.session));

  // Comes before the other services, so that they find the shipped settings and not just the
  // built-in defaults.
  RemoteConfig::Init();
  WelkorLog::Init();
  AttributionManager::Init();
  AnalyticsServiceManager::Init();
  WelkorAdsSdk::InitAds();
  // Set last, so LogEvent and LogAds drop whatever is logged through them while the services
  // start.
  sdk.isInitialized = true;
}

void WelkorSdk::LogEvent(const std::string& eventName, LogPairs pairs) {
  if (!LogsEvents()) return;
  std::string line = "event " + eventName;
  for (const auto& [key, value] : pairs) line += " " + key + "=" + LogValues::Text(value);
  Log::Info(line);
  // Added after the line for the log is built, which already begins with the name.
  pairs.emplace_back("eventName", eventName);
  WelkorLog::Log("log_evt", pairs);
}

// Reports closer than 0.3 seconds to the last accepted one are dropped, whatever their type or
// placement. After one at 10.0 a report at 10.2 is lost and one at 10.4 goes through. A dropped
// report does not move the time, so a steady stream cannot block itself.
void WelkorSdk::LogAds(GameLoggerAdsType adsType, GameLoggerAdsState state,
                       const std::string& placement, LogPairs pairs) {
  // Real time: a full-screen ad stops all other clocks.
  if (!LogsEvents() || Clock::RealTime() - s_sdk->lastTimeLogAds < kAdsLogGap) return;
  s_sdk->lastTimeLogAds = Clock::RealTime();
  pairs.emplace_back("type", std::string(EnumText(adsType)));
  pairs.emplace_back("state", std::string(EnumText(state)));
  pairs.emplace_back("placement", placement);
  WelkorLog::Log("log_ads", pairs);

  using Type = GameLoggerAdsType;
  using Is = GameLoggerAdsState;
  // Only these three cases go to analytics too, and they are subject to the same gap.
  if (adsType == Type::INTERSTITIAL && state == Is::SHOW)
    AnalyticsServiceManager::Log("ad_show_interstitial");
  else if (adsType == Type::REWARDED && state == Is::SHOW)
    AnalyticsServiceManager::Log("ad_show_rewarded");
  else if (adsType == Type::REWARDED && state == Is::COMPLETE)
    AnalyticsServiceManager::Log("ad_complete_rewarded");
}

// Depends neither on logEnable nor on the gap between ad reports, so each revenue is passed on
// once the services have started.
void WelkorSdk::LogAdsRevenue(const std::string& type, double revenue, const std::string& currency,
                              const std::string& networkName, const std::string& adsUnit,
                              const std::string& placement) {
  if (!IsInitialized()) return;
  WelkorLog::Log("log_revenue", {{"type", type.empty() ? "INTERSTITIAL" : type},
                                 {"revenue", revenue},
                                 {"currency", currency},
                                 {"networkName", networkName},
                                 {"adsUnit", adsUnit},
                                 {"placement", placement.empty() ? "UNKNOWN" : placement}});
  Log::Info("LogAdsRevenue: " + type + " " + NumberText::Shortest(revenue) + " " + currency + " " +
            networkName + " " + adsUnit + " " + placement);
}

void WelkorSdk::ShowRating() { PopupRating::ShowRate(); }

// ---- The game server

static Ref<ServerLogger> Server() {
  return WelkorSdk::IsInitialized() ? ServerLogger::Instance() : nullptr;
}

// Queues a question in the list that the member pointer names and then sends the request. The
// callback gets nullptr if there is no connection.
template <class Answer, class Ask>
static void Question(Questions<Answer> ServerLogger::*questions,
                     typename Questions<Answer>::Question question, Ask ask) {
  Ref<ServerLogger> server = Server();
  // Here the callback runs before the asking method returns, so callers must be ready for an
  // immediate answer.
  if (!server || !server->IsConnected()) return question.callback(nullptr);
  (*server.*questions).Add(std::move(question));
  // Sent only after queueing, so that the answer finds its question. The question has been moved
  // away by now and must not be used here.
  ask(*server);
}

// Compares the board alone, not the rows or keys that were asked for.
template <class Answer>
static std::function<bool(const Answer&)> IsAboutBoard(int boardId) {
  return [boardId](const Answer& answer) { return answer.leaderBoardId == boardId; };
}

// An answer without a user id counts as the player's own. As long as RemotePref knows no user,
// only such an answer fits.
static bool IsAboutMe(const SCUserInfo& answer) {
  const auto& me = RemotePref::Instance().UserInfo;
  return answer.userId.empty() || (me && answer.userId == me->id);
}

void WelkorSdk::UpdateUserInfo(const LogPairs& keyValues) {
  // Handed over without asking whether there is a connection, unlike a question.
  if (Ref<ServerLogger> server = Server()) server->UpdateProperty(keyValues);
}

void WelkorSdk::GetMyUserInfo(const Ref<Object>& asker, const std::vector<std::string>& keys,
                              OnAnswer<SCUserInfo> callback) {
  GetUserInfo(asker, std::nullopt, keys, std::move(callback));
}
void WelkorSdk::GetUserInfo(const Ref<Object>& asker, const std::optional<std::string>& userId,
                            const std::vector<std::string>& keys, OnAnswer<SCUserInfo> callback) {
  // Copies userId, because the test is kept with the question after this method has returned. The
  // request below may capture by reference, as Question runs it at once.
  auto isAnswer = [userId](const SCUserInfo& answer) {
    return userId ? answer.userId == *userId : IsAboutMe(answer);
  };
  Question(&ServerLogger::UserInfoQuestions, {asker, isAnswer, std::move(callback)},
           [&](ServerLogger& server) { server.GetUserInfo(userId, keys); });
}

void WelkorSdk::GetTopRank(const Ref<Object>& asker, int boardId, int numRow,
                           const std::vector<std::string>& keys, OnAnswer<SCLeaderBoard> callback) {
  Question(&ServerLogger::LeaderBoardQuestions,
           {asker, IsAboutBoard<SCLeaderBoard>(boardId), std::move(callback)},
           [&](ServerLogger& server) { server.GetLeaderBoard(boardId, 0, numRow, keys); });
}

void WelkorSdk::GetMyRank(const Ref<Object>& asker, int boardId,
                          const std::vector<std::string>& keys, OnAnswer<SCMyRank> callback) {
  // The player's own rank is the nearby ranks with no rows above or below.
  GetNearbyMyRank(asker, boardId, 0, 0, keys, std::move(callback));
}
void WelkorSdk::GetNearbyMyRank(const Ref<Object>& asker, int boardId, int numAbove, int numBelow,
                                const std::vector<std::string>& keys, OnAnswer<SCMyRank> callback) {
  Question(&ServerLogger::MyRankQuestions,
           {asker, IsAboutBoard<SCMyRank>(boardId), std::move(callback)},
           [&](ServerLogger& server) { server.GetMyRank(boardId, numAbove, numBelow, keys); });
}

}  // namespace Welkor
