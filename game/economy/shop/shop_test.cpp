/*
 * Tests the shop on two levels. The first tests run the saved shop data against a made-up
 * catalogue of four boosts and move the date by hand to reach restocks and new days. The others
 * drive the running game: a scripted player taps through the hub, steps on stands and visits the
 * boost stall, and the tests compare balances, unlocks and worn things before and after. Their
 * fixture lets rewarded ads be skipped, so an ad button pays at once, except in the test about
 * ads, which turns that off.
 */
#include "base/core/data/data_master.h"
#include "base/ui/numbers/utils_number.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/scene/frame_loop.h"
#include "game/character/item/factory_item.h"
#include "game/character/skin/factory_character.h"
#include "game/economy/daily/daily_login.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/shop/boost_inventory.h"
#include "game/economy/shop/boost_shop.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/economy/shop/key_sound_shop.h"
#include "game/economy/shop/shop_all.h"
#include "game/economy/shop/shop_stand_ui.h"
#include "game/economy/shop/shop_updater.h"
#include "game/economy/shop/skin_shop.h"
#include "game/economy/shop/trail_shop.h"
#include "game/key_field/factory_keyboard.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/factory_currency.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

// ---- The rules, with a catalogue of four boosts

TestGame::Setup Catalogue() {
  // Ranking and boost value disagree on purpose: "best" is Epic with a value of 1, while "better"
  // is Rare with 15. A choice by value alone would thus be noticed.
  std::map<std::string, std::string> files;
  std::string names;
  auto add = [&](const std::string& id, const std::string& ranking, int value, int maxStock) {
    files[id + ".json"] = R"({"type": "Game.Shop_Boost_Asset", "_ID": ")" + id +
                          R"(", "_ranking": ")" + ranking + R"(", "_boostValue": )" +
                          std::to_string(value) + R"(, "_maxStock": )" + std::to_string(maxStock) +
                          "}";
    // Grows into the quoted list for the factory's JSON: "weak.json", "good.json" and so on, with
    // no comma before the first.
    names += (names.empty() ? "\"" : ", \"") + id + ".json\"";
  };
  add("weak", "Common", 5, 3);
  add("good", "Rare", 10, 0);
  add("better", "Rare", 15, 0);
  add("best", "Epic", 1, 0);
  // The capacity of 3 is one less than the number of kinds, so a full set has to leave something
  // out.
  files["Parlex/ConfigAssets/Game.Factory_Shop.json"] =
      R"({"type": "Game.Factory_Shop", "_boostItemCapacity": 3, "_boostItems": [)" + names + "]}";
  return OwnContent(files);
}

// Adds a boost without going through an offer or a stock check. The newest purchase stands last in
// the list, which is how its UUID is found.
std::string Own(const std::string& id) {
  Data_Shop::BoostItemPurchased(*Factory_Shop::GetBoost(id));
  return Data_Shop::PurchasedBoosts().back().UUID();
}

// Keeps the order in which the boosts are listed as worn. A space follows each ID, so the expected
// strings end in one.
std::string Worn() {
  std::string ids;
  for (const std::string& uuid : Data_Shop::EquippedBoosts())
    ids += Data_Shop::GetPurchased(uuid)->BoostID() + " ";
  return ids;
}

TEST(DataShopTest, ANewPlayerFindsCommonBoostsAndOwnsTheFirst) {
  TestGame game(Catalogue());
  ASSERT_EQ(Data_Shop::BoostSlots().size(), 4u);
  for (const Shop_Boost_Slot_Data& slot : Data_Shop::BoostSlots())
    EXPECT_EQ(slot.BoostID(), "weak");
  // The new player's one boost is a "weak" one, which matters for the stock limit checked below.
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 1u);
  EXPECT_NEAR(Data_Shop::GetSecondsUntilNextRestock(), 200, 1);

  // Another kind, so it takes nothing from the stock of "weak".
  Own("good");
  EXPECT_TRUE(Data_Shop::TryPurchaseBoost(0));
  EXPECT_TRUE(Data_Shop::TryPurchaseBoost(1));
  EXPECT_FALSE(Data_Shop::TryPurchaseBoost(2));  // one can own three of this kind
  // There are four slots, so 9 names none of them and is refused.
  EXPECT_FALSE(Data_Shop::TryPurchaseBoost(9));

  game.Restart();
  // The first boost, the "good" one and the two bought ones have all been saved.
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 4u);
  EXPECT_NEAR(Data_Shop::GetSecondsUntilNextRestock(), 200, 2);
  // One second more than the 200 the restock takes, counted in milliseconds.
  game.SetDate(1767225600000 + 201'000);
  EXPECT_EQ(Data_Shop::GetSecondsUntilNextRestock(), 0);
  Data_Shop::EnsureBoostRestocked(false);
  // The restock has started a new wait of 200 seconds.
  EXPECT_GT(Data_Shop::GetSecondsUntilNextRestock(), 199);
  game.SetDate(1767225600000 - 86'400'000);  // the clock was a day ahead until now
  // The last restock now lies in the future. The shop calls a restock due instead of making the
  // player wait for more than a day.
  EXPECT_EQ(Data_Shop::GetSecondsUntilNextRestock(), 0);
}

