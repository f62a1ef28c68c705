#include "engine/core/clock.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/local_http_server.h"
#include "game/shell/ads/ads_helper.h"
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
  AdsRoad road("Home");
  road.Seconds(4);
  ASSERT_TRUE(AdsHelper::IsRewardReadyToShow());
  std::vector<bool> earned;
  auto onReward = [&earned](bool isEarned) { earned.push_back(isEarned); };
  AdsHelper::ShowRewarded(onReward, AdsPlacement::Shop_Currency_MoreCup);
  double time = Clock::Time();
  road.Seconds(2);
  road.Keep("ad_rewarded");
  road.ClickClose();
  road.Frames(2);
  EXPECT_EQ(earned, std::vector{false});
  EXPECT_NEAR(Clock::Time(), time, 0.1);

  road.Seconds(1);
  AdsHelper::ShowRewarded(onReward, AdsPlacement::Shop_Currency_MoreCup);
  road.Seconds(5.1);
  road.Keep("ad_rewarded_seen");
  road.ClickClose();
  road.Frames(2);
  EXPECT_EQ(earned, (std::vector{false, true}));
  EXPECT_FALSE(FrameLoop::IsSuspended());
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
  road.Until([] { return Clock::Time() > 40; }, 60);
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
        .body = isSession ? R"({"status": 0, "sessionId": "s", "configId": "1", "dateInstall": "d",
                    "data": "{\"remoteConfig\": {\"minigameSortOrder\": \"SnakeTower,Zoomtile\"}}"})"
                          : R"({"status": 0})"};
  });
  s_analyticsAddress = server.Address("");
  Road road;
  s_analyticsAddress.clear();
  road.UntilReal([] { return !Welkor::RemoteConfig::CONFIG()->minigameSortOrder.empty(); });
  ASSERT_TRUE(road.GoHome());
  road.Keep("home_in_remote_order");
  Road::PickCourse();
  road.UntilReal([&] { return server.Targets().size() >= 2; });
  ASSERT_GE(server.Targets().size(), 2u);
  EXPECT_NE(server.Targets()[1].find("log_evt?minigame_title=SnakeTower&eventName=enter_minigame"),
            std::string::npos)
      << server.Targets()[1];
}

}  // namespace
}  // namespace Game
