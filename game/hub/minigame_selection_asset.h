#pragma once

#include "engine/core/asset.h"
#include "engine/render/sprite.h"
#include "game/npc/ai_spawn_config.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

enum class Minigame_LoadType { Transition = 0, LoadingScreen = 1 };
ENUM_NAMES(Minigame_LoadType, Transition, LoadingScreen)

// A minigame as the hub offers it.
class Minigame_Selection_Asset : public Asset {
 public:
  Minigame_Type Type() const { return _type; }
  const std::string& Title() const { return _title; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  bool IsCommingSoon() const { return _isCommingSoon; }
  const AI_Spawn_Config& AISpawnConfig() const { return _aiSpawnConfig; }
  const std::string& SceneName() const { return _sceneName; }

  // The scene of the world where the player was last. Set by the speed course.
  static inline std::string (*LastWorld)() = [] { return std::string(); };

  bool Switch() const;  // goes there; false while another scene is loading

  void Describe(Fields& fields) override;

 private:
  std::string ResolveSceneName() const;

  Minigame_Type _type = Minigame_Type::Zoomtile;
  std::string _title;
  Minigame_LoadType _loadType = Minigame_LoadType::Transition;
  Shared<Sprite> _loadingBackground, _thumbnail;
  bool _isCommingSoon = false;
  AI_Spawn_Config _aiSpawnConfig;
  std::string _sceneName;
};

}  // namespace Game
