/*
 * Gives any feature access to a shared set of sounds through static getters, which read the one
 * loaded asset. Most sounds are handed out for the caller to play, but the two result sounds are
 * played here and stay private.
 */
#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/config_asset.h"
#include "engine/audio/audio_mixer.h"

namespace Game {

// Sounds that many features play.
class Factory_Audio : public Parlex::ConfigAssetSingleton<Factory_Audio> {
 public:
  using Sound = Shared<Parlex::Audio::AudioConfig>;
  using Sounds = std::vector<Sound>;

  // The lists come as references into the asset, so they are not copied on each call; the single
  // sounds below are returned as shared handles.
  static const Sounds& SfxFades() { return Loaded()._sfxFades; }
  static const Sounds& SfxScreams() { return Loaded()._sfxScreams; }
  static const Sounds& SfxTreadmill() { return Loaded()._sfxTreadmill; }
  static Sound SfxSlipeAndFall() { return Loaded()._sfxSlipeAndFall; }
  static Sound SfxGemCollected() { return Loaded()._sfxGemCollected; }
  static Sound SfxCup() { return Loaded()._sfxCup; }  // for cups won during an event
  static Sound SfxItemPurchased() { return Loaded()._sfxItemPurchased; }
  static Sound SfxPurchased() { return Loaded()._sfxPurchased; }
  static Sound SfxCarpetWhoosh() { return Loaded()._sfxCarpetWhoosh; }
  static Sound SfxLevelUp() { return Loaded()._sfxLevelUp; }
  static void PlayResultWin() { Parlex::Audio::AudioManager::Play(Loaded()._sfxResultWin); }
  static void PlayResultLose() { Parlex::Audio::AudioManager::Play(Loaded()._sfxResultLose); }

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  // The base needs this to reach what is private or protected here, such as OnInitialize.
  friend class Parlex::ConfigAssetSingleton<Factory_Audio>;
  Shared<AudioMixer> _overrideMixer;  // takes the place of the library's
  Sounds _sfxFades, _sfxScreams, _sfxTreadmill;
  Sound _sfxSlipeAndFall, _sfxGemCollected, _sfxCup, _sfxItemPurchased, _sfxPurchased,
      _sfxCarpetWhoosh, _sfxLevelUp, _sfxResultWin, _sfxResultLose;
};

}  // namespace Game
