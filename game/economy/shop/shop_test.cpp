#include "base/core/data/data_master.h"
#include "game/character/item/factory_item.h"
#include "game/character/skin/factory_character.h"
#include "game/economy/daily/daily_login.h"
#include "game/economy/shop/boost_inventory.h"
#include "game/economy/shop/boost_shop.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/economy/shop/key_sound_shop.h"
#include "game/economy/shop/shop_all.h"
#include "game/economy/shop/shop_stand_ui.h"
#include "game/economy/shop/skin_shop.h"
#include "game/economy/shop/trail_shop.h"
#include "game/key_field/factory_keyboard.h"
#include "game/presentation/config/factory_audio.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

// ---- The rules, with a catalogue of four boosts

TestGame::Setup Catalogue() {
  std::map<std::string, std::string> files;
  std::string names;
  auto add = [&](const std::string& id, const std::string& ranking, int value, int maxStock) {
    files[id + ".json"] = R"({"type": "Game.Shop_Boost_Asset", "_ID": ")" + id +
                          R"(", "_ranking": ")" + ranking + R"(", "_boostValue": )" +
                          std::to_string(value) + R"(, "_maxStock": )" + std::to_string(maxStock) +
                          "}";
    names += (names.empty() ? "\"" : ", \"") + id + ".json\"";
  };
  add("weak", "Common", 5, 3);
  add("good", "Rare", 10, 0);
  add("better", "Rare", 15, 0);
  add("best", "Epic", 1, 0);
  files["Parlex/ConfigAssets/Game.Factory_Shop.json"] =
      R"({"type": "Game.Factory_Shop", "_boostItemCapacity": 3, "_boostItems": [)" + names + "]}";
  return OwnContent(files);
}

std::string Own(const std::string& id) {
  Data_Shop::BoostItemPurchased(*Factory_Shop::GetBoost(id));
  return Data_Shop::PurchasedBoosts().back().UUID();
}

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
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 1u);
  EXPECT_NEAR(Data_Shop::GetSecondsUntilNextRestock(), 200, 1);

  EXPECT_TRUE(Data_Shop::TryPurchaseBoost(0));
  EXPECT_TRUE(Data_Shop::TryPurchaseBoost(1));
  EXPECT_FALSE(Data_Shop::TryPurchaseBoost(2));  // three are the most that one can own
  EXPECT_FALSE(Data_Shop::TryPurchaseBoost(9));

  game.Restart();
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 3u);
  EXPECT_NEAR(Data_Shop::GetSecondsUntilNextRestock(), 200, 2);
  game.SetDate(1767225600000 + 201'000);
  EXPECT_EQ(Data_Shop::GetSecondsUntilNextRestock(), 0);
  Data_Shop::EnsureBoostRestocked(false);
  EXPECT_GT(Data_Shop::GetSecondsUntilNextRestock(), 199);
  game.SetDate(1767225600000 - 86'400'000);  // the clock was a day ahead until now
  EXPECT_EQ(Data_Shop::GetSecondsUntilNextRestock(), 0);
}

TEST(DataShopTest, AFullSetLosesItsWeakestBoostOfAnotherKind) {
  TestGame game(Catalogue());
  Data_Shop::UnequipAll();
  for (const char* id : {"good", "weak", "weak"}) Data_Shop::EquipBoost(Own(id));
  EXPECT_DOUBLE_EQ(Data_Shop::EquippedBoostMultiplier(), 0.2);
  Data_Shop::EquipBoost(Own("weak"));
  EXPECT_EQ(Worn(), "weak weak weak ");  // the rare one was the weakest other kind
  Data_Shop::EquipBoost(Own("better"));
  EXPECT_EQ(Worn(), "better weak weak ");
  Own("best");
  Data_Shop::EquipBestBoost();
  EXPECT_EQ(Worn(), "best better good ");
  Data_Shop::UnequipBoost(Data_Shop::EquippedBoosts()[1]);
  EXPECT_EQ(Worn(), "best good ");
}

TEST(DataShopTest, FreeCupsComeBackWithEachDay) {
  TestGame game(Catalogue());
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 5);
  Data_Shop::FreeCupTodayLeft().SetValue(0);
  game.SetDate(1767225600000 + 23 * 3'600'000);
  Data_Shop::EnsureDailyFreeGemReset();
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 0);
  game.SetDate(1767225600000 + 24 * 3'600'000);
  Data_Shop::EnsureDailyFreeGemReset();
  EXPECT_EQ(Data_Shop::FreeCupTodayLeft().Value(), 5);
}

