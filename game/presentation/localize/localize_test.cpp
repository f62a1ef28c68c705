#include <gtest/gtest.h>

#include "engine/testing/test_game.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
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
  for (const Case& c : {Case{999.5, 1, "1000"}, {998.5, 1, "998"}, {1250, 1, "1.3K"},
                        {1005, 2, "1.01K"}, {999999, 2, "1000K"}, {1500, 0, "2K"},
                        {-2500, 1, "-2.5K"}, {1e15, 2, "1a"}})
    EXPECT_EQ(Factory_Localize_Number::CompactRounded(c.value, c.decimals), c.text);
}

}  // namespace
}  // namespace Game
