/*
 * Checks that saved camouflage tower checkpoints move up once, starting from a handwritten save
 * that lacks the flag for the move.
 */
#include "game/shell/save/data_checkpoint.h"
#include "base/core/data/data_file_handler.h"
#include "engine/core/files.h"
#include "engine/testing/test_game.h"
#include "gtest/gtest.h"

namespace Game {
namespace {

TEST(DataCheckpointTest, ProgressFromBeforeTheCamouflageTowersLaneStaysOnItsFloor) {
  TestGame game;
  const std::string path = Parlex::DataFileHandler::GetDevicePath("Game.Data_Checkpoint");
  game.Restart([&] { Files::Write(path, R"({"_data": {"CamoTower": 3, "SnakeTower": 3}})"); });
  // The second pass reads what the first start left behind: 3 became 4, and another start must not
  // make it 5.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Data_Checkpoint::Get(Minigame_Type::CamoTower).Value(), 4) << start;
    EXPECT_EQ(Data_Checkpoint::Get(Minigame_Type::SnakeTower).Value(), 3) << start;
    game.Restart();
  }
}

}  // namespace
}  // namespace Game
