#pragma once

#include "engine/scene/transform.h"
#include "game/speed_course/course_assets.h"

namespace Game {

class Trail_Provider;

// The picture of the trail that somebody wears: one that stands ready on them, or else one made for
// them.
class WornTrail {
 public:
  void Show(const Shared<ZTL_Trail_Asset>& trail, Transform& wearer, const Vec3& place,
            const Ref<Trail_Provider>& provider = {});
  void Clear();  // for who did not run here
  void Drop();
  const Ref<SceneObject>& Picture() const { return _picture; }

 private:
  Ref<SceneObject> _picture;
  Ref<Trail_Provider> _owner;  // of a ready one
};

}  // namespace Game
