/*
 * Feeds the same faulty settings in as the shipped, the service's and the server's copy in turn,
 * and expects the same repaired values and one warning per faulty field each time. The counts add
 * up over the whole test, as the log is not emptied in between.
 */
#include "sdk/services/remote_config.h"

#include <gtest/gtest.h>

#include "engine/core/preferences.h"
#include "engine/testing/test_game.h"

namespace Welkor {
namespace {

TEST(RemoteConfigTest, ImpossibleWaitingTimesBecomeTheirDefaultInEveryCopy) {
  // Four values are impossible: the 0 and the -5 of the intervals, the -1 and the "Infinity". The
  // two waiting times of 0 are valid and must stay.
  const std::string settings = R"({"breakAdsInterval": 0, "zoomtileBreakAdsInterval": -5,
      "adsConfig": {"timeStartToShowInter": -1, "timeBetweenShowInter": 0, "listInterConfig": [
          {"placement": "Death", "timeBetween": "Infinity", "timeStartShow": 0}]}})";
  TestGame game(
      {.files = {
           {"a.scene.json", R"({"objects": []})"},
           {"WelkorSdk/Welkor.WelkorConfig.json",
            R"({"type": "Welkor.WelkorConfig", "appToken": "a", "attributionAppToken": "a"})"},
           {"WelkorSdk/Welkor.RemoteConfig.json",
            R"({"type": "Welkor.LocalRemoteConfig", "config": )" + settings + "}"}}});
  auto expectSound = [&](const char* source, int copies) {
    SCOPED_TRACE(source);
    game.Frame();
    Shared<RemoteConfig> config = RemoteConfig::CONFIG();
    EXPECT_EQ(config->breakAdsInterval, 60);
    EXPECT_EQ(config->zoomtileBreakAdsInterval, 60);
    EXPECT_EQ(config->GetTimeStartToShowInterstitial(""), 60);
    EXPECT_EQ(config->GetTimeBetweenShowInterstitial(""), 0);  // at once, as it says
    // The default of the placement's own field, not the general time, which is 0 here.
    EXPECT_EQ(config->GetTimeBetweenShowInterstitial("Death"), 30);
    EXPECT_EQ(config->GetTimeStartToShowInterstitial("Death"), 0);
    for (const char* field : {" breakAdsInterval ", " zoomtileBreakAdsInterval ",
                              "timeStartToShowInter ", "Death timeBetween "})
      EXPECT_EQ(game.CountLines(field), copies) << field;
    EXPECT_EQ(game.CountLines("keeps its default"), 4 * copies);
  };
  expectSound("shipped", 1);
  ASSERT_TRUE(RemoteConfig::LoadServiceCopy(settings));
  expectSound("the service's", 2);
  // The server's copy is planted as a stored record, which is taken up after the restart.
  Preferences::SetText("WelkorSdk.Log.data", R"({"remoteConfig": )" + settings + "}");
  game.Restart();
  expectSound("the server's", 4);  // the shipped ones were read again, too
}

}  // namespace
}  // namespace Welkor
