/*
 * Plays the jackpot inside a running game and checks what it draws, shows, pays and saves. Most
 * tests open the machine through Machine, then either rig the random generator and press the spin
 * button, or hand Roll a finished result. They wait until the close button works again and compare
 * cups, speed and boosts with the values read before the spin. Restarts in between show what the
 * save has kept. The last two tests need no machine and work on Data_Jackpot and the drawing code
 * directly.
 */
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/resources.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/character/skin/data_character.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/jackpot/jackpot_paytable.h"
#include "game/economy/jackpot/jackpot_result.h"
#include "game/economy/jackpot/jackpot_spin_ui.h"
#include "game/economy/jackpot/jackpot_spin_ui_item.h"
#include "game/economy/shop/data_shop.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

using enum Jackpot_Spin_Outcome;
using Symbol = Jackpot_Spin_Result::Symbol;

// The static helpers go through the machine's instance or the symbol pool, so a test must have got
// Open to succeed before it uses Part or what builds on it.
struct Machine : Road {
  bool Open() {
    if (!GoHome()) return false;
    Tap("Interface/Menu/Jackpot", 0.5);
    return Jackpot_Spin_UI::IsVisible();
  }
  // The result of the search is dereferenced unchecked, so the path must exist in the machine.
  static Transform& Part(const std::string& name) {
    return *Jackpot_Spin_UI::Instance()->GetTransform().Find(name);
  }
  // The name must be in the pool, because the end iterator would be dereferenced otherwise.
  static Symbol Find(const std::string& name) {
    return *std::ranges::find_if(Factory_Jackpot::Pool(),
                                 [&](const Symbol& symbol) { return symbol->Name() == name; });
  }
  // Sets chance so that the next spin wins three times this symbol.
  static void RigNextSpin(const std::string& symbol) {
    // Tries seeds with the real draw until one gives the wanted triple, then sets that seed again,
    // because the trial has used up its numbers. Whatever draws from the global generator before
    // the spin would change the outcome.
    for (uint64_t seed = 1; seed < 10'000; ++seed) {
      Data_Jackpot::RecordJackpotResult(true);  // or a row of losses would decide
      Random::ResetGlobal(seed);
      const Jackpot_Spin_Result result = Jackpot_Spin::Roll(Factory_Jackpot::Pool());
      // A trial that fits is itself a win, so no row of losses is left to force the real spin
      // either.
      if (result.Outcome() == Triple && result.Reward()->Name() == symbol)
        return Random::ResetGlobal(seed);
    }
    FAIL() << "no spin wins " << symbol;
  }
  static Ref<Jackpot_Spin_UI_Item> MiddleOf(const std::string& reel) {
    // The reel's list knows which panel rests in the middle, and that index leads to the symbol
    // the player sees.
    Ref<SnapList> list = Part("Machine/" + reel).Get<SnapList>();
    auto place = static_cast<size_t>(list->CenteredPanel());
    return list->Panels()[place]->Get<Jackpot_Spin_UI_Item>();
  }
  static Symbol ShownOn(const std::string& reel) { return MiddleOf(reel)->Asset(); }

  bool CanBeLeft() { return Part("Machine/Close").Get<UI_Button>()->Interactable(); }
  // The close button is locked during a spin, so its return marks the end of the spin and its
  // payout. The result is false if that doesn't come in time.
  bool RunsOut() {
    return Reaches([this] { return CanBeLeft(); });
  }
  // Wins a prize that waits for its button; then presses that, or the back key.
  void WinThing(const std::string& symbol, Jackpot_Spin_Outcome outcome, int times,
                bool isKeyPressed = false) {
    Symbol won = Find(symbol);
    // The finished result skips the draw, so neither chance nor the seed plays a part here.
    Jackpot_Spin_UI::Instance()->Roll({{won, won, won}, outcome, times});
    // A failed ASSERT leaves just this helper, and the calling test goes on with its next line.
    ASSERT_TRUE(Reaches([] { return Part("Result/Thing").Owner().ActiveInHierarchy(); }));
    Seconds(1);
    Keep("jackpot_won_" + symbol);
    const Shared<Sprite>& shown = Part("Result/Thing/Picture").Get<Image>()->GetSprite();
    // A skin shows its own thumbnail, and other prizes show that of the symbol.
    EXPECT_EQ(shown, won->Skin() ? won->Skin()->Thumbnail() : won->Thumbnail());
    if (isKeyPressed)
      InputScript::Tap(KeyCode::Escape);
    else
      Part("Result/Thing/Action").Get<Button>()->clicked.Raise();
    Seconds(0.6);
    Keep("jackpot_fetched_" + symbol);
    // The machine stays locked until the prize is dismissed, so this wait has to come after the
    // press.
    ASSERT_TRUE(RunsOut());
  }
};

