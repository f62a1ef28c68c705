/*
 * Plays the painting game through scripted input and compares money, ink, popups and saves with
 * what the rules promise. PaintTest enters with the lessons already completed, while
 * PaintTutorialTest goes in without that, so the same helpers serve both. Most checks measure a
 * difference: they note money or ink, let the runner walk, stand or buy, and read again. Where
 * something has to last, Restart followed by Enter loads it from the save. The tests at the end
 * need no player and check texts, prices and odds, partly on content of their own.
 */
#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/frame_loop.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/key_field/keyboard.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/ink/ink_can.h"
#include "game/paint/ink/ink_shop.h"
#include "game/paint/ink/ink_tank.h"
#include "game/paint/keycap/keycap_decor.h"
#include "game/paint/keycap/keycap_lever.h"
#include "game/paint/keycap/keycap_popup.h"
#include "game/paint/paint_brush.h"
#include "game/paint/paint_events.h"
#include "game/paint/paint_static.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/paint/rebirth_popup.h"
#include "game/paint/worker/worker.h"
#include "game/paint/worker/worker_character.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"
#include "sdk/services/remote_config.h"

namespace Game {
namespace {

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;
using Parlex::PopupManager;

// Enter is virtual because tests call it again after a restart, and each fixture has to come back
// in its own way. Marking the lessons as completed matters here: while they run, land is held back
// and money is boosted, which would upset the sums below.
struct PaintTest : testing::Test {
  void SetUp() override { Enter(); }
  virtual void Enter() {
    ASSERT_TRUE(game.GoHome());
    Data::IsTutorialCompleted().SetValue(true);
    EnterByHand();
  }
  void EnterByHand() {
    game.Pick(Minigame_Type::PaintKeyboard);
    // The scene's name alone is not enough; the loader must have finished too, or input would come
    // too early.
    ASSERT_TRUE(game.Reaches([&] { return game.IsIn("Paint") && !SceneLoaderPlus::IsBusy(); }));
    game.Seconds(0.6);
  }

  static Parlex::DataValue<double>& Money() { return PKB_Upgrade::Money(); }
  static Ref<PKB_Ink_Can> Can() { return Road::Runner()->Get<PKB_Ink_Can>(); }
  Vec3 PlaceOf(const std::string& thing) { return game.Find(thing)->GetTransform().Position(); }
  // The pause after the release lets the runner come to rest, so that late key presses still count
  // for this walk.
  void Walk(KeyCode key, double seconds) {
    InputScript::Press(key);
    game.Seconds(seconds);
    InputScript::Release(key);
    game.Seconds(0.3);
  }
  // Half a second gives contacts time to arrive: shops open and keys go down only after the runner
  // has been noticed there.
  void Stand(const Vec3& place) {
    Road::Runner()->Teleport(place, {1, 0, 0, 0});
    game.Seconds(0.5);
  }
  // Walks into a shop without money and gets it there, as workers go on earning.
  void GetRichIn(const std::string& station) {
    Money().SetValue(0);
    Stand(PlaceOf("Stations/" + station));
    game.Keep("paint_" + station);
    Money().SetValue(1e9);
  }
  // Buys on this line of the open popup, or what it offers first, for exactly the price shown.
  void Pay(const char* line = "Board") {
    const Ref<Transform> place = PopupManager::Top()->GetTransform().Find(line);
    ASSERT_TRUE(place) << line;
    for (const Ref<Button>& button : place->Owner().GetAllInChildren<Button>()) {
      if (button->Owner().Name() != "Buy") continue;
      // Read before the tap, because a purchase may change what the button says. The exact
      // comparison below holds only since prices are already rounded to what is shown, which
      // APriceIsExactlyWhatItsButtonSays checks.
      const std::string price = button->GetInChildren<Text>()->Content();
      const double before = Money().Value();
      game.Tap(&button->Owner(), 0.2);
      EXPECT_EQ(Money().Value(), before - UtilsNumber::ParseCompactNumber(price)) << line;
      return;
    }
    // Reached only if no child of the line is named Buy, as the loop returns after the first one.
    FAIL() << line << " sells nothing";
  }
  void SeeAnAd(const std::string& button) {
    Welkor::AdUnit::SetHasAds(true);
    game.Seconds(10);  // until one is loaded
    // The wait is part of the reward: the ad has to run long enough before it is closed to count
    // as seen.
    game.Tap(button, 5.5);
    game.ClickAdsClose();
    game.Seconds(1);
  }
  // What a freshly painted key pays.
  double PerKey() {
    // Starts beside the keys with a full can, so that the ink missing after the walk is the number
    // of fresh keys, one unit each. Money that workers earn meanwhile is counted as well, so with
    // workers about the result can only be compared from below.
    Stand({0, 0.3f, -9});
    Can()->Refill(1000);
    const double before = Money().Value();
    Walk(KeyCode::W, 1.3);
    const double keys = static_cast<double>(Can()->MissingAmount());
    Stand({0, 0.3f, -9});
    return (Money().Value() - before) / keys;
  }
  // Walks into a shop, takes what is offered first and leaves.
  void Buy(const std::string& station) {
    Stand(PlaceOf("Stations/" + station));
    ASSERT_EQ(PopupManager::Count(), 1);
    game.Keep("paint_" + station);
    game.TapInPopup("Buy", 0.2);
    PopupManager::Top()->Close();
    // Leaving the mat ends the visit; without it the next Stand there would open nothing.
    Stand({0, 0.3f, -9});
  }

