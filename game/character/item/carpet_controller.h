#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Game {

class Character;

// Lets a flying carpet come up from behind, lifts its rider onto it, and sends it away again.
class CarpetController : public Component {
 public:
  void SpawnAndFollow(const Ref<Character>& character, const Ref<SceneObject>& source);
  bool IsFollowing(const Ref<Character>& character) const {
    return _instance && _character == character;
  }
  void ReleaseAndLaunch();
  void DestroyInstanceImmediate();

  void Describe(Fields& fields) override;
  void OnLateUpdate() override;
  void OnDestroy() override { DestroyInstanceImmediate(); }

 private:
  struct Pose {
    Vec3 position{0, 0, 0};
    Quat rotation{1, 0, 0, 0};
  };
  Pose FollowPose() const;
  void LiftCharacter(float height);

  Ref<SceneObject> carpetPrefab;
  float spawnBehindDistance = 3, spawnAboveOffset = 2;
  float approachDuration = 0.5f;
  float jumpTriggerPercent = 0.6f;  // share of the way in at which the rider is lifted
  float followHeight = 1.5f, followDistanceBack = 0.5f;
  float launchDistance = 30, launchDuration = 1, fadeDuration = 1;

  Ref<SceneObject> _instance, _source;  // `_instance` takes the pose of `_source`, if that is set
  Ref<Character> _character;
  float _approachTimer = 0;
  bool _isApproaching = false, _hasTriggeredJump = false;
};

}  // namespace Game
