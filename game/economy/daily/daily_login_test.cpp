/*
 * Plays the calendar through the running game: the tests open the popup, press days, move the
 * clock and compare what the player owns before and after. A shared fixture supplies these steps
 * on top of the general game driver. Time has to pass after a press or a change of date before the
 * result is read, since the popup reacts over several frames.
 */
#include "game/economy/daily/daily_login.h"

#include "base/core/data/data_master.h"
#include "base/ui/numbers/utils_number.h"
#include "engine/core/clock.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/shop/data_shop.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/shell/save/data_daily_login.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

using enum Daily_Login_Claim_State;

// Milliseconds in a day: 24 * 60 * 60 * 1000.
constexpr int64_t kDay = 86'400'000;

struct Calendar : Road {
  void Open() {
    // The wait lets the popup glide to its day, as presses during the glide are ignored.
    Factory_DailyLogin::ShowPopup();
    Seconds(1.2);
  }
  // Moves the clock without running a frame, so an open popup notices the new day only after some
  // Seconds. The product is 64 bits wide; 5001 days in milliseconds would not fit into 32.
  void PassDays(int days) { Clock::Current().handTurnedUtc += days * kDay; }
  static double AmountOf(size_t day) {
    return UtilsNumber::ParseCompactNumber(Factory_DailyLogin::Configs()[day]->RewardValue());
  }
  std::vector<Ref<Daily_Login_Item>> Days() const {
    return Scenes::FindFirst<Daily_Login>()->Owner().GetAllInChildren<Daily_Login_Item>();
  }
  std::string ShownOn(int day) const {
    const Transform& cell = Days()[static_cast<size_t>(day)]->GetTransform();
    return cell.Find("Value")->Get<Text>()->Content();
  }
  // Raises the click itself instead of tapping the screen, so days scrolled out of view can be
  // pressed too.
  void Press(int day) {
    Days()[static_cast<size_t>(day)]->GetInChildren<Button>(true)->clicked.Raise();
    Seconds(0.3);
  }
};

TEST(DailyLoginTest, EachDayBringsAGiftThatIsKept) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  game.Keep("daily_button");
  game.Tap("Interface/Menu/Daily gifts", 1);
  game.Keep("daily_first_day");
  double cups = Road::Cups();
  game.Press(0);
  game.Keep("daily_claimed");
  EXPECT_FALSE(game.Find("Interface/Menu/Daily gifts/Dot")->ActiveSelf());
  cups += Calendar::AmountOf(0);
  EXPECT_EQ(Road::Cups(), cups);
  // A second press on a fetched day must leave the cups as they are.
  game.Press(0);
  EXPECT_EQ(Road::Cups(), cups);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Claimed);
  EXPECT_TRUE(Factory_DailyLogin::Status(Factory_DailyLogin::Configs()[0])->Value());

  game.Restart();
  ASSERT_TRUE(game.GoHome());
  // Four days on, index 4 is today. Index 0 stays claimed across the restart, 2 was missed and 5
  // is still locked.
  game.PassDays(4);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Claimed);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Missed);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(4), Today);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(5), Locked);
  game.Open();
  game.Keep("daily_fifth_day");
  int spins = Data_Jackpot::FreeSpinRemaining();
  // The first try finds no ad, so the day must stay missed and the spins unchanged. With ads
  // skipped, the same press succeeds.
  game.Press(2);
  EXPECT_EQ(Road::Message(), "No ads available at the moment, try again later!");
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Missed);
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  game.Press(2);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Claimed);
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(),
            spins + Factory_DailyLogin::Configs()[2]->JackpotSpinCount());
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 1);
  game.Press(1);  // speed, fetched at home
  // Works out the expected level and points from level 1 and the amount of the second day.
  const auto [level, points] = Factory_Zoomtile::RaiseLevel(1, Calendar::AmountOf(1));
  EXPECT_GT(level, 1);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), level);
  EXPECT_NEAR(Data_Zoomtile::LevelPoint().Value(), points, 0.01);
  game.Press(5);
  game.Keep("daily_tomorrow");
  auto message = Scenes::FindFirst<Parlex::UINotificationText>()->GetTransform().Child(0).GetRect();
  auto popup = Parlex::PopupManager::Top()->GetTransform().Find("Board")->GetRect();
  // The lower edge of the message must lie above the upper edge of the popup's board.
  EXPECT_GT(message->WorldCorners()[0].y, popup->WorldCorners()[1].y) << "it hides the title";
  game.PassDays(1);  // it stays open over midnight
  game.Seconds(1);
  EXPECT_TRUE(game.Days()[5]->GetTransform().Find("Today")->Owner().ActiveSelf());

  auto lastTitle = [&] {
    game.Seconds(0.3);
    return game.Days()[13]->GetTransform().Find("Title")->Get<Text>()->Content();
  };
  // 4 + 1 + 8 days make 13, the index of the last gift. One more day leaves that index current,
  // but the gift is fetched by then, so its title goes from "Today" back to its number.
  game.PassDays(8);
  game.Seconds(1);
  game.Press(13);
  EXPECT_EQ(lastTitle(), "Today");
  game.PassDays(1);
  EXPECT_EQ(lastTitle(), "Day 14");
}