  Road game;
};

TEST_F(PaintTest, AFreshKeyCostsInkAndPaysUntilTheCanIsEmpty) {
  game.Keep("paint_start");
  EXPECT_EQ(Money().Value(), 0);
  Walk(KeyCode::W, 2.3);
  game.Keep("paint_walk");
  EXPECT_EQ(Factory::DefaultColor().a, 0) << "these keys stay pale once the paint has faded";
  const double used = static_cast<double>(Can()->MissingAmount());
  EXPECT_GT(used, 30);
  // Nothing multiplies earnings yet, so 40 units of ink at 2 per step would have to give exactly
  // 80.
  const double earned = used * Factory::DefaultInk()->MoneyPerStep();
  EXPECT_EQ(Money().Value(), earned);

  // More than the can holds, which leaves it at zero. Walking on over keys must then bring no
  // money.
  Can()->Consume(1000);
  Walk(KeyCode::A, 1);
  game.Keep("paint_empty");
  EXPECT_NE(game.Get<Text>("Game/Views/Paint HUD/Ink/Text")->Content().find("\n0/"),
            std::string::npos);
  EXPECT_EQ(Money().Value(), earned);
  Stand(PlaceOf("Tank") + Vec3{0, 0, -1.8f});
  game.Keep("paint_refill");
  game.Seconds(1.5);
  EXPECT_EQ(Can()->MissingAmount(), 0);
  for (int refill = 0; refill < 12; ++refill) {  // more than the tank holds
    Can()->Consume(1000);
    game.Seconds(1.6);
  }
  // The can is full after the last round as well, so the tank must have recovered between the
  // visits instead of running dry for good.
  EXPECT_EQ(Can()->MissingAmount(), 0);
}

TEST_F(PaintTest, EachFigureHoldsTheRollerAndWearsTheCan) {
  const Ref<Character_Renderer>& looks = Road::Runner()->Renderer();
  const Transform& roller = Road::Runner()->GetInChildren<PKB_Paint_Roller>(true)->GetTransform();
  // The figure the runner came with and a VIP one differ in build, and each has to bring its own
  // hands and back.
  for (const auto& skin : {looks->SkinAsset(), Factory_Character::SkinVIP().front()}) {
    looks->LoadSkin(skin);
    Stand({0, 0.3f, -9});
    Walk(KeyCode::W, 1);
    ASSERT_TRUE(roller.Owner().ActiveSelf());
    game.Keep("paint_" + skin->ID());
    const Ref<BodyRenderer> body = looks->Skin()->Renderer();
    const Transform &grip = *roller.Find("Handle/Grip"), &pole = *roller.Find("Handle/Pole");
    for (const char* name : {"HandL", "HandR"}) {
      // The position is taken into the grip's own space, where y runs along the grip, and
      // multiplied by the world scale to get back to real lengths.
      const Vec3 hand = grip.PointToLocal(body->FindPart(name)->Position());
      EXPECT_LT(glm::length(hand * grip.WorldScale()), 0.3f) << name;
      // Leaves out y and so measures the distance from the grip's axis: a hand may sit higher or
      // lower on it, but not beside it.
      EXPECT_LT(std::hypot(hand.x, hand.z) * grip.WorldScale().x, 0.08f) << name;
    }
    // The point one unit up the pole's own y axis has to meet the roller's wide part, or the
    // handle would end in the air.
    EXPECT_LT(glm::distance(pole.PointToWorld(kUp), roller.Find("Wide")->Position()), 0.1f);
    const Ref<PKB_Paint_Can> can = Road::Runner()->GetInChildren<PKB_Paint_Can>();
    ASSERT_TRUE(can);
    EXPECT_EQ(can->GetTransform().Parent(), body->FindPart("Torso").Get());
  }
}

TEST_F(PaintTest, ABrushThatIsOffPutsTheRollerAway) {
  const Ref<ZTL_Keyboard_Paint_Brush> brush =
      Road::Runner()->GetInChildren<ZTL_Keyboard_Paint_Brush>();
  const SceneObject& roller = Road::Runner()->GetInChildren<PKB_Paint_Roller>(true)->Owner();
  // The brush can go off by itself, with its object, or with the whole character. In the last case
  // PKB_Character also starts again with the roller put away, so the brush has to take it out
  // anew.
  const std::function<void(bool)> switches[] = {
      [&](bool on) { brush->SetEnabled(on); }, [&](bool on) { brush->Owner().SetActive(on); },
      [](bool on) { Road::Runner()->Owner().SetActive(on); }};
  const Vec3 onKeys{0, 0.3f, 0}, besideThem{0, 0.3f, -9};
  Stand(onKeys);
  for (const auto& turn : switches) {
    EXPECT_TRUE(roller.ActiveSelf());
    turn(false);
    EXPECT_FALSE(roller.ActiveSelf());
    // Leaving the keys and coming back makes new contacts while the brush is off, and these must
    // not bring the roller out.
    Stand(besideThem);
    Stand(onKeys);
    EXPECT_FALSE(roller.ActiveSelf()) << "its contacts go on";
    turn(true);
  }
  // The loop checks a return only at the start of the next pass, so the last one is checked here.
  EXPECT_TRUE(roller.ActiveSelf());
}

TEST_F(PaintTest, EachSizeOfTheRollerPaintsMore) {
  float before = 0;
  for (int level = 0; level <= 12; ++level) {
    Data::RollSizeLevel().SetValue(level);
    PKB_Upgrade::ApplyRollSize();
    float painted = 0;
    // Ten lanes from -0.45 to 0.36 are added up. On a single lane a slightly wider roller may
    // cover just as many keys as before, depending on where its edges fall; over a whole key's
    // width the growth shows.
    for (float x = -0.45f; x < 0.4f; x += 0.09f) {  // over the width of a key
      Stand({x, 0.3f, -9});
      Can()->Refill(1000);
      for (float z = -2; z < 8; z += 0.15f) {
        // Small jumps of 0.15 per frame give each level the same path, whatever the walking speed.
        Road::Runner()->Teleport({x, 0.3f, z}, {1, 0, 0, 0});
        game.Frame();
      }
      painted += Can()->MissingAmount();
    }
    EXPECT_GT(painted, before) << "at level " << level;
    before = painted;
  }
}

TEST_F(PaintTest, ARollerOnTwoFieldsIsHeardOnce) {
  Money().SetValue(1e9);
  game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 2")->TryBuy();
  game.Seconds(2);  // until its sound has ended
  const int before = Parlex::Audio::AudioManager::ActiveCount();
  // The roller lies across the border here and presses keys of both keyboards at once. One more
  // active sound, not two, is what the player should hear.
  Road::Runner()->Teleport({7.25f, 0.3f, 9}, {1, 0, 0, 0});
  game.Seconds(0.05);
  EXPECT_EQ(Parlex::Audio::AudioManager::ActiveCount(), before + 1);
}

TEST_F(PaintTest, WhatIsBoughtIsKept) {
  GetRichIn("Inks");
  Pay();
  // After the purchase the first tap leads back to the default paint and the second to the bought
  // one, whose rate PerKey then has to find.
  game.TapInPopup("Equip");
  EXPECT_TRUE(Factory::DefaultInk()->IsEquipped());
  game.TapInPopup("Equip");
  PopupManager::Top()->CloseForced(false);
  EXPECT_EQ(PerKey(), Factory::Inks()[1]->MoneyPerStep());

  // Each upgrade takes effect at once, and only its own.
  const auto powers = [] {
    // The order has to match the names in the loop below, since line is the index into both.
    return std::vector<float>{
        Road::Runner()->Controller()->StableMoveSpeedMax(), Can()->Capacity(),
        PKB_Worker_Character::SharedMoveSpeed(),
        Road::Runner()->GetInChildren<ZTL_Keyboard_Paint_Brush>()->GetTransform().LocalScale().x};
  };
  GetRichIn("Upgrades");
  size_t line = 0;
  for (const char* name : {"Walk speed", "Paint tank", "Worker speed", "Roller size"}) {
    std::vector<float> before = powers();
    Pay((std::string("Board/") + name).c_str());
    Pay((std::string("Board/") + name).c_str());
    const std::vector<float> after = powers();
    EXPECT_GT(after[line], before[line]) << name;
    // Takes over the one change that is expected and then compares all four values, so an upgrade
    // that also moves another power fails.
    before[line] = after[line];
    EXPECT_EQ(after, before) << name;
    ++line;
  }
  // The paint tank upgrade enlarges the can and also the tank in the scene, which powers doesn't
  // include.
  EXPECT_GT(game.Get<PKB_Ink_Tank>("Tank")->Capacity(), Factory::TankConfig()->BaseCapacity());
  PopupManager::Top()->CloseForced(false);

  for (const char* land : {"Fields/Field 1/Open/Land 3", "Fields/Field 1/Open/Land 2"}) {
    Stand(PlaceOf(land));
    game.Keep("paint_land");
    const std::string price = game.Get<Text>("Expand button/Button/Text")->Content();
    // The label on the land and the button have to name the same price, and exactly that sum has
    // to go.
    EXPECT_EQ(game.Get<Text>(std::string(land) + "/Label/Text")->Content(), "$" + price);
    const double before = Money().Value();
    game.Tap("Expand button/Button");
    EXPECT_EQ(Money().Value(), before - UtilsNumber::ParseCompactNumber(price)) << land;
  }
  EXPECT_TRUE(game.Find("Fields/Field 2/Open")->ActiveSelf());
  EXPECT_TRUE(game.Find("Fields/Field 2/Open/Land 5")->ActiveSelf()) << "it can't be bought";

  GetRichIn("Workers");
  Pay();
  Pay();
  PopupManager::Top()->CloseForced(false);

  // The workers earn by themselves.
  const double paid = Money().Value();
  // The runner waits beside the keys, so whatever is added now comes from the workers.
  Stand({0, 0.3f, -9});
  game.Seconds(5);
  EXPECT_GT(Money().Value(), paid);
  game.Keep("paint_worker");

  const double money = Money().Value();
  const std::vector<float> bought = powers();
  game.Restart();
  Enter();
  // Not an exact comparison, because the workers may still earn between the reading and the save.
  EXPECT_GE(Money().Value(), money);
  EXPECT_TRUE(Factory::Inks()[1]->IsEquipped() && Factory::Inks()[1]->IsUnlocked());
  EXPECT_EQ(powers(), bought);
  EXPECT_EQ(Scenes::FindAll<PKB_Worker>().size(), 2u);
  EXPECT_TRUE(game.Find("Fields/Field 2/Open")->ActiveSelf());

  // Leaving the scene destroys PKB_Master, which has to return the keyboard to its normal mode and
  // end the session. The course afterwards shows that another game can still be played.
  Parlex::StaticBus<Event_Home_Return>::Post();
  SceneLoaderPlus::Load("Home");
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("Home") && !SceneLoaderPlus::IsBusy(); }));
  EXPECT_EQ(Keyboard_Static::MODE().Value(), Keyboard_Mode::Normal);
  EXPECT_FALSE(PKB_Static::SelectedExpand());
  EXPECT_TRUE(game.GoToCourse());
}

