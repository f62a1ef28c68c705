/*
 * Takes the player through the course's stations: treadmills, step tiles, rebirth, the speed boost
 * and timed events. Each fixture test starts on the course after a trip home, puts the runner on a
 * station, clicks its button and reads the outcome from the saved data, the racer's state and the
 * texts on screen. Game time is moved by running frames, while the calendar date is set
 * separately, so the tests can tell which of the two a rule follows. Ads are either skipped,
 * missing or really shown, depending on the switches a test sets.
 */
#include <gmock/gmock.h>

#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/text/locales.h"
#include "game/economy/shop/shop_all.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/more_cup.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/hud/rebirth_popup.h"
#include "game/speed_course/hud/zoomtile_gui.h"
#include "game/speed_course/stations/step_stand.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/stations/treadmill_button.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"
#include "sdk/services/remote_config.h"

namespace Game {
namespace {

struct StationsTest : testing::Test {
  void SetUp() override {
    // A fatal failure here keeps the test body from running on a course that was never reached.
    ASSERT_TRUE(game.GoHome());
    ASSERT_TRUE(game.GoToCourse());
    game.Seconds(1);
  }

  Ref<ZTL_Character> Racer() { return Road::Runner()->Get<ZTL_Character>(); }
  bool IsTraining() { return Racer()->CurrentState() == ZTL_Character_State::AutoTraining; }
  void Stand(const Vec3& place) {
    Road::Runner()->Teleport(place, {1, 0, 0, 0});
    game.Seconds(0.4);
  }
  Vec3 PlaceOf(std::string_view station) {
    return game.Find(std::string(station))->GetTransform().Position();
  }
  void ClickButton() { game.Get<Button>("Treadmill button/Button")->clicked.Raise(); }
  // Reserves places until none is left and returns them. The places stay taken, so a caller who
  // wants them free again has to release each one.
  static std::vector<int> FillUp(const Ref<ZTL_Treadmill>& treadmill) {
    std::vector<int> taken;
    for (int slot = -1; treadmill->TryReserveFakeSlot(slot);) taken.push_back(slot);
    return taken;
  }
  // True if any audio player is sounding with one of the treadmill's configs; the sound may be
  // picked from several, so all of them count.
  static bool IsHeard() {
    const Factory_Audio::Sounds& sounds = Factory_Audio::SfxTreadmill();
    return std::ranges::any_of(Scenes::FindAll<Parlex::Audio::AudioScript>(),
                               [&sounds](const auto& player) {
                                 return player->AudioSource()->IsPlaying() &&
                                        std::ranges::find(sounds, player->Config()) != sounds.end();
                               });
  }
  static Ref<UI_Button> BoostButton() {
    // The boost button isn't below the ZTL_GUI object but beside it, hence the step up to the
    // parent.
    const Transform& hud = *Scenes::FindFirst<ZTL_GUI>()->GetTransform().Parent();
    return hud.Find("Boost")->Owner().Get<UI_Button>();
  }

  Road game;
};

// Follows one treadmill from the offer to the purchase, the training and the return, and checks
// that cups are taken once and only when there is a place to run.
TEST_F(StationsTest, ATreadmillForCupsIsBoughtOnceAndTrainsThePlayer) {
  const Ref<ZTL_Treadmill> treadmill = game.Get<ZTL_Treadmill>("Gym/Double run");
  const auto multiplier = static_cast<double>(treadmill->SpeedMultiplierValue());
  Stand(PlaceOf("Gym/Double run") + Vec3{0, 0.4f, 0});
  game.Keep("treadmill_offer");
  EXPECT_THAT(
      game.Get<Text>("Treadmill button/Button/Speed/Text")->Content(),
      testing::EndsWith("x" + std::to_string(treadmill->SpeedMultiplierValue()) + " speed"));
  EXPECT_EQ(game.Get<Text>("Treadmill button/Button/Buy/Price")->Content(),
            Factory_Localize_Number::Format(treadmill->CupPrice(), 2));
  ClickButton();
  EXPECT_FALSE(IsTraining());  // two cups don't buy it
  EXPECT_EQ(Road::Cups(), 2);
  ASSERT_TRUE(Shop_All::HasInstance());  // the way to more cups
  // The shop that the failed purchase opened has to be closed before the next clicks on the
  // course.
  Parlex::PopupManager::Top()->Close();
  game.Seconds(0.5);

  Data_Currency::Cup().SetValue(treadmill->CupPrice());  // just enough
  // With each place taken, a click must not cost anything even though the cups suffice.
  const std::vector<int> taken = FillUp(treadmill);
  ClickButton();
  EXPECT_EQ(Road::Cups(), treadmill->CupPrice()) << "there is no place to run";
  for (int slot : taken) treadmill->ReleaseFakeSlot(slot);
  ClickButton();
  EXPECT_TRUE(IsTraining());
  EXPECT_EQ(Road::Cups(), 0);
  // Stops at the first gain, so that exactly one step has been counted when the value is compared
  // with one step's bonus times the multiplier.
  ASSERT_TRUE(game.Until([] { return Data_Zoomtile::SpeedLogic().Value() > 0; }, 2));
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(),
            Racer()->StepBonus()->BonusValuePerStep() * multiplier);
  EXPECT_TRUE(IsHeard());
  game.Keep("treadmill_training");

