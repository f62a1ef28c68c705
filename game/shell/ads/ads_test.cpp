/*
 * Runs whole scenes with the test ads and follows an ad from the request to the reward, the save
 * and the return to the game. An open ad suspends the frame loop and stops the game clock, while
 * the helpers' seconds go on, so the tests compare both. Waiting times are chosen around the
 * moments when an ad pays or can be closed. The last test replaces the analytics server with a
 * local one.
 */
#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/render/window.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/local_http_server.h"
#include "game/character/result/factory_result.h"
#include "game/character/result/result_revive_checkpoint.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/more_cup.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_minigame.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/platform/test_ad.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Game {
namespace {

// Where the maker's server of this test is; the game reads it at its start.
std::string s_analyticsAddress;
// Runs before the first scene, early enough for the first request to go to the test's server. With
// an empty address, as in the other tests, the configured one stays.
const StartHook s_useAddress(StartMoment::BeforeFirstScene, [] {
  if (auto config = Welkor::WelkorConfig::CONFIG(); config && !s_analyticsAddress.empty())
    config->analyticsAddress = s_analyticsAddress;
});

struct AdsRoad : Road {
  explicit AdsRoad(std::string scene) : Road(std::move(scene)) { Welkor::AdUnit::SetHasAds(true); }
};

TEST(AdsTest, ARewardedAdStopsTheGameAndPaysOnlyToItsEnd) {
  AdsRoad road("World1");
  road.Seconds(4);
  // Starts the boost's ad and lets it run for the given time. Closing is left to the test, because
  // the ad pays only if it has been watched for about five seconds.
  auto watch = [&](double seconds) {
    road.Tap("Game/Views/Course HUD/Root/Boost", 0);
    road.Frames(2);
    road.Seconds(seconds);
  };
  watch(2);
  ASSERT_TRUE(FrameLoop::IsSuspended());
  road.Keep("ad_rewarded");
  double time = Clock::Time();
  road.Seconds(0.5);
  EXPECT_EQ(Clock::Time(), time);
  // The ad has run for about 2.5 s by now, so closing it must leave the boost's end time at zero.
  road.ClickAdsClose();
  road.Frames(2);
  EXPECT_EQ(ZTL_Static::AdsSpeedBoostEndTime().Value(), 0);
  road.Seconds(1);
  Road::Runner()->Kill(Killer_Type::Boss);
  EXPECT_FALSE(Road::Runner()->IsDead()) << "the player's hands are not back on the keys yet";

  // Just past the five seconds, so this one pays.
  watch(5.1);
  road.Keep("ad_rewarded_seen");
  road.ClickAdsClose();
  road.Seconds(0.5);
  road.Keep("ad_has_paid");
  EXPECT_GT(ZTL_Static::AdsSpeedBoostEndTime().Value(), Clock::Time());
  // Both ads bring revenue, including the one that was closed early: it counts the showing, not
  // the reward.
  EXPECT_EQ(road.CountLines("LogAdsRevenue: REWARDED 0.01 USD"), 2);
}

TEST(AdsTest, ASceneChangeWaitsUntilTheAdIsClosed) {
  AdsRoad road("World1");
  road.Seconds(4);
  Scenes::Load("Home");
  road.Frame();                // the scene has been read and would come in the next frame
  std::vector<bool> wasThere;  // whether World1 was there at each answer
  // Posted to the main thread so that the ad is asked for during the very frame in which the new
  // scene would come. The callback must still find the old scene, since it may use objects from
  // it.
  MainThread::Post([&] {
    AdsHelper::ShowRewarded([&](bool) { wasThere.push_back(road.IsIn("World1")); }, "Test");
  });
  road.Seconds(0.5);
  ASSERT_TRUE(FrameLoop::IsSuspended());
  road.ClickAdsClose();
  road.Frames(3);
  // A single true means one answer, given before the change. A second answer or a late one would
  // alter the list.
  EXPECT_EQ(wasThere, std::vector{true});
  EXPECT_TRUE(road.IsIn("Home"));
}

TEST(AdsTest, TheRewardOfASeenAdIsSavedBeforeTheAdIsClosed) {
  AdsRoad road("Home");
  road.Seconds(2);
  // One that can't open is answered as well, and the next one comes.
  int failures = 0;
  // While the loop is already suspended no ad can open. The callback has to get false at once,
  // without a frame, or its caller would wait for ever.
  FrameLoop::Suspend(road.Find("Interface"));
  AdsHelper::ShowRewarded([&failures](bool isEarned) { failures += !isEarned; }, "Test");
  FrameLoop::Resume();
  EXPECT_EQ(failures, 1);
  road.Seconds(1);

  int answers = 0;
  AdsHelper::ShowRewarded(
      [&answers](bool isEarned) {
        ++answers;
        if (isEarned) Data_Currency::Get(Currency_Type::Money).SetValue(7);  // doesn't save itself
      },
      "Test");
  // The answer comes between 4.5 and 5.5 s, while the ad is still open. If the player quits the
  // game from the ad, the reward is kept.
  road.Seconds(4.5);
  EXPECT_EQ(answers, 0);
  road.Seconds(1);
  EXPECT_TRUE(FrameLoop::IsSuspended());
  // The callback sets the value without saving it, so finding it in the save shows that AdsHelper
  // asked for a save after the callback.
  EXPECT_TRUE(road.IsSaved("Game.Data_Currency", "\"Zoomtile\": 7"));
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  EXPECT_FALSE(FrameLoop::IsSuspended());
  // Closing the ad must not pay a second time.
  EXPECT_EQ(answers, 1);
}

TEST(AdsTest, ABannerComesByItselfOnceThereAreAds) {
  AdsRoad road("");
  Welkor::AdUnit::SetHasAds(false);
  ASSERT_TRUE(road.GoHome());
  road.SetDate(Clock::UtcMilliseconds() + 86400000);
  AdsHelper::ShowBanner();
  road.Seconds(5);
  EXPECT_FALSE(road.Find("Test board"));
  // An empty callback is allowed; the message appears all the same.
  AdsHelper::ShowRewarded({}, "Test");
  EXPECT_EQ(Road::Message(), "No ads available at the moment, try again later!");
  Welkor::AdUnit::SetHasAds(true);
  // ShowBanner isn't called again: the earlier request has to stay open until an ad can be had.
  ASSERT_TRUE(road.Until([&road] { return road.Find("Test board") != nullptr; }, 60));

  // In a smaller window it is smaller, or it would cover the games to pick.
  auto top = [&road] {
    const RectTransform& board = *road.Find("Test board/Board")->GetRect();
    return board.PointToWorld(Vec3(board.LocalRect().Max(), 0)).y;
  };
  const float height = top();
  Window::SetSize(Window::Width() / 2, Window::Height() / 2);
  road.Frames(2);
  EXPECT_FLOAT_EQ(top(), height / 2);
}

TEST(AdsTest, AnInterstitialComesAfterABreakAndAMinuteOfPlay) {
  AdsRoad road("");
  road.Seconds(5);
  int closed = 0;
  // Too early for an interstitial, so the callback runs within the call and the count is 1 before
  // the next line.
  EXPECT_FALSE(AdsHelper::ShowInterstitial("Test", [&closed] { ++closed; }));
  EXPECT_EQ(closed, 1);
  ASSERT_TRUE(road.GoHome());
  road.SetDate(Clock::UtcMilliseconds() + 60000);
  while (Clock::Time() < 40) road.Frame(0.1);
  AdsHelper::ShowBanner();
  road.Keep("ad_banner");
  EXPECT_TRUE(AdsBreak_Static::IsOKToShow());
  Road::OpenSettings();
  road.Seconds(0.5);
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  EXPECT_FALSE(AdsBreak_Static::IsOKToShow()) << "a second Escape would decline it unread";
  Factory_Currency::OpenMoreGemShop();
  road.Seconds(0.5);
  EXPECT_FALSE(AdsBreak_Static::IsOKToShow()) << "no offer over another one";
  // The open popup stops only IsOKToShow. A direct request doesn't look at popups, so the ad comes
  // over the shop.
  EXPECT_TRUE(AdsHelper::ShowInterstitial("Test", [&closed] { ++closed; }));
  road.Frame();
  const double covered = Clock::Time();
  road.Seconds(1);
  road.Keep("ad_break");
  const auto tryToClosePopup = [] {
    InputScript::Click({10, 10});  // beside the popup
    InputScript::Tap(KeyCode::Escape);
  };
  tryToClosePopup();
  // In its first moments the ad is announced and the loop isn't suspended yet, but the game clock
  // must already stand still. Clicks and Escape must not reach the shop behind it.
  EXPECT_FALSE(FrameLoop::IsSuspended());
  EXPECT_EQ(Clock::Time(), covered) << "the game pauses behind the ad";
  road.Seconds(2);
  ASSERT_TRUE(FrameLoop::IsSuspended());
  road.ClickAdsClose();  // too early
  tryToClosePopup();
  road.Seconds(0.5);
  road.Keep("ad_interstitial");
  EXPECT_EQ(closed, 1);
  road.Seconds(2);
  road.ClickAdsClose();
  road.Frames(2);
  EXPECT_EQ(closed, 2);
  // An interstitial has just been shown, so the next one is refused for a while.
  EXPECT_FALSE(AdsHelper::ShowInterstitial("Test"));
  road.Seconds(0.5);
  ASSERT_EQ(Parlex::PopupManager::Count(), 1) << "it was closed through the ad";
  road.TapInPopup("Close");
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);

