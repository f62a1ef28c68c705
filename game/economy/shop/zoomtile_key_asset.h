#pragma once

#include "base/core/audio/audio_manager.h"
#include "game/speed_course/key_field/zoomtile_key_type.h"

namespace Game {

// A key sound that can be bought: the clicks that keys make under the player.
class ZTL_Key_Asset : public Asset {
 public:
  ZTL_Key_Type Type() const { return _type; }
  ZTL_Key_SfxMode SfxMode() const { return _sfxMode; }
  const std::vector<Shared<Parlex::Audio::AudioConfig>>& Sounds() const { return _sounds; }

  void Describe(Fields& fields) override;

 private:
  ZTL_Key_Type _type = ZTL_Key_Type::Creamy;
  ZTL_Key_SfxMode _sfxMode = ZTL_Key_SfxMode::Random;
  std::vector<Shared<Parlex::Audio::AudioConfig>> _sounds;
};

}  // namespace Game