  // A movement key takes the player off the treadmill, and the sound has to end with the training.
  InputScript::Press(KeyCode::W);
  game.Seconds(0.3);
  EXPECT_FALSE(IsTraining());
  EXPECT_FALSE(IsHeard());
  const double trained = Data_Zoomtile::SpeedLogic().Value();
  EXPECT_TRUE(game.Until([&] { return Data_Zoomtile::SpeedLogic().Value() > trained; }, 1));
  // On foot a step is worth the plain bonus, without the treadmill's multiplier.
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value() - trained,
            Racer()->StepBonus()->BonusValuePerStep());
  InputScript::Release(KeyCode::W);
  // Goes away and comes back, so that the button is offered anew for a treadmill that is already
  // owned.
  Stand({0, 0.2f, 5});
  Stand(PlaceOf("Gym/Double run") + Vec3{0, 0.4f, 0});
  EXPECT_FALSE(game.Find("Treadmill button/Button/Buy")->ActiveSelf()) << "it is paid for";
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.1);
  // Proves that the runner is off the ground, as the next click is meant to come during a jump.
  EXPECT_FALSE(Road::Runner()->Motor()->Ground().any);
  InputScript::Press(KeyCode::W);
  game.Seconds(0.05);
  ClickButton();  // in the middle of a jump, with a key held
  game.Seconds(1);
  EXPECT_TRUE(IsTraining());
  InputScript::Release(KeyCode::W);
  EXPECT_EQ(Road::Cups(), 0);
  treadmill->Owner().SetActive(false);  // as the treadmills of events go
  EXPECT_FALSE(IsTraining());
}

TEST_F(StationsTest, AMinuteOfTrainingIsInterruptedByAnOffer) {
  // With an interval of 60 seconds, 50 seconds of training must pass without an offer.
  Welkor::RemoteConfig::CONFIG()->zoomtileBreakAdsInterval = 60;
  Data_Currency::Cup().SetValue(game.Get<ZTL_Treadmill>("Gym/Double run")->CupPrice());
  Stand(PlaceOf("Gym/Double run") + Vec3{0, 0.4f, 0});
  Welkor::AdUnit::SetHasAds(true);
  ClickButton();
  game.Seconds(50);
  EXPECT_TRUE(IsTraining());
  EXPECT_FALSE(Currency_MoreCup::HasInstance());
  game.SetDate(Clock::UtcMilliseconds() + 60000);  // it's a while since the last ad
  // The 50 seconds already trained plus up to 30 more cross the interval of 60.
  EXPECT_TRUE(game.Until([] { return Currency_MoreCup::HasInstance(); }, 30));
  game.Seconds(0.5);
  game.Keep("treadmill_break");
}

