/*
 * Compares tagged texts and clock texts with exact strings, so a change in tag spelling, digit
 * count or order of insertion shows up here. The segment and keyword cases concentrate on
 * overlaps, on positions outside the text and on matches inside tags.
 */
#include "base/ui/utils/utils_text.h"

#include <gtest/gtest.h>

namespace {

TEST(ExtensionsString, Tags) {
  EXPECT_EQ(ExtensionsString::SetColor("a", "FF0000"), "<color=#FF0000>a</color>");
  EXPECT_EQ(ExtensionsString::SetColor("a", Color{1, 0.5f, -1, 2}), "<color=#FF8000FF>a</color>");
  EXPECT_EQ(ExtensionsString::SetSize("a", 30), "<size=30>a</size>");
  // Only the outer pair goes, even where the quotes are doubled.
  EXPECT_EQ(ExtensionsString::RemoveQuotes("\"\"a\"\""), "\"a\"");
  EXPECT_EQ(ExtensionsString::RemoveQuotes("\"a"), "\"a");
  EXPECT_EQ(ExtensionsString::RemoveQuotes("\""), "\"");
}

TEST(UtilsText, ColorizesSegments) {
  // The segments are out of order, and the one at 4 reaches to 14, so it is cut at the end of the
  // text, 6.
  std::vector<UtilsText::ColorSegment> segments{{4, 10, Color::Red}, {0, 2, Color::Blue}};
  EXPECT_EQ(UtilsText::ColorizeText("abcdef", segments),
            "<color=#0000FF>ab</color>cd<color=#FF0000>ef</color>");
  // The middle letter takes three bytes in UTF-8 but counts as one character.
  segments = {{1, 1, Color::Red}};
  EXPECT_EQ(UtilsText::ColorizeText("cốc", segments), "c<color=#FF0000>ố</color>c");
  // Sorted, the starts are -5, 0, 1 and 2. The first ends at -3, before the text, and the one at 1
  // lies wholly within 0 to 3, so both leave empty tags. The last keeps only 3 to 5, "de".
  segments = {{0, 3, Color::Red}, {1, 1, Color::Blue}, {2, 3, Color::Blue}, {-5, 2, Color::Red}};
  EXPECT_EQ(UtilsText::ColorizeText("abcdef", segments),
            "<color=#FF0000></color><color=#FF0000>abc</color><color=#0000FF></color>"
            "<color=#0000FF>de</color>f");
  EXPECT_EQ(UtilsText::ColorizeText(7), "<color=#FFFFFF>7</color>");
}

TEST(UtilsText, ColorizesKeywords) {
  // "none" does not occur in the texts, which shows that with onlyFirst a missing keyword does not
  // end the search.
  auto colorize = [](std::string_view text, bool onlyFirst) {
    return UtilsText::ColorizeByKeyword(
        text, {{"none", Color::Red}, {"win", Color::Red}, {"color", Color::Blue}}, onlyFirst);
  };
  // The second keyword also occurs in the first one's tags.
  EXPECT_EQ(colorize("win a color win", false),
            "<color=#FF0000>win</color> a <color=#0000FF>color</color> win");
  // Here "color" occurs only inside the inserted tags, so it must not be coloured.
  EXPECT_EQ(colorize("win", false), "<color=#FF0000>win</color>");
  EXPECT_EQ(colorize("win a color", true), "<color=#FF0000>win</color> a color");
}

TEST(UtilsText, Clocks) {
  EXPECT_EQ(UtilsText::ToClockFormatMMSS(59.9f), "00:59");
  EXPECT_EQ(UtilsText::ToClockFormatMMSS(125.7f), "02:05");
  EXPECT_EQ(UtilsText::ToClockFormatMMSS(3600), "60:00");
  EXPECT_EQ(UtilsText::ToClockFormatHHMMSS(3661.5f), "01:01:01");
}

TEST(UtilsText, SetTextIfChanged) {
  std::string cache, result;
  EXPECT_TRUE(UtilsText::SetTextIfChanged(cache, "a", result));
  EXPECT_FALSE(UtilsText::SetTextIfChanged(cache, "a", result));
  EXPECT_EQ(result, "a");
}

}  // namespace
