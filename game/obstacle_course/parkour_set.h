#pragma once

#include "game/obstacle_course/hazards.h"
#include "game/obstacles/breakable_glass.h"
#include "game/obstacles/platform/platform_move.h"
#include "legacy/animation_sequence.h"

// Pieces of the obstacle course. What breaks or fades comes back by itself.
namespace ParkourSet {

// Fades under whoever touches or enters it.
class PlatformFade : public Obby::PlatformFade {
 public:
  void OnTriggerEnterFunc(Ref<Obby::Character>) override { TryFade(); }
};

class PlatformGlass : public Game::Platform_Glass {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnGlassBreak() override;

 private:
  float _respawnDelay = 2;  // seconds, also while the game is slowed down
  TweenHandle _respawn;
};

class PlatformMove
    : public Game::SequencePlatform<Yarnkit::MonoCached, Yarnkit::AnimationSequence> {};

}  // namespace ParkourSet
