/*
 * Ties the fields of the shared sounds to the names used in the asset's data, and lets the asset
 * replace the audio mixer when it is initialized.
 */
#include "game/presentation/config/factory_audio.h"

#include "base/core/audio/audio_mixer_factory.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Audio, "Game.Factory_Audio", Asset);

void Factory_Audio::Describe(Fields& fields) {
  fields("_overrideMixer", _overrideMixer);
  fields("_sfxFades", _sfxFades);
  fields("_sfxScreams", _sfxScreams);
  fields("_sfxSlipeAndFall", _sfxSlipeAndFall);
  fields("_sfxGemCollected", _sfxGemCollected);
  fields("_sfxCup", _sfxCup);
  fields("_sfxItemPurchased", _sfxItemPurchased);
  fields("_sfxPurchased", _sfxPurchased);
  fields("_sfxCarpetWhoosh", _sfxCarpetWhoosh);
  fields("_sfxLevelUp", _sfxLevelUp);
  fields("_sfxResultWin", _sfxResultWin);
  fields("_sfxResultLose", _sfxResultLose);
  fields("_sfxTreadmill", _sfxTreadmill);
}

void Factory_Audio::OnInitialize() {
  // The override is optional: without one the library keeps its own mixer.
  if (_overrideMixer) Parlex::Audio::AudioMixerFactory::OverrideMixer(_overrideMixer);
}

}  // namespace Game