// ---- The screens, in the game

struct ShopRoadTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  }
  static Parlex::DataValue<double>& Cups() { return Data_Currency::Cup(); }
  template <class Root>
  Ref<SceneObject> Find(std::string_view path) {
    Ref<Transform> found = Scenes::FindFirst<Root>()->GetTransform().Find(path);
    return found ? &found->Owner() : nullptr;
  }
  Road game;
};

TEST_F(ShopRoadTest, TheHubGivesCupsForAdsAndSellsKeySounds) {
  game.Keep("shop_home");
  game.Tap(game.Find("Interface/Menu/Shop"));
  ASSERT_TRUE(Shop_All::HasInstance());
  game.Keep("shop_cups");
  game.Tap(Find<Shop_All>("Board/Cups panel/Content/Card/Get"));
  EXPECT_EQ(Cups().Value(), 102);
  game.Keep("shop_cups_flying");
  game.Seconds(2);
  game.Keep("shop_cups_there");

  game.Tap(Find<Shop_All>("Board/Tab_Sound"));
  game.Keep("shop_sounds");
  std::vector<Ref<Shop_Sound_Item>> rows = Scenes::FindAll<Shop_Sound_Item>();
  ASSERT_EQ(rows.size(), Factory_Keyboard::Keys().size());
  auto click = [&](size_t row, const char* button) {
    game.Tap(&rows[row]->GetTransform().Find(button)->Owner());
  };
  click(1, "Unlock");
  click(1, "Equip");
  EXPECT_EQ(Cups().Value(), 62);
  EXPECT_EQ(Factory_Keyboard::EquippedKey(), Factory_Keyboard::Keys()[1]);
  game.Keep("shop_sounds_bought");
  click(2, "Unlock");  // too expensive: leads to more cups
  EXPECT_EQ(Cups().Value(), 62);
  EXPECT_TRUE(Find<Shop_All>("Board/Cups panel/Content")->ActiveInHierarchy());
}

TEST_F(ShopRoadTest, TrailsAndSkinsAreTriedOnAndWorn) {
  Cups().SetValue(Factory_Zoomtile::GetUnlockedTrails().front()->EntrophyPrice() + 10);
  Factory_Zoomtile::GetTrail("rainbow")->UnlockByDebug();  // won, while its world is still closed
  game.Tap(game.Find("Interface/Menu/Shop"));
  game.Tap(Find<Shop_All>("Board/Tab_Trail"));
  game.Keep("shop_trails");
  std::vector<Ref<Shop_Trail_Item>> trails = Scenes::FindAll<Shop_Trail_Item>();
  ASSERT_EQ(trails.size(), Factory_Zoomtile::GetWorld(1)->Trails().size() + 1);
  auto isFramed = [](const Ref<Shop_Trail_Item>& trail) {
    return trail->GetTransform().Find("Outline")->Owner().ActiveSelf();
  };
  game.Tap(&trails[1]->Owner());
  game.Tap(&trails[0]->GetTransform().Find("Unlock")->Owner(), 0.1);
  game.Tap(&trails[0]->GetTransform().Find("Equipped")->Owner());  // a double tap
  EXPECT_TRUE(isFramed(trails[0]));
  EXPECT_EQ(Cups().Value(), 10);
  EXPECT_TRUE(trails[0]->IsEquipped());
  game.Tap(&trails[0]->GetTransform().Find("Equipped")->Owner());
  EXPECT_FALSE(trails[0]->IsEquipped());
  game.Tap(&trails[2]->Owner(), 1);
  game.Keep("shop_trail_preview");

  game.Tap(Find<Shop_All>("Board/Tab_Skin"));
  game.Keep("shop_skins");
  Shared<Character_Skin_Asset> frog = Factory_Character::Get("frog");
  for (const Ref<Shop_Skin_Item>& cell : Scenes::FindAll<Shop_Skin_Item>())
    if (cell->Config() == frog) game.Tap(&cell->Owner());
  EXPECT_FALSE(frog->IsUnlocked());
  game.Keep("shop_skin_locked");
  game.Tap(Find<Shop_All>("Board/Skins panel/Content/Window/Watch"));
  EXPECT_TRUE(frog->IsEquipped());
  game.Keep("shop_skin_worn");
}

