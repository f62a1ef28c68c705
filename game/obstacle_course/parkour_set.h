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

class PlatformKill : public Obby::PlatformKill {};

// A pane that also breaks on its own, without a tile that allows it.
class PlatformBreakable : public Game::Platform_Breakable {
 public:
  PlatformBreakable() { SetBreakAllowed(true); }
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

// Marks for groups of platforms. They help whoever builds a course and do nothing in the game.
class PlatformGroup : public Component {};
class SplineArranger : public Component {};

}  // namespace ParkourSet
