/*
 * Checks how the game finds its language, texts, fonts and short number forms, and how text
 * components follow a change of language. Tests that need a running game start their own TestGame
 * with a chosen device language and then switch with SetLocale or by changing DeviceInfo. They
 * mostly run on the game's real tables, so a reworded entry can fail a test without a change in
 * code. One test brings its own small tables because it needs a broken one.
 */
#include <gtest/gtest.h>

#include <set>

#include <nlohmann/json.hpp>

#include "engine/core/files.h"
#include "engine/testing/test_game.h"
#include "engine/text/font_face.h"
#include "engine/text/text_layout.h"
#include "game/presentation/localize/data_localize.h"
#include "game/presentation/localize/factory_localize_font.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_font.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/localize/localize_text.h"
#include "game/presentation/localize/localize_text_format.h"
#include "game/testing/small_scene.h"

namespace Game {
namespace {

// Sets only what the device reports. The locale in use follows from detection, so "es-AR" ends up
// as "es-MX".
TestGame::Setup InSystemLanguage(const char* language) {
  DeviceFacts facts;
  facts.language = language;
  return {.gameContent = true, .device = facts};
}

TEST(LocalizeTest, TheFirstStartTakesTheSystemsLanguage) {
  TestGame game(InSystemLanguage("ko-KR"));
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ko-KR");
  // The detected code is also saved, and the restart below depends on that.
  EXPECT_EQ(Data_Localize::LocaleCode().Value(), "ko-KR");
  // The device now asks for Spanish, but a saved language goes before detection.
  game.Restart([&] { game.SetDevice(InSystemLanguage("es").device); });
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ko-KR");
}

TEST(LocalizeTest, AFirstStartNeedsATableThatCanBeRead) {
  // The Spanish table below lacks the comma between its two entries, so parsing stops at its third
  // line. The Korean one is empty but can be read.
  const char* locales = R"([{"code": "en", "culture": "English"},
                            {"code": "ko-KR", "culture": "Korean", "fallback": "en"},
                            {"code": "es-MX", "culture": "Spanish", "fallback": "en"}])";
  // "es-AR" would lead to es-MX, but that table is unreadable, so the first start settles on
  // English and saves it.
  TestGame game(SmallScene(
      {.files = {{"text/locales.json", locales},
                 {"text/en.json", R"({"HOME": "Home"})"},
                 {"text/ko-KR.json", "{}"},
                 {"text/es-MX.json", "{\n  \"HOME\": \"Inicio\"\n  \"SKIP\": \"Saltar\"}"}},
       .device = InSystemLanguage("es-AR").device,
       .expectedErrors = {"text/es-MX.json"}}));
  EXPECT_EQ(
      game.CountLines("text/es-MX.json: [json.exception.parse_error.101] parse error at line 3"),
      1);
  EXPECT_EQ(Data_Localize::LocaleCode().Value(), "en");
  EXPECT_EQ(Factory_Localize::Get("HOME"), "Home");

  // A chosen language that is missing is tried again at the next start.
  Factory_Localize::SetLocaleAndSave("es-MX");
  // The language in use and the saved one part here: the game stays in English while the choice of
  // es-MX is kept.
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "en");
  EXPECT_EQ(Data_Localize::LocaleCode().Value(), "es-MX");

  // "kok" begins with the letters "ko", so the language part has to be compared as a whole.
  DeviceInfo::Change().language = "kok-IN";  // Konkani, not Korean
  EXPECT_EQ(Factory_Localize::DetectSystemLocaleCode(), "en");
}

// A multiset ignores order but keeps counts: "{0} of {1}" equals "{1}: {0}", while "{0} {0}"
// differs from "{0}". A format inside the braces counts too, so {0:N0} isn't {0}.
std::multiset<std::string> PlaceholdersOf(const std::string& text) {
  std::multiset<std::string> found;
  // Without a closing brace, find gives npos, the length wraps to a huge number and substr takes
  // the rest of the text.
  for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
    found.insert(text.substr(at, text.find('}', at) + 1 - at));
  return found;
}

// Reads the file itself, past Locales, so a test sees just the entries that the table holds and no
// fallback texts.
nlohmann::json Read(const std::string& name) {
  return nlohmann::json::parse(
      Files::ReadText(Files::ContentPath("text/" + name + ".json")).value());
}
using Table = std::map<std::string, std::string>;