TEST(DataShopTest, AFullSetLosesItsWeakestBoostOfAnotherKind) {
  TestGame game(Catalogue());
  // Takes off whatever a new player wears, so the set holds just the three boosts put on next.
  Data_Shop::UnequipAll();
  for (const char* id : {"good", "weak", "weak"}) Data_Shop::EquipBoost(Own(id));
  // The values add up as percentages: 10 + 5 + 5 gives 0.2.
  EXPECT_DOUBLE_EQ(Data_Shop::EquippedBoostMultiplier(), 0.2);
  Data_Shop::EquipBoost(Own("weak"));
  EXPECT_EQ(Worn(), "weak weak weak ");  // the rare one was the weakest other kind
  Data_Shop::EquipBoost(Own("better"));
  // Now a "weak" one gives way, and the list shows the new, stronger boost first.
  EXPECT_EQ(Worn(), "better weak weak ");
  Own("best");
  Data_Shop::EquipBestBoost();
  // The ranking decides before the value: Epic with 1, then Rare with 15, then Rare with 10.
  EXPECT_EQ(Worn(), "best better good ");
  Data_Shop::EquipBoost(Own("weak"));
  // Of the other kinds "good" is the weakest: it is Rare like "better" but has the lower value.
  EXPECT_EQ(Worn(), "best better weak ");
  // The second in the list is "better".
  Data_Shop::UnequipBoost(Data_Shop::EquippedBoosts()[1]);
  EXPECT_EQ(Worn(), "best weak ");
  game.Restart();
  EXPECT_EQ(Worn(), "best weak ");
}

TEST(DataShopTest, FreeCupsComeBackWithEachDay) {
  TestGame game(Catalogue());
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 5);
  // All of today's cups are used up, and the restart shows that this is saved.
  Data_Shop::FreeCupTodayLeft().SetValue(0);
  game.Restart();
  // An hour short of a full day nothing comes back; one hour later the five are there again.
  game.SetDate(1767225600000 + 23 * 3'600'000);
  Data_Shop::EnsureDailyFreeGemReset();
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 0);
  game.SetDate(1767225600000 + 24 * 3'600'000);
  Data_Shop::EnsureDailyFreeGemReset();
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 5);
  Data_Shop::FreeCupTodayLeft().SetValue(0);
  game.SetDate(1767225600000);  // the clock was a day ahead
  Data_Shop::EnsureDailyFreeGemReset();
  // Going back a day refills them too, so a clock that once ran ahead doesn't lock the player out.
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 5);
}

// ---- The screens, in the game

struct ShopRoadTest : testing::Test {
  void SetUp() override {
    // Each of these tests begins at home, and a failure here ends the test before it starts.
    ASSERT_TRUE(game.GoHome());
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  }
  static Parlex::DataValue<double>& Cups() { return Data_Currency::Cup(); }
  // Waits for the day that gives this and fetches it from the open calendar.
  void FetchGift(const Shared<Asset>& thing) {
    // The thing has to be among the calendar's gifts and the calendar has to be open, since
    // neither lookup is checked.
    const std::vector<Shared<Daily_Login_Asset>>& days = Factory_DailyLogin::Configs();
    const auto day = std::ranges::find_if(
        days, [&](const Shared<Daily_Login_Asset>& gift) { return gift->Gives(thing); });
    const auto index = day - days.begin();
    // The index is the number of days to wait: a gift at index 3 moves the clock by three times
    // 86,400,000 milliseconds.
    Clock::Current().handTurnedUtc += index * 86'400'000;
    game.Seconds(1.5);
    Scenes::FindFirst<Daily_Login>()
        ->Owner()
        .GetAllInChildren<Daily_Login_Item>()[static_cast<size_t>(index)]
        ->GetInChildren<Button>(true)
        ->clicked.Raise();
  }
  template <class Root>
  Ref<SceneObject> Find(std::string_view path) {
    // A missing path gives null, which the caller can test, but a view of the type Root has to
    // exist.
    Ref<Transform> found = Scenes::FindFirst<Root>()->GetTransform().Find(path);
    return found ? &found->Owner() : nullptr;
  }
  static std::string TextIn(const Ref<Component>& view, std::string_view path) {
    // Unlike Find, this expects the path to exist and to carry a text.
    return view->GetTransform().Find(path)->Get<Text>()->Content();
  }
  Road game;
};

