/*
 * Starts a scene's own track, or leaves the scene silent and without a default to fall back to.
 */
#include "game/presentation/audio/scene_music.h"

#include "engine/core/type_registry.h"
#include "game/presentation/audio/bgm_helper.h"

namespace Game {

REGISTER_TYPE(BGMKickOff, "Game.BGMKickOff", Component);
REGISTER_TYPE(BGMNoFallback, "Game.BGMNoFallback", Component);

void BGMKickOff::OnStart() {
  // Stopping first makes the track begin anew even if it was already playing.
  BGMHelper::StopImmediately();
  BGMHelper::SetDefaultBGM(_bgm);
}

void BGMNoFallback::OnStart() {
  BGMHelper::ClearDefaultBGM();
  BGMHelper::StopImmediately();
}

}  // namespace Game
