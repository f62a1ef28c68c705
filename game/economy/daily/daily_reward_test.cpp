/*
 * Plays through the whole gift row once, from the first gift to the last, by tapping the real menu
 * and turning the clock by hand. The steps share one save, one balance and one clock, so their
 * order matters: each claim moves the row on, and later checks rely on how many gifts have gone
 * and when the last was taken. Between claims it tries repeated and early taps, a pause, a clock
 * set back and odd stored dates.
 */
#include "game/economy/daily/daily_reward.h"

#include "engine/core/clock.h"
#include "engine/core/preferences.h"
#include "engine/core/resources.h"
#include "engine/ui/canvas.h"
#include "game/character/item/data_item.h"
#include "game/character/skin/data_character.h"
#include "game/economy/currency/currency_spread.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(DailyRewardTest, TheNextGiftOpensWithTheNextDate) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  EXPECT_TRUE(DailyRewardScreen::CheckHasUnclaimedReward(7));
  road.Tap("Interface/Menu/Gifts", 0.5);
  road.Keep("gifts_first_day");
  // The expected amounts come from the same assets the game loads, so gifts of gems can be
  // rebalanced without touching the test.
  auto gift = [](int day) {
    return Resources::Load<DailyRewardConfig>("daily/gifts/" + std::to_string(day));
  };
  // Worked out before the tap, as the claim changes the balance.
  double gems = Data_Currency::Gem().Value() + gift(1)->amount;
  auto press = [&](int day) {
    road.Tap("Popups/Root/Gifts/Board/Days/Day " + std::to_string(day), 0.3);
  };
  EXPECT_EQ(road.Get<Text>("Popups/Root/Gifts/Board/Days/Day 1/Amount")->Content(),
            gift(1)->AmountText());
  press(1);
  road.Keep("gifts_claimed");
  EXPECT_GT(Scenes::FindFirst<Currency_Spread>()->GetInParents<Canvas>()->SortingOrder(),
            Parlex::PopupManager::Canvas()->SortingOrder())
      << "the gems fly in front of the popup";
  EXPECT_EQ(Data_Currency::Gem().Value(), gems);
  press(1);  // once more
  press(2);  // tomorrow's
  EXPECT_EQ(Data_Currency::Gem().Value(), gems);
  EXPECT_FALSE(DailyRewardScreen::CheckHasUnclaimedReward(7));

  // The countdown to the next gift goes on while the window is minimised.
  Application::SetPaused(true);
  // The clock is turned in milliseconds: 5 * 3'600'000 is five hours.
  Clock::Current().handTurnedUtc += 5 * 3'600'000;
  Application::SetPaused(false);
  road.Frame();
  EXPECT_EQ(road.Get<Text>("Popups/Root/Gifts/Board/Next gift")->Content().substr(0, 2), "18");
  // Taken back so that the next step lands exactly one day after the first claim.
  Clock::Current().handTurnedUtc -= 5 * 3'600'000;

  Clock::Current().handTurnedUtc += 86'400'000;
  EXPECT_TRUE(DailyRewardScreen::CheckHasUnclaimedReward(7));
  // The open screen needs a frame to notice the new date before the tap.
  road.Frame();  // it stays open over midnight
  press(2);
  EXPECT_EQ(Data_Currency::Gem().Value(), gems + gift(2)->amount);

  for (int day : {3, 4}) {
    Clock::Current().handTurnedUtc += 86'400'000;
    road.Frame();
    press(day);
  }
  road.Keep("gifts_weapon");
  EXPECT_EQ(Data_Item::Equipped().Value(), "Hammer");
  EXPECT_TRUE(Data_Item::Get("Hammer").isUnlocked);
  // Emptied first, so that the check below proves that Receive itself equips the weapon again.
  Data_Item::Equipped().SetValue("");
  DailyReward_Receiver::Receive(gift(4));
  EXPECT_EQ(Data_Item::Equipped().Value(), "Hammer") << "even if the player owns it already";
  EXPECT_EQ(Road::Message(), "You have it already: Hammer");

  // When the clock was set back, the next gift is open, but no mark points it out.
  Clock::Current().handTurnedUtc -= 86'400'000;
  // The last claim now lies one day ahead of the clock.
  EXPECT_FALSE(DailyRewardScreen::CheckHasUnclaimedReward(7));
  gems = Data_Currency::Gem().Value();
  road.Frame();
  press(5);
  EXPECT_EQ(Data_Currency::Gem().Value(), gems + gift(5)->amount);
  // Five gifts are gone by now. An old claim date leaves one to fetch in a row of 7, but none in a
  // row of 2.
  Preferences::SetText("LastClaimTime", "2025-12-31 12:00:00");
  EXPECT_TRUE(DailyRewardScreen::CheckHasUnclaimedReward(7));
  EXPECT_FALSE(DailyRewardScreen::CheckHasUnclaimedReward(2));
  Preferences::SetText("LastClaimTime", "some day");
  // A date that can't be read counts as a gift to fetch, so a damaged save doesn't block the row.
  EXPECT_TRUE(DailyRewardScreen::CheckHasUnclaimedReward(7));

  for (int day : {6, 7}) {
    // Three days go by but the row moves by one gift: 6 comes next, then 7.
    Clock::Current().handTurnedUtc += 3 * 86'400'000;  // days without a visit cost nothing
    road.Frame();
    press(day);
  }
  EXPECT_TRUE(Data_Character::Get("frog").isUnlocked);
  road.TapInPopup("Close");
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
}

}  // namespace
}  // namespace Game