TEST(LocalizeTest, EveryLanguageHasEveryTextWithTheSamePlaceholders) {
  TestGame game(InSystemLanguage("en"));
  const Table english = Read("en").get<Table>();
  for (const char* key : LocalizeKey::All) EXPECT_TRUE(english.contains(key)) << key;
  // An unreadable table is missing from Available, and the loop below would pass it over in
  // silence.
  ASSERT_EQ(Locales::Available().size(), Read("locales").size()) << "a table can't be read";
  for (const Locale& locale : Locales::Available()) {
    const Table table = Read(locale.code).get<Table>();
    // A locale that falls back to another language than English may hold only the texts that
    // differ from it.
    bool isWhole = locale.fallback.empty() || locale.fallback == "en";
    // The loop below finds each key in the English table as well, so equal sizes mean the same set
    // of keys.
    EXPECT_TRUE(!isWhole || table.size() == english.size()) << locale.code;
    for (const auto& [key, text] : table) {
      ASSERT_TRUE(english.contains(key)) << locale.code << " " << key;
      EXPECT_FALSE(text.empty()) << locale.code << " " << key;
      EXPECT_EQ(PlaceholdersOf(text), PlaceholdersOf(english.at(key))) << locale.code << " " << key;
    }
  }
}

TEST(LocalizeTest, TheFontsHaveEveryCharacterOfEveryLanguage) {
  TestGame game(InSystemLanguage("en"));
  for (const Locale& locale : Locales::Available()) {
    Table texts = Read(locale.code).get<Table>();
    // The name is laid out in the locale's font like the texts, under a made-up key that only
    // serves the failure message. A character that the font lacks gets the shared box image, which
    // is recognized by its address.
    texts["its own name"] = locale.nativeName;
    for (const auto& [key, text] : texts)
      for (const TextLayout::Glyph& glyph :
           TextLayout::Make({text, Factory_Localize_Font::GetFont(locale.code)}).glyphs)
        EXPECT_NE(glyph.image, &GlyphAtlas::MissingBox())
            << locale.code << " " << key << ": " << text;
  }
}

TEST(LocalizeTest, EveryLanguageIsFoundByTheDevicesLanguage) {
  TestGame game(InSystemLanguage("en"));
  for (const Locale& locale : Locales::Available()) {
    DeviceInfo::Change().language = locale.code;
    EXPECT_EQ(Factory_Localize::DetectSystemLocaleCode(), locale.code);
  }
  // In turn: a region without its own table, a bare language in capitals, a region that is
  // dropped, and no language at all.
  for (auto [device, code] :
       {std::pair("es-AR", "es-MX"), {"AR", "ar-SA"}, {"tr-CY", "tr"}, {"", "en"}}) {
    DeviceInfo::Change().language = device;
    EXPECT_EQ(Factory_Localize::DetectSystemLocaleCode(), code) << device;
  }
}

TEST(LocalizeTest, TextsComeFromTheirKeys) {
  TestGame game(InSystemLanguage("en"));
  EXPECT_EQ(Factory_Localize::Get("NO_SUCH_KEY"), "NO_SUCH_KEY");
  EXPECT_EQ(Factory_Localize::Get(""), "");
  EXPECT_EQ(Factory_Localize::Get("BOSS_INCOMING"), "The boss is after you in {0}s!");
  EXPECT_EQ(Factory_Localize::GetSource("HOME", "es-MX"), "Inicio");
  // An unknown locale gives an empty string, not the key. Localize_Text_Format checks for an empty
  // source before it matches.
  EXPECT_EQ(Factory_Localize::GetSource("HOME", "xx"), "");
  EXPECT_EQ(Factory_Localize::GetDisplayName("es-MX"), "Spanish");
  EXPECT_EQ(GameConstants::MsgZtlLevel(7), "Level 7");
  EXPECT_EQ(GameConstants::MsgShopCupLeftToday(3, 5), "Left today: 3/5");
  // 1.1f is slightly more than 1.1 and must not show its further digits.
  EXPECT_EQ(GameConstants::MsgZtlSpeedBoost(1.1f), "x1.1 speed");
  EXPECT_EQ(GameConstants::MsgRankingName(Ranking_Type::Ascended), "Ascended");
  EXPECT_EQ(GameConstants::MsgRankingName(static_cast<Ranking_Type>(25)), "");
}

