/*
 * Checks when ads may come, how large a native ad is requested, how failed loads are repeated and
 * what a refused consent does. The Ads fixture runs a TestGame with settings written as JSON and
 * replaces the manager with FakeManager, which counts the shows. The tests move the game's time
 * forward, call the SDK and compare the counts, callbacks and log lines.
 */
#include "sdk/ads/welkor_ads_sdk.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/clock.h"
#include "engine/testing/test_game.h"
#include "sdk/ads/ads_network_bridge.h"
#include "sdk/ads/native_ad_container.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {
namespace {

// Has every ad and remembers what was asked for.
struct FakeManager : IAdsManager {
  // Keeps the callback instead of running it, so a test chooses when the ad closes and whether it
  // was shown. The other full-screen formats answer within the call.
  void ShowInterstitial(OnClosed onClosed) override { ++shown, closed = onClosed; }
  bool IsInterstitialReady() override { return true; }
  void ShowRewarded(std::function<void(bool)> onRewarded, std::function<void()> onClosed) override {
    onRewarded(true), onClosed();
  }
  bool IsRewardedReady() override { return true; }
  void ShowAppOpen(OnClosed onClosed) override { ++shown, onClosed(true); }
  bool IsAppOpenReady() override { return hasAppOpen; }
  void LoadAppOpen() override { ++appOpenLoads; }
  void ShowBanner() override { ++shown; }
  void HideBanner() override {}
  void ReloadBanner() override {}
  void ShowMREC(AdPosition) override { ++shown; }
  void HideMREC() override {}
  void ShowBannerCollapsible() override { ++shown; }
  void HideBannerCollapsible() override {}
  void ReloadBannerCollapsible() override {}
  void ShowNative(const IVec2& pixels, AdPosition) override { ++shown, native = pixels; }
  bool IsNativeReady() override { return true; }
  void HideNative() override {}
  void ShowNativeFullScreen(const std::string&, std::function<void()> onClosed) override {
    ++shown, onClosed();
  }

  int shown = 0;
  bool hasAppOpen = true;
  int appOpenLoads = 0;
  IVec2 native{0, 0};
  OnClosed closed;
};

struct Ads {
  // "Own" is listed twice, and the tests expect it to be allowed after a minute, so its second,
  // disabled entry must not override the first.
  explicit Ads(const std::string& scene = R"({"objects": []})")
      : game({.files = {{"a.scene.json", scene},
                        {"WelkorSdk/Welkor.WelkorConfig.json",
                         R"({"type": "Welkor.WelkorConfig", "attributionAppToken": "a",
                             "mediationInterstitial": "i", "bridgeNative": "n"})"},
                        {"WelkorSdk/Welkor.RemoteConfig.json",
                         R"({"type": "Welkor.LocalRemoteConfig", "config": {"adsConfig":
                             {"adsBreakEnable": false, "listInterConfig": [
                               {"placement": "Own", "timeStartShow": 10, "adsBreakEnable": false},
                               {"placement": "Own", "enable": false},
                               {"placement": "Off", "enable": false},
                               {"placement": "Third", "sessionToShow": 3}]}}})"}},
              .device = DeviceFacts{.version = "1.25"}}) {
    // Hands ownership to the SDK. The reference stays usable until another SetManager call
    // destroys the fake.
    WelkorAdsSdk::SetManager(std::unique_ptr<IAdsManager>(&manager));
  }

  TestGame game;
  FakeManager& manager = *new FakeManager;

  int CountShown(void (*show)()) {
    // Starts from zero, so each result belongs to a single call.
    manager.shown = 0;
    show();
    return manager.shown;
  }
};

TEST(WelkorAdsSdkTest, EveryFormatWaitsForItsTime) {
  Ads ads;
  void (*banner)() = &WelkorAdsSdk::ShowBanner;
  auto mrec = [] { WelkorAdsSdk::ShowMREC(AdPosition::Top); };
  auto appOpen = [] { WelkorAdsSdk::ShowAppOpen(); };
  auto native = [] { WelkorAdsSdk::ShowNativeFullScreen("P", {}); };
  ads.game.Frames(2, 29.5);
  // The plus turns a lambda without captures into a function pointer, which gives the list
  // elements one common type.
  for (void (*show)() : {banner, +appOpen, +native}) EXPECT_EQ(ads.CountShown(show), 0);
  EXPECT_EQ(ads.CountShown(mrec), 1);
  // Carries the game past the start time of banners and native ads.
  ads.game.Frame(1.5);
  for (void (*show)() : {banner, +native}) EXPECT_EQ(ads.CountShown(show), 1);

  // From upAppVersion on only rewards and medium rectangles are left.
  RemoteConfig::CONFIG()->upAppVersion = 25;
  // The fixture's device has version 1.25, so a limit of 25 is already reached.
  for (void (*show)() : {banner, +native, +appOpen}) EXPECT_EQ(ads.CountShown(show), 0);
  EXPECT_EQ(ads.CountShown(mrec), 1);
}