// Covers both directions: more cups raise the bonus, fewer lower it, and walking over a weaker
// tile changes nothing.
TEST_F(StationsTest, TilesGiveTheirBonusToPlayersWithEnoughCups) {
  const auto& bonuses = ZTL_Static::World()->StepBonusAssets();
  const Shared<ZTL_Step_Bonus_Asset> second = bonuses.at(1), third = bonuses.at(2);
  Stand(PlaceOf("Steps/Stand_3") + Vec3{0, 0.3f, 0});
  game.Keep("step_stands");
  ASSERT_TRUE(ZTL_Static::Now().EquippedStepBonus.Value());  // gold from the start
  EXPECT_EQ(ZTL_Static::Now().EquippedStepBonus.Value()->Config(), Racer()->StepBonus());
  // Standing on the third tile without the cups for it leaves the first bonus in place.
  EXPECT_EQ(Racer()->StepBonus(), bonuses[0]);
  Data_Currency::Cup().SetValue(third->EntrophyRequired());
  // The runner entered this tile earlier, so it is the change in cups that brings the third bonus,
  // not a new step onto it.
  EXPECT_EQ(Racer()->StepBonus(), third);
  Stand(PlaceOf("Steps/Stand_1") + Vec3{0, 0.3f, 0});  // on the way back
  EXPECT_EQ(Racer()->StepBonus(), third);
  game.Keep("step_stand_equipped");
  // Without any speed the message about a lowered bonus is held back, so a 1 is needed for the
  // check below.
  Data_Zoomtile::SpeedLogic().SetValue(1);                       // a player who has run
  Data_Currency::Cup().SetValue(third->EntrophyRequired() - 1);  // and has spent a cup
  GameStatic::OnPurchaseSuccess();                               // as a shop reports it
  EXPECT_EQ(Racer()->StepBonus(), second);
  // The message is pushed at the end of a frame, so one has to pass before it can be read.
  game.Frame();
  EXPECT_EQ(Road::Message(), "Step bonus now +" + second->BonusValuePerStepStr() + ": hold " +
                                 third->EntrophyRequiredStr() + " cups for +" +
                                 third->BonusValuePerStepStr());
  game.Seconds(0.5);
  game.Keep("step_bonus_lowered");
}

TEST_F(StationsTest, ARebirthCostsTheLevelsAndSpeedsEverythingUp) {
  game.Tap("Game/Views/Course HUD/Root/Rebirth");
  game.Keep("rebirth");
  Ref<ZTL_Rebirth_Popup> popup = Scenes::FindFirst<ZTL_Rebirth_Popup>();
  ASSERT_TRUE(popup);
  auto click = [&] { game.Tap(&popup->GetTransform().Find("Rebirth")->Owner(), 0.3); };
  const std::vector<int>& levels = Factory_Zoomtile::LevelNeededToBeAllowedRebirth();
  for (int rebirths = 0; rebirths < 3; ++rebirths) {
    const int needed = levels.at(static_cast<size_t>(rebirths));
    // One level short, the click must leave the rebirth count as it was.
    Data_Zoomtile::Level().SetValue(needed - 1);
    click();
    EXPECT_EQ(Data_Zoomtile::RebirthLevel().Value(), rebirths);
    Data_Zoomtile::Level().SetValue(needed);
    game.Keep("rebirth_ready");
    click();
    EXPECT_EQ(Data_Zoomtile::RebirthLevel().Value(), rebirths + 1);
    EXPECT_EQ(Data_Zoomtile::Level().Value(), 1);
    // The multiplier is one more than the number of rebirths: after the first pass it is 2, after
    // the third it is 4.
    EXPECT_EQ(Racer()->RebirthMultiplier(), rebirths + 2);
  }
  game.Keep("reborn");

  // With an ad, a rebirth needs no level and takes none.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  Data_Zoomtile::Level().SetValue(7);
  game.Tap(&popup->GetTransform().Find("Skip")->Owner(), 0.3);
  EXPECT_EQ(Data_Zoomtile::RebirthLevel().Value(), 4);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 7);
  Data_Zoomtile::RebirthPoorCount().SetValue(static_cast<int>(levels.size()));
  Data_Zoomtile::Level().SetValue(8);
  game.Keep("rebirth_last");
}