TEST(LocalizeTest, ArabicIsEnclosedInsideATagThatWrapsIt) {
  TestGame game(InSystemLanguage("ar"));
  const std::string word = "كأس", shaped = "\u2067كأس\u2069";
  // Text without Arabic stays as it is, and so does text already enclosed as a whole. Two enclosed
  // words joined by a slash begin and end with the marks but aren't one pair, so they get an outer
  // one. Just one tag around everything stays outside the marks, which is why the inner <b> lies
  // within them. In "<b>1</b><b>…</b>" the first and last tag don't belong together, and <b> with
  // </i> is no pair.
  const std::pair<std::string, std::string> cases[] = {
      {"", ""},
      {"NO_SUCH_KEY", "NO_SUCH_KEY"},
      {word, shaped},
      {shaped, shaped},
      {shaped + "/" + shaped, "\u2067" + shaped + "/" + shaped + "\u2069"},
      {"<color=#FF0000>" + word + "</color>", "<color=#FF0000>" + shaped + "</color>"},
      {"<b><b>" + word + "</b></b>", "<b>\u2067<b>" + word + "</b>\u2069</b>"},
      {"<b>1</b><b>" + word + "</b>", "\u2067<b>1</b><b>" + word + "</b>\u2069"},
      {"<b>" + word + "</i>", "\u2067<b>" + word + "</i>\u2069"},
  };
  for (const auto& [text, fixed] : cases)
    EXPECT_EQ(Factory_Localize::FixArabicIfNeeded(text), fixed);
  Factory_Localize::SetLocale("en");
  EXPECT_EQ(Factory_Localize::FixArabicIfNeeded(word), word);
}

TEST(LocalizeTest, WritesAmountsShort) {
  TestGame game(InSystemLanguage("en"));
  struct Case {
    double value;
    int decimals;
    const char* text;
  };
  // The unit is chosen before rounding: 999999 is 999.999 thousand and becomes "1000K", not "1M".
  // Amounts below a thousand lose their decimals, and 998.5 goes down while 1.25 thousand goes up
  // to 1.3. Negative decimals count as none, and -0.3 loses its minus sign with its digits.
  for (const Case& c : {Case{999.5, 1, "1000"},
                        {998.5, 1, "998"},
                        {-0.3, 1, "0"},
                        {1250, 1, "1.3K"},
                        {1005, 2, "1.01K"},
                        {999999, 2, "1000K"},
                        {1500, 0, "2K"},
                        {1500, -1, "2K"},
                        {-2500, 1, "-2.5K"},
                        {1e15, 2, "1a"},
                        {HUGE_VAL, 2, "∞"}})
    EXPECT_EQ(Factory_Localize_Number::CompactRounded(c.value, c.decimals), c.text);
  // Format cuts the fraction off here; rounding would give 999.
  EXPECT_EQ(Factory_Localize_Number::Format(998.9, 2), "998");
  EXPECT_EQ(Factory_Localize_Number::CompactVN(12.345, 1), "12.3");
  // K counts as a unit only when no other letter follows it.
  EXPECT_EQ(Factory_Localize_Number::LocalizeUnit("5KB"), "5KB");

  for (const char* code : {"uk-UA", "ar-SA", "en"}) {
    Factory_Localize::SetLocale(code);
    for (auto [value, unit] : {std::pair(2e3, "K"), {2e6, "M"}, {2e9, "B"}, {2e12, "T"}})
      EXPECT_EQ(Factory_Localize_Number::CompactRounded(value, 1),
                "2" + Factory_Localize::Get(std::string("UNIT_") + unit));
  }
}

Ref<Text> MakeText(const char* content) {
  Ref<Text> text = SceneObject::CreateRect("Text")->Add<Label>();
  text->SetContent(content);
  return text;
}

