/*
 * Checks boxes from the chance of a single roll to whole visits on the course. The first test
 * builds a tiny box of its own; the others use real boxes, where taps go through payment,
 * animation and result panel. They watch the gems, the number of items owned for good and the
 * windows that are open. The order of steps matters: each part goes on with the gems and items
 * that the part before has left, and the waits let animations run.
 */
#include "engine/core/resources.h"
#include "engine/render/post_volume.h"
#include "game/character/item/factory_item.h"
#include "game/economy/gacha/gacha_box_information.h"
#include "game/economy/gacha/gacha_box_popup.h"
#include "game/economy/gacha/gacha_box_stand.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/game_constants.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

// Only entries with an item and a positive weight count. An entry without a weight counts as 1, so
// a.json has 2 + 1 = 3 of 4 and b.json has 1 of 4.
TEST(GachaTest, WeightsAreChances) {
  TestGame game(OwnContent({{"a.json", R"({"type": "Game.Item_Asset"})"},
                            {"b.json", R"({"type": "Game.Item_Asset"})"},
                            {"box.json", R"({"type": "Game.Gacha_Box_Asset", "_rewards": [
                                {"_weight": 50}, {"_item": "a.json", "_weight": 2},
                                {"_item": "b.json", "_weight": 1}, {"_item": "b.json", "_weight": -2},
                                {"_item": "a.json"}]})"}}));
  auto box = Resources::Load<Gacha_Box_Asset>("box.json");
  EXPECT_EQ(box->GetPercent(box->Items()[1]), 75);
  EXPECT_EQ(box->GetPercent(box->Items()[2]), 25);
  EXPECT_EQ(box->GetPercent({}), 0);
  int first = 0;
  // 750 hits are expected with a deviation of about 14, so 60 leaves enough room for chance.
  for (int i = 0; i < 1000; ++i) first += box->RollItem() == box->Items()[1];
  EXPECT_NEAR(first, 750, 60);
}

TEST(GachaTest, ABoxIsBoughtBurstsAndGivesItsItem) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  ASSERT_TRUE(game.GoToCourse());
  const auto box = Resources::Load<Gacha_Box_Asset>("gacha/lucky_box");
  const double lucky = box->Price(),
               royal = Resources::Load<Gacha_Box_Asset>("gacha/royal_box")->Price();
  // Exactly enough for one box of each kind, so the balance shows which one was paid.
  Data_Currency::Gem().SetValue(lucky + royal);
  // Stops at a distance first, then steps up to the stand, after which the popup must be open.
  auto visit = [&](const char* stand) {
    Vec3 place = game.Find(stand)->GetTransform().Position();
    Road::Runner()->Teleport(place + Vec3{4.5f, 0.3f, 0}, EulerDegrees({0, -90, 0}));
    game.Seconds(0.5);
    game.Keep("gacha_stand");
    Road::Runner()->Teleport(place + Vec3{1.3f, 0.3f, 0}, EulerDegrees({0, -90, 0}));
    game.Seconds(0.6);
  };
  visit("Shops/Treasury/Lucky box");
  Ref<Gacha_Box_Popup> popup = Scenes::FindFirst<Gacha_Box_Popup>();
  ASSERT_TRUE(popup);
  game.Keep("gacha_popup");
  EXPECT_EQ(game.Get<Text>("Shops/Treasury/Lucky box/Stand/Price/Text")->Content(),
            box->PriceText());
  EXPECT_EQ(popup->GetTransform().Find("Board/Open/Text")->Get<Text>()->Content(),
            box->PriceText());
  const Transform& first = popup->GetInChildren<Gacha_Box_Popup_Item>()->GetTransform();
  // stod reads the leading number and ignores what follows it; the tolerance allows for a rounded
  // text.
  EXPECT_NEAR(std::stod(first.Find("Chance")->Get<Text>()->Content()),
              box->GetPercent(box->Items().front()), 0.01);

  auto owned = [] {
    return std::ranges::count_if(Factory_Item::Configs(), [](const Shared<Item_Asset>& item) {
      return item->IsPermanentUnlocked();
    });
  };
  const auto before = owned();
  game.Tap(&popup->GetTransform().Find("Board/Open")->Owner(), 0.4);
  EXPECT_EQ(Data_Currency::Gem().Value(), royal);
  EXPECT_EQ(owned(), before + 1) << "long before the box bursts";
  game.Keep("gacha_falls");
  // The back key during the animation must not cancel it: the result still has to appear.
  InputScript::Press(KeyCode::Escape);
  game.Seconds(0.1);
  InputScript::Release(KeyCode::Escape);
  game.Seconds(0.7);
  game.Keep("gacha_shakes");
  game.Seconds(0.3);
  game.Keep("gacha_bursts");
  game.Seconds(2.5);
  game.Keep("gacha_result");
  ASSERT_TRUE(Gacha_Box_UI_Information::IsShowing());
  EXPECT_EQ(game.Get<Text>("Shops/Box result/Panel/Title")->Content(), "New Item");
  game.Tap(game.Find("Shops/Box result/Panel/Equip"), 0.6);
  EXPECT_FALSE(Gacha_Box_UI_Information::IsShowing());
  // The test can't know which item was rolled, only that it isn't the default weapon and is
  // unlocked for good.
  Shared<Item_Asset> won = Factory_Item::GetEquipped();
  EXPECT_NE(won, Factory_Item::DefaultWeapon());
  EXPECT_TRUE(won->IsPermanentUnlocked());
  game.Keep("gacha_after");
  game.Tap(&popup->GetTransform().Find("Board/Close")->Owner(), 0.5);
  game.Keep("gacha_closed");
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  EXPECT_TRUE(game.Find("Game/Views/Course HUD/Root")->ActiveInHierarchy());
  EXPECT_TRUE(game.Find("Shops/Treasury/Lucky box/Stand")->ActiveInHierarchy());
  EXPECT_FALSE(PostVolume::Current()->Profile()->depthOfField->active) << "the picture is sharp";
  // The message has to appear for an attackable item and must be missing for any other.
  EXPECT_EQ(Road::Message() == GameConstants::MsgWeaponElsewhere(),
            won->BaseInfo()->IsAttackable());

  visit("Shops/Treasury/Royal box");
  popup = Scenes::FindFirst<Gacha_Box_Popup>();
  ASSERT_TRUE(popup);
  game.Keep("royal_popup");
  game.Tap(&popup->GetTransform().Find("Board/Open")->Owner(), 0.8);
  game.Keep("royal_flies");
  game.Seconds(3.8);
  game.Keep("royal_result");
  ASSERT_TRUE(Gacha_Box_UI_Information::IsShowing());
  // This roll may be a duplicate, which adds nothing to the items owned; the count at the end
  // allows for both.
  const bool isNew = game.Get<Text>("Shops/Box result/Panel/Title")->Content() == "New Item";
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(0.6);
  EXPECT_FALSE(Gacha_Box_UI_Information::IsShowing());
  EXPECT_EQ(Parlex::PopupManager::Count(), 1) << "one press closes one thing";
  game.TapInPopup("Open");  // there are no gems left
  EXPECT_EQ(Data_Currency::Gem().Value(), 0);
  EXPECT_EQ(owned(), before + (isNew ? 2 : 1));
}