// Checks that a place is held from the click until the ad has ended, and given back if there is no
// ad.
TEST_F(StationsTest, AVipSlotIsReservedForThePlayerDuringTheAd) {
  Ref<ZTL_Treadmill> row = game.Get<ZTL_Treadmill>("Gym/VIP run");
  const Ref<SceneObject> run = game.Find("Treadmill button/Button");
  Stand(PlaceOf("Gym/VIP run") + Vec3{0, 0.4f, 0});
  game.Keep("vip_offer");
  EXPECT_TRUE(run->ActiveInHierarchy());
  Road::Runner()->Kill(Killer_Type::Fall);
  game.Frames(2);
  EXPECT_FALSE(run->ActiveInHierarchy()) << "a dead player would see the ad for nothing";
  Road::Runner()->Revive(PlaceOf("Gym/VIP run") + Vec3{0, 0.4f, 0}, {1, 0, 0, 0});
  game.Seconds(0.4);
  // Counts the free places by taking them all and releasing them, which leaves the row as it was.
  auto countFree = [&row] {
    const std::vector<int> taken = FillUp(row);
    for (int slot : taken) row->ReleaseFakeSlot(slot);
    return taken.size();
  };
  const size_t free = countFree();
  ClickButton();  // there is no ad
  EXPECT_FALSE(IsTraining());
  // The place reserved for the failed ad has to be free again.
  EXPECT_EQ(countFree(), free);

  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  const std::vector<int> taken = FillUp(row);
  ClickButton();
  EXPECT_FALSE(IsTraining());
  // Frees a single place, so the player can only get this one; the others stay taken to the end of
  // the test.
  row->ReleaseFakeSlot(taken.back());
  InputScript::Press(KeyCode::W);
  // D goes down and up just before the click while W stays held, so both a held key and a fresh
  // release are around when the training starts.
  InputScript::Press(KeyCode::D);
  game.Seconds(0.1);
  InputScript::Release(KeyCode::D);
  game.Frame();
  ClickButton();
  Ref<Parlex::Popup> settings = Road::OpenSettings();
  game.Seconds(1);
  settings->Close();
  game.Seconds(1);
  EXPECT_TRUE(IsTraining()) << "keys pressed before don't end it";
  InputScript::Release(KeyCode::W);
  Welkor::AdUnit::SetHasAds(true);
  // Moves the date on by ten minutes, so that the time since the last ad can't be what holds the
  // offer back in the next 130 seconds.
  game.SetDate(Clock::UtcMilliseconds() + 600000);
  game.Seconds(130);
  EXPECT_FALSE(Currency_MoreCup::HasInstance());
  game.Keep("vip_training");

  // Off and on again, this time for a real ad. Somebody else comes meanwhile.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(false);
  InputScript::Press(KeyCode::S);
  ASSERT_TRUE(game.Until([this] { return !IsTraining(); }, 1));
  InputScript::Release(KeyCode::S);
  ClickButton();
  game.Seconds(2);
  // The other places are still taken from before, so an empty result means that the one left is
  // kept for the player while the ad runs.
  EXPECT_TRUE(FillUp(row).empty());
  // Together with the 2 seconds above this makes 5.5, by which time the ad has paid and can be
  // closed.
  game.Seconds(3.5);
  game.ClickAdsClose();
  game.Seconds(0.5);
  EXPECT_TRUE(IsTraining());
  Stand({0, 0.2f, 5});  // by whatever happens there
  EXPECT_FALSE(IsTraining());
}

// A key counts only if it is pressed while the course itself is in front: not behind an ad, nor
// behind a popup.
TEST_F(StationsTest, KeysPressedBehindAnAdOrAPopupDoNotEndTheTraining) {
  Welkor::AdUnit::SetHasAds(true);
  Stand(PlaceOf("Gym/VIP run") + Vec3{0, 0.4f, 0});
  for (KeyCode key : {KeyCode::W, KeyCode::D}) {
    ASSERT_TRUE(game.Until(&AdsHelper::IsRewardReadyToShow, 70));
    // The first pass starts the training with an ad; the second shows the boost's ad while the
    // training goes on.
    key == KeyCode::W ? ClickButton() : BoostButton()->OnClick.Raise();
    game.Seconds(5.5);
    ASSERT_TRUE(IsTraining()) << "the ad has paid";
    // Pressed while the ad is still open, and not released afterwards, so the key is still down
    // when the course returns.
    InputScript::Press(key);
    game.Seconds(0.5);
    game.ClickAdsClose();
    game.Seconds(1);
    EXPECT_TRUE(IsTraining()) << EnumText(key);
  }
  auto settings = Road::OpenSettings();
  InputScript::Press(KeyCode::A);
  game.Seconds(0.5);
  settings->Close();
  game.Seconds(1);
  EXPECT_TRUE(IsTraining()) << "behind a popup";
  // A fresh press with nothing in front ends the training, which shows that keys weren't simply
  // ignored.
  InputScript::Press(KeyCode::S);
  game.Seconds(0.3);
  EXPECT_FALSE(IsTraining());
}