TEST(LocalizeTest, TextsFollowTheLanguage) {
  TestGame game(InSystemLanguage("en"));
  Ref<Text> plain = MakeText("untouched"), filled = MakeText(" Level   3/4 ");
  Ref<Localize_Text> localized = plain->Owner().Add<Localize_Text>();
  // Without a key the component leaves the content alone.
  EXPECT_EQ(plain->Content(), "untouched");
  localized->SetKey("SETTINGS");
  plain->Owner().SetActive(false);  // inactive texts follow, too
  // Takes 3 and 4 out of the shown text despite its uneven spaces.
  filled->Owner().Add<Localize_Text_Format>()->SetKey("ZTL_REBIRTH_PROGRESS");

  for (const char* code : {"es-MX", "ar-SA", "en"}) {
    Factory_Localize::SetLocale(code);
    EXPECT_EQ(plain->Content(), Factory_Localize::Get("SETTINGS"));
    EXPECT_EQ(filled->Content(), Factory_Localize::Get("ZTL_REBIRTH_PROGRESS", {"3", "4"}));
  }
  EXPECT_EQ(filled->Content(), "Level 3/4");

  // This doesn't fit the English format, so Refresh drops the old values and the next change of
  // language leaves the text alone. The warning comes once, since Apply doesn't match again.
  filled->SetContent("Nivel 3");
  filled->Owner().Get<Localize_Text_Format>()->Refresh();
  Factory_Localize::SetLocale("es-MX");
  EXPECT_EQ(filled->Content(), "Nivel 3");
  EXPECT_EQ(game.CountLines("\"Nivel 3\" không khớp format \"Level {0}/{1}\""), 1);
}

TEST(LocalizeTest, ReadsValuesBackFromATextInEnglish) {
  using Values = std::optional<std::vector<std::string>>;
  struct Case {
    const char *format, *text;
    Values values;
  };
  // Values are stored by their number, so "{1}/{0:N0}" turns a/b into b, a. Numbers that the
  // format skips give empty strings, and a format without placeholders gives an empty list, not
  // nullopt. In "xaa" the first value is x and the second needs the last a for itself, which
  // leaves none for the closing wording.
  for (const Case& c : {Case{"Level {0} -> {1}", "Level   3 ->  4", {{"3", "4"}}},
                        {"{1}/{0:N0}", "a/b", {{"b", "a"}}},
                        {"{0}{1}!", "ééa!!", {{"é", "éa!"}}},
                        {"{0} of {1}", "1 of 2 of 3", {{"1", "2 of 3"}}},
                        {"{2}", "x", {{"", "", "x"}}},
                        {"Skip", " Skip\n", std::vector<std::string>{}},
                        {"{x} {0}", "{x} 1", {{"1"}}},
                        {"Level {0}", "Level ", std::nullopt},
                        {"{0}a{1}a", "xaa", std::nullopt},
                        {"{0} s", "5 sec", std::nullopt},
                        {"Skip", "skip", std::nullopt},
                        {"{0}", "", std::nullopt}})
    EXPECT_EQ(Localize_Text_Format::TryMatchFormat(c.format, c.text), c.values)
        << c.format << " in " << c.text;
}

TEST(LocalizeTest, TextsGetTheFontOfTheLanguage) {
  TestGame game(InSystemLanguage("en"));
  Shared<Material> look = Material::Make("UI/Text");
  Ref<Text> texts[] = {MakeText("a"), MakeText("b"), MakeText("c")};
  for (const Ref<Text>& text : texts) text->SetMaterial(look);
  texts[0]->Owner().Add<Localize_Font>();
  Factory_Localize::SetLocale("ja-JP");
  EXPECT_EQ(texts[0]->GetFont(), Factory_Localize_Font::GetFont("ja-JP"));
  EXPECT_NE(texts[0]->GetFont(), Factory_Localize_Font::FallbackFont());
  // The component swaps only the font unless its material option is set.
  EXPECT_EQ(texts[0]->GetMaterial(), look);

  for (const Ref<Text>& text : {texts[1], texts[2]})
    Localize_Font::ApplyCurrentLocaleFont(text, look, true);
  EXPECT_NE(texts[1]->GetMaterial(), look);
  // Both texts have the same source material and font, so they share one copy.
  EXPECT_EQ(texts[1]->GetMaterial(), texts[2]->GetMaterial());
  EXPECT_EQ(Factory_Localize_Font::GetFont("xx"), Factory_Localize_Font::FallbackFont());
  EXPECT_EQ(Factory_Localize::GetNativeName("ar-EG"),
            Factory_Localize::ShapeArabic("العربية (مصر)"));
}

}  // namespace
}  // namespace Game
