/*
 * Checks the save blocks from their cells up to the buttons that change them. The tests use a
 * small block of their own and the library's two, write files by hand between runs, and restart
 * the game to see what was kept. Pausing and resuming the application serves as the way to force a
 * save at once. Tests that expect an error in the log announce it before they cause it.
 */
#include "base/core/data/data_block.h"

#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "base/core/data/data_master.h"
#include "base/core/data/data_settings.h"
#include "base/core/data/setting_buttons.h"
#include "base/core/debug/debug_buttons.h"
#include "engine/core/files.h"
#include "engine/testing/test_game.h"

namespace Parlex {

// One cell of each simple kind and a map of cells. The map gets no defaults, so its size shows
// what a file has brought in.
class Block_Test : public DataBlock<Block_Test> {
 public:
  DataCell<double> money;
  DataCell<float> volume;
  std::map<int, DataCell<bool>> flags;

  void Describe(Fields& fields) override {
    fields("_money", money);
    fields("_volume", volume);
    fields("_flags", flags);
  }
  void Init() override {
    DataBlock::Init();
    // Init runs after loading, so a stored 7 stays 7 and a missing cell becomes 5.
    EnsureCell(money, 5);
    EnsureCell(volume, 1);
  }
};

namespace {

TEST(DataFileHandlerTest, HashesBytes) {
  // Fixed results, for no bytes and for three, reveal a change of the hash.
  EXPECT_EQ(DataFileHandler::ComputeHash({}), 0xcbf29ce484222325u);
  const uint8_t abc[] = {'a', 'b', 'c'};
  EXPECT_EQ(DataFileHandler::ComputeHash(abc), 0xe71fa21905415748u);
}

// Values come back after a restart, and a run that changes nothing leaves the file untouched.
TEST(DataBlockTest, SurvivesARestart) {
  TestGame game;
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
  Block_Test::Instance().money->SetValue(1e93);
  EnsureCell(Block_Test::Instance().flags, 7, false).SetValue(true);
  std::string path = DataFileHandler::GetDevicePath("Parlex.Block_Test");
  Application::SetPaused(true);
  Application::SetPaused(false);
  // Taken after the save, so that the last check can tell whether a later run wrote the file
  // again.
  auto written = std::filesystem::last_write_time(path);
  game.Restart();
  EXPECT_EQ(Block_Test::Instance().money->Value(), 1e93);
  EXPECT_TRUE(Block_Test::Instance().flags[7]->Value());
  game.Restart();
  EXPECT_EQ(std::filesystem::last_write_time(path), written);
}

TEST(DataBlockTest, KeepsADamagedFileAndItsReadableFields) {
  TestGame game;
  std::string path = DataFileHandler::GetDevicePath("Parlex.Block_Test");
  // The text breaks off inside a name, so the whole file is unreadable and even the money of 7 is
  // lost to the default 5.
  game.Restart([&] { Files::Write(path, R"({"_money": 7, "_vol)"); });
  game.ExpectError("Parlex.Block_Test");
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
  game.Restart([&] {
    // Here the JSON is sound and only the volume has a wrong type. Money keeps 7, volume falls
    // back to 1, and the null flag makes no entry, which leaves one flag.
    Files::Write(path, R"({"_money": 7, "_volume": "loud", "_flags": {"1": true, "2": null}})");
  });
  EXPECT_EQ(Block_Test::Instance().money->Value(), 7);
  EXPECT_EQ(Block_Test::Instance().volume->Value(), 1);
  EXPECT_EQ(Block_Test::Instance().flags.size(), 1u) << "an entry without a value";
  // The trailing spaces alone are 1048576 bytes, the largest size allowed, so the 13 characters
  // before them push the file over the limit.
  game.Restart([&] { Files::Write(path, R"({"_money": 7})" + std::string(1 << 20, ' ')); });
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5) << "nobody has a save of 1 MB";
  // The three are the broken file, the copy of the partly readable one and the oversized one.
  EXPECT_EQ(Files::List(game.DataFolder() + "/Parlex.Data").size(), 3u);  // all set aside
  // With the block's own file gone, Load falls back to the second file and finds 9 there.
  game.Restart([&] {
    Files::Delete(path);
    Files::Write(path + ".tmp", R"({"_money": 9})");
  });
  EXPECT_EQ(Block_Test::Instance().money->Value(), 9);
}

TEST(DataBlockTest, ADeletedBlockIsWrittenAnewWithItsDefaults) {
  TestGame game;
  std::string path = DataFileHandler::GetDevicePath("Parlex.Block_Test");
  // Delete keeps the old object in memory, so this reference still reads 7 afterwards.
  DataValue<double>& held = *Block_Test::Instance().money;
  held.SetValue(7);
  Application::SetPaused(true);
  Application::SetPaused(false);
  EXPECT_TRUE(Files::Exists(path));
  Block_Test::Delete();
  EXPECT_FALSE(Files::Exists(path));
  EXPECT_EQ(held.Value(), 7);
  // Nobody has asked for the block since Delete. HandIn makes a new one all the same, because a
  // deleted block exists.
  Application::SetPaused(true);
  Application::SetPaused(false);
  EXPECT_TRUE(Files::Exists(path));
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
}

// The file has no entry for the hidden UI. Init makes that cell false and leaves the loaded ones
// as they are.
TEST(DataBlockTest, AFieldOfALaterVersionStartsWithItsDefault) {
  TestGame game;
  game.Restart([] {
    Files::Write(DataFileHandler::GetDevicePath("Parlex.Data.DataMaster"),
                 R"({"_adsRewardSkip": true, "_adsInterSkip": false, "_adsBannerSkip": true})");
  });
  EXPECT_FALSE(Data::DataMaster::UIHidden().Value());
  EXPECT_TRUE(Data::DataMaster::AdsRewardSkip().Value());
  EXPECT_TRUE(Data::DataMaster::AdsBannerSkip().Value());
}

TEST(DataBlockTest, EveryFailureIsLoggedAndTheGameGoesOn) {
  TestGame game;
  std::string folder = game.DataFolder() + "/Parlex.Data";
  // A plain file takes the folder's place, so that writing the block fails.
  Files::Write(folder, "a file where the folder should be");
  game.ExpectError("Parlex.Block_Test is not saved");
  // A block that was not used in this run is not handed in, and there would be no failure to see.
  Block_Test::Instance();
  auto save = [] {
    Application::SetPaused(true);
    Application::SetPaused(false);
  };
  for (int i = 0; i < 2; ++i) save();
  // One line for each of the two saves, so a failed save is tried again.
  EXPECT_EQ(game.CountLines("Parlex.Block_Test is not saved"), 2);
  Files::Delete(folder);
  // A block that fails before it reaches the disk costs no other its save.
  game.ExpectError("Broken is not saved");
  // The constructor puts this type at the head of the list, so its exception comes before the
  // other blocks have their turn.
  const DataBlockType broken([] { return std::string("Broken"); }, [] { return std::string(); },
                             [] {}, [] { throw std::runtime_error("no content"); });
  save();
  // The list must let go of the local object before it is destroyed at the end of the test.
  DataBlockType::first = broken.next;
  EXPECT_TRUE(Files::Exists(folder + "/Parlex.Block_Test"));
}

TEST(DataBlockTest, TheGameSavesByItselfWhenAskedAndEveryTenSeconds) {
  TestGame game;
  auto stored = [] {
    return Files::ReadText(DataFileHandler::GetDevicePath("Parlex.Block_Test")).value_or("");
  };
  auto isStored = [&](const char* money) {
    // Waits up to five real seconds for the file to contain the number.
    return game.UntilReal([&] { return stored().find(money) != std::string::npos; }, 5);
  };
  Block_Test::Instance().money->SetValue(111);
  Block_Test::Save();
  EXPECT_EQ(stored(), "") << "in the middle of a frame";
  EXPECT_TRUE(isStored("111"));
  Block_Test::Instance().money->SetValue(222);
  // Eight seconds are too few for the regular save, and three more make eleven, which is past the
  // ten.
  game.Seconds(8);
  EXPECT_EQ(stored().find("222"), std::string::npos);
  game.Seconds(3);
  EXPECT_TRUE(isStored("222"));
}

// Walks the list without calling Instance, since registration must not depend on a block being
// loaded.
TEST(DataBlockTest, EveryClassIsKnownBeforeItsUse) {
  std::set<std::string> names;
  for (const DataBlockType* type = DataBlockType::first; type; type = type->next)
    names.insert(type->name());
  EXPECT_TRUE(names.contains("Parlex.Block_Test"));
  EXPECT_TRUE(names.contains("Parlex.Settings.DataSettings"));
}

template <class T>
Ref<Button> MakeButton() {
  // The button is added before T, so that T can find it when it subscribes.
  Ref<SceneObject> object = SceneObject::CreateRect("Button");
  Ref<Button> button = object->Add<Button>();
  object->Add<T>();
  return button;
}

TEST(SettingButtonTest, TogglesTheStoredVolume) {
  TestGame game;
  using Settings::DataSettings;
  // Half volume counts as on, so the first click stores 0. The click after the restart stores 1
  // and not the earlier 0.5.
  DataSettings::MusicVolume().SetValue(0.5f);
  Ref<Button> button = MakeButton<Settings::SettingMusicButton>();
  EXPECT_TRUE(button->Get<Settings::SettingButton>()->IsOn());
  button->clicked.Raise();
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 0);
  game.Restart();
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 0);
  EXPECT_EQ(DataSettings::SoundVolume().Value(), 1);
  MakeButton<Settings::SettingMusicButton>()->clicked.Raise();
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 1);
}

