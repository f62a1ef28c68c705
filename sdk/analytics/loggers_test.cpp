/*
 * Checks the analytics path from end to end against a local HTTP server, and the mapping of
 * network names on its own. The first test starts a game whose config points both outside services
 * at that server, waits for the remote settings, then logs events and compares the addresses that
 * were requested. Its steps build on each other: the bad settings are tried against the good ones
 * loaded before, and the restart at the end begins a new run with a failing server.
 */
#include "sdk/analytics/loggers.h"

#include <gtest/gtest.h>

#include "engine/testing/local_http_server.h"
#include "engine/testing/test_game.h"
#include "sdk/analytics/analytics_service_manager.h"
#include "sdk/analytics/measurement_manager.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {
namespace {

TEST(LoggersTest, OutsideServicesGetEventsAndBringSettings) {
  LocalHttpServer server;
  // Numbers and booleans come as strings, and one setting is JSON inside a string. The null and
  // unknown entries must not hinder the others.
  server.Answer("/analytics/config", {.body = R"({"breakAdsInterval": "45", "logEnable": "true",
      "adsConfigStr": "{\"timeStartToShowInter\": 5, \"listInterConfig\": null}",
      "minigameSortOrder": null, "unknown": "x", "share": "0.5"})"});
  server.Answer([](const std::string&) { return LocalHttpServer::Reply{}; });
  TestGame game(
      {.files = {
           {"a.scene.json", R"({"objects": [{"name": "Loggers", "components": [
                {"type": "Welkor.AttributionLogger", "eventToTokens": {"win": "w1"}},
                {"type": "Welkor.AnalyticsServiceLogger"}, {"type": "Welkor.WelkorLogger"}]}]})"},
           {"WelkorSdk/Welkor.WelkorConfig.json",
            R"({"type": "Welkor.WelkorConfig", "attributionAppToken": "a", "attributionAddress": ")" +
                server.Address("/attribution") + R"(", "analyticsServiceAddress": ")" +
                server.Address("/analytics") + "\"}"}}});
  bool hasLoaded = false;
  RemoteConfig::EventLoadConfigComplete().Add(nullptr, [&] { hasLoaded = true; });
  // The reply crosses a real socket, so this waits in real time.
  ASSERT_TRUE(game.UntilReal([&] { return hasLoaded; }));
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 45);
  EXPECT_EQ(RemoteConfig::CONFIG()->GetTimeStartToShowInterstitial("Any"), 5);
  EXPECT_EQ(AnalyticsServiceManager::GetFloatValueConfig("share", 1), 0.5f);
  EXPECT_EQ(AnalyticsServiceManager::GetIntValueConfig("none", 7), 7);
  game.ExpectError("the remote settings are ignored");
  // No JSON, JSON that is cut off, and a value of the wrong type. The last two carry a 9 that
  // would show if a rejected copy were applied in part.
  for (const char* unreadable : {"<html>", R"({"breakAdsInterval": 9, "logEn)",
                                 R"({"breakAdsInterval": 9, "logEnable": "often"})"}) {
    EXPECT_FALSE(RemoteConfig::LoadServiceCopy(unreadable));
    EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 45) << unreadable;
  }

  game.Seconds(1);
  // A logger that is destroyed after it was added must be skipped, not called.
  Ref<AnalyticsServiceLogger> ended = SceneObject::Create("Ended")->Add<AnalyticsServiceLogger>();
  WelkorLogger::Instance()->AddLogger(ended);
  DestroyNow(ended);
  WelkorLogger::Instance()->Log("win", {{"level", 5}, {"name", "a b"}});
  WelkorLogger::Instance()->Log("lose", {});
  WelkorSdk::LogAds(GameLoggerAdsType::REWARDED, GameLoggerAdsState::SHOW, "P");
  WelkorSdk::LogAds(GameLoggerAdsType::REWARDED, GameLoggerAdsState::COMPLETE, "P");  // too soon
  // Exactly one match is asked for, so a repeated request fails too.
  auto wasTold = [&](const char* target) {
    std::vector<std::string> told = server.Targets();
    return std::ranges::count(told, target) == 1;
  };
  // The six are the settings request, login, win, lose and the shown ad at the analytics service,
  // and win at the attribution service; lose has no token there.
  EXPECT_TRUE(game.UntilReal([&] { return server.Targets().size() == 6; }));
  EXPECT_TRUE(wasTold("/analytics/lose"));
  EXPECT_TRUE(wasTold("/analytics/ad_show_rewarded?success=1"));
  EXPECT_TRUE(wasTold("/analytics/login"));
  EXPECT_TRUE(wasTold("/analytics/win?level=5&name=a+b"));
  EXPECT_TRUE(wasTold("/attribution/event?token=w1&app=a&level=5&name=a+b"));
  // The condition never holds, so this only gives a surplus request time to arrive before the
  // count is checked again.
  game.UntilReal([] { return false; }, 0.05);
  EXPECT_EQ(server.Targets().size(), 6u);

  // An error page brings no settings.
  game.Restart([&server] {
    server.Answer("/analytics/config", {.status = 500, .body = R"({"breakAdsInterval": 9})"});
  });
  EXPECT_TRUE(game.UntilReal([&] { return game.CountLines("LoadRemoteConfig") == 3; }));
  // Neither the 9 from the error page nor the 45 of the run before may remain, only the built-in
  // default.
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, RemoteConfig().breakAdsInterval);
}

TEST(LoggersTest, NetworksHaveOneNameEach) {
  // An empty name, a known spelling in mixed case, and an unknown name that is only put in lower
  // case.
  EXPECT_EQ(MeasurementManager::MapNetworkName(""), "mediation");
  EXPECT_EQ(MeasurementManager::MapNetworkName("Ad Bridge"), "bridge");
  EXPECT_EQ(MeasurementManager::MapNetworkName("SomeOther"), "someother");
}

}  // namespace
}  // namespace Welkor
