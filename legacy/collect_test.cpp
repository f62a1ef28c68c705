/*
 * Plays whole coin flights in a small scene with two destinations for the same configuration and
 * reads the events and child objects that result. Each test starts its own game from the same
 * three JSON texts, so the times and counts it expects follow from the tables and durations there.
 * An amount of 5 shows as three items, which appear over the default half second.
 */
#include "legacy/collect.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace Yarnkit {
namespace {

// An item takes 0.2 + 0.1 + 0.5 = 0.8 seconds. Three items start at 0, 0.25 and 0.5 and arrive at
// 0.8, 1.05 and 1.3; the waits in the tests depend on these times.
TestGame::Setup Counters() {
  return {.files = {{"a.scene.json", R"({"objects": [{"name": "Canvas", "rect": {}, "components": [
                {"type": "Canvas"}], "children": [
                  {"name": "Left", "rect": {}, "components": [
                    {"type": "Yarnkit.YCollectDestination", "_config": "coins.json"}]},
                  {"name": "Right", "rect": {"anchoredPosition": [300, 0]}, "components": [
                    {"type": "Yarnkit.YCollectDestination", "_config": "coins.json"}]}]}]})"},
                    {"coin.template.json", R"({"name": "Coin", "rect": {}, "components": [
                {"type": "Yarnkit.YCollectItem"}]})"},
                    {"coins.json", R"({"type": "Yarnkit.YCollectConfig",
                "_spawnPrefab": "coin.template.json",
                "_spawnSamplePositions": [[0, 0, 0], [0, 50, 0]],
                "_spawnCountInput": [1, 10, 100], "_spawnCountOutput": [1, 5, 10], "_steps": [
                  {"type": "Yarnkit.YCollectStepActionMoveStraight", "_startAtCenter": true,
                   "_duration": 0.2},
                  {"type": "Yarnkit.YCollectStepInterval", "_duration": 0.1},
                  {"type": "Yarnkit.YCollectStepActionMovePath", "_journey": "Return",
                   "_points": [[0.5, 1, 0]], "_duration": 0.5}]})"}}};
}

TEST(CollectTest, ItemsStandForAnAmount) {
  TestGame game(Counters());
  auto coins = Resources::Load<YCollectConfig>("coins.json");
  // Between the table's points the count is interpolated and rounded: 5 lies 4/9 of the way from 1
  // to 10, so 1 + 4 * 4/9 = 2.8 gives 3. Beyond the last input it stays at 10, and an amount of 0
  // shows nothing.
  const std::pair<int, int> cases[] = {{0, 0}, {1, 1}, {5, 3}, {10, 5}, {50, 7}, {1000, 10}};
  for (auto [amount, items] : cases) EXPECT_EQ(coins->GetSpawnCount(amount), items) << amount;
}

TEST(CollectTest, AllFlyToTheLatestDestination) {
  TestGame game(Counters());
  auto coins = Resources::Load<YCollectConfig>("coins.json");
  Ref<YCollectDestination> right = game.Get<YCollectDestination>("Canvas/Right");
  int begun = 0, ended = 0;
  std::vector<float> shares;
  right->eventReturnBegin.Add(nullptr, [&](int amount) { begun = amount; });
  right->eventReturn.Add(nullptr, [&](float share) { shares.push_back(share); });
  right->eventReturnEnd.Add(nullptr, [&] { ++ended; });
  YCollectHelper::Spawn(coins, 5, {10, 10, 0}, [&] { ++ended; });
  EXPECT_EQ(begun, 5);
  game.Seconds(0.6);
  ASSERT_TRUE(game.Find("Canvas/coins/Coin"));
  EXPECT_EQ(game.Find("Canvas/coins")->GetTransform().Children().size(), 3u);
  game.Seconds(1);
  EXPECT_EQ(shares, (std::vector<float>{1 / 3.0f, 2 / 3.0f, 1}));
  // One call comes from eventReturnEnd and one from the callback given to Spawn.
  EXPECT_EQ(ended, 2);
  EXPECT_FALSE(game.Find("Canvas/coins"));

  right->Owner().SetActive(false);
  game.Find("Canvas/Left")->SetActive(false);
  YCollectHelper::Spawn(coins, 5, {0, 0, 0}, [&] { ++ended; });
  EXPECT_EQ(ended, 3) << "nobody counts them: done at once";
}

TEST(CollectTest, DoesNotWaitForItemsThatNeverArrive) {
  TestGame game(Counters());
  auto coins = Resources::Load<YCollectConfig>("coins.json");
  std::vector<float> shares;
  game.Get<YCollectDestination>("Canvas/Right")->eventReturn.Add(nullptr, [&](float share) {
    shares.push_back(share);
  });
  YCollectHelper::Spawn(coins, 5, {10, 10, 0});
  game.Seconds(0.3);  // two of three are there
  ASSERT_EQ(game.Find("Canvas/coins")->GetTransform().Children().size(), 2u);
  Destroy(game.Find("Canvas/coins"));
  YCollectHelper::Spawn(coins, 5, {10, 10, 0});
  game.Seconds(0.9);  // one has arrived
  // Two items are still on their way and one is taken back, so the next arrival is the second of
  // two and the share goes from 1/3 straight to 1.
  Destroy(game.Find("Canvas/coins/Coin"));
  game.Seconds(1);
  EXPECT_EQ(shares, (std::vector<float>{1 / 3.0f, 1}));
}

}  // namespace
}  // namespace Yarnkit