// For a developer the click empties the folder and quits, and nothing may be saved on the way out.
// For others it does nothing, so the stored values return.
TEST(DebugButtonTest, ClearedDataStaysClearedAfterQuitting) {
  for (bool isDeveloper : {true, false}) {
    TestGame game({.developer = isDeveloper});
    Settings::DataSettings::MusicVolume().SetValue(0);
    Data::DataMaster::UIHidden().SetValue(true);
    game.Restart();
    EXPECT_TRUE(Data::DataMaster::UIHidden().Value());
    MakeButton<Debug::DebugButtonClearData>()->clicked.Raise();
    EXPECT_EQ(Application::IsQuitting(), isDeveloper);
    game.Restart(
        [&] { EXPECT_EQ(Files::List(game.DataFolder() + "/Parlex.Data").empty(), isDeveloper); });
    EXPECT_EQ(Settings::DataSettings::MusicVolume().Value(), isDeveloper ? 1 : 0);
    EXPECT_EQ(Data::DataMaster::UIHidden().Value(), !isDeveloper);
  }
}

TEST(DataValueTest, CallsListenersAtEveryAssignment) {
  DataValue<int> value(1);
  int told = 0;
  value.OnValueChanged.Add(nullptr, [&](const int&) { ++told; });
  // The value is already 1, and the listener must be called nevertheless.
  value.SetValue(1);
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace Parlex
