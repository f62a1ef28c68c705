/*
 * Tests markup, layout and locales through what comes out of them. Markup is turned into a short
 * notation that shows the look behind each letter. The layout tests make labels on a stage and
 * check their lines or the places of single letters, mostly by order and not by exact position, so
 * that they depend little on the font. The locale test supplies its own files and follows the
 * fallbacks between them.
 */
#include "engine/text/text.h"

#include <gtest/gtest.h>

#include "engine/core/utf8.h"
#include "engine/testing/stage.h"
#include "engine/text/font_face.h"
#include "engine/text/locales.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_styles.h"

namespace {

// Writes signs for the look after each letter: * for bold, / for italic, ^ for another size, then
// the colour, and ~ for the rainbow. The base size of 10 must match the one compared below.
std::string Shown(std::string_view content) {
  std::string shown;
  MarkedText text = ReadMarkup(content, 10, false);
  for (size_t i = 0; i < text.characters.size(); ++i) {
    const TextLook& look = text.looks[text.lookOf[i]];
    if (look.sprite) {
      shown += "[sprite]";
      continue;
    }
    Utf8::Append(shown, text.characters[i]);
    if (look.bold) shown += '*';
    if (look.italic) shown += '/';
    if (look.size != 10) shown += '^';
    if (look.hasColor) shown += look.color.ToHex();
    if (look.effect == TextEffect::Rainbow) shown += '~';
  }
  return shown;
}

TEST(Markup, TagsChangeTheLookAndNeverTheLetters) {
  TestGame game;
  TextStyles::Set("shoes", {"<sprite=\"none.png\">", ""});
  // The closing part ends size and bold before it writes its exclamation mark, so "a" gets both
  // signs and "!" gets none.
  TextStyles::Set("loud", {"<b><size=20>", "</size></b>!"});
  // A style that opens itself. The case below expects four levels to be opened, each leaving an x,
  // and the fifth tag to stay as plain text.
  TextStyles::Set("endless", {"<style=\"endless\">x", ""});
  const std::pair<const char*, const char*> cases[] = {
      {"a<b>b</b>c", "ab*c"},
      {"<i>a<b>b</i>c", "a/b*/c*"},
      {"<color=#FF0000>a</color>b", "a#FF0000b"},
      {"<color=#FF000080>a", "a#FF000080"},
      {"<color=nothing>a</color>", "<color=nothing>a"},
      {"<size=20>a</size>b", "a^b"},
      {"<rainbow>a</rainbow>b", "a~b"},
      {"<style=\"shoes\">+25", "[sprite]+25"},
      {"<style=\"shoes\"></style>+25", "[sprite]+25"},
      {"<style=\"loud\">a</style>b", "a*^!b"},
      {"<style=\"endless\">a", "<style=\"endless\">xxxxa"},
      {"<unknown>a</unknown> 1 < 2 > 0", "<unknown>a</unknown> 1 < 2 > 0"},
      {"<<b>a", "<a*"},
      {"a <b", "a <b"},
  };
  for (auto [content, shown] : cases) EXPECT_EQ(Shown(content), shown) << content;
}

struct Letter {
  char32_t character;
  int line;
  float x;
};
// The layout keeps only character indices, so the markup is read again to turn them back into
// letters. They come line by line, from left to right within each.
std::vector<Letter> LettersOf(const Text& text) {
  std::vector<Letter> letters;
  const TextLayout& layout = text.Layout();
  std::u32string characters = ReadMarkup(text.Content(), text.FontSize(), false).characters;
  for (int line = 0; line < static_cast<int>(layout.lines.size()); ++line) {
    const TextLayout::Line& at = layout.lines[static_cast<size_t>(line)];
    for (int i = at.firstGlyph; i < at.firstGlyph + at.glyphCount; ++i) {
      const TextLayout::Glyph& glyph = layout.glyphs[static_cast<size_t>(i)];
      letters.push_back({characters[static_cast<size_t>(glyph.character)], line, glyph.pen.x});
    }
  }
  return letters;
}

TEST(TextLayout, WrapsAtWordsAndIdeographs) {
  Stage stage;
  auto lines = [&](const char* content, float width) {
    Ref<Label> label = stage.MakeLabel(content, {0, 0, width, 100}, 20);
    return label->Layout().lines.size();
  };
  EXPECT_EQ(lines("one two three", 1000), 1u);
  EXPECT_EQ(lines("one two three", 90), 2u);
  EXPECT_EQ(lines("one\ntwo", 1000), 2u);
  // At one em each, five of these take 100 of the 105 units and a sixth would need 120, so ten of
  // them make two lines.
  EXPECT_EQ(lines("あいうえおかきくけこ", 105), 2u);
  // A word without a place to break is cut between letters. How many lines that makes depends on
  // the font, so only a lower bound is checked.
  EXPECT_GE(lines("unbreakable", 40), 3u);
  EXPECT_EQ(lines("", 100), 1u);
  Ref<Label> free = stage.MakeLabel("one two three", {0, 0, 50, 20}, 20);
  free->SetWraps(false);
  EXPECT_EQ(free->Layout().lines.size(), 1u);
  const Vec2 preferred = free->PreferredSize();
  EXPECT_GT(preferred.x, 100);
  free->SetShrinks(true);
  EXPECT_LT(free->Layout().scale, 1);
  // The preferred size must not follow the shrinking, or a label sized by it would get smaller and
  // smaller.
  EXPECT_FLOAT_EQ(free->PreferredSize().y, preferred.y);
}

TEST(TextLayout, RightToLeftTextStartsAtTheRightAndKeepsItsNumbers) {
  Stage stage;
  const std::string sentence = "احصل على 12 كأسًا لتفتح العالم التالي";
  std::string enclosed = EncloseRightToLeft(sentence);
  // Enclosing a text twice changes nothing more, and a text without right-to-left letters stays as
  // it is.
  EXPECT_EQ(EncloseRightToLeft(enclosed), enclosed);
  EXPECT_EQ(EncloseRightToLeft("12 cups"), "12 cups");
  for (const std::string& content : {sentence, enclosed}) {
    Ref<Label> label = stage.MakeLabel(content, {0, 0, 330, 100}, 30);
    std::vector<Letter> letters = LettersOf(*label);
    ASSERT_EQ(letters.back().line, 1);
    auto first = std::ranges::find(letters, U'ا', &Letter::character);
    float farthest = 0;
    char32_t atTheRight = 0;
    // Finds the letter farthest to the right in the first line. The sentence starts with that
    // letter, so it has to stand there.
    for (const Letter& letter : letters) {
      if (letter.line != 0 || letter.x < farthest) continue;
      farthest = letter.x;
      atTheRight = letter.character;
    }
    EXPECT_EQ(atTheRight, U'ا');
    ASSERT_NE(first, letters.end());
    auto one = std::ranges::find(letters, U'1', &Letter::character);
    auto two = std::ranges::find(letters, U'2', &Letter::character);
    // The digits of 12 still run from left to right inside the Arabic sentence.
    EXPECT_LT(one->x, two->x);
  }
}

TEST(TextLayout, AmountsKeepTheirOrderAmongRightToLeftLetters) {
  Stage stage;
  const std::string thousand = EncloseRightToLeft("\u00a0ألف");
  // The second string lists the letters as they stand from the left, so its Arabic words are
  // spelled backwards. After Arabic letters a hyphen does not join two numbers, so 10-20 appears
  // as 20-10, while +5% stays whole.
  const std::pair<std::string, std::string> cases[] = {
      {EncloseRightToLeft("كأس +5%"), "+5% سأك"},
      {EncloseRightToLeft("من 10-20"), "20-10 نم"},
      {"+2" + thousand, "فلأ +2"},
      {"1" + thousand + "/2" + thousand, "فلأ 2/فلأ 1"},
      {"3->4", "3->4"},
  };
  for (const auto& [content, fromTheLeft] : cases) {
    // The box is wide enough to keep each text on one line, so sorting by x alone gives the order
    // on screen.
    std::vector<Letter> letters = LettersOf(*stage.MakeLabel(content, {0, 0, 900, 100}, 30));
    std::ranges::stable_sort(letters, {}, &Letter::x);
    std::u32string shown, expected = Utf8::Decode(fromTheLeft);
    for (const Letter& letter : letters) shown += letter.character;
    // Spaces leave no glyph in the layout, so they cannot be compared.
    std::erase(expected, U' ');
    EXPECT_EQ(Utf8::Encode(shown), Utf8::Encode(expected)) << content;
  }
}

TEST(Locales, FallBackAndFillInValues) {
  TestGame game({.files = {{"text/locales.json",
                            R"([{"code": "en", "culture": "English", "native": "English"},
                                {"code": "ar-SA", "fallback": "en"},
                                {"code": "ar-EG", "fallback": "ar-SA"},
                                {"code": "tr", "fallback": "en"}])"},
                           {"text/en.json", R"({"A": "a {0:N2} {1}", "B": "b", "C": "c"})"},
                           {"text/ar-SA.json", R"({"B": "ba"})"},
                           {"text/ar-EG.json", R"({"C": "", "D": "da"})"},
                           {"text/tr.json", R"({"A": )"}},
                 .expectedErrors = {"text/tr.json"}});
  ASSERT_EQ(Locales::Available().size(), 3u);  // the broken one is left out
  int changes = 0;
  Locales::SelectedChanged().Add(nullptr, [&] { ++changes; });
  Locales::Select("ar-EG");
  Locales::Select("ar-EG");
  Locales::Select("fr");
  // Choosing the same locale again or an unknown one does not count as a change.
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Locales::Selected()->code, "ar-EG");
  EXPECT_EQ(Locales::Get("LOCALIZE", "D"), "da");
  // Missing in ar-EG, so it comes from ar-SA. The next key is empty in ar-EG and missing in ar-SA,
  // so it comes from en: an empty text counts as missing.
  EXPECT_EQ(Locales::Get("LOCALIZE", "B"), "ba");
  EXPECT_EQ(Locales::Get("LOCALIZE", "C"), "c");
  EXPECT_EQ(Locales::Get("LOCALIZE", "E"), "");
  // Without values the placeholders stay as written.
  EXPECT_EQ(Locales::Get("LOCALIZE", "A"), "a {0:N2} {1}");
  EXPECT_EQ(Locales::Get("LOCALIZE", "A", {1234.5, 7}), "a 1,234.50 7");
  // The number format is ignored for a value that is text, and a placeholder without a value stays
  // in place.
  EXPECT_EQ(Locales::Get("LOCALIZE", "A", {"x"}), "a x {1}");
}

}  // namespace