TEST(WelkorAdsSdkTest, InterstitialsKeepTheirDistance) {
  Ads ads;
  auto mayShow = [](const char* placement) {
    return WelkorAdsSdk::IsInterstitialOKToShow(placement);
  };
  // 1200 frames of 0.05 seconds make 60 seconds. The check precedes each frame, so the last
  // refusal is seen just before the minute is full.
  for (int i = 0; i < 60 * 20; ++i) {  // a minute of play
    ASSERT_FALSE(mayShow("Any")) << i;
    ads.game.Frame(0.05);
  }
  EXPECT_TRUE(mayShow("Own"));
  EXPECT_TRUE(mayShow("Any"));
  // One placement is disabled and the other waits for the third session, so time alone does not
  // help them.
  EXPECT_FALSE(mayShow("Off"));
  EXPECT_FALSE(mayShow("Third"));

  int closed = 0, completed = 0;
  // Adds the number of closed ads and not 1: had the event come before the caller's callback,
  // completed would stay 0.
  WelkorAdsSdk::OnInterstitialComplete().Add(nullptr, [&] { completed += closed; });
  EXPECT_TRUE(WelkorAdsSdk::ShowInterstitial([&] { ++closed; }, "Own"));
  // The ad stays open for 5 seconds. The gap of "Own" counts from its closing, so 29.9 seconds
  // later is too early and 30.1 is enough.
  ads.game.Seconds(5);
  ads.manager.closed(true);
  EXPECT_EQ(completed, 1);  // raised after the caller's own callback
  ads.game.Seconds(29.9);
  EXPECT_FALSE(mayShow("Own"));
  ads.game.Seconds(0.2);
  EXPECT_TRUE(mayShow("Own"));
  EXPECT_FALSE(mayShow("Any"));
  // Refused because the gap for "Any" is longer, yet its callback runs and raises closed to 2.
  EXPECT_FALSE(WelkorAdsSdk::ShowInterstitial([&] { ++closed; }, "Any"));
  EXPECT_EQ(closed, 2);

  WelkorAdsSdk::SetFreeAds(true);
  EXPECT_TRUE(WelkorAdsSdk::ShowInterstitial([&] { ++closed; }, "Any"));
  EXPECT_EQ(closed, 3);
  // Only the first request reached the manager; the one with free ads merely ran its callback.
  EXPECT_EQ(ads.manager.shown, 1);
}

TEST(WelkorAdsSdkTest, OnlyAnAdThatIsShownCounts) {
  Ads ads;
  RemoteConfig::SetTestMode();
  int closed = 0, completed = 0;
  auto onClosed = [&closed] { ++closed; };
  auto logged = [&ads](const char* line) { return ads.game.CountLines(line); };
  WelkorAdsSdk::OnInterstitialComplete().Add(nullptr, [&completed] { ++completed; });

  ads.manager.hasAppOpen = false;
  WelkorAdsSdk::ShowAppOpen(onClosed);
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(ads.manager.appOpenLoads, 1);
  // Neither number can be negative, so a sum of 0 proves that nothing was shown and no placement
  // was noted.
  EXPECT_EQ(ads.manager.shown + logged("placementTemp=AppOpen"), 0);

  // The first request keeps its callback; others are refused at once meanwhile.
  EXPECT_TRUE(WelkorAdsSdk::ShowInterstitial(onClosed, "First"));
  // "First" is still open, since the fake has not run its callback. "Second" gets its own at once,
  // which makes 2 with the app open request.
  EXPECT_FALSE(WelkorAdsSdk::ShowInterstitial(onClosed, "Second"));
  EXPECT_EQ(closed, 2);
  // Starts as true, so that false afterwards proves that the refusal was answered.
  bool isEarned = true;
  WelkorAdsSdk::ShowRewarded([&isEarned](bool earned) { isEarned = earned; }, "Third");
  EXPECT_FALSE(isEarned);
  EXPECT_EQ(ads.manager.shown, 1);
  ads.manager.closed(true);
  EXPECT_EQ(closed, 3);
  EXPECT_EQ(completed, 1);

  EXPECT_TRUE(WelkorAdsSdk::ShowInterstitial(onClosed, "Broken"));
  // The caller still hears that the show is over, but completed stays at 1 because no ad was seen.
  ads.manager.closed(false);
  EXPECT_EQ(closed, 4);
  EXPECT_EQ(completed, 1);

  // Rewards can be earned again after the ad that greets the player.
  ads.manager.hasAppOpen = true;
  WelkorAdsSdk::ShowAppOpen(onClosed);
  EXPECT_EQ(closed, 5);
  // Succeeds only if the app open ad before it has released the screen.
  WelkorAdsSdk::ShowRewarded([&isEarned](bool earned) { isEarned = earned; }, "Fourth");
  EXPECT_TRUE(isEarned);
}