  // A popup makes room for an ad in the game's own look.
  Factory_Result::ShowReviveCheckpointWithKiller({}, {});
  road.Seconds(0.5);
  road.Keep("ad_native");
  ASSERT_TRUE(road.Find("NativeRight"));
  EXPECT_GT(road.Find("NativeRight")->GetTransform().Position().x, 640);
  EXPECT_FALSE(AdsHelper::IsBannerShowing());
  Parlex::UINotificationText::Push(GameConstants::MsgWatchAdsFail());
  road.Seconds(0.9);
  // The x of a rect's left edge for side -1 and of its right edge for side 1: the centre plus or
  // minus half the size. The check below wants the toast to begin to the right of the banner.
  auto edge = [&road](const char* path, float side) {
    const RectTransform& rect = *road.Find(path)->GetRect();
    return rect.PointToWorld(Vec3(rect.LocalRect().Center() + side * rect.Size() / 2.0f, 0)).x;
  };
  EXPECT_GT(edge("Popups/Root/Toast/Board", -1), edge("Test board/Board", 1));
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  // The banner gave way to the popup's own ad and returns without a new request once the popup is
  // closed.
  EXPECT_TRUE(AdsHelper::IsBannerShowing());

  // Coming back to the game shows one, too.
  auto comeBack = [&road] {
    Application::SetPaused(true);
    Application::SetPaused(false);
    road.Frame();
    return FrameLoop::IsSuspended();
  };
  EXPECT_FALSE(comeBack());
  // 310 frames of 0.1 s make 31 s, enough for the pause between interstitials to pass.
  for (int i = 0; i < 310; ++i) road.Frame(0.1);
  EXPECT_TRUE(comeBack());
}