TEST_F(PaintTest, AWorkerForAnAdComesWhenItWasSeen) {
  Stand(PlaceOf("Stations/Workers"));
  // Without an ad the button must not give the worker away.
  game.TapInPopup("Free");  // there is no ad
  EXPECT_EQ(Data::WorkerPurchaseCount().Value(), 0);
  Welkor::AdUnit::SetHasAds(true);
  game.Seconds(10);  // until one is loaded
  game.TapInPopup("Free", 5.5);
  game.ClickAdsClose();
  game.Seconds(1);
  EXPECT_EQ(Data::WorkerPurchaseCount().Value(), 1);
}

TEST_F(PaintTest, AnAdDoublesMoneyForAWhileEvenAfterARestart) {
  const std::string button = "Game/Views/Paint HUD/Double money/Button";
  const double usual = PerKey();
  SeeAnAd(button);
  EXPECT_EQ(PerKey(), 2 * usual);
  EXPECT_FALSE(game.Get<UI_Button>(button)->Interactable());
  EXPECT_TRUE(game.Find("Game/Views/Paint HUD/Double money/Remaining")->ActiveSelf());
  const int64_t now = Clock::UtcMilliseconds();
  game.Restart();
  // Sets the clock back to the moment before the restart, so that time moves only by the step
  // chosen below.
  game.SetDate(now);
  Enter();
  EXPECT_EQ(PerKey(), 2 * usual);
  // The time was read after the ad, so one full duration later the doubling is certainly over.
  game.SetDate(now + PKB_Upgrade::MoneyX2DurationSeconds * 1000);
  EXPECT_EQ(PerKey(), usual);
  EXPECT_TRUE(game.Get<UI_Button>(button)->Interactable());
}

TEST_F(PaintTest, AShopOpensOnItsWholeMatAndNotBesideIt) {
  for (const char* station : {"Inks", "Workers", "Upgrades", "Rebirth"}) {
    const Vec3 mat = PlaceOf(std::string("Stations/") + station);
    for (float degrees = 0; degrees < 360; degrees += 45) {
      // Eight directions, 45 degrees apart, cover the corners of the mat as well as its sides.
      const Vec3 way = EulerDegrees({0, degrees, 0}) * kForward;
      // Goes outside first, which also ends the visit of the previous direction; otherwise the mat
      // would not open its shop again.
      Stand(mat + 2.3f * way);
      EXPECT_EQ(PopupManager::Count(), 0) << station << " beside it at " << degrees;
      Stand(mat + 1.5f * way);
      ASSERT_EQ(PopupManager::Count(), 1) << station << " at " << degrees;
      PopupManager::Top()->CloseForced(false);
    }
  }
}

