#pragma once

#include "engine/scene/scene_object.h"
#include "game/character/item/booster_type.h"

namespace Game {

// A booster that works for some time.
class Booster_Asset : public Asset {
 public:
  Booster_Type Type() const { return _type; }
  float Duration() const { return _duration; }                                  // seconds
  const Ref<SceneObject>& ReferencePrefab() const { return _referencePrefab; }  // its model

  void Describe(Fields& fields) override;

 private:
  Booster_Type _type = Booster_Type::JetPack;
  float _duration = 0;
  Ref<SceneObject> _referencePrefab;
};

}  // namespace Game