TEST_F(ShopRoadTest, TheHubGivesCupsForAdsAndSellsKeySounds) {
  const int gift = Factory_Shop::FreeCupPerReward(), giftsADay = Factory_Shop::FreeCupPerDay();
  const double atFirst = Cups().Value();
  game.Keep("shop_home");
  game.Tap(game.Find("Interface/Menu/Shop"));
  ASSERT_TRUE(Shop_All::HasInstance());
  game.Keep("shop_cups");
  EXPECT_EQ(TextIn(Scenes::FindFirst<Shop_All>(), "Board/Cups panel/Content/Card/Value"),
            GameConstants::MsgShopCupValue(gift));
  const Ref<SceneObject> get = Find<Shop_All>("Board/Cups panel/Content/Card/Get");
  game.Tap(get);
  // The skipped ad pays at once, before the cups have finished flying across the screen.
  EXPECT_EQ(Cups().Value(), atFirst + gift);
  game.Keep("shop_cups_flying");
  game.Seconds(2);
  game.Keep("shop_cups_there");
  // One gift is taken already, so this loop's last tap goes beyond the daily number and must add
  // nothing.
  for (int i = 0; i < giftsADay; ++i) game.Tap(get);  // once too often
  EXPECT_EQ(Cups().Value(), atFirst + giftsADay * gift);
  // Moves the clock on by a day with the hub still open. The one further tap makes it giftsADay +
  // 1 gifts in all.
  Clock::Current().handTurnedUtc += 86'400'000;
  game.Frames(2);
  game.Tap(get);  // it stays open over midnight
  EXPECT_EQ(Cups().Value(), atFirst + (giftsADay + 1) * gift);

  game.Tap(Find<Shop_All>("Board/Tab_Sound"));
  game.Keep("shop_sounds");
  std::vector<Ref<Shop_Sound_Item>> rows = Scenes::FindAll<Shop_Sound_Item>();
  const std::vector<Shared<ZTL_Key_Asset>>& keys = Factory_Keyboard::Keys();
  // Rows and keys are matched by index from here on, so their numbers have to agree.
  ASSERT_EQ(rows.size(), keys.size());
  auto click = [&](size_t row, const char* button) {
    game.Tap(&rows[row]->GetTransform().Find(button)->Owner());
  };
  EXPECT_EQ(TextIn(rows[1], "Unlock/Text"), UtilsNumber::Format(keys[1]->Price()));
  // Exactly the price, so the purchase has to leave 0.
  Cups().SetValue(keys[1]->Price());
  click(1, "Unlock");
  click(1, "Equip");
  EXPECT_EQ(Cups().Value(), 0);
  EXPECT_EQ(Factory_Keyboard::EquippedKey(), keys[1]);
  EXPECT_TRUE(game.IsSaved("Game.Data_Zoomtile", "\"Clacky\": true"));
  game.Keep("shop_sounds_bought");
  click(0, "Equip");
  EXPECT_EQ(Factory_Keyboard::EquippedKey(), keys[0]);
  // The balance is 0 after the purchase above, so this has to fail, switch to the panel with cups
  // and show the message.
  click(2, "Unlock");  // too expensive: leads to more cups
  EXPECT_FALSE(keys[2]->IsUnlocked());
  EXPECT_TRUE(Find<Shop_All>("Board/Cups panel/Content")->ActiveInHierarchy());
  EXPECT_EQ(Road::Message(), GameConstants::MsgNotEnoughEntrophy());

  // Looks for a key sound that is given by the daily login and has no price button.
  const auto given =
      std::ranges::find_if(keys, [](const auto& key) { return key->IsDailyLoginOnly(); });
  Transform& row = rows[static_cast<size_t>(given - keys.begin())]->GetTransform();
  EXPECT_FALSE(row.Find("Unlock")->Owner().ActiveSelf());
  row.Find("Gift")->Get<Button>()->clicked.Raise();
  ASSERT_TRUE(Scenes::FindFirst<Daily_Login>());
  FetchGift(*given);
  // The row has followed the gift without the shop being opened again.
  EXPECT_TRUE(row.Find("Equip")->Owner().ActiveSelf());
}

