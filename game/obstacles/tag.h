#pragma once

#include "engine/core/enum_names.h"
#include "engine/physics/collider.h"

namespace Game {

enum class Tag_Type { None = 0, Kill = 1 };
ENUM_NAMES(Tag_Type, None, Kill)

// Marks colliders, so that others can ask what they are. A collider's latest tag counts.
class Tag : public Component {
 public:
  Tag_Type TagType() const { return _tagType; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Tag_Type _tagType = Tag_Type::None;
  std::vector<Ref<Collider>> _colliders;  // those below when none are authored
};

class Tag_Extensions {
 public:
  static bool HasTag(const Ref<Collider>& collider, Tag_Type* type);  // None without one
  static bool HasTag(const Ref<Collider>& collider, Tag_Type type);
};

}  // namespace Game
