#include "game/economy/daily/daily_login.h"

#include "base/core/data/data_master.h"
#include "engine/core/clock.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/shell/save/data_daily_login.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

using enum Daily_Login_Claim_State;

constexpr int64_t kDay = 86'400'000;

struct Calendar : Road {
  void Open() {
    Factory_DailyLogin::ShowPopup();
    Seconds(1.2);
  }
  void PassDays(int days) { Clock::Current().handTurnedUtc += days * kDay; }
  std::vector<Ref<Daily_Login_Item>> Days() const {
    return Scenes::FindFirst<Daily_Login>()->Owner().GetAllInChildren<Daily_Login_Item>();
  }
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
  EXPECT_EQ(Road::Cups(), cups + 100);
  game.Press(0);
  EXPECT_EQ(Road::Cups(), cups + 100);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Claimed);
  EXPECT_TRUE(Factory_DailyLogin::Status(Factory_DailyLogin::Configs()[0])->Value());

  game.Restart();
  ASSERT_TRUE(game.GoHome());
  game.PassDays(4);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Claimed);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Missed);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(4), Today);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(5), Locked);
  game.Open();
  game.Keep("daily_fifth_day");
  int spins = Data_Jackpot::FreeSpinRemaining();
  game.Press(2);
  EXPECT_EQ(Road::Message(), "No ads available at the moment, try again later!");
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Missed);
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  game.Press(2);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(2), Claimed);
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), spins + 1);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 1);
  game.Press(1);  // 500 speed, fetched at home
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 4);
  EXPECT_NEAR(Data_Zoomtile::LevelPoint().Value(), 100.66, 0.01);
  game.Press(5);
  game.Keep("daily_tomorrow");
  auto message = Scenes::FindFirst<Parlex::UINotificationText>()->GetTransform().Child(0).GetRect();
  auto popup = Parlex::PopupManager::Top()->GetTransform().Find("Board")->GetRect();
  EXPECT_GT(message->WorldCorners()[0].y, popup->WorldCorners()[1].y) << "it hides the title";
  game.PassDays(1);  // it stays open over midnight
  game.Seconds(1);
  EXPECT_TRUE(game.Days()[5]->GetTransform().Find("Today")->Owner().ActiveSelf());

  auto lastTitle = [&] {
    game.Seconds(0.3);
    return game.Days()[13]->GetTransform().Find("Title")->Get<Text>()->Content();
  };
  game.PassDays(8);
  game.Seconds(1);
  game.Press(13);
  EXPECT_EQ(lastTitle(), "Today");
  game.PassDays(1);
  EXPECT_EQ(lastTitle(), "Day 14");
}

TEST(DailyLoginTest, TheShopsWayToAGiftEndsAtItsDay) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  Factory_DailyLogin::ShowPopup(Factory_DailyLogin::Configs()[6]->Skin());
  game.Seconds(1.2);
  const Vec3 middle = Parlex::PopupManager::Top()->GetTransform().Find("Board")->Position();
  EXPECT_NEAR(game.Days()[6]->GetTransform().Position().x, middle.x, 5);
}

TEST(DailyLoginTest, ACalendarFindsItsListAndButtonsIfItsFilesNameNone) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  Unset<Daily_Login>("daily/calendar.template.json", {"_scrollRect"});
  Unset<Daily_Login_Item>("daily/day.template.json", {"_btnClaim"});
  for (bool isOnTheDayItself : {false, true}) {
    if (isOnTheDayItself) Template::Load("daily/day.template.json")->Add<Button>();
    game.Open();
    const double cups = Road::Cups();
    game.Press(0);
    EXPECT_EQ(Road::Cups(), cups + 100);
    EXPECT_TRUE(game.Days()[0]->Owner().ActiveInHierarchy()) << "a fetched gift stays in its place";
    Parlex::PopupManager::Top()->Close();
    game.Seconds(0.5);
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
    gift->Data() = {};
    ASSERT_TRUE(Daily_Login_Reward_Receiver::TryReceive(Factory_DailyLogin::Configs()[5]));
    EXPECT_TRUE(gift->IsUnlocked());
    EXPECT_EQ(Factory_Zoomtile::GetEquippedTrail(),
              worn->Multiplier() > gift->Multiplier() ? worn : gift);
  }
}

TEST(DailyLoginTest, AClockThatIsFarBehindForAWhileUsesUpNoGift) {
  Calendar game;
  ASSERT_TRUE(game.GoHome());
  Factory_DailyLogin::CurrentDayIndex();
  game.PassDays(-5000);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(0), Today);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(1), Locked);
  game.PassDays(5001);
  EXPECT_EQ(Factory_DailyLogin::GetClaimState(1), Today);
}

}  // namespace
}  // namespace Game
