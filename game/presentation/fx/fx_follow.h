#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/core/enum_names.h"

namespace Game {

// Follows the position of something else.
class Fx_Follow : public Parlex::MonoBase {
 public:
  void Follow(const Ref<Transform>& target) { _target = target; }

  void Describe(Fields& fields) override { fields("_target", _target); }

 protected:
  void LateTick() override;

 private:
  Ref<Transform> _target;
};

// Flies to something that may move, shows another effect there and goes back to its pool.
class Fx_FollowTarget : public Parlex::MonoBase {
 public:
  enum class FollowMode { Duration = 0, Speed = 1 };

  void Init(const Vec3& position) { GetTransform().SetPosition(position); }
  void Init(const Vec3& position, const Quat& rotation);

  // Arrives when the time is up. Without a time it flies at its default speed.
  void Follow(const Ref<Transform>& target, float duration);
  void Follow(const Ref<Transform>& target, const Vec3& targetOffset, float duration);
  void FollowWithSpeed(const Ref<Transform>& target, float speed);
  void FollowWithSpeed(const Ref<Transform>& target, const Vec3& targetOffset, float speed);

  void Describe(Fields& fields) override;
  void OnEnable() override;

 protected:
  void Tick() override;

 private:
  Vec3 TargetPoint() const { return _target->PointToWorld(_targetOffset); }
  void TurnAlong(const Vec3& way);
  void Arrive();
  void Return();

  float _stopDistance = 0.1f;
  float _defaultSpeed = 12;
  Vec3 _targetOffset{0, 0, 0};         // in the target's space
  Vec3 _rotationOffsetEuler{0, 0, 0};  // degrees
  Shared<Parlex::PoolPrefabConfig> _pool, _fxOnStop;
  Ref<Transform> _target;
  FollowMode _followMode = FollowMode::Speed;
  float _moveSpeed = 0;
  float _followDuration = 0, _followElapsed = 0;
  bool _hasEnded = false;  // once for each time it is sent
};
ENUM_NAMES_IN_CLASS(Fx_FollowTarget::FollowMode, Duration, Speed)

}  // namespace Game
