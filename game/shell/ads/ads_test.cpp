#include "engine/core/clock.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/local_http_server.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/save/data_minigame.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Game {
namespace {

// Where the maker's server of this test is; the game reads it at its start.
std::string s_analyticsAddress;
const StartHook s_useAddress(StartMoment::BeforeFirstScene, [] {
  if (auto config = Welkor::WelkorConfig::CONFIG(); config && !s_analyticsAddress.empty())
    config->analyticsAddress = s_analyticsAddress;
});

struct AdsRoad : Road {
  explicit AdsRoad(std::string scene) : Road(std::move(scene)) { Welkor::AdUnit::SetHasAds(true); }
  static void ClickClose() { InputScript::Click({1211, 654}); }
};

TEST(AdsTest, ARewardedAdStopsTheGameAndPaysOnlyToItsEnd) {
  AdsRoad road("World1");
  road.Seconds(4);
  auto watch = [&](double seconds) {
    InputScript::Click({217, 669});  // the speed boost
    road.Frames(2);
    road.Seconds(seconds);
  };
  watch(2);
  ASSERT_TRUE(FrameLoop::IsSuspended());
  road.Keep("ad_rewarded");
  double time = Clock::Time();
  road.Seconds(0.5);
  EXPECT_EQ(Clock::Time(), time);
  road.ClickClose();
  road.Frames(2);
  EXPECT_EQ(ZTL_Static::AdsSpeedBoostEndUnix().Value(), 0);

  road.Seconds(1);
  watch(5.1);
  road.Keep("ad_rewarded_seen");
  road.ClickClose();
  road.Seconds(0.5);
  road.Keep("ad_has_paid");
  EXPECT_GT(ZTL_Static::AdsSpeedBoostEndUnix().Value(), Clock::UtcSeconds());
  EXPECT_EQ(road.CountLines("LogAdsRevenue: REWARDED 0.01 USD"), 2);
}

TEST(AdsTest, AnInterstitialComesAfterABreakAndAMinuteOfPlay) {
  AdsRoad road("");
  road.Seconds(5);
  int closed = 0;
  EXPECT_FALSE(AdsHelper::ShowInterstitial("Test", [&closed] { ++closed; }));
  EXPECT_EQ(closed, 1);
  ASSERT_TRUE(road.GoHome());
  road.SetDate(Clock::UtcMilliseconds() + 60000);
  while (Clock::Time() < 40) road.Frame(0.1);
  AdsHelper::ShowBanner();
  road.Keep("ad_banner");
  EXPECT_TRUE(AdsHelper::ShowInterstitial("Test", [&closed] { ++closed; }));
  road.Seconds(1);
  road.Keep("ad_break");
  EXPECT_FALSE(FrameLoop::IsSuspended());
  road.Seconds(2);
  ASSERT_TRUE(FrameLoop::IsSuspended());
  road.ClickClose();  // too early
  road.Seconds(0.5);
  road.Keep("ad_interstitial");
  EXPECT_EQ(closed, 1);
  road.Seconds(2);
  road.ClickClose();
  road.Frames(2);
  EXPECT_EQ(closed, 2);
  EXPECT_FALSE(AdsHelper::ShowInterstitial("Test"));
}

TEST(AdsTest, TheMakersServerHearsOfThePlayAndChangesTheGame) {
  LocalHttpServer server;
  server.Answer([](const std::string& target) {
    bool isSession = target.starts_with("/session_start");
    return LocalHttpServer::Reply{
        .body =
            isSession
                ? R"({"status": 0, "sessionId": "s", "data": "{\"remoteConfig\": )"
                  R"({\"breakAdsInterval\": 45, \"minigameSortOrder\": \"SnakeTower,Zoomtile\"}}"})"
                : R"({"status": 0})"};
  });
  s_analyticsAddress = server.Address("");
  Road road;
  s_analyticsAddress.clear();
  ASSERT_TRUE(
      road.UntilReal([] { return Welkor::RemoteConfig::CONFIG()->breakAdsInterval == 45; }));
  ASSERT_TRUE(road.GoHome());
  road.Keep("home_in_remote_order");
  EXPECT_EQ(Data_Minigame::ActivedSortOrder(),
            (std::vector<std::string>{"SnakeTower", "Zoomtile"}));
  LogHelper::EnterMiniGame(Minigame_Type::SnakeTower);
  ASSERT_TRUE(road.UntilReal([&] { return server.Targets().size() == 2; }));
  EXPECT_TRUE(
      server.Targets()[1].ends_with("/log_evt?minigame_title=SnakeTower&eventName=enter_minigame"));
}

}  // namespace
}  // namespace Game
