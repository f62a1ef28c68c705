#pragma once

#include "engine/scene/transform.h"
#include "game/speed_course/course_assets.h"

namespace Game {

class Trail_Provider;

// The visible trail that somebody wears: one that is ready on the character, or else one made for
// it.
class WornTrail {
 public:
  // On top of the keys, so far back that the player's camera sees no shoe through it.
  static constexpr Vec3 kPlace{0, 0.27f, -0.65f};

  void Show(const Shared<ZTL_Trail_Asset>& trail, Transform& wearer, const Vec3& place,
            const Ref<Trail_Provider>& provider = {});
  void Clear();  // call after a teleport
  void Drop();
  const Ref<SceneObject>& Picture() const { return _picture; }

 private:
  Ref<SceneObject> _picture;
  Ref<Trail_Provider> _owner;  // set while a ready trail is worn
};

}  // namespace Game
