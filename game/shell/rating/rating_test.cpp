/*
 * Answers no in one run and yes in the next, checking each time that the question then stays away.
 */
#include "game/shell/rating/rating.h"

#include "game/shell/save/data_zoomtile.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(RatingTest, AsksAgainInTheNextRunUntilStarsAreGiven) {
  Road road;
  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  // "Bad" has to come first, since after "Good" no further popup would open.
  for (const char* answer : {"Bad", "Good"}) {
    ASSERT_TRUE(road.GoHome());
    RatingHelper::Show();
    road.Seconds(2);  // a "no" isn't offered at once
    road.TapInPopup(answer);
    EXPECT_EQ(Parlex::PopupManager::Count(), 0);
    EXPECT_FALSE(RatingHelper::CanShow());
    road.Restart();
  }
  // The restart has reset the session's flag, so only the lasting one can refuse here.
  EXPECT_FALSE(RatingHelper::CanShow());
}

}  // namespace
}  // namespace Game
