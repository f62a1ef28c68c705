#pragma once

#include "game/character/character_component.h"

namespace Game {

class Character_Skin;

// Lets the player's figure fly apart when the player dies. The pieces stay until it is revived.
class Character_Dead : public Character_Component {
 public:
  Ref<SceneObject> RagdollPrefab();  // the figure that flies apart

  void Describe(Fields& fields) override { fields("_objVfx", _objVfx); }
  void OnStart() override;

 private:
  void OnDead();
  void OnSkinLoaded(Ref<Character_Skin> skin);  // a new figure stays hidden while it is dead
  void OnBack();

  Ref<SceneObject> _objVfx;
  Ref<SceneObject> _objRagdoll;
};

}  // namespace Game
