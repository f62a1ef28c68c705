#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// How high a trampoline throws.
enum class BounceMode { Multiplier = 0, ExactHeight = 1 };
ENUM_NAMES(BounceMode, Multiplier, ExactHeight)

// A pad that throws characters up. The characters detect it and throw themselves; the pad only
// shows it.
class Platform_Trampoline : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  BounceMode Mode() const { return _mode; }
  float Multiplier() const { return _multiplier; }    // of the fall's height
  float ExactHeight() const { return _exactHeight; }  // whatever the fall
  float MinFallToActivate() const { return _minFallToActivate; }

  void TriggerBounce(const Ref<Character>& character);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override { _sequence.Kill(); }

 private:
  BounceMode _mode = BounceMode::Multiplier;
  float _multiplier = 1.5f, _exactHeight = 5, _minFallToActivate = 0.5f;
  std::vector<Shared<Parlex::Audio::AudioConfig>> _sfxBounce;
  Ref<Transform> _root;  // the part that is pressed down
  float _pressDepth = 0.2f, _pressDuration = 0.1f;
  Vec3 _original{0, 0, 0};
  Sequence _sequence;
};

}  // namespace Game
