#pragma once

#include "engine/testing/test_game.h"

namespace Game {

// Adds what the game reads at every start to a test that brings a small scene of its own.
inline TestGame::Setup SmallScene(TestGame::Setup setup) {
  setup.files.try_emplace("Parlex/ConfigAssets/Game.Factory_Zoomtile.json",
                          R"({"type": "Game.Factory_Zoomtile"})");
  return setup;
}

}  // namespace Game