TEST_F(PaintTest, AHopOnAMatIsNoNewVisit) {
  for (const char* station : {"Inks", "Workers", "Upgrades", "Rebirth"}) {
    Stand(PlaceOf(std::string("Stations/") + station));
    ASSERT_EQ(PopupManager::Count(), 1) << station;
    PopupManager::Top()->CloseForced(false);
    game.Seconds(0.3);
    // The runner leaves the ground for a moment and lands on the same mat. This must not count as
    // leaving and coming back, or the shop just closed would open again.
    InputScript::Tap(KeyCode::Space);
    EXPECT_FALSE(game.Until([] { return PopupManager::Count() > 0; }, 1)) << station;
  }
  Stand(PlaceOf("Stations/Lever"));
  // The lever has no popup. Its visit shows in the selection, which has to last through the whole
  // hop.
  const auto isRollThere = [] { return !!PKB_Static::SelectedRngLever()->Value(); };
  ASSERT_TRUE(isRollThere());
  InputScript::Tap(KeyCode::Space);
  EXPECT_FALSE(game.Until([&] { return !isRollThere(); }, 1)) << "the lever's Roll is gone";
}

TEST_F(PaintTest, ADamagedSaveMakesNoEndlessWork) {
  // Both numbers are far beyond anything that can be bought. The workers have to be cut to the
  // limit of a player without rebirths, and the roller's scale has to stay below 100.
  Data::WorkerPurchaseCount().SetValue(5000);
  Data::RollSizeLevel().SetValue(5'000'000);
  game.Restart();
  Enter();
  EXPECT_EQ(Scenes::FindAll<PKB_Worker>().size(),
            static_cast<size_t>(Factory::WorkerPurchaseLimit(0)));
  EXPECT_LT(Factory::RollSizeScale(Data::RollSizeLevel().Value()), 100);
}

TEST_F(PaintTest, APlayerWhoJumpsIntoAShopStopsThere) {
  Stand(PlaceOf("Stations/Inks") + Vec3(0, 0, -3));
  // Condition and control in one: Until asks again and again, and each call keeps the runner
  // jumping forward until the shop is open.
  const auto jumpsAhead = [] {
    Road::Steer(kForward, true);
    return PopupManager::Count() == 1;
  };
  ASSERT_TRUE(game.Until(jumpsAhead, 2));
  const float start = Road::RunnersPlace().z;
  game.Seconds(1);
  // Nobody steers any more, so only the swing of the jump could carry him on, and the open shop
  // has to stop that.
  EXPECT_NEAR(Road::RunnersPlace().z, start, 0.2);
}

TEST_F(PaintTest, AShopOpensOnce) {
  // The test never closes the popup itself. After each return there has to be exactly one, not a
  // second on top of the first.
  for (int visit = 0; visit < 3; ++visit) {
    Stand(PlaceOf("Stations/Inks"));
    EXPECT_EQ(PopupManager::Count(), 1);
    Stand({0, 0.3f, -9});
  }
}

