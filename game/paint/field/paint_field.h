#pragma once

#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"

namespace Game {

class Keyboard;
class PKB_Field_Expand;

// A part of the land with keys of its own: open from the start, or bought.
class PKB_Field : public Component {
 public:
  static const std::vector<Ref<PKB_Field>>& All();
  static std::vector<Ref<PKB_Field>> GetUnlockedFields();  // from the first one outward
  static Event<>& OnFieldVisualChanged();
  static void ApplyAll();  // updates all fields and the places where land is sold

  const std::string& UUID() const { return _uuid; }  // its key in the save
  const Ref<Game::Keyboard>& Keyboard() const { return _keyboard; }
  std::optional<Bounds> KeyboardBounds() const;  // in the world
  bool IsUnlocked() const;
  bool IsLandForSaleAt(const Vec3& point) const;  // at any height

  void Unlock();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void Apply();

  std::string _uuid;
  bool _unlockedByDefault = false;
  Ref<SceneObject> _root;  // shown only while it is open
  std::vector<Ref<PKB_Field_Expand>> _expands;
  Ref<Game::Keyboard> _keyboard;
};

// Where workers go: one for each open field.
struct PKB_PatrolZone {
  Bounds bounds;
  int workers = 0;  // that have chosen it since the fields last changed

  float Area() const { return 4 * bounds.extents.x * bounds.extents.z; }
  Vec3 RandomPoint() const;
};

class PKB_Field_PatrolZones {
 public:
  using Zone = std::shared_ptr<PKB_PatrolZone>;
  static const std::vector<Zone>& Zones();  // new ones whenever a field has changed
  static void MarkDirty();
};

}  // namespace Game
