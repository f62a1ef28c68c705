#pragma once

#include <string>

#include "engine/core/enum_names.h"
#include "sdk/analytics/welkor_log.h"
#include "sdk/server/messages.h"

namespace Welkor {

using com::welkor::sdk::message::SCLeaderBoard;
using com::welkor::sdk::message::SCMyRank;
using com::welkor::sdk::message::SCUserInfo;

enum class GameLoggerAdsType { INTERSTITIAL, REWARDED, REWARDED_INTER, OPEN_ADS, NATIVE };
ENUM_NAMES(GameLoggerAdsType, INTERSTITIAL, REWARDED, REWARDED_INTER, OPEN_ADS, NATIVE)
enum class GameLoggerAdsState { SHOW, COMPLETE, FAIL };
ENUM_NAMES(GameLoggerAdsState, SHOW, COMPLETE, FAIL)

// The entrance to the maker's services. Whatever is logged before they have started is lost.
class WelkorSdk {
 public:
  static void InitOnStartup();  // runs by itself once the first scene is there
  static bool IsInitialized();

  static int64_t TimeFirstOpen();  // UTC seconds of the first start on this device
  static int Session();            // which start this is, from 1
  static int AbTestId();           // -1: takes part in no test
  static void SetAbTestId(int abTestId);

  static void LogEvent(const std::string& eventName, LogPairs pairs = {});
  // Of events that follow within 0.3 s only the first counts.
  static void LogAds(GameLoggerAdsType adsType, GameLoggerAdsState state,
                     const std::string& placement, LogPairs pairs = {});
  static void LogAdsRevenue(const std::string& type, double revenue, const std::string& currency,
                            const std::string& networkName, const std::string& adsUnit,
                            const std::string& placement);

  // What the maker's server has sent for this game.
  template <class T>
  static T GetData(T defaultValue) {
    return WelkorLog::GetData(std::move(defaultValue));
  }

  static void ShowRating();

  // The game server's answers. Each question gets exactly one, which is none without a connection.
  // If the asker has gone by then, nothing is called.
  template <class Answer>
  using OnAnswer = std::function<void(const Answer*)>;

  static void UpdateUserInfo(const LogPairs& keyValues);
  static void GetMyUserInfo(const Ref<Object>& asker, const std::vector<std::string>& keys,
                            OnAnswer<SCUserInfo> callback);
  static void GetUserInfo(const Ref<Object>& asker, const std::optional<std::string>& userId,
                          const std::vector<std::string>& keys, OnAnswer<SCUserInfo> callback);
  static void GetTopRank(const Ref<Object>& asker, int boardId, int numRow,
                         const std::vector<std::string>& keys, OnAnswer<SCLeaderBoard> callback);
  static void GetMyRank(const Ref<Object>& asker, int boardId, const std::vector<std::string>& keys,
                        OnAnswer<SCMyRank> callback);
  static void GetNearbyMyRank(const Ref<Object>& asker, int boardId, int numAbove, int numBelow,
                              const std::vector<std::string>& keys, OnAnswer<SCMyRank> callback);
};

}  // namespace Welkor
