#pragma once

#include "engine/testing/test_game.h"

namespace Game {

// Adds what the game reads at every start to a test that brings a small scene of its own.
inline TestGame::Setup SmallScene(TestGame::Setup setup) {
  for (std::string type : {"Game.Factory_Shop", "Game.Factory_Zoomtile"})
    setup.files.try_emplace("Parlex/ConfigAssets/" + type + ".json",
                            R"({"type": ")" + type + R"("})");
  return setup;
}

}  // namespace Game
