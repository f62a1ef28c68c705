#include "base/core/data/data_master.h"
#include "game/economy/currency/more_cup.h"
#include "game/economy/shop/boost_inventory.h"
#include "game/economy/shop/boost_shop.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/economy/shop/shop_all.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct ShopRoadTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  }
  Road game;
};

TEST_F(ShopRoadTest, Look) {
  game.Keep("shop_home");
  Factory_Shop::Show(Shop_All_Type::Cup);
  game.Seconds(0.6);
  game.Keep("shop_hub");
  game.Get<Button>("Get")->clicked.Raise();
  game.Seconds(0.8);
  game.Keep("shop_cups_flying");
  game.Seconds(0.4);
  game.Keep("shop_cups_flying2");
  game.Seconds(2);
  game.Keep("shop_cups_there");
}

TEST_F(ShopRoadTest, Look2) {
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1);
  game.Keep("shop_course");
  Factory_Shop::ShowBoostShop(Shop_Boost_Tab_Type::Shop);
  game.Seconds(0.6);
  game.Keep("boost_stand");
  for (int i = 0; i < 7; ++i)
    Data_Shop::BoostItemPurchased(*Factory_Shop::BoostItems()[static_cast<size_t>(i)]);
  game.Get<Button>("Tab items")->clicked.Raise();
  game.Seconds(0.3);
  game.Keep("boost_items");
  Data_Shop::EquipBestBoost();
  game.Seconds(0.3);
  game.Keep("boost_items_worn");
  Factory_Currency::OpenMoreGemShop();
  game.Seconds(0.6);
  game.Keep("more_gems");
  Scenes::FindFirst<Currency_MoreCup>()->Owner().GetTransform().Find("Board/Get")->Get<Button>()->clicked.Raise();
  game.Seconds(0.6);
  game.Keep("more_gems_flying");
}

}  // namespace
}  // namespace Game