TEST(JackpotTest, ASpinStopsOnWhatWasDrawnAndPays) {
  Machine game;
  game.Keep("jackpot_button");
  ASSERT_TRUE(game.Open());
  game.Tap(&Machine::Part("Machine/Prizes button").Owner(), 0.3);
  game.Keep("jackpot_prizes");
  double cups = Road::Cups(), speed = Data_Zoomtile::SpeedLogic().Value();
  int spins = Data_Jackpot::FreeSpinRemaining();
  Machine::RigNextSpin("cups_100");
  // Raising the event directly starts the spin right after the rigging, with no frames of a tap in
  // between.
  Machine::Part("Machine/Spin").Get<Button>()->clicked.Raise();
  game.Seconds(1);
  game.Keep("jackpot_rolling");
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), spins - 1);
  // The reels still turn, but the win is already in the save as owed, so a game that ends now can
  // pay it later.
  EXPECT_TRUE(game.IsSaved("Game.Data_Jackpot", "\"_owedSymbol\": \"cups_100\""));
  EXPECT_FALSE(game.CanBeLeft());
  ASSERT_TRUE(game.RunsOut());
  Symbol won = Machine::ShownOn("Reel 1");
  EXPECT_EQ(won->Name(), "cups_100");
  EXPECT_EQ(Machine::ShownOn("Reel 2"), won);
  EXPECT_EQ(Machine::ShownOn("Reel 3"), won);
  const Transform& symbol = Machine::MiddleOf("Reel 1")->GetTransform();
  EXPECT_EQ(symbol.Find("Words/Value")->Get<Text>()->Content(), "x100");
  // The symbol is worth 100 and came three times, which makes 300, while its label keeps showing
  // the single value.
  EXPECT_EQ(Road::Cups(), cups + 300);
  const SceneObject& spin = Machine::Part("Machine/Spin").Owner();
  // The day's one free spin is used up, so the button hides.
  EXPECT_FALSE(spin.ActiveSelf());
  // 86,400,000 milliseconds are one day.
  Clock::Current().handTurnedUtc += 86'400'000;
  game.Frames(2);
  EXPECT_TRUE(spin.ActiveSelf()) << "midnight brings one";

  Symbol shoes = Machine::Find("speed_500");
  // Two of the three symbols match, so 500 is paid twice, which is the 1000 expected below.
  Jackpot_Spin_UI::Instance()->Roll({{shoes, shoes, won}, Double, 2});
  game.Seconds(7);
  game.Keep("jackpot_speed");
  ASSERT_TRUE(game.RunsOut());
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(), speed + 1000);

  Jackpot_Spin_UI::Instance()->Roll({{won, shoes, Machine::Find("cups_50")}, NoReward, 0});
  ASSERT_TRUE(game.RunsOut()) << "after a loss, too";
  // Still the 300 from the first spin: neither the speed prize nor the loss has touched the cups.
  EXPECT_EQ(Road::Cups(), cups + 300);
}

TEST(JackpotTest, ThingsThatWereWonAreKept) {
  Machine game;
  ASSERT_TRUE(game.Open());
  double cups = Road::Cups();
  size_t boosts = Data_Shop::PurchasedBoosts().size();
  game.WinThing("skin_robot", Jackpot, 1);
  game.WinThing("boost_soda", Triple, 3);
  game.WinThing("cups_10k", Jackpot, 1);
  game.WinThing("boost_rocket", Triple, 2, true);
  game.WinThing("trail_rainbow", Jackpot, 1);
  EXPECT_EQ(Data_Zoomtile::TrailEquipped().Value(), "rainbow");
  // The first win put the rainbow trail on. Another trail is equipped by hand, so that winning the
  // rainbow again shows whether it pushes out the one in use.
  Data_Zoomtile::TrailEquipped().SetValue("stardust");
  game.WinThing("trail_rainbow", Jackpot, 1);
  game.WinThing("key_bubble", Jackpot, 1, true);
  EXPECT_TRUE(Data_Zoomtile::GetKey(ZTL_Key_Type::Bubble).Value());
  game.WinThing("key_bubble", Jackpot, 1);
  EXPECT_TRUE(Jackpot_Spin_UI::IsVisible()) << "one press closes one thing";
  // The checks below come after a restart, so they read what was saved and not what was left in
  // memory.
  game.Restart();
  ASSERT_TRUE(game.GoHome());
  EXPECT_EQ(Data_Character::Equipped().Value(), "robot");
  // Three sodas and two rockets make five.
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), boosts + 5);
  EXPECT_EQ(Road::Cups(), cups + 10'000);
  EXPECT_TRUE(Data_Zoomtile::GetTrail("rainbow").IsUnlocked());
  EXPECT_EQ(Data_Zoomtile::TrailEquipped().Value(), "stardust") << "the stronger trail stays on";
  EXPECT_EQ(Data_Zoomtile::KeyEquipped().Value(), ZTL_Key_Type::Bubble);
}