TEST_F(ShopRoadTest, TrailsAndSkinsAreTriedOnAndWorn) {
  // Ten cups more than the first trail costs, so a balance of 10 proves that it was paid for once.
  Cups().SetValue(Factory_Zoomtile::GetUnlockedTrails().front()->EntrophyPrice() + 10);
  Factory_Zoomtile::GetTrail("rainbow")->UnlockByDebug();  // won, while its world is still closed
  game.Tap(game.Find("Interface/Menu/Shop"));
  game.Tap(Find<Shop_All>("Board/Tab_Trail"));
  game.Keep("shop_trails");
  std::vector<Ref<Shop_Trail_Item>> trails = Scenes::FindAll<Shop_Trail_Item>();
  // The trails of the first world plus the one that was unlocked above.
  ASSERT_EQ(trails.size(), Factory_Zoomtile::GetWorld(1)->Trails().size() + 1);
  auto isFramed = [](const Ref<Shop_Trail_Item>& trail) {
    return trail->GetTransform().Find("Outline")->Owner().ActiveSelf();
  };
  EXPECT_EQ(TextIn(trails[0], "Boost"),
            GameConstants::MsgTrailSpeedBoost(
                Factory_Zoomtile::GetUnlockedTrails().front()->Multiplier()));
  // Selects another trail first, so that the purchase has to bring the outline back to the first
  // one.
  game.Tap(&trails[1]->Owner());
  game.Tap(&trails[0]->GetTransform().Find("Unlock")->Owner(), 0.1);
  // A tenth of a second after the purchase the button under the finger is the one that takes the
  // trail off. The trail has to stay on.
  game.Tap(&trails[0]->GetTransform().Find("Equipped")->Owner());  // a double tap
  EXPECT_TRUE(isFramed(trails[0]));
  EXPECT_EQ(Cups().Value(), 10);
  EXPECT_TRUE(trails[0]->IsEquipped());
  // The same button, tapped later and on purpose, does take the trail off.
  game.Tap(&trails[0]->GetTransform().Find("Equipped")->Owner());
  EXPECT_FALSE(trails[0]->IsEquipped());
  game.Tap(&trails[0]->GetTransform().Find("Equip")->Owner());
  EXPECT_TRUE(trails[0]->IsEquipped());
  game.Tap(&trails[2]->Owner(), 1);
  game.Keep("shop_trail_preview");

  game.Tap(Find<Shop_All>("Board/Tab_Skin"));
  game.Keep("shop_skins");
  EXPECT_EQ(Scenes::FindAll<Shop_Skin_Item>().size(),
            Factory_Character::SkinVIP().size() + Factory_Character::SkinNormal().size());
  Shared<Character_Skin_Asset> frog = Factory_Character::Get("frog");
  for (const Ref<Shop_Skin_Item>& cell : Scenes::FindAll<Shop_Skin_Item>())
    if (cell->Config() == frog) game.Tap(&cell->Owner());
  // Selecting a skin is not yet getting it.
  EXPECT_FALSE(frog->IsUnlocked());
  game.Keep("shop_skin_locked");
  // With ads skipped, this one tap unlocks the skin and puts it on.
  game.Tap(Find<Shop_All>("Board/Skins panel/Content/Window/Watch"));
  EXPECT_TRUE(frog->IsEquipped());
  game.Keep("shop_skin_worn");
  for (const Ref<Shop_Skin_Item>& cell : Scenes::FindAll<Shop_Skin_Item>())
    if (cell->Config() == Factory_Character::SkinDefault()) game.Tap(&cell->Owner());
  game.Tap(Find<Shop_All>("Board/Skins panel/Content/Window/Equip"));
  EXPECT_TRUE(Factory_Character::SkinDefault()->IsEquipped());
}

TEST_F(ShopRoadTest, AShopWithoutAButtonForGiftsLeadsToThemAndStillSellsTheOthers) {
  // Done before the hub is opened, so that the skin panel comes up without this button.
  Unset<Shop_Skin>("shop/hub.template.json", {"_btnDailyLoginGet"});
  game.Tap(game.Find("Interface/Menu/Shop"));
  game.Tap(Find<Shop_All>("Board/Tab_Skin"));
  auto select = [this](const char* id) {
    for (const Ref<Shop_Skin_Item>& cell : Scenes::FindAll<Shop_Skin_Item>())
      if (cell->Config()->ID() == id) game.Tap(&cell->Owner());
    game.Keep(std::string("shop_bare_") + id);
    // The same button leads to an ad for one skin and to the calendar for another, depending on
    // how the skin is to be had.
    game.Tap(Find<Shop_All>("Board/Skins panel/Content/Window/Watch"));
  };
  select("frog");
  EXPECT_TRUE(Factory_Character::Get("frog")->IsEquipped());
  select("astronaut");
  EXPECT_FALSE(Factory_Character::Get("astronaut")->IsUnlocked()) << "an ad can't buy a gift";
  ASSERT_TRUE(Scenes::FindFirst<Daily_Login>());
  FetchGift(Factory_Character::Get("astronaut"));
  // Once the gift is owned, the button that led to it has nothing left to offer.
  EXPECT_FALSE(Find<Shop_All>("Board/Skins panel/Content/Window/Watch")->ActiveSelf());
}

// Also by a stand whose button has no text that could say "Equip".
TEST_F(ShopRoadTest, AFreeFigureSoundsLikeABoughtOneAndCanBePutOnAgain) {
  const Ref<SceneObject> offer = Template::Load("shop/stand_offer.template.json");
  // Init looks for a label to change once the thing is owned, so the second round below has to do
  // without one.
  offer->GetTransform().Find("Board/Take/Text")->Owner().SetActive(false);
  Scenes::Load("MonsterTower");
  ASSERT_TRUE(
      game.Reaches([this] { return game.IsIn("MonsterTower") && !LoadingScreen::IsBusy(); }));
  // Looks through all audio players for one that is playing the sound of a purchase.
  auto isHeard = [] {
    return std::ranges::any_of(Scenes::FindAll<Parlex::Audio::AudioScript>(),
                               [](const auto& player) {
                                 return player->Config() == Factory_Audio::SfxItemPurchased() &&
                                        player->AudioSource()->IsPlaying();
                               });
  };
  game.Seconds(9);  // the countdown
  const Vec3 place = game.Find("Ogre stand")->GetTransform().Position();
  // In the first round the figure is taken for free and the sound is due. In the second it is
  // owned and just put on, which stays silent.
  for (bool isOwned : {false, true}) {
    Road::Runner()->Teleport(place + Vec3{0, 0.3f, 0}, {1, 0, 0, 0});
    ASSERT_TRUE(game.Until([] { return Shop_Stand_UI::HasInstance(); }, 2));
    game.Seconds(0.6);
    // Nothing may be playing before the tap, or the check after it would prove nothing.
    EXPECT_FALSE(isHeard());
    game.Tap(Find<Shop_Stand_UI>("Board/Take"), 0.1);
    EXPECT_EQ(isHeard(), !isOwned);
    // The sound comes with the tap, but the figure is put on only when the popup has closed.
    game.Seconds(0.6);
    EXPECT_TRUE(Factory_Character::Get("ogre")->IsEquipped());
    // With the figure still on, the button would be disabled in the next round.
    Factory_Character::SkinDefault()->Equip();
    // Off the stand, so that the next round steps on it anew.
    Road::Runner()->Teleport(place + Vec3{-4, 0.3f, 0}, {1, 0, 0, 0});
    game.Seconds(0.3);
  }
}

