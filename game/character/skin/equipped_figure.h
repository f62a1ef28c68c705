#pragma once

#include "engine/scene/scene_object.h"

namespace Game {

// Shows the player's figure in its current outfit, in scenes where nobody plays.
class Equipped_Figure : public Component {
 public:
  void OnStart() override;

 private:
  void Dress(const std::string& id);

  Ref<SceneObject> _figure;
};

}  // namespace Game
