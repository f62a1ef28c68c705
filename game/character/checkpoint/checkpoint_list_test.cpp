/*
 * Checks the lookups of Checkpoint_List on a small scene: steps from the saved index, random draws
 * around the player and the nearest by height. Each test builds its own Steps, and those that
 * depend on progress write Data_Checkpoint before they ask.
 */
#include "game/character/checkpoint/checkpoint_list.h"

#include <set>

#include "game/character/checkpoint/checkpoint_manager.h"
#include "game/testing/own_content.h"
#include "gtest/gtest.h"

namespace Game {
namespace {

// Five checkpoints, one above the other, and a sixth beside the second.
struct Steps : TestGame {
  Steps()
      : TestGame(OwnContent({{"a.scene.json", R"({"objects": [
          {"name": "All", "components": [{"type": "Game.Checkpoint_Manager", "_checkpoints":
            ["./0", "./1", "./2", "./3", "./4", "./5"]}], "children": [
            {"name": "0", "components": [{"type": "Game.Checkpoint", "_index": 0}]},
            {"name": "1", "position": [0, 3, 0],
             "components": [{"type": "Game.Checkpoint", "_index": 1}]},
            {"name": "2", "position": [0, 6, 0],
             "components": [{"type": "Game.Checkpoint", "_index": 2}]},
            {"name": "3", "position": [0, 9, 0],
             "components": [{"type": "Game.Checkpoint", "_index": 3}]},
            {"name": "4", "position": [0, 12, 0],
             "components": [{"type": "Game.Checkpoint", "_index": 4}]},
            {"name": "5", "position": [5, 3, 0],
             "components": [{"type": "Game.Checkpoint", "_index": 5}]}]}]})"}})) {}

  // Keeps a reference to the manager's vector, so it has to be initialised after the TestGame base
  // that receives the scene.
  const Checkpoint_List<Checkpoint> list{Checkpoint_Manager::Checkpoints()};
};

TEST(CheckpointListTest, CountsFromThePlayersCheckpoint) {
  Steps game;
  struct Case {
    int reached, further;
    GetMode mode;
    int found;
  };
  // With six checkpoints, one step past 5 stays at 5 when clamped and becomes 6 % 6 = 0 when
  // looped. One before 0 loops to (-1 + 6) % 6 = 5.
  for (const Case& each :
       {Case{2, 1, GetMode::Clamp, 3}, Case{5, 1, GetMode::Clamp, 5}, Case{5, 1, GetMode::Loop, 0},
        Case{0, -1, GetMode::Clamp, 0}, Case{0, -1, GetMode::Loop, 5}}) {
    Data_Checkpoint::Get().SetValue(each.reached);
    EXPECT_EQ(game.list.FromPlayer(each.further, each.mode)->Index(), each.found)
        << each.reached << " " << each.further;
  }
}

TEST(CheckpointListTest, TheChoiceAroundThePlayerIsAsWideAtTheStart) {
  Steps game;
  // At 0 the first index is held at 0, so the draw still covers three. At 5 it covers 4, 5 and 6,
  // and 6 wraps to 0.
  for (auto [reached, found] : {std::pair(0, std::set{0, 1, 2}), std::pair(3, std::set{2, 3, 4}),
                                std::pair(5, std::set{4, 5, 0})}) {
    Data_Checkpoint::Get().SetValue(reached);
    std::set<int> drawn;
    for (int i = 0; i < 100; ++i) drawn.insert(game.list.AroundPlayer(1)->Index());
    EXPECT_EQ(drawn, found) << reached;
  }
}

TEST(CheckpointListTest, TheNearestIsOnTheSameHeight) {
  Steps game;
  EXPECT_EQ(game.list.Nearest({9, 3, 0})->Index(), 5);
  EXPECT_EQ(game.list.Nearest({2, 3, 0})->Index(), 1);
  EXPECT_EQ(game.list.Nearest({0, 4.6f, 0})->Index(), 2);
  // Checkpoint 5 is closer in a straight line, about 26 against 30, but 4 is only 1 off in height
  // and wins.
  EXPECT_EQ(game.list.Nearest({30, 11, 0})->Index(), 4);
}

}  // namespace
}  // namespace Game
