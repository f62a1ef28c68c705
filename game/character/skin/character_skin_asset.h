#pragma once

#include "engine/scene/scene_object.h"
#include "game/character/skin/character_skin_type.h"

namespace Game {

// How a character can look.
class Character_Skin_Asset : public Asset {
 public:
  Character_Skin_Type Type() const { return _type; }
  const Ref<SceneObject>& ReferencePrefab() const { return _referencePrefab; }
  void Equip() {}  // stand-in: the wardrobe

  void Describe(Fields& fields) override;

 private:
  Character_Skin_Type _type = Character_Skin_Type::Normal;
  Ref<SceneObject> _referencePrefab;  // a template with a Character_Skin on its root
};

}  // namespace Game
