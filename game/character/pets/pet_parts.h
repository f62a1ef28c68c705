#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/animation/animator.h"

namespace Game {

class Pet;

class Pet_Component : public MonoCached {
 public:
  Ref<Game::Pet> Pet();  // beside it or above

 private:
  Ref<Game::Pet> _pet;
};

class Pet_Animator : public Pet_Component {
 public:
  Ref<::Animator> Animator();
  void SetRunning(bool running);
  void Describe(Fields& fields) override { fields("_animator", _animator); }

 private:
  Ref<::Animator> _animator;
  bool _isRunning = false;
};

// Walks a pet to wherever it is sent, in a straight line.
class Pet_Movement : public Pet_Component {
 public:
  static constexpr float ArriveThreshold = 0.1f;  // metres

  void MoveTo(const Vec3& destination, float speed = 0);  // 0: at its own speed
  void Stop();
  bool IsMoving() const { return _isMoving; }
  void SetLockMovement(bool lock) { _isLockMovement = lock; }  // it keeps its destination

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnTick(float seconds);

  float _moveSpeed = 3;
  float _rotateSpeed = 240;  // radians a second
  float _speed = 3;
  bool _isLockMovement = false, _isMoving = false;
  Vec3 _destination{0, 0, 0};
};

class Pet_Renderer : public Pet_Component {
 public:
  Ref<Transform> Renderer() const {
    return _renderer ? _renderer : Ref<Transform>(&GetTransform());
  }
  void LoadSkin(const Ref<SceneObject>& model);  // none leaves nothing to see
  void Describe(Fields& fields) override { fields("_renderer", _renderer); }

 private:
  Ref<Transform> _renderer;  // the model stands below it
};

}  // namespace Game
