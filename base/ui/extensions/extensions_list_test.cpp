/*
 * Checks the list, array and Linq helpers on small vectors, with most weight on the edges: indices
 * outside the list, empty lists and repeated keys. The shuffle test also depends on the global
 * random state and the frame counter, so the order of its steps matters.
 */
#include "base/ui/extensions/extensions_list.h"

#include <gtest/gtest.h>

#include <numeric>
#include <string>

#include "engine/core/clock.h"

namespace {

TEST(ExtensionsList, Access) {
  std::vector<int> list{10, 20, 30}, none;
  EXPECT_EQ(ExtensionsList::GetClamp(list, -5), 10);
  EXPECT_EQ(ExtensionsList::GetClamp(list, 99), 30);
  EXPECT_EQ(ExtensionsList::GetLoop(list, -1), 30);
  EXPECT_EQ(ExtensionsList::GetLoop(list, 3), 10);
  EXPECT_EQ(ExtensionsList::GetLoopIndex(list, -3), 0);
  // The remainder of INT32_MIN by 3 is -2, and adding the size gives 1. The index is never
  // negated, which would overflow here.
  EXPECT_EQ(ExtensionsList::GetLoopIndex(list, INT32_MIN), 1);
  ExtensionsList::SetLoop(list, -1, 40);
  EXPECT_EQ(ExtensionsList::Last(list), 40);
  EXPECT_TRUE(ExtensionsList::IsOutOfBounds(list, 3));
  EXPECT_TRUE(ExtensionsList::IsOutOfBounds(none, 0));
  EXPECT_THROW(ExtensionsList::First(none), std::out_of_range);
  EXPECT_THROW(ExtensionsList::Last(none), std::out_of_range);
  // Clamping an empty list ends at index 0, and it is the checked access that throws.
  EXPECT_THROW(ExtensionsList::GetClamp(none, 0), std::out_of_range);
  EXPECT_THROW(ExtensionsList::GetRandom(none), std::out_of_range);
  EXPECT_THROW(ExtensionsList::GetLoop(none, 0), std::out_of_range);
  EXPECT_THROW(ExtensionsList::Swap(list, 0, 3), std::out_of_range);
}

TEST(ExtensionsList, ResizePopAndTry) {
  std::vector<std::string> list{"a", "b"};
  ExtensionsList::Resize(list, 4, "x");
  EXPECT_EQ(list, (std::vector<std::string>{"a", "b", "x", "x"}));
  ExtensionsList::Resize(list, 1);
  EXPECT_EQ(ExtensionsList::Pop(list), "a");
  // The list is empty by now, so Pop returns a default string instead of throwing.
  EXPECT_EQ(ExtensionsList::Pop(list), "");
  EXPECT_TRUE(ExtensionsList::IsNullOrEmpty(list));

  std::vector<int*> array{nullptr};
  EXPECT_EQ(ExtensionsArray::GetTry(array, 1), nullptr);
  EXPECT_EQ(ExtensionsArray::Resize(std::vector<int>{1, 2}, 3, 9), (std::vector<int>{1, 2, 9}));
}

TEST(ExtensionsList, ShufflesKeepEverythingAndAreFair) {
  std::vector<int> many(1000);
  std::iota(many.begin(), many.end(), 0);
  std::vector<int> sorted = many;
  ExtensionsArray::Shuffle(many);
  EXPECT_NE(many, sorted);
  ExtensionsList::Shuffle(many);
  EXPECT_TRUE(std::is_permutation(many.begin(), many.end(), sorted.begin()));
  // Both copies have to be taken before sorted is itself shuffled below.
  std::vector<int> again = sorted, later = sorted;
  ExtensionsList::Shuffle(again);
  ExtensionsList::Shuffle(sorted);
  EXPECT_EQ(again, sorted) << "a seed repeats the order, and the shuffle takes no draw from others";
  // The frame number is added to the seed, so one step is enough for a new order while the global
  // generator stays the same.
  ++Clock::Current().frame;
  ExtensionsList::Shuffle(later);
  EXPECT_NE(later, again) << "each frame has an order of its own";

  int firstStays = 0;
  for (int i = 0; i < 3000; ++i) {
    std::vector<int> three{0, 1, 2};
    ExtensionsArray::Shuffle(three);
    firstStays += three[0] == 0;
  }
  // A fair shuffle leaves 0 in front in a third of 3000 runs. The standard deviation is about 26,
  // so a margin of 150 hardly ever fails by chance.
  EXPECT_NEAR(firstStays, 1000, 150);
}

TEST(ExtensionsLinq, DistinctByKeepsTheFirstOfEachKey) {
  std::vector<std::pair<int, char>> pairs{{1, 'a'}, {2, 'b'}, {3, 'a'}};
  auto distinct = ExtensionsLinq::DistinctBy(pairs, [](const auto& pair) { return pair.second; });
  // Each walk gets a new iterator with its own set of seen keys. If the set were shared, the
  // second walk would find nothing.
  for (int walk = 0; walk < 2; ++walk) {
    std::vector<int> numbers;
    for (const auto& pair : distinct) numbers.push_back(pair.first);
    EXPECT_EQ(numbers, (std::vector<int>{1, 2}));
  }
}

}  // namespace
