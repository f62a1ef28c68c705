#include <gtest/gtest.h>

#include "engine/testing/test_game.h"
#include "game/presentation/localize/factory_localize_font.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_font.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/localize/localize_text.h"
#include "game/presentation/localize/localize_text_format.h"
#include "game/shell/save/data_localize.h"

namespace Game {
namespace {

TestGame::Setup InSystemLanguage(const char* language) {
  DeviceFacts facts;
  facts.language = language;
  return {.gameContent = true, .device = facts};
}

TEST(LocalizeTest, TheFirstStartTakesTheSystemsLanguage) {
  TestGame game(InSystemLanguage("ko-KR"));
  Factory_Localize::EnsureLocaleInitialized();
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ko-KR");
  EXPECT_EQ(Data_Localize::LocaleCode().Value(), "ko-KR");
  game.Restart([&] { game.SetDevice(InSystemLanguage("es").device); });
  Factory_Localize::EnsureLocaleInitialized();
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ko-KR");
}

TEST(LocalizeTest, EveryKeyHasAText) {
  TestGame game(InSystemLanguage("en"));
  Factory_Localize::EnsureLocaleInitialized();
  for (const char* key : LocalizeKey::All) EXPECT_NE(Factory_Localize::Get(key), key);
  EXPECT_EQ(Factory_Localize::Get("NO_SUCH_KEY"), "NO_SUCH_KEY");
  EXPECT_EQ(GameConstants::MsgZtlLevel(7), "Level 7");
}

TEST(LocalizeTest, WritesAmountsShort) {
  TestGame game(InSystemLanguage("en"));
  Factory_Localize::EnsureLocaleInitialized();
  struct Case {
    double value;
    int decimals;
    const char* text;
  };
  for (const Case& c : {Case{999.5, 1, "1000"},
                        {998.5, 1, "998"},
                        {1250, 1, "1.3K"},
                        {1005, 2, "1.01K"},
                        {999999, 2, "1000K"},
                        {1500, 0, "2K"},
                        {-2500, 1, "-2.5K"},
                        {1e15, 2, "1a"}})
    EXPECT_EQ(Factory_Localize_Number::CompactRounded(c.value, c.decimals), c.text);
}

Ref<Text> MakeText(const char* content) {
  Ref<Text> text = SceneObject::CreateRect("Text")->Add<Label>();
  text->SetContent(content);
  return text;
}

TEST(LocalizeTest, TextsFollowTheLanguage) {
  TestGame game(InSystemLanguage("en"));
  Factory_Localize::EnsureLocaleInitialized();
  Ref<Text> plain = MakeText("untouched"), filled = MakeText(" 3  ->4 ");
  Ref<Localize_Text> localized = plain->Owner().Add<Localize_Text>();
  EXPECT_EQ(plain->Content(), "untouched");
  localized->SetKey("SETTINGS");
  plain->Owner().SetActive(false);  // it follows all the same
  filled->Owner().Add<Localize_Text_Format>()->SetKey("UPGRADE_LEVEL_SPEED");

  for (const char* code : {"es-MX", "ar-SA", "en"}) {
    Factory_Localize::SetLocale(code);
    EXPECT_EQ(plain->Content(), Factory_Localize::Get("SETTINGS"));
    EXPECT_EQ(filled->Content(), Factory_Localize::Get("UPGRADE_LEVEL_SPEED", {"3", "4"}));
  }
  EXPECT_EQ(filled->Content(), "3->4");

  filled->SetContent("Nivel 3");
  filled->Owner().Get<Localize_Text_Format>()->Refresh();
  Factory_Localize::SetLocale("es-MX");
  EXPECT_EQ(filled->Content(), "Nivel 3");
  EXPECT_EQ(game.CountLines("\"Nivel 3\" không khớp format \"{0}->{1}\""), 1);
}

TEST(LocalizeTest, ReadsValuesBackFromATextInEnglish) {
  using Values = std::optional<std::vector<std::string>>;
  struct Case {
    const char *format, *text;
    Values values;
  };
  for (const Case& c : {Case{"Level {0} -> {1}", "Level   3 ->  4", {{"3", "4"}}},
                        {"{1}/{0:N0}", "a/b", {{"b", "a"}}},
                        {"{0}{1}!", "ééa!!", {{"é", "éa!"}}},
                        {"{0} of {1}", "1 of 2 of 3", {{"1", "2 of 3"}}},
                        {"{2}", "x", {{"", "", "x"}}},
                        {"Skip", " Skip\n", {{}}},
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
  Factory_Localize::EnsureLocaleInitialized();
  Shared<Material> look = Material::Make("UI/Text");
  Ref<Text> texts[] = {MakeText("a"), MakeText("b"), MakeText("c")};
  for (const Ref<Text>& text : texts) text->SetMaterial(look);
  texts[0]->Owner().Add<Localize_Font>();
  Factory_Localize::SetLocale("ja-JP");
  EXPECT_EQ(texts[0]->GetFont(), Factory_Localize_Font::GetFont("ja-JP"));
  EXPECT_NE(texts[0]->GetFont(), Factory_Localize_Font::FallbackFont());
  EXPECT_EQ(texts[0]->GetMaterial(), look);

  for (const Ref<Text>& text : {texts[1], texts[2]})
    Localize_Font::ApplyCurrentLocaleFont(text, look, true);
  EXPECT_NE(texts[1]->GetMaterial(), look);
  EXPECT_EQ(texts[1]->GetMaterial(), texts[2]->GetMaterial());
  EXPECT_EQ(Factory_Localize_Font::GetFont("xx"), Factory_Localize_Font::FallbackFont());
  EXPECT_EQ(Factory_Localize::GetNativeName("ar-EG"),
            Factory_Localize::ShapeArabic("العربية (مصر)"));
}

}  // namespace
}  // namespace Game
