/*
 * Checks the exact text of coloured messages, headers and caller lines, and that development
 * messages are evaluated only in builds without NDEBUG.
 */
#include "base/core/debug/parlex_debug.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

TEST(ParlexDebugTest, ColoursMessagesOrHeaders) {
  EXPECT_EQ(ParlexDebug::GetLog("abc"), "abc");
  EXPECT_EQ(ParlexDebug::GetLog("abc", Color::Red), "<color=#FF0000>abc</color>");
  EXPECT_EQ(ParlexDebug::GetLog("Pool", "full"), "[Pool] full");
  EXPECT_EQ(ParlexDebug::GetLog("Pool", 1.5f, Color::Green), "[<color=#00FF00>Pool</color>] 1.5");
}

// Default arguments are evaluated where Current is called, so the place names Tell and not the
// test.
struct Caller {
  static ParlexDebug::Place Tell(bool) { return ParlexDebug::Place::Current(); }
};

TEST(ParlexDebugTest, NamesItsCaller) {
  ParlexDebug::Place place = Caller::Tell(true);
  EXPECT_EQ(ParlexDebug::GetCallerLog(place), "<color=#FFFFFF>[Caller] parlex_debug_test.cpp:" +
                                                  std::to_string(place.line) + " :: Tell</color>");
}

TEST(ParlexDebugTest, DevelopmentMessagesCostNothingInReleases) {
  TestGame game;
  int evaluated = 0;
  auto text = [&evaluated] {
    ++evaluated;
    return "text";
  };
  PARLEX_DEBUG(Log<ParlexDebug>(text()));
  PARLEX_DEBUG(LogWarningCaller());
  // Counts as a use of the lambda where the macro drops its arguments.
  static_cast<void>(text);
#ifdef NDEBUG
  EXPECT_EQ(evaluated, 0);
#else
  EXPECT_EQ(game.CountLines("[Parlex.ParlexDebug] text"), 1);
  // TestBody is the method that gtest's TEST macro generates around this code.
  EXPECT_EQ(game.CountLines(":: TestBody"), 1);
#endif
}

}  // namespace
}  // namespace Parlex
