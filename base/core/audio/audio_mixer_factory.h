#pragma once

#include <map>

#include "base/core/audio/audio_manager.h"
#include "base/core/components/config_asset.h"
#include "engine/audio/audio_mixer.h"

namespace Parlex::Audio {

struct BusMapper {
  AudioBus Bus = AudioBus::None;
  Shared<AudioMixerGroup> MixerGroup;

  void Describe(Fields& fields) {
    fields("Bus", Bus);
    fields("MixerGroup", MixerGroup);
  }
};

// Sends each bus to its mixer group, and holds the click for buttons without a sound of their own.
class AudioMixerFactory : public ConfigAssetSingleton<AudioMixerFactory> {
 public:
  static Shared<AudioConfig> SfxUIButtonClick();
  static Shared<AudioMixerGroup> GetGroup(AudioBus bus);  // none: the output itself
  // Routes each bus to the mixer's group of the same name, if there is one.
  static void OverrideMixer(const Shared<AudioMixer>& mixer);

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  std::vector<BusMapper> _mappers;
  Shared<AudioConfig> _sfxUIButtonClick;
  std::map<AudioBus, Shared<AudioMixerGroup>> _lookup;
};

}  // namespace Parlex::Audio
