#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// The track of a scene. Each scene has this or a BGMNoFallback.
class BGMKickOff : public Component {
 public:
  void Describe(Fields& fields) override { fields("_bgm", _bgm); }
  void OnStart() override;
  // After the minigame's interface, which fades out what played before.
  int ExecutionOrder() const override { return 10; }

 private:
  Shared<Parlex::Audio::AudioConfig> _bgm;
};

// A scene without music of its own.
class BGMNoFallback : public Component {
 public:
  void OnStart() override;
};

// Plays its own track while the player is inside. Areas must not overlap.
class BGM_Area : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  Shared<Parlex::Audio::AudioConfig> _bgm;
};

}  // namespace Game