TEST(AdsTest, ABreakWaitsForTheEndOfAJumpAndForTheAnswerAfterADeath) {
  AdsRoad road("CamoTower");
  road.SetDate(Clock::UtcMilliseconds() + 60000);
  // Rewards now count as earned without an ad, so the revival below isn't interrupted by one.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  Welkor::RemoteConfig::CONFIG()->breakAdsInterval = 45;
  while (Clock::Time() < 44) road.Frame(0.1);
  EXPECT_TRUE(AdsBreak_Static::IsOKToShow());
  InputScript::Tap(KeyCode::Space);
  road.Seconds(0.3);
  EXPECT_FALSE(AdsBreak_Static::IsOKToShow());
  Data_Checkpoint::Get().SetValue(1);
  Road::Runner()->Kill(Killer_Type::Other);
  ASSERT_TRUE(road.Until([] { return Result_Revive_Checkpoint::HasInstance(); }, 5));
  // The break has been due for a while, but the open question about the revival holds it back.
  road.Seconds(3);
  EXPECT_FALSE(Currency_MoreCup::HasInstance());
  road.Tap(&Parlex::PopupManager::Top()->GetTransform().Find("NativeRight/Board/Revive")->Owner());
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 1);
  // The component asks again every second, so the break follows soon after the answer.
  ASSERT_TRUE(road.Until([] { return Currency_MoreCup::HasInstance(); }, 5));

  // Its gems are for an ad that is seen to its end, also at the second try.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(false);
  const double gems = Data_Currency::Gem().Value();
  for (bool isSeen : {false, true}) {
    road.Seconds(1);
    // One second is too short to earn the gems and 5.2 s is enough. The popup has to survive the
    // first try, since the second pass taps the same button again.
    road.TapInPopup("Get", isSeen ? 5.2 : 1);
    road.ClickAdsClose();
    road.Frames(2);
    EXPECT_EQ(Data_Currency::Gem().Value(),
              gems + (isSeen ? Factory_Currency::ReceiveMoreCupBreakAds() : 0));
  }
}

