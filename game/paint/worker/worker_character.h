#pragma once

#include "engine/animation/animator.h"
#include "game/key_field/press_source.h"

namespace Game {

class Character_Skin;

// Walks a worker straight to where it wants to go. All are equally fast.
class PKB_Worker_Character : public MonoCached, public IKB_SpeedSource {
 public:
  static float SharedMoveSpeed();
  static void SetSharedMoveSpeed(float speed);

  void Walk(const Vec3& way);  // one frame further; its height does not count
  bool HasArrived(const Vec3& destination, float threshold) const;

  float CurrentSpeedMax() override { return _currentSpeed; }
  float BaseSpeedMax() override { return SharedMoveSpeed(); }
  bool IsPlayer() override { return false; }

  void Describe(Fields& fields) override;
  void OnEnable() override;

 private:
  float _rotationSpeed = 10;  // share of the way to turn, a second
  float _currentSpeed = 0;
  Ref<Animator> _skinAnimator;  // found below it when none is authored
};

// A worker's figure. Content may exchange it for any normal skin but the player's.
class PKB_Worker_Renderer : public Component {
 public:
  Ref<::Animator> Animator() const;
  void LoadRandomSkin();

  void Describe(Fields& fields) override;

 private:
  Ref<Transform> _root;  // its own when none is authored
  Ref<Character_Skin> _skin;
};

}  // namespace Game
