#include "base/core/data/data_block.h"

#include <filesystem>

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/testing/test_game.h"

namespace Parlex {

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
    EnsureCell(money, 5);
    EnsureCell(volume, 1);
  }
};

namespace {

TEST(DataFileHandlerTest, HashesBytes) {
  EXPECT_EQ(DataFileHandler::ComputeHash({}), 0xcbf29ce484222325u);
  const uint8_t abc[] = {'a', 'b', 'c'};
  EXPECT_EQ(DataFileHandler::ComputeHash(abc), 0xe71fa21905415748u);
}

TEST(DataBlockTest, IsThereAgainAfterARestart) {
  TestGame game;
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
  Block_Test::Instance().money->SetValue(1e93);
  EnsureCell(Block_Test::Instance().flags, 7, false).SetValue(true);
  std::string path = DataFileHandler::GetDevicePath("Parlex.Block_Test");
  Application::SetPaused(true);
  Application::SetPaused(false);
  auto written = std::filesystem::last_write_time(path);
  game.Restart();
  EXPECT_EQ(Block_Test::Instance().money->Value(), 1e93);
  EXPECT_TRUE(Block_Test::Instance().flags[7]->Value());
  game.Restart();
  EXPECT_EQ(std::filesystem::last_write_time(path), written);
}

TEST(DataBlockTest, KeepsADamagedFileAndWhatCanBeRead) {
  TestGame game;
  std::string path = DataFileHandler::GetDevicePath("Parlex.Block_Test");
  game.Restart([&] { Files::Write(path, R"({"_money": 7, "_vol)"); });
  game.ExpectError("Parlex.Block_Test");
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
  game.Restart([&] { Files::Write(path, R"({"_money": 7, "_volume": "loud"})"); });
  EXPECT_EQ(Block_Test::Instance().money->Value(), 7);
  EXPECT_EQ(Block_Test::Instance().volume->Value(), 1);
  EXPECT_EQ(Files::List(game.DataFolder() + "/Parlex.Data").size(), 3u);  // both set aside
  game.Restart([&] {
    Files::Delete(path);
    Files::Write(path + ".tmp", R"({"_money": 9})");
  });
  EXPECT_EQ(Block_Test::Instance().money->Value(), 9);
}

TEST(DataBlockTest, DeletingAllKeepsQuittingFromWritingItBack) {
  TestGame game;
  Block_Test::Instance().money->SetValue(8);
  Block_Test::Save();
  DataFileHandler::DeleteAllInDevice();
  game.Restart();
  EXPECT_TRUE(Files::List(game.DataFolder() + "/Parlex.Data").empty());
  EXPECT_EQ(Block_Test::Instance().money->Value(), 5);
}

TEST(DataValueTest, TellsEveryAssignment) {
  DataValue<int> value(1);
  int told = 0;
  value.OnValueChanged.Add(nullptr, [&](const int&) { ++told; });
  value.SetValue(1);
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace Parlex