TEST(AdsTest, TheDevelopersRoomShowsEveryFormatAtOnce) {
  TestGame game({.gameContent = true,
                 .scene = "scenes/dev_ads.scene.json",
                 .drawsOnlyKept = true,
                 .developer = true});
  Welkor::AdUnit::SetHasAds(true);
  game.Seconds(1);
  EXPECT_TRUE(game.Find("Test board"));  // the banner
  game.Tap("Canvas/Show collapsible", 0.2);
  game.Keep("ads_room_collapsible");
  // Counting the boards shows that the collapsible one is added to the banner and doesn't replace
  // it.
  EXPECT_EQ(Scenes::FindAll<Welkor::TestBoard>().size(), 2u);
  game.Tap("Canvas/Hide collapsible", 0.2);
  EXPECT_EQ(Scenes::FindAll<Welkor::TestBoard>().size(), 1u);

  game.Tap("Canvas/Rating", 0.5);
  game.Keep("ads_room_rating");
  Ref<SceneObject> stars = game.Find("Stars/Root");
  EXPECT_TRUE(stars->ActiveSelf());
  game.Tap("Stars/Root/Board/Star 3", 0.3);
  game.Keep("ads_room_three_stars");
  game.Seconds(1);
  EXPECT_FALSE(stars->ActiveSelf());
  game.Tap("Canvas/Rating", 0.5);
  EXPECT_FALSE(stars->ActiveSelf());  // asks only once in a run

  int closed = 0;
  // Its skip button works only after a delay: not yet at 1.5 s, but at about 3.5 s. Until then a
  // tap must not run the callback.
  Welkor::WelkorAdsSdk::ShowNativeFullScreen("Test", [&closed] { ++closed; });
  game.Seconds(1.5);
  game.Keep("ads_room_native");
  const auto skip = [&game] { game.Tap("[NativeAdFullScreen]/SkipBtn", 0.05); };
  skip();  // too early
  EXPECT_EQ(closed, 0);
  game.Seconds(2);
  game.Keep("ads_room_native_skip");
  skip();
  EXPECT_EQ(closed, 1);

  // Each ad is hidden right after it is asked for. One that arrives late must not appear, so only
  // the banner is left after three seconds.
  for (int i = 0; i < 2; ++i) {
    Welkor::WelkorAdsSdk::ShowNative({300, 200}, Welkor::AdPosition::Center);
    Welkor::WelkorAdsSdk::HideNative();
  }
  game.Seconds(3);
  EXPECT_EQ(Scenes::FindAll<Welkor::TestBoard>().size(), 1u);  // the banner

  game.Tap("Canvas/Interstitial", 2.2);
  EXPECT_TRUE(FrameLoop::IsSuspended());
}

TEST(AdsTest, TheMakersServerGetsEventsAndChangesSettings) {
  LocalHttpServer server;
  // The settings are JSON text inside a JSON string, hence the escaped quotes within the raw
  // literals. Requests other than the session start get a bare status.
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
  // Cleared as soon as the game has read it, so that later tests don't turn to a server that no
  // longer exists.
  s_analyticsAddress.clear();
  // The answer comes over a real connection, so the wait goes by real time and not by the game's
  // clock.
  ASSERT_TRUE(
      road.UntilReal([] { return Welkor::RemoteConfig::CONFIG()->breakAdsInterval == 45; }));
  ASSERT_TRUE(road.GoHome());
  road.Keep("home_in_remote_order");
  EXPECT_EQ(Data_Minigame::ActivedSortOrder(),
            (std::vector<std::string>{"SnakeTower", "Zoomtile"}));
  LogHelper::EnterMiniGame(Minigame_Type::SnakeTower);
  // The first request is the session start and the second the event. Waiting for both makes the
  // two indices below valid.
  ASSERT_TRUE(road.UntilReal([&] { return server.Targets().size() == 2; }));
  EXPECT_NE(server.Targets()[0].find("?version=_i1&"), std::string::npos);
  EXPECT_TRUE(
      server.Targets()[1].ends_with("/log_evt?minigame_title=SnakeTower&eventName=enter_minigame"));
}

}  // namespace
}  // namespace Game
