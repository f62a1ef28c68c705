/*
 * Plays through the currency bar and the world gems in the running game, comparing the text on
 * screen, the balance and the save. Each test starts at home with the ad reward skip switched on.
 * Time is advanced in small steps, so the tests can look in the middle of a flight or a respawn.
 */
#include "base/core/data/data_master.h"
#include "engine/text/text.h"
#include "game/economy/currency/collect_gem.h"
#include "game/economy/currency/currency_bar.h"
#include "game/shell/ads/more_cup.h"
#include "game/shell/factory_currency.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct CurrencyTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  }
  static double Gems() { return Data_Currency::Gem().Value(); }
  std::string ShownGems() { return game.Get<Text>("Interface/Menu/Gems/Count")->Content(); }

  Road game;
};

TEST_F(CurrencyTest, GemsForAnAdFlyToTheirBarBeforeItCounts) {
  Data_Currency::Gem().SetValue(1000);
  game.Seconds(1);
  EXPECT_EQ(ShownGems(), "1K");
  game.Tap(game.Find("Interface/Menu/Gems/More"));
  game.Keep("more_gems");
  Factory_Currency::OpenCurrencyBreakAds(250);  // the open offer now counts as the break's
  game.Tap(&Scenes::FindFirst<Currency_MoreCup>()->GetTransform().Find("Board/Get")->Owner(), 0);
  // The balance check after the loop shows that the reward was paid while the bar still held it
  // back.
  for (int i = 0; i < 36; ++i) {
    game.Frame();
    EXPECT_EQ(ShownGems(), "1K") << "it counts once";
  }
  EXPECT_EQ(Gems(), 1250);
  game.Keep("more_gems_flying");
  game.Seconds(0.3);
  Data_Currency::Gem().SetValue(1150);  // some are spent before they arrive
  game.Frames(5);
  // Writing the same balance again must not cut the running count short.
  Data_Currency::Gem().SetValue(1150);
  EXPECT_NE(ShownGems(), "1.15K") << "it still counts";
  game.Seconds(2.5);
  EXPECT_EQ(ShownGems(), "1.15K");
  EXPECT_FALSE(Currency_MoreCup::HasInstance());
  EXPECT_FALSE(Currency_MoreCup::OverrideGemAmount());
  EXPECT_FALSE(Currency_MoreCup::ForceShowBreakAds());
}

TEST_F(CurrencyTest, AGemIsWorthADifferentAmountTheFirstTimeAndComesBack) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(0.5);
  Ref<Collect_Gem> gem = Scenes::FindFirst<Collect_Gem>();
  ASSERT_TRUE(gem);
  Vec3 place = gem->GetTransform().Position();
  auto stand = [&](const Vec3& at) {
    Road::Runner()->Teleport(at, {1, 0, 0, 0});
    game.Seconds(0.5);
  };
  stand(place - Vec3{0, 0, 4});
  game.Keep("gem");
  double before = Gems();
  stand(place);
  game.Keep("gem_taken");
  // The first pickup pays from the range of 200 to 800, with the upper end expected to be
  // excluded.
  EXPECT_GE(Gems(), before + 200);
  EXPECT_LT(Gems(), before + 800);
  EXPECT_TRUE(
      game.IsSaved("Game.Data_Currency", "\"_gem\": " + std::to_string(Gems()).substr(0, 4)));
  EXPECT_FALSE(gem->Owner().ActiveInHierarchy());
  // The player has to step away, or the returning gem could be taken before the balance is
  // compared.
  stand(place - Vec3{0, 0, 8});
  before = Gems();
  game.Seconds(20);
  EXPECT_TRUE(gem->Owner().ActiveInHierarchy());
  stand(place);
  // The GUID is marked as collected by now, so the fixed value of 500 applies.
  EXPECT_EQ(Gems(), before + 500);
}

}  // namespace
}  // namespace Game