TEST_F(PaintTest, LandIsAlsoBoughtByATapOnIt) {
  const Vec3 land = PlaceOf("Fields/Field 1/Open/Land 3");
  Stand(land + Vec3{1, 0, -1});
  game.Tap("Expand button/Button");
  EXPECT_EQ(Road::Message(), GameConstants::MsgNotEnoughMoneyToBuy());
  EXPECT_FALSE(game.Find("Fields/Field 3/Open")->ActiveSelf());
  Stand({0, 0.3f, -9});
  EXPECT_FALSE(game.Find("Expand button/Button")->ActiveInHierarchy()) << "it can be bought here";
  Stand(land + Vec3{1, 0, -1});
  // Exactly the price, to show that it is enough.
  Money().SetValue(game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 3")->Price());
  const Vec2 point(Camera::Main()->WorldToScreen(land + Vec3{0, 0.4f, 0}));
  InputScript::TouchDown(1, point);  // turns the camera
  game.Frame();
  InputScript::TouchMove(1, point + Vec2(30, 0));
  game.Frame();
  // The finger ends where it began. Comparing the places of down and up would take this for a tap,
  // so the way in between has to count.
  InputScript::TouchMove(1, point);
  game.Frame();
  InputScript::TouchUp(1);
  game.Seconds(0.2);
  EXPECT_FALSE(game.Find("Fields/Field 3/Open")->ActiveSelf());

  game.Tap("Game/Views/Paint HUD/Keycaps");
  InputScript::Click(Vec2(Camera::Main()->WorldToScreen(land + Vec3{0, 0.4f, 0})));
  game.Seconds(0.2);
  EXPECT_FALSE(game.Find("Fields/Field 3/Open")->ActiveSelf()) << "bought through a popup";
  PopupManager::Top()->CloseForced(false);
  game.Seconds(0.5);

  InputScript::TouchDown(1, {200, 200});  // the other thumb
  game.Frame();
  // A short tap by a second finger has to buy the land although the first one is still down.
  InputScript::TouchDown(2, Vec2(Camera::Main()->WorldToScreen(land + Vec3{0, 0.4f, 0})));
  game.Frame();
  InputScript::TouchUp(2);
  game.Seconds(0.2);
  EXPECT_TRUE(game.Find("Fields/Field 3/Open")->ActiveSelf());
}

TEST_F(PaintTest, RolledKeycapsStandOnKeysAndPay) {
  Data::RollLuck().SetValue(1e6f);
  Stand(PlaceOf("Stations/Lever"));
  game.Keep("paint_lever");
  game.Tap("Lever buttons/Buttons/Roll", 1);
  game.Keep("paint_roll");
  Stand({0, 0.3f, -9});  // it goes on alone
  Shared<PKB_Item_Asset> won;
  PKB_Item_RNG_Lever::OnItemRolled().Add(
      nullptr, [&won](const Shared<PKB_Item_Asset>& item) { won = item; });
  // The first roll is announced while the player is away, so the lever needs him only to start.
  ASSERT_TRUE(game.Until([&] { return static_cast<bool>(won); }, 6));
  // When the win is announced it must already be saved, or quitting at that moment would lose it.
  EXPECT_TRUE(game.IsSaved("Game.Data_PaintKeyboard", "\"" + won->Key() + "\": 1"));
  EXPECT_GT(won->GetFinalWeight(1), won->Weight()) << "luck doesn't count";
  double pay = won->MoneyPerStep();
  won = nullptr;
  Stand(PlaceOf("Stations/Lever"));
  // The next one is already won when the lever is let go.
  const auto count = [] {
    int all = 0;
    for (const auto& item : Factory::Items()) all += Data::GetItemCount(item->Key()).Value();
    return all;
  };
  ASSERT_TRUE(game.Until([&] { return count() == 2; }, 6));
  // The count has risen but the listener hasn't been called: a win is stored first and announced
  // later, or at once when the lever is stopped.
  EXPECT_FALSE(won);
  game.Tap("Lever buttons/Buttons/Stop", 0.1);
  ASSERT_TRUE(won) << "it doesn't come to the keys";
  pay += won->MoneyPerStep();
  won = nullptr;
  game.Seconds(6);
  EXPECT_EQ(count(), 2) << "the lever goes on";

  // They stand on the first keys of the last row.
  const auto payAt = [&](const Vec3& place) {
    // Returns what the keycaps alone paid, at the basic rate. If 60 came in at a multiplier of 2
    // while 10 ink at 1 per step was used, that is 60 / 2 - 10 = 20. The way there starts from a
    // fixed place, so each call presses the keys afresh.
    Stand({0, 0.3f, 6});
    game.Keep("paint_keycap");
    const double before = Money().Value();
    const float ink = Can()->CurrentAmount();
    Stand(place + Vec3{0, 0.3f, 0});
    return (Money().Value() - before) / PKB_Upgrade::CurrentMoneyMultiplier() -
           (ink - Can()->CurrentAmount()) * Factory::EquippedInk()->MoneyPerStep();
  };
  const auto payOfBothOn = [&](const std::string& name) {
    Vec3 key;
    Quat rotation;
    // Index 240 follows 15 full rows of 16 keys, so it is the first key of the sixteenth row.
    game.Get<Keyboard>("Fields/" + name + "/Open/Keys")->TryGetKeyWorldPose(15 * 16, key, rotation);
    return payAt(key);
  };
  EXPECT_EQ(payOfBothOn("Field 1"), pay);
  game.Restart();
  Enter();
  EXPECT_TRUE(std::ranges::any_of(Factory::Items(), &PKB_Item_Asset::IsUnlocked));
  // payAt divides by the multiplier, so the result stays the same only if the doubling applies to
  // keycaps too.
  PKB_Upgrade::ActivateMoneyX2();
  EXPECT_EQ(payOfBothOn("Field 1"), pay);

  // When better ones fill the first field, they stand on the next one.
  const auto best = std::ranges::max_element(Factory::Items(), {}, &PKB_Item_Asset::Rank);
  const Ref<Keyboard> keys = game.Get<Keyboard>("Fields/Field 1/Open/Keys");
  // As many of the best keycap as the field has keys, which pushes the two rolled ones off it.
  Data::AddItemCount((*best)->Key(), keys->KeyCount());
  const Ref<PKB_Item_Decor> decor = keys->Get<PKB_Item_Decor>();
  decor->Rebuild();
  const Vec3 land = PlaceOf("Fields/Field 1/Open/Land 3") + Vec3{0.3f, 0, 0.3f};
  const int below = keys->GetKeyIndexFromWorld(land);
  EXPECT_FALSE(decor->IsKeyDecorVisible(below)) << "it sticks in the button that sells the land";
  // The keycap under the button is only hidden; stepping on its key still has to pay.
  EXPECT_GT(payAt(land), 0);
  Money().SetValue(1e9);
  game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 3")->TryBuy();
  EXPECT_TRUE(decor->IsKeyDecorVisible(below));
  // Field 3 has just been opened and is the next to take keycaps, so the two that were pushed off
  // have to stand there.
  EXPECT_EQ(payOfBothOn("Field 3"), pay);
}

TEST_F(PaintTest, RollsGetFasterForMoneyAndLuckierForAds) {
  const std::string offers = "Popups/Root/Keycap popup/Board/Upgrades/Content";
  Money().SetValue(1e12);
  game.Tap("Game/Views/Paint HUD/Keycaps");
  game.Tap(offers + "/Roll luck/Buy");  // there is no ad
  EXPECT_EQ(PKB_Upgrade::CurrentRollLuck(), Factory::RollLuckStart());
  SeeAnAd(offers + "/Roll luck/Buy");
  EXPECT_EQ(PKB_Upgrade::CurrentRollLuck(),
            Factory::RollLuckStart() + Factory::RollLuckRewardStep());
  // Buys every level there is. The tap after the loop must then take nothing, although there is
  // money left.
  for (int level = 0; level < Factory::RollSpeedMaxLevel(); ++level)
    Pay("Board/Upgrades/Content/Roll speed");
  const double left = Money().Value();
  game.Tap(offers + "/Roll speed/Buy");
  EXPECT_EQ(Money().Value(), left) << "it can't get any faster";

  game.Restart();
  Enter();
  EXPECT_GT(PKB_Upgrade::CurrentRollLuck(), Factory::RollLuckStart());
  Stand(PlaceOf("Stations/Lever"));
  game.Get<Button>("Lever buttons/Buttons/Roll")->clicked.Raise();
  const auto hasWon = [] {
    return std::ranges::any_of(Factory::Items(), &PKB_Item_Asset::IsUnlocked);
  };
  // Half the time of a roll without upgrades is enough only if the speed bought before the restart
  // still counts.
  EXPECT_TRUE(game.Until(hasWon, Factory::RollTimeSeconds(0) / 2));
}

TEST_F(PaintTest, TheCatalogueIsUpToDateWhenItsTabIsShown) {
  game.Tap("Game/Views/Paint HUD/Keycaps");
  // The luck changes while the popup is open on another tab, so rates worked out when it opened
  // would be out of date.
  Data::RollLuck().SetValue(9);
  game.Seconds(0.1);
  game.TapInPopup("Catalog tab");
  game.Keep("paint_catalogue");
  const std::vector<Ref<PKB_Keycap_UI_Item>> shown = Scenes::FindAll<PKB_Keycap_UI_Item>();
  ASSERT_EQ(shown.size(), Factory::Items().size());
  const double rolls = PKB_Item_RNG::RollsFor(*Factory::Items().back(), 9);
  // Relies on the lines being found in the order of the items, so that the last line belongs to
  // the last item.
  EXPECT_EQ(shown.back()->GetTransform().Find("Rate")->Get<Text>()->Content(),
            Factory_Localize::Get("1 in {0:N0}", {rolls}));
}

TEST_F(PaintTest, ARebirthStartsOverWithMoreMoneyForEverything) {
  Data::WorkerPurchaseCount().SetValue(1);
  // Tells the running game about the worker counted above, as a purchase would.
  Parlex::StaticBus<Event_PKB_Worker_Buy>::Post({});
  Data::WalkSpeedLevel().SetValue(4);
  Data::RollLuck().SetValue(4);
  Data::RollSpeedLevel().SetValue(2);
  const std::string keycap = Factory::Items().front()->Key();
  Data::AddItemCount(keycap, 1);
  const double usual = PerKey();
  // Half of what is needed: the tap on Rebirth below must change nothing and the mark must stay
  // hidden.
  Money().SetValue(Factory::RebirthRequirement(0) / 2);
  // Bought before the rebirths, so that the end of the test can see that land is kept.
  game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 2")->TryBuy();
  Stand(PlaceOf("Stations/Rebirth"));
  game.Keep("paint_Rebirth");
  game.TapInPopup("Rebirth");
  EXPECT_EQ(Data::RebirthLevel().Value(), 0);
  const Ref<SceneObject> mark = game.Find("Game/Views/Paint HUD/Rebirth/Mark");
  EXPECT_FALSE(mark->ActiveSelf());
  Money().SetValue(Factory::RebirthRequirement(0));  // earned by workers meanwhile
  EXPECT_TRUE(mark->ActiveSelf());
  game.TapInPopup("Rebirth", 0.2);
  EXPECT_TRUE(game.IsSaved("Game.Data_PaintKeyboard", R"("_rebirthLevel": 1)"));
  PopupManager::Top()->Close();
  Stand({0, 0.3f, -9});
  EXPECT_EQ(Money().Value(), 0);
  // Walking starts again at level 1, while luck, roll speed and keycaps outlast the rebirth.
  EXPECT_EQ(Data::WalkSpeedLevel().Value(), 1);
  EXPECT_EQ(Data::RollLuck().Value(), 4);
  EXPECT_EQ(Data::RollSpeedLevel().Value(), 2);
  EXPECT_EQ(Data::GetItemCount(keycap).Value(), 1);
  EXPECT_EQ(PKB_Rebirth_Popup::Requirement(), Factory::RebirthRequirement(1));
  EXPECT_EQ(Scenes::FindAll<PKB_Worker>().size(),  // the bought one is gone
            static_cast<size_t>(Factory::RebirthWorkerBonusPerLevel()));

  // For an ad nothing is lost, and there is room for more workers.
  Money().SetValue(1e9);
  Stand(PlaceOf("Stations/Rebirth"));
  SeeAnAd("Popups/Root/Rebirth/Board/Skip");
  EXPECT_GE(Money().Value(), 1e9);
  PopupManager::Top()->CloseForced(false);
  Stand({0, 0.3f, -9});
  Stand(PlaceOf("Stations/Workers"));
  ASSERT_EQ(PopupManager::Count(), 1);
  // Two rebirths have happened by now, one paid and one for an ad, and each raises the limit.
  const int limit = Factory::WorkerPurchaseLimit(2);
  for (int i = 0; i < limit; ++i) game.TapInPopup("Buy", 0.1);
  const double left = Money().Value();
  game.TapInPopup("Buy", 0.1);
  EXPECT_GE(Money().Value(), left) << "a full team costs nothing";
  // Empties the last message, so that an older one can't pass for the answer to this tap.
  Parlex::UINotificationText::Push("");
  game.TapInPopup("Free", 0.1);
  EXPECT_EQ(Road::Message(), GameConstants::MsgWorkerFullNeedRebirth()) << "an ad for nothing";
  // Workers given by a rebirth come on top of those that can be bought and don't use up the limit.
  const size_t all = static_cast<size_t>(limit + 2 * Factory::RebirthWorkerBonusPerLevel());
  EXPECT_EQ(Scenes::FindAll<PKB_Worker>().size(), all);

  game.Restart();
  Enter();
  EXPECT_EQ(Scenes::FindAll<PKB_Worker>().size(), all);
  EXPECT_TRUE(game.Find("Fields/Field 2/Open")->ActiveSelf());
  // At least, not exactly, since the whole team earns while the runner paints.
  EXPECT_GE(PerKey(), usual * Factory::RebirthMoneyMultiplier(2));
}

TEST_F(PaintTest, FastWorkersWalkAboutAndGoToNewLand) {
  Data::WorkerPurchaseCount().SetValue(1);
  Parlex::StaticBus<Event_PKB_Worker_Buy>::Post({});
  // Far faster than in normal play. At such a speed a worker could overshoot its goals and tremble
  // on the spot, which the distances below would reveal.
  Data::WorkerSpeedLevel().SetValue(200);
  PKB_Upgrade::ApplyWorkerSpeedToAll();
  auto places = [] {
    std::vector<Vec3> found;
    for (const Ref<PKB_Worker>& worker : Scenes::FindAll<PKB_Worker>())
      found.push_back(worker->GetTransform().Position());
    return found;
  };
  game.Seconds(1);
  Money().SetValue(1e9);
  game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 2")->TryBuy();
  const Vec3 newLand = PlaceOf("Fields/Field 2");
  bool isOnNewLand = false;
  std::vector<Vec3> start;
  std::vector<float> farthest;
  // Forty seconds at 30 frames each. The first 600 frames only watch for a visit to the new land;
  // frame 600 then sets the places from which the distances are measured.
  for (int frame = 0; frame < 40 * 30; ++frame) {
    game.Frame(1.0 / 30);
    const std::vector<Vec3> now = places();
    for (const Vec3& place : now) isOnNewLand |= glm::distance(place, newLand) < 7;
    if (frame < 20 * 30) continue;
    if (start.empty()) start = now, farthest.resize(now.size());
    for (size_t i = 0; i < now.size(); ++i)
      farthest[i] = std::max(farthest[i], glm::distance(now[i], start[i]));
  }
  ASSERT_FALSE(farthest.empty());
  // The smallest distance decides, so one stuck worker is enough to fail, even if the others walk
  // about.
  EXPECT_GT(std::ranges::min(farthest), 3);
  EXPECT_TRUE(isOnNewLand);
}

TEST_F(PaintTest, ABreakOffersLuckForAnAd) {
  Welkor::AdUnit::SetHasAds(true);
  Welkor::RemoteConfig::SetTestMode();
  Welkor::RemoteConfig::CONFIG()->paintKeyboardBreakAdsInterval = 20;
  Data::IsTutorialCompleted().SetValue(false);
  // Longer than the interval of 20 seconds, so only the running lessons can have held the break
  // back.
  game.Seconds(25);
  EXPECT_EQ(PopupManager::Count(), 0) << "it disturbs the lessons";
  Data::IsTutorialCompleted().SetValue(true);
  // The time counts from the end of the lessons: nothing after 15 seconds, but a break within the
  // next 10.
  game.Seconds(15);
  EXPECT_EQ(PopupManager::Count(), 0);
  ASSERT_TRUE(game.Until([] { return PopupManager::Count() == 1; }, 10));
  game.Seconds(0.4);
  game.Keep("paint_break");
  game.Tap("Popups/Root/Ads break/Board/Get", 0);
  game.Seconds(5.5);
  game.ClickAdsClose();  // the ad has been seen to its end
  game.Seconds(1);
  // This is the step for breaks, not the one for the offer in the keycap popup.
  EXPECT_EQ(Data::RollLuck().Value(),
            Factory::RollLuckStart() + Factory::RollLuckBreakAdsRewardStep());
  EXPECT_EQ(PopupManager::Count(), 0);

  ASSERT_TRUE(game.Until([] { return PopupManager::Count() == 1; }, 70));
  game.Seconds(0.4);
  InputScript::Tap(KeyCode::Escape);  // another way to decline
  // Declining the offer doesn't spare the player the ad: the frame loop stands still while it is
  // shown and has to go on after it is closed.
  ASSERT_TRUE(game.Until([] { return FrameLoop::IsSuspended(); }, 5));
  game.Keep("paint_break_ad");
  game.Seconds(5.5);
  game.ClickAdsClose();
  game.Seconds(1);
  EXPECT_FALSE(FrameLoop::IsSuspended());
  EXPECT_EQ(PopupManager::Count(), 0);
}

// Enters without marking the lessons as completed. After a restart only the save decides whether
// they go on.
struct PaintTutorialTest : PaintTest {
  void Enter() override {
    ASSERT_TRUE(game.GoHome());
    EnterByHand();
  }
  static int Step() { return Data::TutorialPhase().Value(); }
  // Lets the money grow in small steps, 0, 1, 2.05, 3.15 and so on, so that it passes a goal
  // closely instead of leaping over later ones too. Adding 1 is needed to get away from zero, and
  // the limit of 1e9 ends the loop after about 360 rounds if the step never comes.
  static void EarnUntil(int step) {
    while (Step() < step && Money().Value() < 1e9) Money().SetValue(1.05 * Money().Value() + 1);
    EXPECT_EQ(Step(), step);
  }
};

TEST_F(PaintTutorialTest, LeadsFromTheFirstKeyToTheFirstUpgrade) {
  game.Keep("tutorial_1");
  EXPECT_FALSE(game.Find("Fields/Field 1/Open/Land 2")->ActiveSelf());
  Walk(KeyCode::W, 2.3);
  // Here the tutorial's boost belongs in the sum, unlike in the tests that skip the lessons.
  EXPECT_EQ(Money().Value(), static_cast<double>(Can()->MissingAmount()) *
                                 Factory::DefaultInk()->MoneyPerStep() *
                                 PKB_Tutorial::MoneyBoostMultiplier());
  EarnUntil(2);
  game.Keep("tutorial_2");
  Stand(PlaceOf("Tank") + Vec3{0, 0, -1.8f});
  EXPECT_EQ(Step(), 3);
  game.Keep("tutorial_3");

  // The list holds still under the pointing hand, and only there.
  Money().SetValue(Factory::Inks()[1]->UnlockPrice());
  Stand(PlaceOf("Stations/Inks"));
  Ref<ScrollView> list = Scenes::FindFirst<PKB_Ink_Shop>()->ScrollRect();
  const Ref<SceneObject> lesson = &game.Find("Tutorial")->GetTransform().Find("Board")->Owner();
  // While the hand points at a button the list is locked, as scrolling would move the button away
  // from under it. Ending the focus has to unlock it.
  EXPECT_FALSE(list->IsEnabled());
  EXPECT_FALSE(lesson->ActiveSelf()) << "the same sentence stands over the hand";
  Quest_Focus_Pointer::StopFocus(true);
  game.Seconds(0.5);
  EXPECT_TRUE(list->IsEnabled());
  EXPECT_TRUE(lesson->ActiveSelf());
  PopupManager::Top()->Close();
  Stand({0, 0.3f, -9});
  Stand(PlaceOf("Stations/Inks"));
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing()) << "only the cheapest paint can be bought";
  game.TapInPopup("Buy", 0.2);
  PopupManager::Top()->Close();
  Stand({0, 0.3f, -9});
  EXPECT_EQ(Step(), 4);
  // An empty can interrupts the current lesson, whose text gives way to the advice to refill.
  Can()->Consume(1000);
  game.Seconds(0.1);
  EXPECT_EQ(game.Get<Text>("Game/Views/Paint HUD/Tutorial/Board/Text")->Content(),
            GameConstants::MsgPkbTutorialRefillPaint());
  EarnUntil(5);
  Money().SetValue(Factory::WorkerPrice(0));
  Buy("Workers");
  EXPECT_EQ(Step(), 6);
  EarnUntil(7);
  game.Keep("tutorial_7");
  const std::string land = "Fields/Field 1/Open/Land 2";
  Money().SetValue(game.Get<PKB_Field_Expand>(land)->Price());
  Stand(PlaceOf(land));
  game.Get<Button>("Expand button/Button")->clicked.Raise();
  EXPECT_EQ(Step(), 8);
  game.Keep("tutorial_8");
  // Level 1 is where walking speed starts, so this is the price of the first upgrade.
  Money().SetValue(Factory::WalkSpeedUpgradePrice(1));
  Buy("Upgrades");
  EXPECT_TRUE(Data::IsTutorialCompleted().Value());
  game.Keep("tutorial_end");
  EXPECT_TRUE(game.Find("Fields/Field 1/Open/Land 3")->ActiveSelf());
}

