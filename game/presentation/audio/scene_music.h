#pragma once

#include "base/core/audio/audio_manager.h"

namespace Game {

// The track of a scene. Each scene has this or a BGMNoFallback.
class BGMKickOff : public Component {
 public:
  void Describe(Fields& fields) override { fields("_bgm", _bgm); }
  void OnStart() override;
  // Starts after the minigame's interface, which fades out what played before.
  int ExecutionOrder() const override { return UpdateOrder::AfterUsual; }

 private:
  Shared<Parlex::Audio::AudioConfig> _bgm;
};

// A scene without music of its own.
class BGMNoFallback : public Component {
 public:
  void OnStart() override;
};

}  // namespace Game
