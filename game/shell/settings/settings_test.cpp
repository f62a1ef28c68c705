/*
 * Goes through the settings as a player would: turns off sound, music and vibration, picks
 * Japanese, closes list and popup with Escape, and checks after a restart that all of it was kept.
 */
#include "game/shell/settings/settings.h"

#include "base/core/audio/audio_manager.h"
#include "engine/input/haptics.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::Audio::AudioManager;

// Called before and after the restart, so the second call shows that the values were saved and not
// just set.
void ExpectQuiet() {
  EXPECT_EQ(AudioManager::VolumeSound().Value(), 0);
  EXPECT_EQ(AudioManager::VolumnMusic().Value(), 0);
  EXPECT_FALSE(Haptics::IsOn());
}

TEST(SettingsTest, LanguageSoundAndVibrationAreKept) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  road.Tap("Interface/Menu/Settings", 0.5);
  road.Keep("settings_home");
  road.TapInPopup("Sound", 0.1);
  EXPECT_EQ(AudioManager::VolumnMusic().Value(), 1) << "it has a switch of its own";
  for (const char* name : {"Music", "Vibration"}) road.TapInPopup(name, 0.1);
  ExpectQuiet();
  Ref<Settings> settings = Scenes::FindFirst<Settings>();
  ASSERT_TRUE(settings);
  road.TapInPopup("Language", 0.3);
  road.Keep("settings_languages");
  std::vector<Ref<Settings_Language_Item>> rows =
      settings->Owner().GetAllInChildren<Settings_Language_Item>(false);
  // One row for each locale; the template that the rows are copied from must not be among them.
  ASSERT_EQ(rows.size(), Locales::Available().size());
  auto japanese = std::ranges::find(rows, "ja-JP", &Settings_Language_Item::LanguageCode);
  ASSERT_NE(japanese, rows.end());
  (*japanese)->Button()->clicked.Raise();
  road.Seconds(0.3);
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ja-JP");
  road.Keep("settings_japanese");
  // The first Escape goes to the list and the second to the popup, whose end turns the reference
  // false.
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  ASSERT_TRUE(settings) << "only the list closes";
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  EXPECT_FALSE(settings);
  road.Restart();
  ASSERT_TRUE(road.GoHome());
  EXPECT_EQ(Factory_Localize::CurrentLocaleCode(), "ja-JP");
  ExpectQuiet();
}

}  // namespace
}  // namespace Game
