#include "game/presentation/audio/scene_music.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/audio/bgm_helper.h"

namespace Game {

REGISTER_TYPE(BGMKickOff, "Game.BGMKickOff", Component);
REGISTER_TYPE(BGMNoFallback, "Game.BGMNoFallback", Component);
REGISTER_TYPE(BGM_Area, "Game.BGM_Area", MonoCached);

void BGMKickOff::OnStart() {
  BGMHelper::StopImmediately();
  BGMHelper::SetDefaultBGM(_bgm);
}

void BGMNoFallback::OnStart() {
  BGMHelper::ClearDefaultBGM();
  BGMHelper::StopImmediately();
}

void BGM_Area::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_bgm", _bgm);
}

void BGM_Area::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  BGMHelper::SetVolume(1);
  BGMHelper::Play(_bgm, BGMHelper::DEFAULT_FADE_TIME);
}

void BGM_Area::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) BGMHelper::Fallback();
}

}  // namespace Game
