#pragma once

#include "game/shell/loading/loading_screen.h"
#include "game/shell/loading/scene_loader_plus.h"

namespace Game {

// From the request until the new scene is uncovered, whatever covers it meanwhile.
inline bool IsSceneChanging() { return LoadingScreen::IsBusy() || SceneLoaderPlus::IsBusy(); }

}  // namespace Game