TEST_F(ShopRoadTest, AShopWithoutAButtonForGiftsLeadsToThemAndStillSellsTheOthers) {
  Unset<Shop_Skin>("shop/hub.template.json", {"_btnDailyLoginGet"});
  game.Tap(game.Find("Interface/Menu/Shop"));
  game.Tap(Find<Shop_All>("Board/Tab_Skin"));
  auto select = [this](const char* id) {
    for (const Ref<Shop_Skin_Item>& cell : Scenes::FindAll<Shop_Skin_Item>())
      if (cell->Config()->ID() == id) game.Tap(&cell->Owner());
    game.Keep(std::string("shop_bare_") + id);
    game.Tap(Find<Shop_All>("Board/Skins panel/Content/Window/Watch"));
  };
  select("frog");
  EXPECT_TRUE(Factory_Character::Get("frog")->IsEquipped());
  select("astronaut");
  EXPECT_FALSE(Factory_Character::Get("astronaut")->IsUnlocked()) << "an ad can't buy a gift";
  EXPECT_TRUE(Scenes::FindFirst<Daily_Login>());
}

// Also by a stand whose button has no text that could say "Equip".
TEST_F(ShopRoadTest, AFreeFigureSoundsLikeABoughtOneAndCanBePutOnAgain) {
  const Ref<SceneObject> offer = Template::Load("shop/stand_offer.template.json");
  offer->GetTransform().Find("Board/Take/Text")->Owner().SetActive(false);
  Scenes::Load("MonsterTower");
  ASSERT_TRUE(
      game.Reaches([this] { return game.IsIn("MonsterTower") && !LoadingScreen::IsBusy(); }));
  auto isHeard = [] {
    return std::ranges::any_of(Scenes::FindAll<Parlex::Audio::AudioScript>(),
                               [](const auto& player) {
                                 return player->Config() == Factory_Audio::SfxItemPurchased() &&
                                        player->AudioSource()->IsPlaying();
                               });
  };
  game.Seconds(9);  // the countdown
  const Vec3 place = game.Find("Ogre stand")->GetTransform().Position();
  for (bool isOwned : {false, true}) {
    Road::Runner()->Teleport(place + Vec3{0, 0.3f, 0}, {1, 0, 0, 0});
    ASSERT_TRUE(game.Until([] { return Shop_Stand_UI::HasInstance(); }, 2));
    game.Seconds(0.6);
    EXPECT_FALSE(isHeard());
    game.Tap(Find<Shop_Stand_UI>("Board/Take"), 0.1);
    EXPECT_EQ(isHeard(), !isOwned);
    game.Seconds(0.6);
    EXPECT_TRUE(Factory_Character::Get("ogre")->IsEquipped());
    Factory_Character::SkinDefault()->Equip();
    Road::Runner()->Teleport(place + Vec3{-4, 0.3f, 0}, {1, 0, 0, 0});
    game.Seconds(0.3);
  }
}

TEST_F(ShopRoadTest, StandsOfferSkinsForCupsAndThingsForAWhile) {
  ASSERT_TRUE(game.GoToCourse());
  Cups().SetValue(600);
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
  EXPECT_FALSE(game.Until([] { return Shop_Stand_UI::HasInstance(); }, 1));
  Road::Steer({}, false);

  visit("Market/Wizard", -1);
  game.Keep("stand_offer_skin");
  game.Tap(Find<Shop_Stand_UI>("Board/Buy"), 0.05);
  EXPECT_EQ(Cups().Value(), 100);
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsUnlocked()) << "before the popup has closed";
  game.Seconds(0.6);
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsEquipped());
  visit("Market/Wizard", -1);
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Buy")->ActiveSelf()) << "it is sold once";
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable()) << "it is worn";
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(0.4);
  Factory_Character::SkinDefault()->Equip();
  visit("Market/Wizard", -1);
  game.Keep("stand_offer_owned");
  game.Tap(Find<Shop_Stand_UI>("Board/Take"));
  EXPECT_TRUE(Factory_Character::Get("wizard")->IsEquipped());
  EXPECT_EQ(Cups().Value(), 100);

  Shared<Item_Asset> cape = Factory_Item::Get("Light Cape");
  visit("Treasury/Cape", 1);
  game.Keep("stand_offer_waits");
  EXPECT_FALSE(Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable());
  ASSERT_TRUE(game.Until(
      [this] { return Find<Shop_Stand_UI>("Board/Take")->Get<Button>()->IsInteractable(); }, 60));
  game.Keep("stand_offer_free");
  game.Tap(Find<Shop_Stand_UI>("Board/Take"));
  EXPECT_TRUE(cape->IsUnlockedThisSession() && !cape->IsPermanentUnlocked());
  EXPECT_TRUE(cape->IsEquipped());
  game.Keep("stand_cape_taken");

  Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  carpet->UnlockAndEquipThisMinigame();
  carpet->Lock();
  EXPECT_FALSE(Factory_Item::GetEquippedBuff());
  EXPECT_EQ(Factory_Item::GetEquipped(), cape) << "the other slot is left alone";
  cape->Unlock();
  EXPECT_TRUE(cape->IsPermanentUnlocked()) << "buying a lent thing makes it the player's own";
}

