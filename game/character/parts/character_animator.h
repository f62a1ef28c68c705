#pragma once

#include <map>

#include "engine/animation/animator.h"
#include "game/character/character_component.h"

namespace Game {

class Character_Skin;

// Says what a character does, and its figure moves accordingly. Figures may lack any of the
// motions; what a figure doesn't know is dropped.
class Character_Animator : public Character_Component {
 public:
  Ref<::Animator> Animator();

  void SetJumping(bool on);
  void SetJumpingDouble(bool on);
  void SetClimbing(bool on);
  void SetHeroLanding(bool on);
  void SetFlyJetpack(bool) {}  // it looks like any other flight
  void SetClimbY(float height);
  void SetVelocityZ(float velocity);
  float VelocityZ();
  void SetSpeedMultiplier(float multiplier);
  void OnRevive() {}  // stand-in: a weapon in hand

  void SetLayerWeight(int layer, float weight);

  // How fast it plays: a base times everybody's factor.
  void SetBaseSpeed(float speed);
  void SetSpeedSource(const std::string& source, float factor);
  void RemoveSpeedSource(const std::string& source);

  void OnCreate() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
  void ApplySpeed();

  Ref<::Animator> _animator;
  float _baseAnimatorSpeed = 1;
  std::map<std::string, float> _speedSources;
};

}  // namespace Game
