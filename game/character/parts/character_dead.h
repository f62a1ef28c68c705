#pragma once

#include "game/character/character_component.h"

namespace Game {

class Character_Skin;

// Lets the player's figure fly apart when it dies. The pieces stay on the ground until it is back.
class Character_Dead : public Character_Component {
 public:
  Ref<SceneObject> RagdollPrefab();  // the figure that it flies apart from

  void Describe(Fields& fields) override { fields("_objVfx", _objVfx); }
  void OnStart() override;

 private:
  void OnDead();
  void OnSkinLoaded(Ref<Character_Skin> skin);  // dressed anew while dead: not seen yet
  void OnBack();

  Ref<SceneObject> _objVfx;
  Ref<SceneObject> _objRagdoll;
};

}  // namespace Game