TEST(JackpotTest, AMachineWithoutItsOptionalPartsPaysAndCanBeLeft) {
  Machine game;
  ASSERT_TRUE(game.GoHome());
  // The references are removed from the templates before Open, so the machine has to do without
  // them from its start.
  Unset<Jackpot_Spin_UI>("jackpot/machine.template.json", {"_freeSpinText"});
  Unset<Jackpot_Spin_UI_Item>("jackpot/symbol.template.json", {"_txtName", "_txtRate"});
  Unset<Jackpot_Paytable_Item>("jackpot/prize.template.json", {"_txtAmount", "_txtRate"});
  ASSERT_TRUE(game.Open());
  game.Tap(&Machine::Part("Machine/Prizes button").Owner(), 0.3);
  game.Keep("jackpot_prizes_bare");
  // The back key closes one layer at a time: here the prize list, and at the end of the test the
  // machine itself.
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(0.6);
  EXPECT_FALSE(Machine::Part("Prizes").Owner().ActiveInHierarchy());
  const double cups = Road::Cups();
  Machine::RigNextSpin("cups_100");
  game.Tap(&Machine::Part("Machine/Spin").Owner(), 0.5);
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), 0);
  game.Keep("jackpot_bare");
  ASSERT_TRUE(game.RunsOut());
  EXPECT_EQ(Road::Cups(), cups + 300);
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(0.6);
  EXPECT_FALSE(Jackpot_Spin_UI::IsVisible());
}

TEST(JackpotTest, OnlyCupsAndSpeedCanBeForcedToWaitForTheButton) {
  auto symbol = [](const std::string& type) {
    // The raw string stops inside the quotes of the reward type, so that the type and the closing
    // characters can be appended. The four assets differ in nothing but that type, and each asks
    // to be forced.
    return R"({"type": "Game.Jackpot_Spin_Asset", "_isForceOutfitResult": true, "_rewardType": ")" +
           type + "\"}";
  };
  TestGame game(OwnContent({{"cups.json", symbol("Trophy")},
                            {"speed.json", symbol("Speed")},
                            {"skin.json", symbol("Skin")},
                            {"trail.json", symbol("Trail")}}));
  // Skin and Trail ignore the flag in their data, while Trophy and Speed keep it.
  for (auto [file, isForced] : std::map<std::string, bool>{
           {"cups.json", true}, {"speed.json", true}, {"skin.json", false}, {"trail.json", false}})
    EXPECT_EQ(Resources::Load<Jackpot_Spin_Asset>(file)->IsForceOutfitResult(), isForced) << file;
}

TEST(JackpotTest, AWinThatNoPanelCanShowIsPaidAtOnce) {
  const std::string file = "jackpot/machine.template.json";
  Machine game;
  ASSERT_TRUE(game.GoHome());
  Unset<Jackpot_Result>(file, {"_resultCup", "_resultSpeed"});
  Unset<Jackpot_Result_Outfit>(
      file, {"_tabItem", "_cupBar", "_cupBarTarget", "_speedBar", "_speedBarTarget", "_fxRoot"});
  ASSERT_TRUE(game.Open());
  const double cups = Road::Cups(), speed = Data_Zoomtile::SpeedLogic().Value();
  const size_t boosts = Data_Shop::PurchasedBoosts().size();
  // With their result panels gone, these wins must be paid without a press: 3 times 100 cups and 3
  // times 500 speed.
  for (const char* name : {"cups_100", "speed_500"}) {
    Symbol won = Machine::Find(name);
    Jackpot_Spin_UI::Instance()->Roll({{won, won, won}, Triple, 3});
    ASSERT_TRUE(game.RunsOut());
  }
  game.WinThing("cups_10k", Jackpot, 1);
  game.WinThing("boost_soda", Triple, 3);
  // 300 from the triple and 10,000 from the single big prize.
  EXPECT_EQ(Road::Cups(), cups + 10'300);
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(), speed + 1500);
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), boosts + 3);
}