TEST_F(ShopRoadTest, StandsOfferSkinsForCupsAndThingsForAWhile) {
  ASSERT_TRUE(game.GoToCourse());
  const int price = Resources::Load<Shop_Stand_Asset>("shop/stands/wizard")->Price();
  Cups().SetValue(price);
  // The sign of way picks the side to come from. The player is first put 4 away, facing the stand,
  // and then 1.3 away, which is near enough to open the offer.
  auto visit = [&](std::string_view name, float way) {
    Vec3 place = game.Find("Shops/" + std::string(name))->GetTransform().Position();
    Road::Runner()->Teleport(place + Vec3{way * 4, 0.3f, 0},
                             EulerDegrees({0, way > 0 ? -90.0f : 90.0f, 0}));
    game.Seconds(0.4);
    game.Keep("stand_" + std::string(name.substr(name.find('/') + 1)));
    Road::Runner()->Teleport(place + Vec3{way * 1.3f, 0.3f, 0}, {1, 0, 0, 0});
    game.Seconds(0.6);
  };
  // On foot, with the key held: one offer until the player has left.
  const Vec3 wizard = game.Find("Shops/Market/Wizard")->GetTransform().Position();
  Road::Runner()->Teleport(wizard + Vec3{-3, 0.3f, 0}, {1, 0, 0, 0});
  Road::Steer(kRight, false);
  ASSERT_TRUE(game.Until([] { return Shop_Stand_UI::HasInstance(); }, 2));
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(0.4);
  // The key is still held after the popup was dismissed, yet the offer must not come back by
  // itself.
  EXPECT_FALSE(game.Until([] { return Shop_Stand_UI::HasInstance(); }, 1));
  Road::Steer({}, false);

  Road::Runner()->Controller()->SetFlyCarpetEnabled(true);
  visit("Market/Wizard", -1);
  EXPECT_FALSE(Shop_Stand_UI::HasInstance()) << "it would waste the carpet's time";
  Road::Runner()->Controller()->SetFlyCarpetEnabled(false);

  visit("Market/Wizard", -1);
  game.Keep("stand_offer_skin");
  EXPECT_EQ(TextIn(Scenes::FindFirst<Shop_Stand_UI>(), "Board/Buy/Text"), std::to_string(price));
  // One cup short, so the buy button has to lead to the hub instead.
  Cups().SetValue(price - 1);
  game.Tap(Find<Shop_Stand_UI>("Board/Buy"));
  ASSERT_TRUE(Shop_All::HasInstance()) << "the way to more cups";
  // The offer is still open below the hub. The failed payment has not used it up, so the next tap
  // can buy.
  game.TapInPopup("Close");
  Cups().SetValue(price);
  // A short wait, to catch the moment when the cups are paid and the popup is still closing.
  game.Tap(Find<Shop_Stand_UI>("Board/Buy"), 0.05);
  EXPECT_EQ(Cups().Value(), 0);
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsUnlocked()) << "before the popup has closed";
  game.Seconds(0.6);
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsEquipped());
  visit("Market/Wizard", -1);
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Buy")->ActiveSelf()) << "it is sold once";
  // The button is shown for an owned thing but can't be used while the thing is worn.
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable()) << "it is worn";
  game.TapInPopup("Close");
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  // Back to another figure, so that the next visit offers the owned one to be put on for nothing.
  Factory_Character::SkinDefault()->Equip();
  visit("Market/Wizard", -1);
  game.Keep("stand_offer_owned");
  game.Tap(Find<Shop_Stand_UI>("Board/Take"));
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsEquipped());
  EXPECT_EQ(Cups().Value(), 0);

  Shared<Item_Asset> cape = Factory_Item::Get("Light Cape");
  visit("Treasury/Cape", 1);
  game.Keep("stand_offer_waits");
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable());
  // Waits for the stand's countdown with the popup left open, which has to enable the button by
  // itself.
  ASSERT_TRUE(game.Until(
      [this] { return Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable(); }, 60));
  game.Keep("stand_offer_free");
  game.Tap(Find<Shop_Stand_UI>("Board/Take"));
  // A timed stand lends the item: it counts as unlocked for now but is not owned for good.
  EXPECT_TRUE(cape->IsUnlockedThisSession() && !cape->IsPermanentUnlocked());
  EXPECT_TRUE(cape->IsEquipped());
  game.Keep("stand_cape_taken");

  Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  // The carpet and the cape are worn in different slots, so locking the one must not take off the
  // other.
  carpet->UnlockAndEquipThisMinigame();
  carpet->Lock();
  EXPECT_FALSE(Factory_Item::GetEquippedBuff());
  EXPECT_EQ(Factory_Item::GetEquipped(), cape) << "the other slot is left alone";
  cape->Unlock();
  EXPECT_TRUE(cape->IsPermanentUnlocked()) << "buying a lent thing makes it the player's own";
}

