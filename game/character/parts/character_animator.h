#pragma once

#include <map>

#include "engine/animation/animator.h"
#include "engine/tween/tween_handle.h"
#include "game/character/character_component.h"

namespace Game {

class Character_Skin;

// Passes on to the figure what its character does. Motions that a figure doesn't have are ignored.
class Character_Animator : public Character_Component {
 public:
  Ref<::Animator> Animator();

  // ---- Moving
  void SetJumping(bool on);
  void SetJumpingDouble(bool on);
  void SetClimbing(bool on);
  void SetHeroLanding(bool on);
  void SetFlyJetpack(bool) {}  // it looks like any other flight
  void SetClimbY(float height);
  void SetVelocityZ(float velocity);
  float VelocityZ();
  void SetSpeedMultiplier(float multiplier);

  // ---- Hands
  void SetHasWeapon(bool on) { _hasWeapon = on; }
  void SetAttackType(int type) { _attackType = type; }
  void SetHolding(bool on) { _isHolding = on; }
  void SetMotionType(int type) { _motionType = type; }
  void SetStealing(bool on);
  void PlayAttack();  // the two motions take turns
  void PlayBlock();
  int AttackMotion();
  bool IsStandFreeze();
  void OnRevive();  // reads again what it holds

  void SetLayerWeight(int layer, float weight);
  void TurnOnUpperBody() { SetLayerWeight(1, 1); }
  void SetAnimator(const Shared<AnimationController>& controller);

  // ---- How fast it plays: a base times the factors of all sources
  void SetBaseSpeed(float speed);
  void SetSpeedSource(const std::string& source, float factor);
  void RemoveSpeedSource(const std::string& source);

  // What the figure's animator holds under HashDictionary's names. False, and no or 0, when it has
  // no such parameter.
  bool TryGetBoolParameter(int id, bool& value);
  bool TryGetFloatParameter(int id, float& value);

  void OnCreate() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
  bool HasParameter(int id, AnimationParameterKind kind);
  void WriteHands();
  void ApplySpeed();
  int NextAttackMotion();

  Ref<::Animator> _animator;
  int _motionType = 0, _attackType = 0;
  bool _hasWeapon = false, _isHolding = false;
  int _lastAttackMotion = -1;
  TweenHandle _trail;
  float _baseAnimatorSpeed = 1;
  std::map<std::string, float> _speedSources;
};

}  // namespace Game
