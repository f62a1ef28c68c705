#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/animation/animator.h"

namespace Game {

// On the root of every figure: its parts.
class Character_Skin : public MonoCached {
 public:
  Ref<::Animator> Animator();
  Transform& RagdollCameraFollower() const {
    return _ragdollCameraFollower ? *_ragdollCameraFollower : GetTransform();
  }
  void ActiveRagdoll(bool /*active*/) {}  // stand-in: limbs that fall

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Ref<::Animator> _animator;
  Ref<Transform> _ragdollCameraFollower;
};

}  // namespace Game
