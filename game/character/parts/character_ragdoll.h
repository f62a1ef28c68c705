#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/joint.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"

namespace Game {

// The limbs of a figure. At rest they follow its motions; as a ragdoll they fall, and afterwards
// take their old pose again. A figure without authored limbs gets one for each part of its model.
class Character_Ragdoll : public Component {
 public:
  struct Part {
    Ref<Transform> transform;
    Ref<RigidBody> body;
    Ref<Collider> collider;
    Vec3 localPosition{0, 0, 0};  // when the ragdoll was switched on
    Quat localRotation{1, 0, 0, 0};
    std::optional<Vec3> velocityBefore;  // of the moment when it began to hang
  };

  void EnsureInitialized();
  void SetRagdoll(bool active, float duration = 0, Ease ease = Ease::Linear);
  void AddForce(const Vec3& force, const Vec3& position, ForceMode mode = ForceMode::Impulse);
  void SetHangs(bool on);  // holds a falling figure in the air; off: it flies on
  void Explode();          // for good

  const std::vector<Part>& GetParts();
  Ref<::Animator> Animator();

  void Describe(Fields& fields) override;

 private:
  void MakeLimbs();

  float _explodeForce = 1000, _explodeRadius = 10;
  Ref<::Animator> _animator;
  std::vector<Part> _parts;
  bool _isInitialized = false;
  Sequence _poseReturn;
};

}  // namespace Game
