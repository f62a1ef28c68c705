#pragma once

#include "engine/testing/test_game.h"

namespace Game {

// A test's own files instead of the game's, with the settings that the game's start asks for.
//   TestGame game(OwnContent({{"a.scene.json", R"({"objects": [...]})"}}));
inline TestGame::Setup OwnContent(std::map<std::string, std::string> files = {}) {
  const std::string folder = "Parlex/ConfigAssets/";
  for (std::string type : {"Game.Factory_Jackpot", "Game.Factory_Shop", "Game.Factory_Zoomtile",
                           "Parlex.Audio.AudioMixerFactory"})
    files.try_emplace(folder + type + ".json", R"({"type": ")" + type + R"("})");
  files.try_emplace("a.scene.json", R"({"objects": []})");
  return {.files = std::move(files)};
}

}  // namespace Game
