#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A region in which the player sees further, or less far. Where several overlap, the one that the
// player is deepest in counts; after the last one its distance stays.
class CameraFarDistanceZone : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  static void ApplyDeepest(const Vec3& position);
  float DepthOf(const Vec3& position) const;  // below 0 outside

  int _farDistance = 200;
};

}  // namespace Game