TEST_F(StationsTest, TheSpeedBoostGrowsStepByStepAndEnds) {
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  const Ref<UI_Button> button = BoostButton();
  const int world = ZTL_Static::Now().WorldID.Value();
  int step = 0;
  for (;; ++step) {
    button->OnClick.Raise();
    game.Seconds(0.3);
    EXPECT_TRUE(Racer()->IsAdsMultiplierEnabled());
    EXPECT_EQ(Racer()->AdsMultiplierValue(),
              Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(world, step));
    // Leaves before the check below, because the button is locked on the last step.
    if (Factory_Zoomtile::IsMaxAdsSpeedStep(world, step)) break;
    EXPECT_TRUE(button->Interactable());
  }
  // Steps count from 0, so this asks for at least three of them.
  EXPECT_GE(step, 2);
  EXPECT_FALSE(button->Interactable());
  game.Keep("boost_locked");
  game.SetDate(Clock::UtcMilliseconds() + 86400000);  // a laptop's sleep doesn't shorten it
  game.Seconds(0.3);
  EXPECT_TRUE(Racer()->IsAdsMultiplierEnabled());
  // The end is kept in game time, so the day added to the date leaves about 600 seconds to go.
  EXPECT_NEAR(ZTL_Static::AdsSpeedBoostEndTime().Value() - Clock::Time(), 600, 1);
  ZTL_Static::AdsSpeedBoostEndTime().SetValue(Clock::Time());
  game.Seconds(0.3);
  EXPECT_FALSE(Racer()->IsAdsMultiplierEnabled());
  // 0 stands for no timed boost, and the end of the boost has to bring it back.
  EXPECT_EQ(ZTL_Static::AdsSpeedBoostEndTime().Value(), 0);
  EXPECT_TRUE(button->Interactable());
  Racer()->SetAdsMultiplierEnabled(true);  // switched on by something else
  game.Seconds(0.5);
  // With no end time set, the countdown must leave a boost from elsewhere alone.
  EXPECT_TRUE(Racer()->IsAdsMultiplierEnabled());
}

// Between 40 and 80 seconds after the start; an event lasts at most two minutes.
TEST_F(StationsTest, EventsComeAndGo) {
  auto isOn = [] { return static_cast<bool>(ZTL_Static::Now().ActiveEvent.Value()); };
  // One second above the longest wait of 80, and likewise 121 for an event of two minutes.
  ASSERT_TRUE(game.Until(isOn, 81));
  game.Seconds(0.5);
  game.Keep("event");
  EXPECT_THAT(Road::Message(), testing::EndsWith(" min!"));
  // The candy treadmill is there during its own event and hidden during the others.
  EXPECT_EQ(game.Find("Gym/Candy run")->ActiveSelf(),
            ZTL_Static::Now().ActiveEvent.Value()->Type() == ZTL_Event_Type::CandyTreadmill);
  ASSERT_TRUE(game.Until([&] { return !isOn(); }, 121));
  EXPECT_FALSE(game.Find("Gym/Candy run")->ActiveSelf());
  // A second event has to follow, so the waiting starts over after the first.
  EXPECT_TRUE(game.Until(isOn, 81));
}

// Doesn't use the fixture, since that would already be on the course before the fields are cleared
// and the language is chosen.
TEST(TreadmillButtonTest, TranslatesTheFirstTextBelowEachStateIfTheSceneNamesNone) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  Unset<ZTL_Treadmill_Button>("course/treadmill_button.template.json", {"_txtRun", "_txtBuyRun"});
  Locales::Select("es-MX");
  ASSERT_TRUE(game.GoToCourse());
  for (const char* state : {"Run", "Buy"})
    EXPECT_EQ(game.Get<Text>(std::string("Treadmill button/Button/") + state + "/Text")->Content(),
              "Correr");
}

}  // namespace
}  // namespace Game
