#pragma once

#include "game/testing/own_content.h"

namespace Game {

// Adds what the game reads at every start to a test that brings a small scene of its own.
inline TestGame::Setup SmallScene(TestGame::Setup setup) {
  setup.files.merge(OwnContent().files);
  return setup;
}

}  // namespace Game