TEST(NativeAdContainerTest, AsksForWholePixels) {
  // The rect is added to a canvas of 1280 by 720: -1079.5 leaves a width of 200.5, which becomes
  // 200. In the Bottom case a centred height of 100 reaches from 310 to 410; pulling the lower
  // edge to 0 gives 410. Shares of 0.7 and 0.05 are clamped to 0.5 and 0.1, hence 640 and 128.
  struct {
    const char* rect;
    const char* fields;
    IVec2 pixels;
  } cases[] = {
      {"[-1079.5, -619.5]", R"("position": "Center")", {200, 100}},  // halves go to even numbers
      {"[-1078.5, -620.5]", R"("position": "Center")", {202, 100}},
      {"[-1280, -720]", R"("position": "Center")", {1, 1}},
      {"[0, -620]", R"("position": "Bottom")", {1280, 410}},  // keeps its upper edge
      {"[0, 0]", R"("_useLeftHalfScreen": true, "_leftScreenWidthPercent": 0.7)", {640, 720}},
      {"[0, 0]", R"("_useLeftHalfScreen": true, "_leftScreenWidthPercent": 0.05)", {128, 720}},
  };
  for (const auto& entry : cases) {
    Ads ads(R"({"objects": [{"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}],
        "children": [{"name": "Ad", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": )" +
            std::string(entry.rect) + R"(},
            "components": [{"type": "Welkor.WelkorNativeAdContainer", )" +
            entry.fields + "}]}]}]}");
    // Too early after the first start, so the container reports false; the frames below bring the
    // time that native ads need.
    EXPECT_FALSE(ads.game.Get<WelkorNativeAdContainer>("Canvas/Ad")->ShowNativeAd());
    ads.game.Frames(2, 30);
    EXPECT_TRUE(ads.game.Get<WelkorNativeAdContainer>("Canvas/Ad")->ShowNativeAd());
    EXPECT_EQ(ads.manager.native, entry.pixels) << entry.rect << entry.fields;
  }
}

TEST(AdReloadTest, WaitsLongerAfterEachFailure) {
  Ads ads;
  DeviceInfo::Change().isNetworkReachable = false;
  AdUnit patient("a", "network"), hasty("b", "network");
  // Waits of 2, 4 and 8 seconds follow the first three failures.
  AdReload reload(patient, [](int failures) { return std::exp2(failures); });
  // Allows one retry after a second; the negative answer to the second failure ends the attempts.
  AdReload givesUp(hasty, [](int failures) { return failures < 2 ? 1.0 : -1.0; });
  int failures = 0, lastFailures = 0;
  patient.loadFailed.Add(nullptr, [&] { ++failures; });
  hasty.loadFailed.Add(nullptr, [&] { ++lastFailures; });
  patient.Load();
  hasty.Load();
  ads.game.Seconds(0.6);
  EXPECT_EQ(failures, 1);
  ads.game.Seconds(2.6);  // 2 seconds and a load
  EXPECT_EQ(failures, 2);
  // The second wait lasts 4 seconds and the load needs time as well, so the third failure comes
  // only in the next step.
  ads.game.Seconds(4);
  EXPECT_EQ(failures, 2);
  ads.game.Seconds(0.7);
  EXPECT_EQ(failures, 3);
  EXPECT_EQ(lastFailures, 2);
  DeviceInfo::Change().isNetworkReachable = true;
  // Long enough for the wait of 8 seconds and a load. The other unit has given up and stays empty
  // although the network is back.
  ads.game.Seconds(9);
  EXPECT_TRUE(patient.IsReady());
  EXPECT_FALSE(hasty.IsReady());

  // An ad that was loaded during the wait stays.
  DeviceInfo::Change().isNetworkReachable = false;
  patient.Load();
  ads.game.Seconds(0.6);
  DeviceInfo::Change().isNetworkReachable = true;
  patient.Load();
  ads.game.Seconds(1.9);
  EXPECT_TRUE(patient.IsReady());
}

TEST(AdsNetworkBridgeTest, LoadsNothingForAPlayerWhoRefuses) {
  for (bool agrees : {true, false}) {
    Ads ads;
    WelkorConfig::CONFIG()->bridgeAppOpen = "o";
    // Set before Init, so the bridge starts with the player's answer.
    AdsNetworkBridge::Consent().canRequestAds = agrees;
    AdsNetworkBridge bridge;
    bridge.Init();
    ads.game.Seconds(0.2);
    bridge.LoadAppOpen();
    // Gives the load time to finish, so that a missing ad is due to the refusal and not to haste.
    ads.game.Seconds(1);
    EXPECT_EQ(bridge.IsAppOpenReady(), agrees);
  }
}

}  // namespace
}  // namespace Welkor
