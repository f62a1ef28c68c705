/*
 * Starts a minigame: picks its scene and loads it by a transition or behind a loading screen, as
 * the asset says. The loader's answer goes back to the caller, who has to deal with a refusal.
 */
#include "game/hub/minigame_selection_asset.h"

#include "engine/core/type_registry.h"
#include "game/character/player/game_static.h"
#include "game/shell/loading/loading_screen.h"
#include "game/shell/loading/scene_loader_plus.h"

namespace Game {

REGISTER_TYPE(Minigame_Selection_Asset, "Game.Minigame_Selection_Asset", Asset);

void Minigame_Selection_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_title", _title);
  fields("_loadType", _loadType);
  fields("_loadingBackground", _loadingBackground);
  fields("_thumbnail", _thumbnail);
  fields("_isCommingSoon", _isCommingSoon);
  fields("_aiSpawnConfig", _aiSpawnConfig);
  fields("_sceneName", _sceneName);
}

bool Minigame_Selection_Asset::Switch() const {
  // Runs before the loader is asked, so it has happened even when Switch returns false.
  GameStatic::Reset();
  std::string scene = ResolveSceneName();
  if (_loadType == Minigame_LoadType::Transition) return SceneLoaderPlus::Load(scene);
  return LoadingScreen::Load(scene, {}, {}, _loadingBackground ? _loadingBackground : _thumbnail);
}

// The speed course goes on in the world where the player was last.
std::string Minigame_Selection_Asset::ResolveSceneName() const {
  if (_type != Minigame_Type::Zoomtile) return _sceneName;
  // An empty answer, which is also the default of LastWorld, falls back to the authored scene.
  const std::string world = LastWorld();
  return world.empty() ? _sceneName : world;
}

}  // namespace Game