TEST(GachaTest, ABoxWithNothingNewInItTakesNoGems) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  ASSERT_TRUE(game.GoToCourse());
  Unset<Gacha_Box_Popup>("gacha/popup.template.json", {"_txtName"});
  const auto box = Resources::Load<Gacha_Box_Asset>("gacha/royal_box");
  const std::vector<Shared<Item_Asset>> items = box->Items();
  // All but the first two are owned for good. The second is only lent, so it must still count as
  // new.
  for (size_t i = 2; i < items.size(); ++i) items[i]->Unlock();
  items[1]->UnlockThisMinigame();

  auto open = [&] {
    const Ref<Gacha_Box_Popup> popup = Factory_Gacha::OpenGachaBox(box);
    return popup->GetTransform().Find("Board/Open")->Get<Button>();
  };
  Ref<Button> button = open();
  EXPECT_FALSE(button->IsInteractable()) << "there are no gems yet";
  Data_Currency::Gem().SetValue(100 * box->Price());
  EXPECT_TRUE(button->IsInteractable()) << "one thing is new and another only lent";
  items[0]->Unlock();
  EXPECT_TRUE(button->IsInteractable());
  // The price of 100 boxes, set above, covers all 60 tries.
  for (int i = 0; i < 60 && !items[1]->IsPermanentUnlocked(); ++i) {  // or it is a duplicate
    game.Tap(&button->Owner(), 0.1);
    ASSERT_TRUE(game.Until([] { return Gacha_Box_UI_Information::IsShowing(); }));
    game.Seconds(2);
    game.Tap(game.Find("Shops/Box result/Panel/No thanks"), 0.5);
  }
  game.Keep("gacha_all_owned");
  const double left = Data_Currency::Gem().Value();
  game.Tap(&button->Owner());
  EXPECT_EQ(Data_Currency::Gem().Value(), left) << "the last new thing has come out";
  EXPECT_EQ(Road::Message(), GameConstants::MsgReceiveOwned(Factory_Localize::Get(box->BoxName())));
  // Opened afresh, the popup has to show the grey button from the start, without a tap.
  Parlex::PopupManager::Top()->Close();
  game.Seconds(0.6);
  EXPECT_EQ(open()->Get<Image>()->GetMaterial(), Factory_Config::MaterialGrayScale());
}

}  // namespace
}  // namespace Game