TEST_F(ShopRoadTest, WhatIsLentForALifeGoesBackWithIt) {
  Scenes::Load("CamoTower");
  ASSERT_TRUE(game.Reaches([this] { return game.IsIn("CamoTower") && !LoadingScreen::IsBusy(); }));
  game.Seconds(9);  // the camera's flight
  // Ticks the stands by the whole waiting time in a single step, which ends the countdown without
  // a real wait.
  Shop_Updater::TickUpdate(static_cast<float>(
      Resources::Load<Shop_Stand_Asset>("shop/stands/coil_spring")->FreeWithTimeInSeconds()));
  // A place away from the stand, to go back to between the two visits.
  const Vec3 start = Road::RunnersPlace();
  auto take = [&] {
    Road::Runner()->Teleport(game.Find("Things to take/Spring stand")->GetTransform().Position(),
                             {1, 0, 0, 0});
    game.Seconds(0.6);
    game.TapInPopup("Take");
  };
  take();
  const Shared<Item_Asset> spring = Factory_Item::Get(Item_Type::CoilSpring);
  EXPECT_TRUE(spring->IsEquipped());
  // A monster can't hold the spring, so putting this figure on takes the item off while the loan
  // goes on.
  Factory_Character::Get("yeti")->UnlockAndEquip();
  Road::Runner()->Teleport(start, {1, 0, 0, 0});
  game.Seconds(0.3);
  // The spring is still on loan but not worn, so the stand offers to put it on. Doing so has to
  // change the figure too.
  take();
  EXPECT_TRUE(Factory_Character::GetEquipped()->IsSkinAllowEquipItem())
      << "a monster can take it up again";
  game.Seconds(2);  // the player is safe for a moment after a popup
  // The loan ends with the player's life, so the spring has to be locked afterwards.
  Road::Runner()->Kill(Killer_Type::Other);
  EXPECT_FALSE(spring->IsUnlocked());
}

// Ads can be asked for when there is none, and can still run when their popup has gone.
TEST_F(ShopRoadTest, EachOfferPaysForASeenAdAndForNoOther) {
  // Describes one offer: how to open it, the button to press, and a number that grows by gain when
  // it pays. Unlocks count as 0 or 1, which is why the default gain is 1.
  struct Offer {
    std::function<void()> open;
    const char* button;
    std::function<double()> owned;
    double gain = 1;
  };
  const Shared<Item_Asset> sword = Factory_Item::Get("Ice Sword");
  const Shared<Character_Skin_Asset> frog = Factory_Character::Get("frog");
  const Offer offers[] = {
      {[] { Factory_Shop::Show(Shop_All_Type::Cup); }, "Get", [] { return Cups().Value(); },
       static_cast<double>(Factory_Shop::FreeCupPerReward())},
      {[&] {
         Factory_Shop::Show(Shop_All_Type::Skin);
         game.Seconds(0.5);
         Parlex::StaticBus<Event_Shop_Skin_Item_Selected>::Post({.config = frog});
       },
       "Watch", [&] { return frog->IsUnlocked() && frog->IsEquipped(); }},
      {&Factory_Currency::OpenMoreGemShop, "Get", [] { return Data_Currency::Gem().Value(); },
       static_cast<double>(Factory_Currency::ReceiveMoreCupAmount())},
      {[] {
         // A day passes first, so the first day's gift is behind and has to be had through an ad.
         // The expected gain is that day's reward.
         Clock::Current().handTurnedUtc += 86'400'000;
         Factory_DailyLogin::ShowPopup();
       },
       "Press", [] { return Cups().Value(); },
       UtilsNumber::ParseCompactNumber(Factory_DailyLogin::Configs()[0]->RewardValue())},
      {[&] {
         const Vec3 place = game.Find("Shops/Treasury/Ice sword")->GetTransform().Position();
         Road::Runner()->Teleport(place + Vec3{1.3f, 0.3f, 0}, {1, 0, 0, 0});
       },
       "Watch", [&] { return sword->IsPermanentUnlocked() && sword->IsEquipped(); }},
  };
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1);
  // The fixture lets ads be skipped. Here they have to run for real.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(false);
  Factory_DailyLogin::CurrentDayIndex();  // begins the calendar
  for (const Offer& offer : offers) {
    SCOPED_TRACE(&offer - offers);
    const double before = offer.owned();
    offer.open();
    game.Seconds(1.2);
    game.TapInPopup(offer.button);
    // Without an ad nothing is given, and the button has to work again for the second try below.
    EXPECT_EQ(offer.owned(), before);
    EXPECT_EQ(Road::Message(), "No ads available at the moment, try again later!");

    Welkor::AdUnit::SetHasAds(true);
    ASSERT_TRUE(game.Until([] { return AdsHelper::IsRewardReadyToShow(); }, 60));
    // One ad is loaded by now. Turning the supply off again leaves none for the start of the next
    // offer.
    Welkor::AdUnit::SetHasAds(false);
    game.TapInPopup(offer.button, 0.1);
    ASSERT_TRUE(FrameLoop::IsSuspended());
    // Closes the popup while the ad holds the game, so the reward has to arrive without its view.
    Parlex::PopupManager::Top()->CloseForced(true);
    game.Seconds(5.5);
    game.ClickAdsClose();
    game.Seconds(0.5);
    // The reward comes once, although the first try failed and the popup is gone.
    EXPECT_EQ(offer.owned(), before + offer.gain);
  }
}