TEST_F(ShopRoadTest, UnknownEquipmentIsReplacedButStaysUnlockedInTheSaves) {
  Data_Item::Get("Old Axe").isUnlocked = true;
  Data_Item::Equipped().SetValue("Old Axe");
  Data_Character::Get("gone_skin").isUnlocked = true;
  Data_Character::Equipped().SetValue("gone_skin");
  game.Restart();
  EXPECT_TRUE(Factory_Character::GetEquipped());
  EXPECT_EQ(Factory_Item::GetEquipped(), Factory_Item::DefaultWeapon());
  EXPECT_TRUE(Data_Item::Get("Old Axe").isUnlocked);
  EXPECT_TRUE(Data_Character::Get("gone_skin").isUnlocked);
}

TEST_F(ShopRoadTest, TheStallSellsBoostsToAPlayerWhoStandsThere) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1);
  game.Keep("shop_course");
  Cups().SetValue(10'000);
  Vec3 stall = game.Find("Shops/Market/Boosts")->GetTransform().Position();
  Road::Runner()->Teleport(stall + Vec3{-5, 0.3f, 0}, EulerDegrees({0, 90, 0}));
  game.Seconds(1);
  game.Keep("boost_stall");
  Road::Runner()->Teleport(stall + Vec3{-2, 0.3f, 0}, EulerDegrees({0, 90, 0}));
  game.Seconds(0.8);
  game.Keep("boost_stand");
  Ref<Shop_Boost_UI_Purchase_Item> offer = Scenes::FindFirst<Shop_Boost_UI_Purchase_Item>();
  ASSERT_TRUE(offer);
  game.Tap(&offer->GetInChildren<Button>()->Owner(), 0.3);
  game.Keep("boost_bought");
  EXPECT_LT(Cups().Value(), 10'000);
  EXPECT_EQ(Data_Shop::PurchasedBoosts().size(), 2u);
  Shared<Shop_Boost_Asset> offered = Factory_Shop::GetBoost(Data_Shop::GetSlot(1)->BoostID());
  while (Data_Shop::GetRemainingStock(*offered) > 0) Data_Shop::BoostItemPurchased(*offered);
  Ref<Shop_Boost_UI_Purchase_Item> second = Scenes::FindAll<Shop_Boost_UI_Purchase_Item>()[1];
  EXPECT_TRUE(second->GetTransform().Find("Stock/Text")->Get<Text>()->Content().starts_with("0/"));

  for (size_t i = 2; i < 8; ++i) Data_Shop::BoostItemPurchased(*Factory_Shop::BoostItems()[i]);
  game.Tap(&Shop_Boost_UI_Tab::ItemTabTarget()->Owner());
  game.Keep("boost_items");
  game.Tap(&Scenes::FindFirst<Shop_Boost_UI_Owned>()->GetInChildren<Shop_Boost_Item>()->Owner());
  EXPECT_EQ(Data_Shop::EquippedBoosts().size(), 1u);
  Data_Shop::EquipBestBoost();
  game.Seconds(0.3);
  game.Keep("boost_items_worn");

  Road::Runner()->Teleport({0, 0.3f, 8}, {1, 0, 0, 0});
  game.Seconds(0.6);
  EXPECT_FALSE(Scenes::FindFirst<Shop_Boost_UI_Purchase>());  // leaving closes it
}

}  // namespace
}  // namespace Game