TEST(JackpotTest, AWinIsPaidOnceWhateverEndsTheMachine) {
  struct Case {
    double after;  // seconds from the spin on
    bool isQuit;   // the game is quit, or another scene comes
  };
  // The delays cut the spin and its payout at different points, and the last case leaves by a
  // scene change at the same moment as the one before it.
  for (const Case& end : {Case{1, true}, Case{4, true}, Case{6.5, true}, Case{6.5, false}}) {
    Machine game;
    ASSERT_TRUE(game.Open());
    const double cups = Road::Cups();
    {
      // The inner scope lets go of the symbol before the game restarts or changes its scene.
      Symbol won = Machine::Find("cups_100");
      Jackpot_Spin_UI::Instance()->Roll({{won, won, won}, Triple, 3});
    }
    game.Seconds(end.after);
    // The back key must not close the machine before the win is settled, which the visibility
    // check confirms 0.3 seconds later.
    InputScript::Tap(KeyCode::Escape);
    game.Seconds(0.3);
    EXPECT_TRUE(Jackpot_Spin_UI::IsVisible());
    if (end.isQuit)
      game.Restart();
    else
      Scenes::Load("World1");
    ASSERT_TRUE(game.Reaches([&] { return game.IsIn(end.isQuit ? "Home" : "World1"); }));
    game.Seconds(0.5);
    // A win that got lost would leave the cups unchanged, and one paid twice would add 600.
    EXPECT_EQ(Road::Cups(), cups + 300) << end.after;
  }
}

TEST(JackpotTest, AWinThatAKilledGameOwesIsPaidAtTheNextStart) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  const double cups = Road::Cups();
  // Writes the debt down without a spin, as a game killed in the middle of one would leave it. The
  // factor may be a fraction: 2.5 times 100 gives the 250 below.
  Data_Jackpot::SetOwed("cups_100", 2.5);
  game.Restart();
  ASSERT_TRUE(game.GoHome());
  EXPECT_EQ(Road::Cups(), cups + 250);
  EXPECT_EQ(Data_Jackpot::OwedSymbol(), "");
}

TEST(JackpotTest, EachDayHasItsSpinsAndTenLossesBringAWin) {
  Road game;
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), 1);
  EXPECT_TRUE(Data_Jackpot::TryConsumeFreeSpin());
  EXPECT_FALSE(Data_Jackpot::TryConsumeFreeSpin());
  Data_Jackpot::GrantFreeSpins(2);
  game.Restart();
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), 2);
  Clock::Current().handTurnedUtc += 86'400'000;
  // The two unused spins stay, and the new day adds one.
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), 3);
  EXPECT_TRUE(Data_Jackpot::TryConsumeFreeSpin());
  Clock::Current().handTurnedUtc -= 86'400'000;  // the clock was a day ahead
  // One of the three was spent, and going back a day counts as a change of day too, so 2 becomes 3
  // again.
  EXPECT_EQ(Data_Jackpot::FreeSpinRemaining(), 3);

  for (int i = 0; i < 10; ++i) {
    // Checked before each loss is recorded, so nine losses don't force a win yet. The tenth does,
    // and the restart below shows that the row is saved.
    EXPECT_FALSE(Data_Jackpot::ShouldForceJackpot());
    Data_Jackpot::RecordJackpotResult(false);
  }
  game.Restart();
  const Jackpot_Spin::Pool& pool = Factory_Jackpot::Pool();
  Jackpot_Spin_Result forced = Jackpot_Spin::Roll(pool);
  EXPECT_EQ(forced.Outcome(), Triple);
  EXPECT_LE(forced.Reward()->Ranking(), Ranking_Type::Uncommon);
  // The forced win has ended the row, so the next spin is left to chance again.
  EXPECT_FALSE(Data_Jackpot::ShouldForceJackpot());

  std::map<Jackpot_Spin_Outcome, int> counts;
  for (int i = 0; i < 2000; ++i) {
    Jackpot_Spin_Result result = Jackpot_Spin::Roll(pool);
    ++counts[result.Outcome()];
    if (!result.IsWin()) continue;
    bool isOnlyX3 = result.Reward()->ClaimType() == Jackpot_Claim_Type::OnlyX3;
    // A prize that can be won only as three of a kind has an outcome of its own and is paid once.
    // Others are paid two or three times.
    EXPECT_EQ(result.Outcome() == Jackpot, isOnlyX3);
    EXPECT_EQ(result.ValueMultiplier(), isOnlyX3 ? 1 : result.Outcome() == Double ? 2 : 3);
    // The middle reel is part of each win, so a pair lies on the first two reels or on the last
    // two.
    EXPECT_EQ(result.Items()[1], result.Reward());
  }
  // Out of 2000 spins, 400 to 600 triples and 1050 to 1350 doubles pass, which leaves room for
  // chance.
  EXPECT_NEAR(counts[Triple], 2000 * 0.25, 100);
  EXPECT_NEAR(counts[Double], 2000 * 0.6, 150);
  // An empty pool gives a loss instead of a failure.
  EXPECT_EQ(Jackpot_Spin::Roll({}).Outcome(), NoReward);
}

}  // namespace
}  // namespace Game
