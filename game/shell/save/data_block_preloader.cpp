/*
 * Registers a start hook that hands PreloadAll to the splash scene before the first scene, then
 * walks the linked list of block types and loads those outside the library's namespace.
 */
#include "game/shell/save/data_block_preloader.h"

#include "base/core/data/data_block.h"
#include "engine/core/log.h"
#include "engine/scene/application.h"
#include "sdk/splash/splash_scene.h"

namespace Game {

static const StartHook s_handDown(StartMoment::BeforeFirstScene, [] {
  Welkor::SplashScene::SetPreload(&DataBlockPreloader::PreloadAll);
});

void DataBlockPreloader::PreloadAll() {
  for (const auto* block = Parlex::DataBlockType::first; block; block = block->next) {
    const std::string name = block->name();
    if (name.starts_with("Parlex.")) continue;  // the library's own load at their first use
    try {
      block->load();
    } catch (const std::exception& error) {
      // Logs the part after the last dot, so "Game.Data_Checkpoint" gives "Data_Checkpoint";
      // without a dot, npos + 1 wraps to 0 and the whole name is logged.
      Log::Error("[DataBlockPreloader] Preload failed for " + name.substr(name.rfind('.') + 1) +
                 ": " + error.what());
    }
  }
}

}  // namespace Game