TEST_F(PaintTutorialTest, StepsThatAreImpossibleOrAlreadyDoneDoNotBlock) {
  Data::TutorialPhase().SetValue(3);
  Stand(PlaceOf("Stations/Inks"));  // with no money: nothing to point at
  EXPECT_EQ(PopupManager::Count(), 1);
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
  PopupManager::Top()->Close();

  Data::TutorialPhase().SetValue(4);
  // The team is full, so step 5, which asks for a worker, can't be done. Earning has to lead from
  // 4 straight to 6.
  Data::WorkerPurchaseCount().SetValue(Factory::WorkerPurchaseLimit(0));
  EarnUntil(6);

  game.Restart();
  Enter();
  EXPECT_EQ(Step(), 6);
  // The last step points at an upgrade although there is no money for it. A click beside it has to
  // end the lessons, or the player would be stuck under the hand.
  Data::TutorialPhase().SetValue(8);
  Money().SetValue(0);
  Stand(PlaceOf("Stations/Upgrades"));
  ASSERT_TRUE(game.Until([] { return Quest_Focus_Pointer::IsFocusing(); }, 2));
  game.Seconds(1);
  InputScript::Click({20, 20});  // beside what nobody can pay yet
  game.Seconds(1);
  EXPECT_TRUE(Data::IsTutorialCompleted().Value());
  game.Restart();
  Enter();
  // This fixture doesn't set the completed flag, so it must have come from the save.
  EXPECT_FALSE(Scenes::FindFirst<PKB_Tutorial>()) << "it begins again";
}

