/*
 * Checks that money selects the right band, that draws follow the rates and that an empty table
 * still gives a result.
 */
#include "game/character/item/rarity_randomizer.h"

#include <gtest/gtest.h>

#include "engine/core/json_fields.h"

namespace Game {
namespace {

TEST(RarityRandomizerTest, DrawsByTheMoneyOfThePlayer) {
  Rarity_Randomizer chances;
  auto problems =
      JsonFields::ReadText(R"({
    "_data": [{"Rarity": "Epic", "Rate": 0}],
    "_moneyBands": [
      {"_moneyFrom": "10", "_moneyTo": "1K", "_data": [{"Rarity": "Rare", "Rate": 1}]},
      {"_moneyFrom": "1K", "_moneyTo": "1M", "_data": [{"Rarity": "Mythic", "Rate": 1}]}
    ]
  })",
                           JsonFields::Describing(chances), JsonFields::Unknown::Report);
  ASSERT_TRUE(problems.empty());
  EXPECT_EQ(chances.GetRandom(9), Rarity_Type::Epic);  // below all bands; rates may add up to less
  EXPECT_EQ(chances.GetRandom(999), Rarity_Type::Rare);
  // The bound 1K belongs to the upper band, since a band's end is excluded and its start included.
  EXPECT_EQ(chances.GetRandom(1000), Rarity_Type::Mythic);
  EXPECT_EQ(chances.GetRandom(5e6), Rarity_Type::Mythic);  // the last band has no end

  const Rarity_Randomizer::Table table{{Rarity_Type::Common, 0.7f}, {Rarity_Type::Rare, 0.3f}};
  int rare = 0;
  for (int i = 0; i < 2000; ++i) rare += Rarity_Randomizer::GetRandom(table) == Rarity_Type::Rare;
  // 0.3 of 2000 draws is 600, with a standard deviation of about 20, so chance alone will hardly
  // leave this range.
  EXPECT_NEAR(rare, 600, 120);
  EXPECT_EQ(Rarity_Randomizer::GetRandom(Rarity_Randomizer::Table()), Rarity_Type::Common);
}

}  // namespace
}  // namespace Game