TEST(DailyLoginTest, EachDayGivesWhatItShows) {
  using enum Daily_Login_Reward_Type;
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  game.Open();
  // A reference the gift does not have counts as owned, so one check fits all reward types.
  auto isOwned = [](const Daily_Login_Asset& gift) {
    return (!gift.Trail() || gift.Trail()->IsUnlocked()) &&
           (!gift.Skin() || gift.Skin()->IsUnlocked()) &&
           (!gift.Keycap() || gift.Keycap()->IsUnlocked()) &&
           (!gift.Boost() || Data_Shop::GetPurchasedCount(gift.Boost()->ID()) > 0);
  };
  const int days = static_cast<int>(Factory_DailyLogin::Configs().size());
  // Each gift is fetched on its own day. The amount comes from the text on the cell, so a display
  // that differs from what is given fails. Cups, speed and spins are all compared each time, so a
  // gift that also changes another of them fails too.
  for (int day = 0; day < days; ++day) {
    SCOPED_TRACE("day " + std::to_string(day + 1));
    const Daily_Login_Asset& gift = *Factory_DailyLogin::Configs()[static_cast<size_t>(day)];
    const double cups = Road::Cups(), speed = Data_Zoomtile::SpeedLogic().Value(),
                 amount = UtilsNumber::ParseCompactNumber(game.ShownOn(day));
    const int spins = Data_Jackpot::FreeSpinRemaining();
    game.Press(day);
    EXPECT_TRUE(isOwned(gift));
    EXPECT_EQ(Road::Cups(), cups + (gift.RewardType() == Trophy ? amount : 0));
    EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(),
              speed + (gift.RewardType() == Speed ? amount : 0));
    EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(),
              spins + (gift.RewardType() == JackpotSpin ? gift.JackpotSpinCount() : 0));
    // The save must hold the day under its number counted from 1.
    EXPECT_TRUE(game.IsSaved("Game.Data_DailyLogin", "\"" + std::to_string(day + 1) + "\": true"));
    game.PassDays(1);
    game.Seconds(1);
  }
  game.Restart();
  for (const Shared<Daily_Login_Asset>& gift : Factory_DailyLogin::Configs())
    EXPECT_TRUE(isOwned(*gift)) << gift->RewardDisplayValue();
}

TEST(DailyLoginTest, TheShopsWayToAGiftEndsAtItsDay) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  // Asks for the skin of the seventh day while the first is current, so the popup has to leave its
  // usual target.
  Factory_DailyLogin::ShowPopup(Factory_DailyLogin::Configs()[6]->Skin());
  game.Seconds(1.2);
  const Vec3 middle = Parlex::PopupManager::Top()->GetTransform().Find("Board")->Position();
  const Transform& day = game.Days()[6]->GetTransform();
  EXPECT_NEAR(day.Position().x, middle.x, 5);

  // From there on it is moved by finger.
  InputScript::TouchDown(1, Vec2(middle));
  game.Frame();
  // A drag of 200 to the right must carry the day along by more than 100, which shows that the
  // glide gave scrolling back.
  InputScript::TouchMove(1, Vec2(middle) + Vec2{200, 0});
  game.Frame();
  InputScript::TouchUp(1);
  game.Frame();
  EXPECT_GT(day.Position().x, middle.x + 100);
}

TEST(DailyLoginTest, ACalendarFindsItsListAndButtonsIfItsFilesNameNone) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  // Empties the two references in the templates, so OnCreate has to find the list and the button
  // among the children.
  Unset<Daily_Login>("daily/calendar.template.json", {"_scrollRect"});
  Unset<Daily_Login_Item>("daily/day.template.json", {"_btnClaim"});
  for (bool isOnTheDayItself : {false, true}) {
    // In the second round the button sits on the day's own object. Hiding it after the fetch would
    // hide the whole day.
    if (isOnTheDayItself) Template::Load("daily/day.template.json")->Add<Button>();
    game.Open();
    const double cups = Road::Cups();
    const Ref<Daily_Login_Item> day = game.Days()[0];
    game.Press(0);
    EXPECT_EQ(Road::Cups(), cups + Calendar::AmountOf(0));
    EXPECT_TRUE(day->Owner().ActiveInHierarchy()) << "a fetched gift stays in its place";
    Parlex::PopupManager::Top()->Close();
    game.Seconds(0.5);
    // Opens the first day again, or the second round would find it fetched.
    Data_DailyLogin::Get(1).SetValue(false);
  }
}

TEST(DailyLoginTest, AGivenTrailNeverReplacesAStrongerOne) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  Shared<ZTL_Trail_Asset> gift = Factory_DailyLogin::Configs()[5]->Trail();
  ASSERT_TRUE(gift);
  for (const char* name : {"stardust", "mint_ribbon"}) {
    Shared<ZTL_Trail_Asset> worn = Factory_Zoomtile::GetTrail(name);
    worn->Equip();
    // Clears what the previous round unlocked, so each round starts with a locked gift.
    gift->Data() = {};
    ASSERT_TRUE(Daily_Login_Reward_Receiver::TryReceive(Factory_DailyLogin::Configs()[5]));
    EXPECT_TRUE(gift->IsUnlocked());
    EXPECT_EQ(Factory_Zoomtile::GetEquippedTrail(),
              worn->Multiplier() > gift->Multiplier() ? worn : gift);
  }
}

TEST(DailyLoginTest, AClockThatIsFarBehindForAWhileUsesUpNoGift) {
  Calendar game;
  game.PassDays(5000);
  ASSERT_TRUE(game.GoHome());
  game.Restart();  // at the first date again
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Today);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(1), Locked);
  // The first start was on day 5000, and the restart went back to day 0. Day 5001 is then one day
  // after the first start, which makes index 1 today's.
  game.PassDays(5001);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(1), Today);
  // 101 days after the first start lie far beyond the last index, 13, so the current day stays
  // there.
  game.PassDays(100);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(13), Today) << "the last gift waits";
}

}  // namespace
}  // namespace Game