TEST_F(PaintTutorialTest, SkipsWhatThePlayerAlreadyHas) {
  Money().SetValue(1e9);
  // So much money covers the first steps at once, even without a visit to the tank.
  EXPECT_EQ(Step(), 3);
  Buy("Inks");
  // Step 4 only waits for earnings and is passed in the same moment; after the workers the same
  // happens to step 6.
  EXPECT_EQ(Step(), 5);
  Buy("Workers");
  EXPECT_EQ(Step(), 7);
  // The upgrade comes before the land that is asked for first. Once the land is bought, the last
  // step has to see that it is already done.
  Buy("Upgrades");
  game.Get<PKB_Field_Expand>("Fields/Field 1/Open/Land 2")->TryBuy();
  EXPECT_TRUE(Data::IsTutorialCompleted().Value());
  EXPECT_FALSE(game.Find("Game/Views/Paint HUD/Tutorial/Board")->ActiveSelf());
}

TEST(PaintTutorialTextTest, ShowsAndHidesItsOwnObjectUnlessAnotherIsAuthored) {
  // The component names no object to show, so it has to switch the one it sits on, which starts
  // hidden.
  TestGame game(OwnContent({{"a.scene.json", R"({"objects": [
      {"name": "Screen", "children": [
        {"name": "Line", "components": [{"type": "Game.PKB_Tutorial_Text"}]}]}]})"}}));
  const Ref<SceneObject> line = game.Find("Screen/Line");
  EXPECT_FALSE(line->ActiveSelf());
  PKB_Tutorial_Text::Show("Paint the keys!");
  EXPECT_TRUE(line->ActiveSelf());
  PKB_Tutorial_Text::Hide();
  EXPECT_FALSE(line->ActiveSelf());
}

TEST(PaintRulesTest, PricesAndSizesGrowWithTheLevel) {
  // The factory's file sets no values, so the numbers below are those written in the code and
  // don't change with the game's content.
  TestGame game(OwnContent({{"Parlex/ConfigAssets/Game.Factory_PaintKeyboard.json",
                             R"({"type": "Game.Factory_PaintKeyboard"})"}}));
  EXPECT_EQ(Factory::WalkSpeedUpgradePrice(0), 100);
  // Level 0 costs the same as level 1, so a save without a level doesn't get a cheaper upgrade.
  EXPECT_EQ(Factory::WalkSpeedUpgradePrice(1), 100);
  EXPECT_EQ(Factory::WalkSpeedUpgradePrice(3), 132);
  EXPECT_EQ(Factory::RollSizeUpgradePrice(0), 100);
  EXPECT_EQ(Factory::WorkerPrice(0), 500);
  EXPECT_EQ(Factory::WorkerPrice(1), 600);
  // Each worker costs a fifth more than the last: 600 * 1.2 * 1.2 = 864.
  EXPECT_EQ(Factory::WorkerPrice(3), 864);
  EXPECT_EQ(Factory::WorkerPurchaseLimit(2), 15);
  EXPECT_EQ(Factory::RollSpeedMaxLevel(), 10);
  // Level 12 lies beyond the maximum of 10, and the time has to end at zero instead of turning
  // negative.
  EXPECT_EQ(Factory::RollTimeSeconds(12), 0);
  EXPECT_EQ(Factory::RebirthRequirement(2), 1.35e9);
}

TEST(PaintRulesTest, APriceIsExactlyWhatItsButtonSays) {
  TestGame game({.gameContent = true});
  // Prices have to be round already. 1,234,567 would be shown as 1.23 million and cost more than
  // its button says, while 1,230,000 survives the way into text and back. The loop ends because
  // each price grows past 1e15.
  for (auto price :
       {&Factory::WalkSpeedUpgradePrice, &Factory::PaintTankUpgradePrice,
        &Factory::WorkerSpeedUpgradePrice, &Factory::RollSizeUpgradePrice,
        &Factory::RollSpeedUpgradePrice, &Factory::WorkerPrice, &Factory::RebirthRequirement})
    for (int level = 0; price(level) < 1e15; ++level) {  // from there on units are ambiguous
      const std::string shown = Factory_Localize_Number::CompactRounded(price(level), 2);
      EXPECT_DOUBLE_EQ(UtilsNumber::ParseCompactNumber(shown), price(level)) << shown;
      EXPECT_EQ(Factory_Localize_Number::Format(price(level), 2), shown);
    }
}

TEST(PaintRulesTest, KeycapsStandOnTheirKeys) {
  TestGame game({.gameContent = true});
  for (const Shared<PKB_Item_Asset>& item : Factory::Items()) {
    const Bounds model = item->Model()->GetInChildren<MeshRenderer>(true)->GetMesh()->LocalBounds();
    // The height of the model's lowest point above the key. With an offset of 1, a scale of 2, its
    // centre at 0 and extents of 0.5 it is 1 + 2 * (0 - 0.5) = 0, so the keycap neither floats nor
    // sinks in.
    const float foot = item->Offset() + item->Scale() * (model.center.y - model.extents.y);
    EXPECT_NEAR(foot, 0, 0.05f) << item->Key();
  }
}

TEST(PaintRulesTest, RarerKeycapsTakeMoreRolls) {
  TestGame game(
      OwnContent({{"Parlex/ConfigAssets/Game.Factory_PaintKeyboard.json",
                   R"({"type": "Game.Factory_PaintKeyboard", "_items": ["a.json", "b.json"]})"},
                  {"a.json", R"({"type": "Game.PKB_Item_Asset", "_weight": 30})"},
                  {"b.json", R"({"type": "Game.PKB_Item_Asset", "_weight": 10,
                                 "_affectedByLuck": true})"}}));
  // Without luck the weights are 30 and 10, so the second item comes once in 40 / 10 = 4 rolls. A
  // luck of 1 doubles its weight to 20 and leaves the other alone: 50 / 20 = 2.5.
  EXPECT_EQ(PKB_Item_RNG::RollsFor(*Factory::Items()[1], 0), 4);
  EXPECT_EQ(PKB_Item_RNG::RollsFor(*Factory::Items()[1], 1), 2.5);
}

}  // namespace
}  // namespace Game
