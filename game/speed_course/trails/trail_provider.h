#pragma once

#include <map>

#include "game/speed_course/course_assets.h"

namespace Game {

// The trails that are part of a character, by name. Others are created when they are worn.
class Trail_Provider : public Component {
 public:
  bool TryGetVisual(const Shared<ZTL_Trail_Asset>& trail, Ref<SceneObject>& visual) const;
  static void Clear(const Ref<SceneObject>& visual);  // removes what was drawn so far
  void Activate(const Ref<SceneObject>& visual);      // and clears it
  void Deactivate(const Ref<SceneObject>& visual);

  void Describe(Fields& fields) override { fields("_slots", _slots); }

 private:
  std::map<std::string, Ref<SceneObject>> _slots;
};

}  // namespace Game