TEST_F(ShopRoadTest, UnknownEquipmentIsReplacedButStaysUnlockedInTheSaves) {
  // These names stand for content that a save still mentions but the game no longer has.
  Data_Item::Get("Old Axe").isUnlocked = true;
  Data_Item::Equipped().SetValue("Old Axe");
  Data_Character::Get("gone_skin").isUnlocked = true;
  Data_Character::Equipped().SetValue("gone_skin");
  game.Restart();
  EXPECT_TRUE(Factory_Character::GetEquipped());
  EXPECT_EQ(Factory_Item::GetEquipped(), Factory_Item::DefaultWeapon());
  // Replacing what is worn leaves the unlock records alone, so nothing is lost should the content
  // return.
  EXPECT_TRUE(Data_Item::Get("Old Axe").isUnlocked);
  EXPECT_TRUE(Data_Character::Get("gone_skin").isUnlocked);
}

TEST_F(ShopRoadTest, TheStallSellsBoostsToAPlayerWhoStandsThere) {
  game.Restart([] {  // the first offer is one that no longer exists
    const std::string saves = Parlex::DataFileHandler::GetDevicePath("Game.Data_Shop");
    std::string text = Files::ReadText(saves).value_or("");
    const size_t offers = text.find("_boostSlots"), name = text.find("_boostID", offers);
    // The name starts three characters after the colon, behind a space and a quote. An offer "x"
    // thus becomes "gone x", which no boost is called.
    ASSERT_NE(name, std::string::npos);
    Files::Write(saves, text.insert(text.find(':', name) + 3, "gone "));
  });
  ASSERT_TRUE(game.GoHome() && game.GoToCourse());
  game.Seconds(1);
  game.Keep("shop_course");
  Cups().SetValue(10'000);
  Vec3 stall = game.Find("Shops/Market/Boosts")->GetTransform().Position();
  Road::Runner()->Teleport(stall + Vec3{-5, 0.3f, 0}, EulerDegrees({0, 90, 0}));
  game.Seconds(1);
  game.Keep("boost_stall");
  // Taken before the visit, to show that stepping up to the stall doesn't start a new wait.
  const double untilRestock = Data_Shop::GetSecondsUntilNextRestock();
  Road::Runner()->Teleport(stall + Vec3{-2, 0.3f, 0}, EulerDegrees({0, 90, 0}));
  game.Seconds(0.8);
  game.Keep("boost_stand");
  EXPECT_LT(Data_Shop::GetSecondsUntilNextRestock(), untilRestock) << "a visit changes no offer";
  const auto offers = Scenes::FindAll<Shop_Boost_UI_Purchase_Item>(true);
  ASSERT_EQ(offers.size(), Factory_Shop::BoostDisplaySlotCount());
  // The first slot names the unknown boost, so its row is hidden rather than shown empty.
  EXPECT_FALSE(offers[0]->Owner().ActiveSelf());
  auto offered = [](int slot) {
    return Factory_Shop::GetBoost(Data_Shop::GetSlot(slot)->BoostID());
  };
  auto buy = [&](int slot) {
    game.Tap(&offers[static_cast<size_t>(slot)]->GetInChildren<Button>()->Owner(), 0.3);
  };
  EXPECT_EQ(TextIn(offers[1], "Buy/Text"), UtilsNumber::Format(offered(1)->UnlockPrice()));
  EXPECT_EQ(TextIn(offers[1], "Boost"), GameConstants::MsgShopBoostValue(offered(1)->BoostValue()));
  const int stock = Data_Shop::GetBoostRemainingStock(1);
  buy(1);
  game.Keep("boost_bought");
  EXPECT_EQ(Cups().Value(), 10'000 - offered(1)->UnlockPrice());
  // The boost a new player starts with and the one just bought.
  ASSERT_EQ(Data_Shop::PurchasedBoosts().size(), 2u);
  EXPECT_EQ(Data_Shop::PurchasedBoosts()[1].BoostID(), offered(1)->ID());
  EXPECT_EQ(Data_Shop::GetBoostRemainingStock(1), stock - 1);

  // Lets the wait drop well below the margin of 5 seconds used next, so the check can tell a fresh
  // restock from the old one.
  game.Seconds(20);
  game.TapInPopup("Restock");
  // The restock has replaced the unknown boost, so the first row is back.
  EXPECT_TRUE(offers[0]->Owner().ActiveSelf());
  EXPECT_GT(Data_Shop::GetSecondsUntilNextRestock(),
            Factory_Shop::BoostRestockIntervalSeconds() - 5);
  // Skips a whole restock interval, given in seconds and turned into milliseconds. The open stall
  // has to restock by itself.
  Clock::Current().handTurnedUtc += 1000 * Factory_Shop::BoostRestockIntervalSeconds();
  game.Frames(2);
  EXPECT_GT(Data_Shop::GetSecondsUntilNextRestock(),
            Factory_Shop::BoostRestockIntervalSeconds() - 5);
  Cups().SetValue(1);
  buy(0);  // too expensive: leads to more cups
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 2u);
  ASSERT_TRUE(Shop_All::HasInstance());
  game.TapInPopup("Close");
  const Shared<Shop_Boost_Asset> boost = offered(0);
  Cups().SetValue(boost->UnlockPrice());
  buy(0);
  EXPECT_EQ(Cups().Value(), 0);
  EXPECT_EQ(Data_Shop::PurchasedBoosts().back().BoostID(), boost->ID());

  while (Data_Shop::GetRemainingStock(*boost) > 0) Data_Shop::BoostItemPurchased(*boost);
  // The stock was used up without the popup's own buttons, and the row has followed.
  EXPECT_TRUE(TextIn(offers[0], "Stock/Text").starts_with("0/"));
  Cups().SetValue(boost->UnlockPrice());
  buy(0);
  EXPECT_EQ(Cups().Value(), boost->UnlockPrice()) << "nothing is paid for what is sold out";

  // The balance falls to 0 while the other tab is shown. On the way back the prices have to be
  // red.
  Cups().SetValue(1e6);
  game.TapInPopup("Tab items");
  Cups().SetValue(0);
  game.TapInPopup("Tab shop");
  EXPECT_EQ(offers[1]->GetTransform().Find("Buy/Text")->Get<Text>()->GetColor(), Color(1, 0, 0, 1));

  // Adds six further kinds, so that there is a second boost to tap and enough to fill the set.
  for (size_t i = 2; i < 8; ++i) Data_Shop::BoostItemPurchased(*Factory_Shop::BoostItems()[i]);
  game.Tap(&Shop_Boost_UI_Tab::ItemTabTarget()->Owner());
  game.Keep("boost_items");
  // Taps the second boost of a list and returns it.
  auto tapSecond = [&](const Ref<Shop_Boost_UI_List>& list) {
    const auto cells = list->Owner().GetAllInChildren<Shop_Boost_Item>();
    const std::string tapped = cells[1]->UUID();
    // The two have to differ, or tapping the wrong cell would go unnoticed.
    EXPECT_NE(tapped, cells[0]->UUID());
    game.Tap(&cells[1]->Owner());
    return tapped;
  };
  const std::string chosen = tapSecond(Scenes::FindFirst<Shop_Boost_UI_Owned>());
  EXPECT_EQ(Data_Shop::EquippedBoosts(), std::vector{chosen});
  game.TapInPopup("Best");
  game.Keep("boost_items_worn");
  EXPECT_EQ(Data_Shop::EquippedBoosts().size(), Data_Shop::BoostCapacity());
  // A tap in the list of worn boosts does the reverse and takes the boost off, which leaves one
  // slot free.
  const std::string takenOff = tapSecond(Scenes::FindFirst<Shop_Boost_UI_Equipped>());
  EXPECT_FALSE(Data_Shop::IsBoostEquipped(takenOff));
  EXPECT_EQ(Data_Shop::EquippedBoosts().size(), Data_Shop::BoostCapacity() - 1);
  game.TapInPopup("Take off");
  EXPECT_TRUE(Data_Shop::EquippedBoosts().empty());

  const Ref<SceneObject> restock = Find<Parlex::Popup>("Board/Shop panel/Restock");
  EXPECT_TRUE(restock->ActiveSelf());
  // Buys each kind down to its last piece.
  for (const Shared<Shop_Boost_Asset>& kind : Factory_Shop::BoostItems())
    while (Data_Shop::GetRemainingStock(*kind) > 0) Data_Shop::BoostItemPurchased(*kind);
  EXPECT_FALSE(restock->ActiveSelf()) << "all new offers would be sold out";

  Road::Runner()->Teleport({0, 0.3f, 8}, {1, 0, 0, 0});
  game.Seconds(0.6);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "leaving closes it";
  // The button on the course's display opens the owned boosts far from the stall as well.
  game.Tap("Game/Views/Course HUD/Root/Boosts");
  EXPECT_TRUE(Scenes::FindFirst<Shop_Boost_UI_Owned>());
}

}  // namespace
}  // namespace Game
