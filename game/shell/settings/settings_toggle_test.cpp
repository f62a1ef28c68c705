/*
 * Builds a scene with two toggles from inline JSON, clicks their buttons and checks both the
 * stored settings and which child object is shown. The Music toggle is given no _type, and the
 * checks rely on it then governing the music volume.
 */
#include "game/shell/settings/settings_toggle.h"

#include <gtest/gtest.h>

#include "base/core/data/data_settings.h"
#include "game/testing/own_content.h"

namespace Game {
namespace {

using Parlex::Settings::DataSettings;

TEST(SettingsToggleTest, ShowsAndFlipsItsSetting) {
  TestGame game(OwnContent({{"a.scene.json", R"({"objects": [
      {"name": "Music", "rect": {}, "components": [
        {"type": "Button"},
        {"type": "Game.Tumbet.On.SettingsToggle", "_objOn": "./On", "_objOff": "./Off"}],
       "children": [{"name": "On", "rect": {}}, {"name": "Off", "rect": {}}]},
      {"name": "Vibration", "rect": {}, "components": [
        {"type": "Button"}, {"type": "Game.Tumbet.On.SettingsToggle", "_type": "Vibration"}]}]})"}}));
  // A click writes 0 or 1, so 0.3 shows that a volume between them counts as on: it goes to 0
  // first, then to 1 and not back to 0.3.
  DataSettings::MusicVolume().SetValue(0.3f);
  game.Get<Tumbet::On::SettingsToggle>("Music")->UpdateUI();
  auto isShown = [&](const char* path) { return game.Find(path)->ActiveSelf(); };
  EXPECT_TRUE(isShown("Music/On"));
  game.Get<Button>("Music")->clicked.Raise();
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 0);
  EXPECT_TRUE(isShown("Music/Off"));
  EXPECT_FALSE(isShown("Music/On"));
  game.Get<Button>("Music")->clicked.Raise();
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 1);
  // The test doesn't set this one beforehand, so the click is checked against the opposite of what
  // was there.
  bool vibrates = DataSettings::Vibration().Value();
  game.Get<Button>("Vibration")->clicked.Raise();
  EXPECT_EQ(DataSettings::Vibration().Value(), !vibrates);
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 1);
}

}  // namespace
}  // namespace Game
